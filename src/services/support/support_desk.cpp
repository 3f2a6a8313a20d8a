#include "services/support/support_desk.h"

#include <chrono>

#include "app/contract/app_info.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/network_settings.h"
#include "data/root/player_profile.h"
#include "platform/device/host.h"
#include "services/log/glog.h"
#include "services/support/mail_composer.h"

namespace Brannick {
namespace {

constexpr double kShortestPause = 3;  // seconds between two openings

}  // namespace

void HelpshiftService::ShowFAQSection(std::string_view sectionId) {
  Show("faq/" + MailComposer::EscapeText(sectionId));
}

void HelpshiftService::Show(const std::string& page) {
  GLog::Info("[Helpshift] Show FAQ");
  const double now =
      std::chrono::duration<double>(Platform::Host::Current().Clock().UptimeWithSleep()).count();
  if (now - _lastOpened < kShortestPause) {
    return GLog::Info("[Helpshift] Cannot open Helpshift FAQ: flood protection");
  }
  _lastOpened = now;
  const auto& player = *_services.PlayerProfile();
  Platform::Host::Current().OpenLink(
      Base::Format("{0}support/{1}?player_id={2}&player_nickname={3}&app_version={4}",
                   _services.NetworkSettings()->GetUrl(), page, player.PlayerID(),
                   MailComposer::EscapeText(player.DisplayName()), AppInfo::AppVersion()));
}

}  // namespace Brannick
