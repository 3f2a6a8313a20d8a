#pragma once

#include <vector>

#include "app/contract/service_locator.h"
#include "data/root/flatbuffers_data_handler.h"

namespace Ostrel::Kernel {
class ApplicationConfig;
}

namespace Brannick::App {

// Reads in the server's answers that the game must stop: the client is too old, the servers are
// closed, or the player is at another device.
class BackendAlertHandler {
 public:
  BackendAlertHandler(ServiceLocator& services,
                      const Ostrel::Kernel::ApplicationConfig& applicationConfig)
      : _services(services), _applicationConfig(applicationConfig) {}

  // True when the game may be told of the answer. Else the player is on his way to the scene or the
  // message that says why not.
  bool Handle(const std::vector<DataUpdatedNotification>& notifications);

 private:
  void ReloadAfterOtherLogin() const;
  void Open(const std::string& sceneName, const std::string& reason) const;

  ServiceLocator& _services;
  const Ostrel::Kernel::ApplicationConfig& _applicationConfig;
};

}  // namespace Brannick::App
