// Tests the reminders that the game schedules on the device.
#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <set>
#include <string>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/language_codes.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/progress.h"
#include "framework/services/device/notification_manager.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/ports/recording_services.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "tests/support/application/running_game.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick {
namespace {

using Ostrel::Vantic::Ports::OutsideServices;
using Ostrel::Vantic::Ports::RecordingNotifications;

// Returns the live list of the recording service, not a copy, so later changes show through the
// reference. The cast throws if a different notification service is installed.
const std::vector<Ostrel::Vantic::Ports::ScheduledNotification>& Reminders() {
  return dynamic_cast<const RecordingNotifications&>(*OutsideServices::Current().Notifications)
      .Scheduled;
}

TEST(NotificationsTest, AreUpdatedEvenIfThePlayerLeavesAtOnce) {
  // Each lambda has its own type. The plus sign turns them into plain function pointers of one
  // type, which the list needs.
  for (const auto leave : {+[](Platform::Application& device) { device.Quit(); },
                           +[](Platform::Application& device) { device.ReportPause(true); },
                           +[](Platform::Application& device) { device.ReportFocus(false); }}) {
    RunningGame game;
    ASSERT_TRUE(game.Start());
    game.Driver.Advance(3);
    // Keeps the number, not the list, because the list itself changes below.
    const size_t before = Reminders().size();
    game.Services()->NotificationManager()->CancelScheduledNotification("idle_rewards");
    leave(Platform::Application::Current());
    // Only one step follows, so the cancelled reminder must leave the device's list at once and
    // not with some later update.
    game.Driver.Step(1);
    EXPECT_EQ(Reminders().size(), before - 1);
  }
}

TEST(NotificationsTest, UseTheLanguageChosenLast) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  game.Driver.Advance(3);
  // Stores two missions. The first one in the list ends last.
  Data::DataRoot& data = *game.Services()->DataRoot();
  const std::string mission(Tables::PlayerMissionRef::TypeName);
  const int64_t now = game.Services()->ProjectedServerTime()->GetTimeSeconds();
  // Creates mission 991, which ends in 9 hours, and then mission 998, which ends in 2. The doubled
  // braces in the format stand for single ones.
  for (const int hours : {9, 2}) {
    data.Store(mission, WrittenBytes(mission, Base::Format("{{Id: {0}, MissionEndTs: {1}}}",
                                                           1000 - hours, now + hours * 3600)));
  }
  // Listeners are told only after both missions are stored, so they never see just one of them.
  data.NotifyDataUpdated({{mission, {}, false}});
  game.Driver.Advance(2);
  const auto home = std::ranges::find(
      Reminders(),
      game.Services()->Localization()->Translate("T_NOTIFICATION_MESSAGE_MISSION_REWARDS"),
      &Ostrel::Vantic::Ports::ScheduledNotification::Text);
  ASSERT_NE(home, Reminders().end());
  // Only a few seconds have passed since the missions were stored, so the one of 9 hours is still
  // more than 8 hours away. A reminder for the mission of 2 hours would fail here.
  EXPECT_GT(home->FireTime - Platform::Host::Current().Clock().Now(), std::chrono::hours(8));
  // The texts are copied, since the list is about to change. Equal texts would merge in the set,
  // so the comparison of sizes below also expects each reminder to have its own text.
  std::set<std::string> english;
  for (const auto& reminder : Reminders())
    english.insert(reminder.Text);
  ASSERT_FALSE(english.empty());
  game.Services()->LanguageManager()->SetLanguage(Data::LanguageOf("de"));
  // The first answer of the server after a minute schedules the reminders again.
  game.Driver.Advance(61);
  // Opening the mail box gives the client a reason to ask the server, now that the minute is over.
  game.Services()->PanelsManager()->Open(PanelType::MailBox);
  game.Driver.Advance(3);
  EXPECT_EQ(Reminders().size(), english.size());
  // Comparing each text finds even a single reminder that is left in the old language.
  for (const auto& reminder : Reminders())
    EXPECT_FALSE(english.contains(reminder.Text)) << reminder.Text;
}

}  // namespace
}  // namespace Brannick
