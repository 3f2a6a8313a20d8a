/*
 * Drives the quests screen by taps on its tabs and slots, and checks the texts, the server
 * requests and the visible panels that follow. The fixture stores one player quest for each static
 * quest, logs in and opens the panel, so a test begins with a filled screen. To claim something, a
 * test sets the server's answer, taps, calls AnswerAll() and lets the driver run until idle before
 * it reads the result.
 */
#include <gmock/gmock.h>

#include <map>

#include "app/contract/panel_type.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/quests.h"
#include "model/quests/quests.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::Ui {
namespace {

class QuestsPanelTest : public ScreenTest {
 protected:
  QuestsPanelTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticQuests>();
    ReceiveSample<Tables::StaticMilestones>();
    int id = 0;
    std::map<Tables::QuestType, int> places;  // the last position in each type's list
    for (const auto& quest : Sample<Tables::StaticQuests>().Collection()) {
      const int position = ++places[quest.Type()];
      // Positions count from 1 within each type, so each list of four or more quests has a
      // finished one. For example, positions 1 to 3 are half done, 4 is finished but not
      // collected, and 8 is finished and collected.
      const bool isDone = position % 4 == 0;
      Store<Tables::PlayerQuestRef>(Base::Format(
          "{{Id: {0}, QuestId: {1}, Progress: {2}, IsFinished: {3}, IsCollected: {4}}}", ++id,
          quest.Id(), isDone ? quest.ProgressLimit() : quest.ProgressLimit() / 2,
          isDone ? "true" : "false", position % 8 == 0 ? "true" : "false"));
    }
    for (const auto& item : Sample<Tables::StaticItems>().Collection()) {
      if (item.Type() == Tables::ItemType::QuestDailyPoints) _points = item.Id();
    }
    // The points have row Id 1. Later rows from PointsItem() carry the same Id, so they change
    // this amount instead of adding a second item.
    Store<Tables::PlayerItemRef>(PointsItem(45));
    Notify();
    const auto now = static_cast<int64_t>(Services.ProjectedServerTime()->Now());
    LogIn(Base::Format("{{Id: 1, NextDailyJobsTs: {0}, NextWeeklyJobsTs: {1}}}", now + 50'000,
                       now + 250'000));
    Open(PanelType::Quests);
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
  std::string PointsItem(int amount) const {
    return Base::Format("{{Id: 1, ItemTpl: {0}, Amount: {1}}}", _points, amount);
  }

  // Takes the head of the model's list without looking at its state, so it relies on a claimable
  // quest being sorted first and on the list not being empty.
  Model::PlayerQuests::Card Finished(Tables::QuestType type) {
    return DataRoot.PlayerQuests().GetQuests(type).front();
  }

  uint16_t _points = 0;
};

TEST_F(QuestsPanelTest, ThePointsOfAQuestUnlockTheNextReward) {
  Driver.Picture("quests_main.png");
  EXPECT_TRUE(Driver.Tap("Tabs/Daily"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("quests_daily.png");
  EXPECT_EQ(Driver.TextOf("Daily/Points/Amount"), "45");
  const auto done = Finished(Tables::QuestType::DailyQuest);
  // Id is the player's row, counted up in the constructor, while QuestId names the static quest.
  // The answer needs both, and the request below carries the QuestId.
  Server.On("api/quests/collect",
            {AnsweringCommunicator::Written<Tables::PlayerItemRef>(PointsItem(95)),
             AnsweringCommunicator::Written<Tables::PlayerQuestRef>(
                 Base::Format("{{Id: {0}, QuestId: {1}, Progress: 3, IsFinished: true, "
                              "IsCollected: true}}",
                              done->Quest->Data().Id(), done->QuestId))});
  EXPECT_TRUE(Driver.Tap("PointsQuestSlotBehaviour[0]/Claim"));
  Server.AnswerAll();
  Driver.Step();
  EXPECT_EQ(Driver.TextOf("Daily/Points/Amount"), "45") << "the points are still flying";
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf("Daily/Points/Amount"), "95");
  EXPECT_THAT(Server.TakeRequests(),
              testing::ElementsAre(Base::Format("api/quests/collect quest_id={0}", done->QuestId)));

  Server.On("api/items/collectmilestone", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  // Slots count from 0 but the server's numbers from 1, so slot 1 is requested as nos=2.
  EXPECT_TRUE(Driver.Tap("Daily/Track/QuestMilestoneGridCollectionSlot[1]/Claim"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Server.TakeRequests(),
              testing::ElementsAre("api/items/collectmilestone type=DailyQuest&nos=2"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
}

TEST_F(QuestsPanelTest, ARefusedClaimCanBeTriedAgain) {
  Server.Refuse("api/quests/collect");
  // The second pass shows that a refusal leaves the button usable, with one request per tap.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(Driver.Tap("QuestSlotBehaviour[0]/Claim"));
    Server.AnswerAll();
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_EQ(Server.TakeRequests().size(), 1U);
  }
  // This claim is still unanswered when the panel closes, so its refusal arrives after the player
  // has left the screen.
  EXPECT_TRUE(Driver.Tap("QuestSlotBehaviour[0]/Claim"));
  EXPECT_TRUE(Driver.Tap("QuestsPanel/Back"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::Quests));
  Server.AnswerAll();
}

// At midnight, the points start again at 0, even while the screen is open.
TEST_F(QuestsPanelTest, PointsFollowTheServer) {
  EXPECT_TRUE(Driver.Tap("Tabs/Daily"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Receive<Tables::PlayerItemRef>(PointsItem(0));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf("Daily/Points/Amount"), "0");
}

TEST_F(QuestsPanelTest, AQuestShowsItsGoalAndProgress) {
  // Neither quest has a progress limit, which must still give 0%. Numbers are shortened only when
  // written without a separator: 25000 becomes 25k, but 25,000 stays.
  Receive<Tables::StaticQuests>(
      R"({Collection: [{Id: 1, Type: Quest, Description: "Deal 25,000 damage"},
                       {Id: 2, Type: Quest, Description: "Win 25000 gold"}]})");
  for (const int id : {1, 2})
    Receive<Tables::PlayerQuestRef>(Base::Format("{{Id: {0}, QuestId: {0}, Progress: 0}}", id));
  EXPECT_TRUE(Driver.RunUntilIdle());
  const std::string quests = Driver.TextOf("Main/Quests");
  EXPECT_THAT(quests, testing::HasSubstr("Deal 25,000 damage"));
  EXPECT_THAT(quests, testing::HasSubstr("Win 25k gold"));
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("Progress (0%)"))
      << "a quest without a limit shows its progress, too";
}

TEST_F(QuestsPanelTest, AQuestOpensTheScreenWhereItIsDone) {
  EXPECT_TRUE(Driver.Tap("Tabs/Weekly"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("quests_weekly.png");
  // The test checks that the quests screen gives way, not which screen replaces it.
  EXPECT_TRUE(Driver.Tap("Weekly/PointsQuestSlotBehaviour[1]/Go"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::Quests));
}

}  // namespace
}  // namespace Brannick::Ui
