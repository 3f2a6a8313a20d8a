/*
 * Drives the event screens that show their milestones as cards, for collecting heroes and for
 * summoning. Opening a screen claims the milestones that are already reached; the answer brings
 * the rewards popup, and once the last milestone of a summon event is claimed, a reset starts a
 * new round. The tests script both answers, open the event, let the server answer and compare the
 * cards with the requests sent. The order of these steps matters, as the cards are partly checked
 * before the answer arrives.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/quests.h"
#include "model/events/events.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Events whose milestones are cards. Event 7 counts heroes, event 8 counts summons.
class MilestoneEventsTest : public ScreenTest {
 protected:
  MilestoneEventsTest() {
    Server.On("api/offers/getoffers");
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticItems>();
    // Both kinds of event share these milestones. The summon event counts up to RequiredPoints,
    // while the hero event takes its goals from CollectHeroAmount.
    Receive<Tables::StaticMilestones>(R"({Collection: [
        {Id: 1, No: 1, Type: Event, RequiredPoints: 1, RewardItems: [{ItemId: 2, Amount: 111}]},
        {Id: 2, No: 2, Type: Event, RequiredPoints: 10, RewardItems: [{ItemId: 2, Amount: 222}]},
        {Id: 3, No: 3, Type: Event, RequiredPoints: 30, RewardItems: [{ItemId: 2, Amount: 333}]}]})");
    // The three CollectHero lists run parallel to the milestones: the first asks for 2 green
    // heroes, the second for 5 red ones and the third for 0 blue ones. Event 9 has no end time and
    // therefore counts as ended.
    Receive<Tables::StaticEvents>(R"({Collection: [
        {Id: 7, Type: CollectHero, EndTs: 4102444800, Milestones: [1, 2, 3],
         CollectHeroAmount: [2, 5, 0], CollectHeroStars: [2, 3, 4],
         CollectHeroColor: [Green, Red, Blue]},
        {Id: 8, Type: Summon, EndTs: 4102444800, Milestones: [1, 2, 3], MilestoneResetTimes: 1},
        {Id: 9, Type: CollectHero, Milestones: [1]}]})");
    LogIn("{Id: 3}");
  }

  void OpenEvent(PanelType screen, uint64_t id) {
    Open({screen, EventConfig{DataRoot.EventsCache().GetEvent(id)}});
    // Only a few steps, so that a test can look at the cards while their animation or a request is
    // still running.
    Driver.Step(3);
  }
  // The lowest bit is the first milestone, so 0b110 means that the second and third are claimed.
  static AnsweringCommunicator::Table Taken(int bits) {
    return AnsweringCommunicator::Written<Tables::PlayerMilestoneRef>(
        "{Id: 1, Type: Event, TakenBits: " + std::to_string(bits) + "}");
  }
  static AnsweringCommunicator::Table Won() {
    return AnsweringCommunicator::Written<Tables::Rewards>("{}");
  }
  void Collect() {
    ASSERT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Driver.Tap("Collect"));
    // The screen goes on only after the popup has closed, for example with the reset of a finished
    // round.
    EXPECT_TRUE(Driver.RunUntil([this] { return !Screens().IsVisible(PanelType::RewardsPopup); }));
  }
};

TEST_F(MilestoneEventsTest, ReachedMilestonesAreClaimedAtOnce) {
  Receive<Tables::GameSettings>("{EventsEnabled: 1, PanelSwitchingMethod: 1}");
  // Compared with the goals 2, 5 and 0, the scores 1, 7 and 2 miss the first milestone and reach
  // the other two. That gives the numbers 2 and 3 in the request and the bits 0b110 in its answer.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, CollectHeroScores: [1, 7, 2]}");
  Server.On("api/items/collectmilestone", {Taken(0b110), Won()});
  OpenEvent(PanelType::CollectHeroesEventPanel, 7);
  EXPECT_THAT(Driver.TextOf("MainPrize"), HasSubstr("1 / 2"));
  // A score above its goal is shown as the goal: 7 heroes of 5 read 5 / 5, and 2 of 0 read 0 / 0.
  EXPECT_THAT(Driver.ListOf("Grid/Content"),
              ElementsAre(AllOf(HasSubstr("red"), HasSubstr("5 / 5")), HasSubstr("0 / 0")));
  Server.AnswerAll();
  // Both milestones go out in one request, which is answered with one rewards popup.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("nos=2,3"), "api/offers/getoffers"));
  Collect();
  OpenEvent(PanelType::CollectHeroesEventPanel, 7);
  // The claimed milestones are known by now and the first is still unreached, so opening the event
  // again must send nothing.
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());

  OpenEvent(PanelType::CollectHeroesEventPanel, 9);
  EXPECT_THAT(Driver.Dump(), HasSubstr("This event has ended"));
}

TEST_F(MilestoneEventsTest, FourButtonsLeadToNewHeroes) {
  for (const auto& [button, screen] : std::vector<std::pair<std::string, PanelType>>{
           {"GoToSummon", PanelType::MainScreen},
           {"GoToMergeShards", PanelType::ItemsInventory},
           {"WinCampaign", PanelType::MainScreen},
           {"GoToAscend", PanelType::Ascend}}) {
    // The button of the previous round led to another screen, so the event is opened anew each
    // time.
    OpenEvent(PanelType::CollectHeroesEventPanel, 7);
    EXPECT_TRUE(Driver.Tap("GetHeroes"));
    ASSERT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Driver.Tap("CollectHeroesEventPopup/" + button));
    ASSERT_TRUE(Driver.RunUntilIdle());
    // Looks at the topmost panel, since a screen further down could be visible too.
    EXPECT_EQ(Screens().GetTopMostPanel()->Type(), screen) << button;
  }
}

TEST_F(MilestoneEventsTest, ANewRoundBeginsOnceAllRewardsAreClaimed) {
  Receive<Tables::GameSettings>("{EventsEnabled: 1, PanelSwitchingMethod: 1}");
  // 31 points reach all three milestones, the last of which needs 30, so this claim completes the
  // round.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8, Score: 31}");
  Server.On("api/items/collectmilestone", {Taken(0b111), Won()});
  // The reset answers with two tables: no milestone is taken any more, and the score is 1, which
  // is what 31 points leave after a round of 30.
  Server.On("api/events/resetmilestones",
            {Taken(0), AnsweringCommunicator::Written<Tables::PlayerEventRef>(
                           "{Id: 1, EventId: 8, Score: 1, MilestonesResetCount: 1}")});
  OpenEvent(PanelType::SummonEventPanel, 8);
  EXPECT_THAT(Driver.TextOf("MainPrize"), HasSubstr("30 / 30"));
  Server.AnswerAll();
  Collect();
  // The first AnswerAll brought the rewards of the claim. This one, after they are collected,
  // answers the reset.
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre(HasSubstr("collectmilestone"), "api/offers/getoffers",
                          "api/events/resetmilestones event_id=8"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::SummonEventResetMilestonesPopup));
  EXPECT_THAT(Driver.TextOf("SummonEventPanel/MainPrize"), HasSubstr("1 / 30"));
  EXPECT_THAT(Driver.TextOf("Times"), HasSubstr("1 / 2"));
}

TEST_F(MilestoneEventsTest, ARefusedResetChangesNothing) {
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8, Score: 31}");
  // All three milestones are claimed from the start, so opening the event leads straight to the
  // reset, without a claim before it.
  Receive<Tables::PlayerMilestoneRef>("{Id: 1, Type: Event, TakenBits: 7}");
  Server.Refuse("api/events/resetmilestones");
  OpenEvent(PanelType::SummonEventPanel, 8);
  Server.AnswerAll();
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonEventResetMilestonesPopup));
  Server.On("api/events/resetmilestones");  // the server agrees, but resets nothing
  OpenEvent(PanelType::SummonEventPanel, 8);
  Server.AnswerAll();
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonEventResetMilestonesPopup));
}

TEST_F(MilestoneEventsTest, TheCardsOfANewRoundAppearOneAfterTheOther) {
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8}");
  // The test keeps a pointer to the config that it hands over, because the panel clears
  // AnimateMilestones in it and the flag is checked below.
  const auto config = std::make_shared<SummonEventPanelConfig>(
      SummonEventPanelConfig{DataRoot.EventsCache().GetEvent(8)});
  Open(config);
  Driver.Step(2);
  const auto sizeOf = [this](const char* card) {
    return Driver.Find(card)->Transform().LocalScale().X;
  };
  EXPECT_LT(sizeOf("MainPrize"), 0.9F);
  Driver.Advance(0.15);
  // The main prize starts first and is ahead of the grid's card while both still grow. Once all is
  // idle, the card has its full size of 1.
  EXPECT_GT(sizeOf("MainPrize"), sizeOf("Grid/Content/SummonEventMilestoneCollectionSlot[1]"));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(sizeOf("Grid/Content/SummonEventMilestoneCollectionSlot[1]"), 1);
  EXPECT_FALSE(config->AnimateMilestones) << "the cards are only animated the first time";
  EXPECT_TRUE(Driver.Drag("Grid", {0, 900}));  // drags the cards out of view and back
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(sizeOf("Grid/Content/SummonEventMilestoneCollectionSlot[1]"), 1);
}

}  // namespace
}  // namespace Brannick::Ui
