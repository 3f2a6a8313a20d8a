#pragma once

#include <vector>

#include "app/contract/service_locator.h"
#include "data/root/flatbuffers_data_handler.h"

namespace Ostrel::Kernel {
class ApplicationConfig;
}

namespace Brannick::App {

// Handles alerts in the server's answers that stop the game: the client is too old, the servers are
// closed, or the player is using another device.
class BackendAlertHandler {
 public:
  BackendAlertHandler(ServiceLocator& services,
                      const Ostrel::Kernel::ApplicationConfig& applicationConfig)
      : _services(services), _applicationConfig(applicationConfig) {}

  // Returns true if the rest of the game may handle the answer. Otherwise the player gets to see a
  // scene or a message that explains why not.
  bool Handle(const std::vector<DataUpdatedNotification>& notifications);

 private:
  void ReloadAfterOtherLogin() const;
  void Open(const std::string& sceneName, const std::string& reason) const;

  ServiceLocator& _services;
  const Ostrel::Kernel::ApplicationConfig& _applicationConfig;
};

}  // namespace Brannick::App
