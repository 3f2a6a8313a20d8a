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

// Tells the service of crash reports about the player. What comes before the service is ready waits
// for it. For the main thread only.
class FirebaseService final : public IAnalyticsService, public Base::Living {
 public:
  FirebaseService(std::shared_ptr<Core::IOstrelLogger> logger,
                  std::shared_ptr<Core::Threading::IDispatcher> dispatcher,
                  std::shared_ptr<Vantic::Ports::ICrashReports> crashReports);

  // Starts the service, once a process.
  void Initialize() override;
  // The service has no use for events; it is only said when it is missing.
  void SendEvent(const AnalyticsEvent& event) override;
  void SendPurchaseEvent(const AnalyticsPurchaseEvent& event) override;

  void SetUserId(std::string_view id);
  void SetCustomKey(std::string_view key, std::string_view value);
  // At once when the service is ready; never when the device does not have it.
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
