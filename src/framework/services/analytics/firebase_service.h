#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "base/liveness.h"
#include "base/ordered_map.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/core/log/logger.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/ports/crash_reports.h"

namespace Ostrel::Analytics {

// Passes data about the player to the crash report service. Data that is set before the service is
// ready is sent later. For the main thread only.
class FirebaseService final : public IAnalyticsService, public Base::Living {
 public:
  FirebaseService(std::shared_ptr<Core::IOstrelLogger> logger,
                  std::shared_ptr<Core::Threading::IDispatcher> dispatcher,
                  std::shared_ptr<Vantic::Ports::ICrashReports> crashReports);

  // Starts the service, but only once per process.
  void Initialize() override;
  // These two functions send nothing, because the service doesn't use events. They only log a
  // message if the service isn't initialized.
  void SendEvent(const AnalyticsEvent& event) override;
  void SendPurchaseEvent(const AnalyticsPurchaseEvent& event) override;

  void SetUserId(std::string_view id);
  void SetCustomKey(std::string_view key, std::string_view value);
  // Calls the action once the service is ready, which may be at once. Never calls it if the device
  // doesn't support the service.
  void ExecuteWhenInitialized(Base::Callback<void()> action);
  static bool IsInitialized();

 private:
  void OnChecked(Vantic::Ports::DependencyStatus status);

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const std::shared_ptr<Core::Threading::IDispatcher> _dispatcher;
  const std::shared_ptr<Vantic::Ports::ICrashReports> _crashReports;
  std::string _userIdentifier;
  Base::OrderedMap<std::string, std::string> _customData;
  std::vector<Base::Callback<void()>> _executeOnInitialize;
};

}  // namespace Ostrel::Analytics
