/*
 * Plays the battle event screen against a scripted server: the score counts up, chests open at the
 * milestones on its way, the track moves on and the player climbs in the ranking. A typical test
 * sets the score twice, first to the value already shown and then to the new one, scripts the
 * answer to the claim, opens the event and runs the animation from popup to popup. The last two
 * tests open no screen; they check how the count is split into steps and in which row the player's
 * slot stands.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rankings.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/quests.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/milestones.h"
#include "platform/ui/rect_transform.h"
#include "screens/events/battle_event_ranking.h"
#include "screens/events/battle_event_score_animation.h"
#include "screens/events/battle_event_track.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/bars/progress_bar.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class BattleEventTest : public ScreenTest {
 protected:
  BattleEventTest() {
    Server.On("api/offers/getoffers");
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticItems>();
    // The chests stand at 10, 30, 60 and 90 points. The amounts 111, 222 and 333 differ so that
    // the text of a rewards popup tells which chest it came from; the fourth milestone gives a
    // hero and is the main prize.
    Receive<Tables::StaticMilestones>(R"({Collection: [
        {Id: 1, No: 1, Type: Event, RequiredPoints: 10, RewardItems: [{ItemId: 2, Amount: 111}]},
        {Id: 2, No: 2, Type: Event, RequiredPoints: 30, RewardItems: [{ItemId: 2, Amount: 222}]},
        {Id: 3, No: 3, Type: Event, RequiredPoints: 60, RewardItems: [{ItemId: 2, Amount: 333}]},
        {Id: 4, No: 4, Type: Event, RequiredPoints: 90, RewardHero: 103}]})");
    // The ranking threshold equals the points of the second milestone, so a count that passes 30
    // opens a chest and the ranking at the same stop.
    Receive<Tables::StaticEvents>(R"({Collection: [{Id: 7, Type: Fight, EndTs: 4102444800,
        EnergyItemId: 21, ScoreItemId: 22, RankingThreshold: 30, Milestones: [1, 2, 3, 4]}]})");
    LogIn("{Id: 3}");
    Server.On("api/rankings/get");
  }

  // Reading the progress right after the change makes it take notice of each value in turn. That
  // is why SetScore(5) followed by SetScore(35) leaves 5 as the score shown so far and 35 as the
  // one to count up to.
  void SetScore(int score) {
    Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, Score: " + std::to_string(score) + "}");
    EXPECT_TRUE(DataRoot.EventsProgressCache().GetEventProgress(7))
        << "in the game, some screen always reads the progress";
  }
  // Sets the server's answer to claims. Each bit of `bits` marks a milestone as claimed.
  void Claims(int bits) {
    // The lowest bit belongs to the first milestone, so 3 stands for the first two chests and
    // 0b1111 for all four. The answer holds the whole state after the claim, not just the chests
    // that were added.
    Server.On("api/items/collectmilestone",
              {AnsweringCommunicator::Written<Tables::PlayerMilestoneRef>(
                  "{Id: 1, Type: Event, TakenBits: " + std::to_string(bits) + "}")});
  }
  void OpenEvent() {
    Open({PanelType::BattleEventPanel, EventConfig{DataRoot.EventsCache().GetEvent(7)}});
  }
  // Collects the rewards of one chest after the other, and returns the texts of their popups.
  std::vector<std::string> TakeRewards() {
    std::vector<std::string> rewards;
    const auto isAsked = [this] { return Screens().IsVisible(PanelType::RewardsPopup); };
    // The loop ends when no further popup comes within the limit, so an empty result means that no
    // chest opened in that time.
    while (Driver.RunUntil(isAsked, 8)) {
      // The popup counts as visible while it is still appearing; its text is read and its button
      // tapped once it has settled.
      EXPECT_TRUE(Driver.RunUntilIdle());
      rewards.push_back(Driver.TextOf("RewardsPopup"));
      EXPECT_TRUE(Driver.Tap("Collect"));
      // Without this wait the loop would find the same popup again and count its chest twice.
      EXPECT_TRUE(Driver.RunUntil([&] { return !isAsked(); }));
    }
    return rewards;
  }
};

TEST_F(BattleEventTest, TheScoreCountsUpAndOpensChestsOnTheWay) {
  SetScore(5);
  SetScore(35);
  // On the way from 5 to 35 the score passes 10 and 30, hence the two lowest bits.
  Claims(3);
  OpenEvent();
  Server.AnswerAll();  // the answer comes before the score has moved
  EXPECT_EQ(Driver.TextOf("Score/Numbers/Text"), "5");
  const auto& score = *Driver.Find("Score")->Get<BattleEventScoreAnimation>();
  EXPECT_TRUE(Driver.RunUntil([&] { return score.IsAnimating(); }));
  EXPECT_THAT(Audio.Take(), testing::Contains(HasSubstr("event_opened")));
  EXPECT_FALSE(Driver.Tap("Close")) << "the panel stays open until the chests' rewards are shown";
  // The order matters as well as the number: the chest at 10 points has to come before the one at
  // 30.
  EXPECT_THAT(TakeRewards(), ElementsAre(HasSubstr("111"), HasSubstr("222")));
  EXPECT_EQ(Driver.TextOf("Score/Numbers/Text"), "35");
  EXPECT_TRUE(Driver.IsSeen("Ranking/Open"));
  EXPECT_THAT(Driver.TextOf("Score/Milestones"), HasSubstr("60"));
  EXPECT_FALSE(score.IsAnimating());
  Driver.Picture("battle_event_counted.png");

  // The score hasn't changed since the last opening, so there is nothing left to count.
  OpenEvent();
  EXPECT_THAT(TakeRewards(), IsEmpty()) << "each chest opens once";
}

// The player closes the screen before its animation. The animation must be shown the next time,
// even if the server's settings keep the closed screen in memory.
TEST_F(BattleEventTest, AMissedScoreAnimationIsShownTheNextTime) {
  Receive<Tables::GameSettings>(
      "{EventsEnabled: 1, PanelSwitchingMethod: 1, "
      "PreserveScreensAndroidHd: \"BattleEventPanel\"}");
  SetScore(5);
  SetScore(15);
  Claims(0b1);
  OpenEvent();
  Server.AnswerAll();
  // The tap comes before the count has begun. Once the score is moving, the close button no longer
  // reacts, as the test above shows.
  ASSERT_TRUE(Driver.Tap("BattleEventPanel/Close"));
  // The closed screen must not go on with its animation, even if it stays in memory.
  EXPECT_THAT(TakeRewards(), IsEmpty());
  OpenEvent();
  // From 5 to 15 the score passes just the milestone at 10, so exactly one chest was still owed to
  // the player.
  EXPECT_THAT(TakeRewards(), testing::SizeIs(1));
}

TEST_F(BattleEventTest, TheTrackMovesOnWhenTheBarReachesItsEnd) {
  Receive<Tables::StaticMilestones>(R"({Collection: [
      {Id: 1, No: 1, Type: Event, RequiredPoints: 40, RewardItems: [{ItemId: 2, Amount: 1}]},
      {Id: 2, No: 2, Type: Event, RequiredPoints: 90, RewardItems: [{ItemId: 2, Amount: 2}]},
      {Id: 3, No: 3, Type: Event, RequiredPoints: 150, RewardItems: [{ItemId: 2, Amount: 3}]},
      {Id: 4, No: 4, Type: Event, RequiredPoints: 260, RewardHero: 103}]})");
  // The threshold is again that of the second chest, so the loop below sees the ranking closed at
  // the first chest and open at the second.
  Receive<Tables::StaticEvents>(R"({Collection: [{Id: 7, Type: Fight, EndTs: 4102444800,
      EnergyItemId: 21, ScoreItemId: 22, RankingThreshold: 90, Milestones: [1, 2, 3, 4]}]})");
  SetScore(30);
  SetScore(160);
  Claims(0b111);
  OpenEvent();
  Server.AnswerAll();
  const auto shown = [this] {
    const auto* const bar = Driver.Find("Score/Milestones")->GetInChildren<DynamicProgressBar>();
    return bar->Value();
  };
  // At first the bar runs from 0 to 150, the third milestone, so 40 points fill 40/150 = 4/15 of
  // it. After the first chest it starts at 40, which makes (90 - 40) / (150 - 40) = 5/11 at the
  // second chest and a full bar at the third.
  for (const float atChest : {4 / 15.0F, 5 / 11.0F, 1.0F}) {
    ASSERT_TRUE(Driver.RunUntil([&] { return Screens().IsVisible(PanelType::RewardsPopup); }, 8));
    EXPECT_FLOAT_EQ(shown(), atChest);
    // true from the second chest on, which unlocks the ranking
    const bool isUnlocked = atChest > 0.4F;
    EXPECT_EQ(Driver.IsSeen("Ranking/Open"), isUnlocked);
    EXPECT_EQ(Driver.IsSeen("Track/Cover"), !isUnlocked);
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Driver.Tap("Collect"));
    // Gives the collected popup time to go, so that the next round waits for the next chest and
    // doesn't find this popup again.
    Driver.Advance(0.2);
  }
  EXPECT_TRUE(Driver.RunUntilIdle());
  // With the third chest collected, the bar runs from 150 to 260. The final score of 160 fills
  // (160 - 150) / 110 = 1/11 of it.
  EXPECT_FLOAT_EQ(shown(), 1 / 11.0F);
}

TEST_F(BattleEventTest, TheNextChestSlidesOnFromItsOldPosition) {
  SetScore(5);
  SetScore(15);
  Claims(0b1);
  OpenEvent();
  Server.AnswerAll();
  const auto& track = *Driver.Find("Score/Milestones")->Get<BattleEventMilestones>();
  // Index 1 is the milestone at 30 points, the next one after the chest that opens between 5 and
  // 15.
  const auto next = DataRoot.QuestMilestones().GetMilestones(Tables::MilestoneType::Event)[1];
  const auto place = [&] {
    return track.Find(*next)->Transform().AsRectangle()->AnchoredPosition().X;
  };
  const float before = place();
  ASSERT_TRUE(Driver.RunUntil([&] { return Screens().IsVisible(PanelType::RewardsPopup); }, 8));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("Collect"));
  ASSERT_TRUE(Driver.RunUntil([&] { return track.IsAnimating(); }));
  // When the track starts to move, the chest must leave from where it stood. If it were placed
  // anew and slid in from the right, its X would first jump above the old value.
  EXPECT_LE(place(), before);
}

TEST_F(BattleEventTest, TheMainPrizeOpensLast) {
  SetScore(5);
  // 95 points pass all four milestones in one count, so four popups follow each other and the hero
  // comes last.
  SetScore(95);
  Claims(0b1111);
  OpenEvent();
  Server.AnswerAll();
  EXPECT_THAT(TakeRewards(), testing::SizeIs(4));
  EXPECT_EQ(Driver.TextOf("Score/Numbers/Text"), "95");
  EXPECT_FALSE(Driver.Find("Score")->Get<BattleEventScoreAnimation>()->IsAnimating());
  EXPECT_TRUE(Driver.Find("MainPrize")->Get<EventMilestoneGridItem>()->Milestone()->IsCollected());
  EXPECT_TRUE(Driver.IsSeen("WayDone")) << "the bar is full";
  Driver.Picture("battle_event_done.png");
  OpenEvent();
  EXPECT_THAT(TakeRewards(), IsEmpty());
}

TEST_F(BattleEventTest, ThePlayerSeesHisPlaceChange) {
  // Builds a ladder of twelve players with 500 - i points at place i, and puts the player with id
  // 3 at the given rank. Rank 9 thus has 491 points and rank 1 has 499; rank 0 matches no place,
  // which gives a ladder without the player.
  const auto ladder = [](int rank) {
    std::string players;
    for (int i = 1; i <= 12; ++i) {
      players += i == rank
                     ? "{PlayerId: 3, Score: " + std::to_string(500 - i) + ", PlayerName: \"Me\"},"
                     : "{PlayerId: " + std::to_string(100 + i) +
                           ", Score: " + std::to_string(500 - i) + ", PlayerName: \"Rival\"},";
    }
    return "{Type: Event, EventId: 7, Ladder: [" + players + "]}";
  };
  const auto rows = [this] {
    std::vector<std::string> shown;
    for (const char* const row : {"Four/FirstPlace", "Four/PlayerSlot"})
      shown.push_back(Driver.TextOf(row));
    return shown;
  };
  SetScore(35);
  // The chests at 10 and 30 are already taken, so the count from 35 to 40 opens none and the climb
  // isn't interrupted by a popup.
  Receive<Tables::PlayerMilestoneRef>("{Id: 1, Type: Event, TakenBits: 3}");
  // This ladder is the place the player knows, 9. The server's answer below puts him at 1, and the
  // difference is the climb to be shown.
  Receive<Tables::RankingLadder>(ladder(9));
  SetScore(40);
  const auto progress = DataRoot.EventsProgressCache().GetEventProgress(7);
  // No battle runs in this test, so the flag that asks for the climb is set by hand.
  progress->ShowRankingAnimation = true;
  Server.On("api/rankings/get", {AnsweringCommunicator::Written<Tables::RankingLadder>(ladder(1))});
  OpenEvent();
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("Four/PlayerSlot"); }));
  EXPECT_THAT(rows(), ElementsAre(HasSubstr("1 Rival"), HasSubstr("9 Me")));
  // The new ladder has arrived by now, with 499 points for the player. The slot still has to show
  // the 491 points that belong to place 9.
  EXPECT_THAT(rows().back(), HasSubstr("491"))
      << "the player must not have more points than the player above him";
  const auto& score = *Driver.Find("Score")->Get<BattleEventScoreAnimation>();
  ASSERT_TRUE(Driver.RunUntil([&] { return score.IsAnimating(); }, 5));
  // The climb waits for the score: as long as the count from 35 to 40 runs, both rows keep their
  // old places.
  EXPECT_THAT(rows(), ElementsAre(HasSubstr("1 Rival"), HasSubstr("9 Me")));
  ASSERT_TRUE(Driver.RunUntil([&] { return !score.IsAnimating(); }, 5));
  // Stops in the middle of the climb, so the picture shows the slot on its way.
  Driver.Advance(1.6);
  Driver.Picture("battle_event_climbing.png");
  EXPECT_TRUE(Driver.RunUntilIdle());
  // The rival who led the ladder is pushed down to place 2 when the player reaches the top.
  EXPECT_THAT(rows(), ElementsAre(HasSubstr("2 Rival"), HasSubstr("1 Me")));
  EXPECT_THAT(rows().back(), HasSubstr("499"));
  Driver.Picture("battle_event_first.png");
  progress->ShowRankingAnimation = true;  // a battle sets this when it starts
  OpenEvent();
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("Four/PlayerSlot"); }));
  EXPECT_THAT(rows().back(), HasSubstr("1 Me")) << "the climb was already shown";
  EXPECT_TRUE(Driver.RunUntilIdle());

  EXPECT_TRUE(Driver.Tap("Ranking/Open"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("battle_event_ranking.png");
  // This matches the two bits set in TakenBits 3 and the fixture's four milestones.
  EXPECT_THAT(Driver.TextOf("BattleEventRankingPopup"), HasSubstr("2 / 4"));
  Driver.PressBack();

  progress->ShowRankingAnimation = true;
  // Puts the last shown place back to 8, so there is a climb again although the ladder is the
  // same.
  progress->SetLastPlayerRankingPosition(8);
  OpenEvent();
  Server.AnswerAll();
  // Stops halfway up, so the ranking popup is opened while the climb is still running. Its new
  // ladder no longer contains the player, and the slot must vanish in spite of the unfinished
  // climb.
  ASSERT_TRUE(Driver.RunUntil([&] { return rows().back().starts_with("5 Me"); }));
  Server.On("api/rankings/get", {AnsweringCommunicator::Written<Tables::RankingLadder>(ladder(0))});
  EXPECT_TRUE(Driver.Tap("Ranking/Open"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.PressBack();
  EXPECT_FALSE(Driver.IsSeen("Four/PlayerSlot/Score")) << "the player is no longer in the ranking";
}

TEST_F(BattleEventTest, TheCountPausesAtChestsAndTheRanking) {
  const auto& milestones = DataRoot.QuestMilestones().GetMilestones(Tables::MilestoneType::Event);
  struct Case {
    uint64_t Shown, Score;
    uint32_t Threshold;
    std::vector<std::string> Steps;
  };
  // In the third case the ranking opens at 20, between two chests. In the fourth the threshold and
  // the main prize share the 90 points and make one stop. The last case starts at 90, and stops
  // that were reached before don't come again.
  for (const Case& each : {Case{5, 5, 30, {}}, Case{5, 8, 30, {"8"}},
                           Case{5, 35, 20, {"10 chest", "20 ranking", "30 chest", "35"}},
                           Case{25, 95, 90, {"30 chest", "60 chest", "90 ranking chest", "95"}},
                           Case{90, 99, 30, {"99"}}}) {
    std::vector<std::string> steps;
    uint64_t shown = each.Shown;
    // Each call returns the next stop after the shown score, and nothing once the final score is
    // reached. Feeding every stop back in as the shown score walks the whole count, as the
    // animation would.
    while (const auto step = BattleEventScoreAnimation::GetAnimationConfig(
               shown, each.Score, each.Threshold, milestones)) {
      steps.push_back(std::to_string(step->Required) + (step->UnlocksRanking ? " ranking" : "") +
                      (step->Milestone ? " chest" : ""));
      // A step that doesn't raise the score would keep this loop running forever.
      ASSERT_GT(step->Required, shown);
      shown = step->Required;
    }
    EXPECT_EQ(steps, each.Steps) << each.Shown << " to " << each.Score;
  }
}

TEST(BattleEventRanking, ThePlayerStandsBetweenHisNeighbours) {
  struct Case {
    float Place;
    int32_t Players;
    float Row;
  };
  // Places count from 0, and the preview has the rows 0 to 3. The first three places have rows of
  // their own, the places in the middle share row 2, and the last of ten stands in row 3. A place
  // between two others gives a row between: 8.5 lies halfway from place 8 in row 2 to place 9 in
  // row 3, hence 2.5.
  for (const Case& each : {Case{0, 10, 0}, Case{1, 10, 1}, Case{2, 10, 2}, Case{5, 10, 2},
                           Case{9, 10, 3}, Case{2, 3, 2}, Case{0, 1, 0}, Case{8.5F, 10, 2.5F}})
    EXPECT_EQ(BattleEventRankingPreviewAnimation::RowOfPlayer(each.Place, each.Players), each.Row)
        << each.Place << " of " << each.Players;
}

}  // namespace
}  // namespace Brannick::Ui
