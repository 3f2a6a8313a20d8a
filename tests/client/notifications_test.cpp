// Reminders and messages on the device, as the player wants them.
#include <gmock/gmock.h>

#include <set>
#include <string>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "data/root/language_codes.h"
#include "framework/services/device/notification_manager.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/ports/recording_services.h"
#include "model/texts/language_manager.h"
#include "platform/device/application.h"
#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

using Ostrel::Vantic::Ports::OutsideServices;
using Ostrel::Vantic::Ports::RecordingNotifications;

const std::vector<Ostrel::Vantic::Ports::ScheduledNotification>& Reminders() {
  return dynamic_cast<const RecordingNotifications&>(*OutsideServices::Current().Notifications)
      .Scheduled;
}

TEST(NotificationsTest, ComeAlsoWhenThePlayerLeavesAtOnce) {
  for (const auto leave : {+[](Platform::Application& device) { device.Quit(); },
                           +[](Platform::Application& device) { device.ReportPause(true); },
                           +[](Platform::Application& device) { device.ReportFocus(false); }}) {
    RunningGame game;
    ASSERT_TRUE(game.Start());
    game.Driver.Advance(3);
    const size_t before = Reminders().size();
    game.Services()->NotificationManager()->CancelScheduledNotification("idle_rewards");
    leave(Platform::Application::Current());
    game.Driver.Step(1);
    EXPECT_EQ(Reminders().size(), before - 1);
  }
}

TEST(NotificationsTest, SpeakTheLanguageChosenLast) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  game.Driver.Advance(3);
  std::set<std::string> english;
  for (const auto& reminder : Reminders())
    english.insert(reminder.Text);
  ASSERT_FALSE(english.empty());
  game.Services()->LanguageManager()->SetLanguage(Data::LanguageOf("de"));
  // They are set up anew with the first answer of the server a minute later.
  game.Driver.Advance(61);
  game.Services()->PanelsManager()->Open(PanelType::MailBox);
  game.Driver.Advance(3);
  EXPECT_EQ(Reminders().size(), english.size());
  for (const auto& reminder : Reminders())
    EXPECT_FALSE(english.contains(reminder.Text)) << reminder.Text;
}

}  // namespace
}  // namespace Brannick
