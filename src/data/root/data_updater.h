#pragma once

#include <memory>
#include <optional>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "framework/core/events/event_args.h"
#include "framework/core/log/logger.h"
#include "net/contract/network_request.h"
#include "platform/frame/routine.h"

namespace Brannick::Data {

// Checks after each answer of the server whether graphics or static data have changed, and
// downloads them while the player waits. Also asks the server for changes when the player returns
// after some time.
class DataUpdater final : public Base::Living {
 public:
  DataUpdater(ServiceLocator& services, std::shared_ptr<Ostrel::Core::IOstrelLogger> logger);

  // Looks for changed graphics and static data two frames later, when the request's own callback
  // has finished.
  void UpdateAfterWebResponse(const Net::INetworkRequest* request);

 private:
  static constexpr double MAX_SECONDS_IN_BACKGROUND = 10;
  using FlagArgs = Ostrel::Core::GenericEventArgs<bool>;

  Platform::Routine UpdateLater(std::string triggeredBy);
  void UpdateData(const std::string& triggeredBy);
  void OnUpdateStart();
  void CheckStaticDataAndContinue();
  void OnUpdateEnd();

  void OnAppFocused(const FlagArgs& args) { args.Data() ? OnForeground() : OnBackground(); }
  void OnAppPaused(const FlagArgs& args) { args.Data() ? OnBackground() : OnForeground(); }
  void OnBackground();
  void OnForeground();
  void Refresh();

  ServiceLocator& _services;
  const std::shared_ptr<Ostrel::Core::IOstrelLogger> _logger;
  bool _updateInProgress = false;
  std::optional<double> _pausedTime;  // uptime of the device, including sleep
};

}  // namespace Brannick::Data
