// Commands for purchases, accounts, notifications, items, and drafts of the game's data.
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/drafts.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/server_state.h"
#include "development/console_commands.h"
#include "development/data_drafts_popup.h"
#include "development/developer_tools.h"
#include "development/player_accounts_popup.h"
#include "framework/services/device/notification_manager.h"
#include "framework/services/device/social_login_manager.h"
#include "model/items/item_template.h"
#include "net/requests/diagnostic_requests.h"
#include "services/notifications/gameplay_notifications.h"
#include "services/social/social_manager.h"
#include "services/store/brannick_store.h"

namespace Brannick::Development {
namespace {

using Notifications::Gameplay::DailyRewardsClaimNotification;
using Notifications::Gameplay::IdleRewardsNotification;
using Services = ServiceLocator;
using Flag = std::optional<bool>;

const CommandGroup StoreCommands(
    "store.",
    {
        {"init", [](Services& services) { services.Store()->Initialize(); }},
        {"buy", [](Services& services, std::string product,
                   uint32_t subId) { services.Store()->Buy(product, subId); }},
        {"test_buy",
         [](Services& services) {
           const auto& products = services.Store()->Products();
           if (!products.empty()) services.Store()->Buy(products.front().ID, 0);
         }},
        {"confirm_all", [](Services& services) { services.Store()->ConfirmAllTransactions(); }},
        {"test_validate",
         [](Services& services, bool isSending) {
           services.Store()->SetSendVerificationRequest(isSending);
         }},
        {"fake",
         [](Services& services, Flag value) {
           if (value) services.Store()->SetUseFakeBuy(*value);
           return services.Store()->UseFakeBuy();
         }},
    });

const CommandGroup SocialCommands(
    "social.",
    {
        {"login", [](Services& services) { services.SocialManager()->Login()->ForceLogin(); }},
        {"logout", [](Services& services) { services.SocialManager()->Login()->TryLogOut(); }},
        {"clear_asked",
         [](Services& services) { services.LocalData()->SocialLoginIdsAsked().Set({}); }},
    });

const CommandGroup NotificationCommands(
    "notif.",
    {
        {"token",
         [](Services& services) {
           return services.NotificationManager()->DeviceNotificationToken();
         }},
        {"idle_sec",
         [](Services& services, int64_t seconds) {
           IdleRewardsNotification::NotificationDelaySeconds = seconds;
           services.NotificationManager()->Reschedule(IdleRewardsNotification::TAG);
         }},
        {"daily_sec",
         [](Services& services, int64_t seconds) {
           DailyRewardsClaimNotification::NotificationDelaySeconds = seconds;
           services.NotificationManager()->Reschedule(DailyRewardsClaimNotification::TAG);
         }},
        {"test",
         [](Services& services, std::string title, std::string message, int64_t delay,
            int32_t badge) {
           services.NotificationManager()->ScheduleTestNotification(
               {.Title = title, .Message = message, .DelaySeconds = delay, .BadgeNumber = badge});
         }},
    });

std::string ListDrafts() {
  const StaticDataDrafts* const drafts = DeveloperTools::Drafts();
  if (!drafts || !drafts->Names()) return "The server hasn't sent its drafts yet";
  std::string text = "DATA DRAFTS:\n";
  auto subscribed = drafts->Subscribed();
  for (const std::string& name : *drafts->Names())
    text += name + (subscribed.erase(name) != 0 ? " -> SUBSCRIBED\n" : "\n");
  for (const std::string& name : subscribed)
    text += name + " -> !!! server is missing this draft !!!)\n";
  return text;
}

const CommandGroup DataDraftsCommands(
    "drafts.",
    {
        {"show",
         [] {
           if (DataDraftsPopup::Current()) DataDraftsPopup::Current()->Show();
         }},
        {"list", ListDrafts},
        {"add",
         [](std::string name) {
           return DeveloperTools::Drafts() && DeveloperTools::Drafts()->Subscribe(name);
         }},
        {"remove",
         [](std::string name) {
           return DeveloperTools::Drafts() && DeveloperTools::Drafts()->Unsubscribe(name);
         }},
        {"from-branch",
         [](std::string branch) { return std::string(Data::GetDraftNameFromBranch(branch)); }},
    });

const CommandGroup AccountCommands("account.", {
                                                   {"show",
                                                    [] {
                                                      if (PlayerAccountsPopup::Current())
                                                        PlayerAccountsPopup::Current()->Show();
                                                    }},
                                               });

// Returns the items whose names contain the text.
std::vector<std::pair<uint64_t, std::string>> FindItems(const Services& services,
                                                        std::string_view fragment) {
  std::vector<std::pair<uint64_t, std::string>> found;
  for (const auto& [id, item] : services.DataRoot()->ItemsTemplates().Data()) {
    const std::string name = item->Name();
    if (Base::ToLower(name).find(Base::ToLower(fragment)) != std::string::npos) {
      found.emplace_back(id, name);
    }
  }
  return found;
}

std::string ListItems(const Services& services, std::string fragment) {
  const auto found = FindItems(services, fragment);
  std::string text = Base::Format("Found {0} items matching name: '{1}'", found.size(), fragment);
  for (const auto& [id, name] : found)
    text += Base::Format("\n[{0}] {1}", id, name);
  return text;
}

std::string AddItem(Services& services, std::string name, int64_t amount) {
  const auto add = [&](uint64_t id) {
    DeveloperTools::AskServer(services, Base::Format("additem {0} {1}", id, amount));
  };
  if (const auto id = Base::ParseWhole<uint64_t>(name)) {
    add(*id);
    return "Using name as template id: '" + name + "'. Adding...";
  }
  const auto found = FindItems(services, name);
  if (found.size() != 1) return ListItems(services, name);
  add(found.front().first);
  return "Found exactly 1 item matching name '" + name + "'. Adding...";
}

const CommandGroup ServerHelperCommands(".helper.",
                                        {
                                            {"additem", AddItem},
                                            {"i", AddItem},
                                            {"finditem",
                                             [](Services& services, std::string fragment) {
                                               return ListItems(services, fragment);
                                             }},
                                        });

}  // namespace
}  // namespace Brannick::Development
