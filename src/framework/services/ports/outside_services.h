#pragma once

#include <memory>

#include "framework/services/ports/attribution.h"
#include "framework/services/ports/crash_reports.h"
#include "framework/services/ports/frame_telemetry.h"
#include "framework/services/ports/game_analytics.h"
#include "framework/services/ports/notifications.h"
#include "framework/services/ports/platform_account.h"
#include "framework/services/ports/purchases.h"
#include "framework/services/ports/share_sheet.h"
#include "framework/services/ports/social_network.h"

namespace Ostrel::Vantic::Ports {

// The services of other vendors on the device, one per field. They live as long as the process. By
// default, most of them only record their calls. Other implementations must be set before the game
// starts.
struct OutsideServices {
  static OutsideServices& Current();

  OutsideServices();

  std::shared_ptr<IPurchases> Purchases;
  std::shared_ptr<INotifications> Notifications;
  std::shared_ptr<IPushMessages> PushMessages;
  std::shared_ptr<ICrashReports> CrashReports;
  std::shared_ptr<IAttribution> Attribution;
  std::shared_ptr<ISocialNetwork> SocialNetwork;
  std::shared_ptr<IGameAnalytics> GameAnalytics;
  std::shared_ptr<IPlatformAccount> PlatformAccount;
  std::shared_ptr<IShareSheet> ShareSheet;
  std::shared_ptr<IFrameTelemetry> FrameTelemetry;
};

}  // namespace Ostrel::Vantic::Ports
