/*
 * Opens the support page in the browser and keeps the number of unread replies up to date.
 * Initialize creates one receiver object for the process and asks for the first number. The
 * request runs on a background thread, and its answer goes back to the main thread, where the
 * receiver passes it to the service it finds at that moment. Opening a page sets a flag in the
 * process state, and the next return of focus clears it and asks for the number again.
 */
#include "services/support/support_desk.h"

#include <chrono>
#include <utility>

#include "app/contract/app_info.h"
#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "base/digest.h"
#include "base/format.h"
#include "base/number_text.h"
#include "data/root/language_codes.h"
#include "data/root/local_data_manager.h"
#include "data/root/network_settings.h"
#include "data/root/player_login_manager.h"
#include "data/root/player_profile.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/kernel/reload_markers.h"
#include "framework/core/threading/background_worker.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/network/http_client.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

constexpr double kShortestPause = 3;  // seconds between two openings of the support page

const Platform::Registered<HelpshiftBehaviour> registered;

// Lives in the process state, not in the service, because the receiver outlives a run of the game.
// IsVisited is true from the opening of a page until the game next has focus.
struct Installed {
  Platform::Handle<HelpshiftBehaviour> Receiver;
  bool IsVisited = false;
};

Installed& InstalledDesk() {
  return Ostrel::Kernel::ProcessState::Current().Slot<Installed>();
}

// Looked up for each message instead of being stored, since a stored pointer could outlast its
// service. Null while there is no game or it has no services.
HelpshiftService* FindService() {
  const auto* const game = IGameMaster::FindGameMaster();
  const auto* const services = game ? game->ServiceLocator() : nullptr;
  return services ? services->HelpshiftService() : nullptr;
}

}  // namespace

void HelpshiftService::Initialize() {
  using Ostrel::Kernel::DoNotDestroyOnKernelReload;
  using Ostrel::Kernel::DoNotDestroyOnLoad;
  Installed& installed = InstalledDesk();
  if (installed.Receiver) return;
  GLog::Info("[helpshift] initializing");
  auto& object = Platform::GameObject::Create("HelpshiftBehaviour");
  installed.Receiver = &object.Add<HelpshiftBehaviour>();
  object.Add<DoNotDestroyOnLoad>();
  object.Add<DoNotDestroyOnKernelReload>();
  Refresh();
}

// For player 42, "unread" gives "support/unread?player_id=42&signature=..." after the server's
// address, which must therefore end with a slash. The page isn't escaped here, so callers escape
// its variable parts.
std::string HelpshiftService::LinkTo(const std::string& page) const {
  const std::string id = std::to_string(_services.PlayerProfile()->PlayerID());
  return Base::Format("{0}support/{1}?player_id={2}&signature={3}",
                      _services.NetworkSettings()->GetUrl(), page, id,
                      Base::Sign(_services.LoginManager()->Token(), id));
}

void HelpshiftService::Refresh() {
  // Built before the job starts, so that the job captures just a string and doesn't touch the
  // service from another thread.
  const std::string url = LinkTo("unread");
  const auto job = [url](const auto& dispatcher, const auto& run) {
    std::string count;
    run->NetworkRequestWait();
    try {
      const auto answer =
          Platform::SendHttp({.Url = url}, {.IsAborted = [&run] { return run->IsShutdown(); }});
      // With another status or a network error, the count stays empty. The receiver can't parse
      // that, so the previous number remains.
      if (answer.StatusCode == 200) count.assign(answer.Body.begin(), answer.Body.end());
    } catch (const Platform::HttpError& error) {
      GLog::Info(std::string("[helpshift] no answer: ") + error.what());
    }
    run->NetworkRequestResume();
    dispatcher->TryExecuteOnMainThreadAsync(
        [count] { HelpshiftBehaviour::didReceiveUnreadMessagesCount(count); });
  };
  _services.BackgroundWorker()->TryExecuteOnBackgroundThread(job, "Support desk");
}

void HelpshiftService::ShowFAQ() {
  GLog::Info("[Helpshift] Show FAQ");
  Show("faq");
}

void HelpshiftService::ShowFAQSection(std::string_view sectionId) {
  GLog::Info("[Helpshift] Show FAQ, section: " + std::string(sectionId));
  Show("faq/" + Platform::EscapeForUrl(sectionId));
}

void HelpshiftService::Show(const std::string& page) {
  const double now =
      std::chrono::duration<double>(Platform::Host::Current().Clock().UptimeWithSleep()).count();
  // After an opening at 10.0, a tap at 12.9 is ignored and one at 13.0 works. Ignored taps don't
  // prolong the pause. The initial -1000 lets the first opening through even just after the device
  // has started.
  if (now - _lastOpened < kShortestPause) {
    return GLog::Info("[Helpshift] Cannot open Helpshift FAQ: flood protection");
  }
  _lastOpened = now;
  // Set before the link opens, because opening it can take the focus away.
  InstalledDesk().IsVisited = true;
  const auto& player = *_services.PlayerProfile();
  const std::string link =
      Base::Format("{0}&player_nickname={1}&app_version={2}&game_language={3}", LinkTo(page),
                   Platform::EscapeForUrl(player.DisplayName()), AppInfo::AppVersion(),
                   Data::CodeOf(_services.LocalData()->Language().Get()));
  Platform::Host::Current().OpenLink(link);
}

void HelpshiftBehaviour::didReceiveUnreadMessagesCount(const std::string& count) {
  GLog::Info("[helpshift] behaviour - unread messages count: " + count);
  const auto number = Base::ParseWhole<int32_t>(count);
  HelpshiftService* const service = FindService();
  if (number && service) service->SetUnreadMessagesCount(*number);
}

void HelpshiftBehaviour::helpshiftSessionEnded() {
  GLog::Info("[helpshift] behaviour - session ended");
  if (HelpshiftService* const service = FindService()) service->Refresh();
}

void HelpshiftBehaviour::OnApplicationFocus(bool hasFocus) {
  // Losing focus must leave the flag alone, so hasFocus is tested first. The exchange makes one
  // visit cause one request, however often the focus changes later.
  if (hasFocus && std::exchange(InstalledDesk().IsVisited, false)) helpshiftSessionEnded();
}

}  // namespace Brannick
