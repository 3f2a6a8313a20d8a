/*
 * Checks which quest banner is on screen as progress changes while the notification manager is
 * switched off and on. The fixture logs in and delivers three quest definitions, then progress is
 * stored for the player and announced with Notify. The test moves time forward through Driver and
 * reads the banner's text after each stage.
 */
#include "data/tables/player/progress.h"
#include "data/tables/static/quests.h"
#include "platform/scene/game_object.h"
#include "tests/support/app/screen_test.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"

namespace Brannick::Ui {
namespace {

class QuestBannersTest : public ScreenTest {
 protected:
  QuestBannersTest() {
    LogIn("{Id: 1, NoCampaign: 200}");
    Receive<Tables::StaticQuests>(R"({Collection: [
        {Id: 1, Type: Quest, Description: "Win battles", ProgressLimit: 4},
        {Id: 2, Type: DailyQuest, Description: "Send gifts", ProgressLimit: 9},
        {Id: 3, Type: Quest, Description: "Find gold", ProgressLimit: 9}]})");
  }
  // Gives all three quests the same progress. With limits of 4, 9 and 9, a value of 4 completes
  // quest 1 and leaves the other two under way.
  void SetProgress(int progress) {
    for (int id = 1; id <= 3; ++id) {
      Store<Tables::PlayerQuestRef>("{Id: " + std::to_string(id) +
                                    ", QuestId: " + std::to_string(id) +
                                    ", Progress: " + std::to_string(progress) + "}");
    }
    Notify();
  }
  // An empty result stands for a hidden banner.
  std::string Shown() {
    return Driver.IsSeen("Quests/Banner/Task") ? Driver.TextOf("Quests/Banner/Task") : "";
  }
};

TEST_F(QuestBannersTest, ShowDailyQuestsFirstAndOthersWhenCompleted) {
  auto& banners = *Screens().QuestProgressNotificationManager();
  banners.SetActive(false);
  // Both changes arrive while the manager is inactive, so their banners have to wait until it is
  // active again. The unfinished daily quest (4 of 9) then comes before the completed ordinary one
  // (4 of 4).
  SetProgress(2);
  SetProgress(4);
  Driver.Advance(1);
  EXPECT_EQ(Shown(), "");
  banners.SetActive(true);
  Driver.Advance(1);
  EXPECT_EQ(Shown(), "Send gifts");
  Driver.Picture("quest_banner.png");
  ASSERT_TRUE(Driver.RunUntil([&] { return Shown() == "Win battles"; }, 5));
  banners.SetActive(false);
  EXPECT_EQ(Shown(), "Win battles") << "a banner that is already visible stays until its end";
  Driver.Advance(5);
  EXPECT_EQ(Shown(), "");
  banners.SetActive(true);
  // Falling to 0 and rising to 4 again repeats a value whose banners have been shown.
  SetProgress(0);
  SetProgress(4);
  Driver.Advance(1);
  EXPECT_EQ(Shown(), "") << "progress that was already shown isn't shown again";
}

}  // namespace
}  // namespace Brannick::Ui
