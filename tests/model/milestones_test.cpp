#include "model/events/milestones.h"

#include <gmock/gmock.h>

#include "data/tables/player/inventory.h"
#include "data/tables/static/game_settings.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/summon_event.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum Tables::MilestoneType;
using enum QuestMilestone::QuestMilestoneState;

struct MilestonesTest : testing::Test, ModelServices {
  MilestonesTest() { Receive<Tables::GameSettings>("{EventsEnabled: 1}"); }

  template <class Kind>
  std::shared_ptr<Kind> ReceiveEvent(const std::string& event) {
    Receive<Tables::StaticEvents>("{Collection: [" + event + "]}");
    return std::dynamic_pointer_cast<Kind>(DataRoot.EventsCache().GetEvent(1)->Data());
  }
  static std::vector<uint32_t> Points(const QuestMilestones::List& milestones) {
    std::vector<uint32_t> points;
    for (const auto& milestone : milestones)
      points.push_back(milestone->Data().RequiredPoints());
    return points;
  }

  int Finished = 0;
  AnswerHandler OnFinish = [this](const FlatBuffersNetworkResponse&) { ++Finished; };
};

TEST_F(MilestonesTest, AreReachedAndThenClaimed) {
  Store<Tables::StaticMilestones>(R"({Collection: [
      {Id: 1, Type: QuestPass, No: 2, RequiredPoints: 20, RequiredPointsItem: 5, Version: 3},
      {Id: 2, Type: QuestPass, No: 1, RequiredPoints: 10, RequiredPointsItem: 5, Version: 3,
       RequiredPointsQuest: 8, RewardItems: [{ItemId: 2, Amount: 7}], RewardHero: 4},
      {Id: 3, Type: Quest, No: 1}]})");
  Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 5, Amount: 10}");
  Store<Tables::PlayerMilestoneRef>("{Id: 1, Type: QuestPass, TakenBits: 3, Version: 2}");
  Notify();
  QuestMilestones& milestones = DataRoot.QuestMilestones();
  const auto track = milestones.GetMilestones(QuestPass);
  EXPECT_THAT(Points(track), ElementsAre(10, 20));
  EXPECT_EQ(milestones.GetLastMilestone(QuestPass), track[1]);
  EXPECT_EQ(milestones.GetMilestone(8, QuestPass), track[0]);
  EXPECT_EQ(milestones.GetLastMilestone(Mission), nullptr);
  EXPECT_EQ(track[0]->Rewards(),
            (std::vector<RewardEntrySlot>{{.ItemTemplateId = 2, .Amount = 7},
                                          {.HeroTemplateId = 4, .Amount = 1}}));

  EXPECT_EQ(track[0]->GetState(), Available);
  EXPECT_EQ(track[0]->GetPremiumState(false), Locked);
  EXPECT_EQ(track[1]->GetState(), Locked);
  EXPECT_TRUE(milestones.IsAnyQuestMilestoneReadyToClaim(QuestPass));
  Receive<Tables::PlayerMilestoneRef>("{Id: 2, Type: QuestPass, TakenBits: 1, Version: 3}");
  EXPECT_EQ(track[0]->GetState(), Claimed);
  EXPECT_FALSE(milestones.IsAnyQuestMilestoneReadyToClaim(QuestPass));

  MilestonePairSlot pair{.PremiumMilestone = track[1], .IsPassActive = true};
  EXPECT_EQ(pair.Threshold(), 20);
  EXPECT_FALSE(pair.IsCurrent(DataRoot));
  Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 5, Amount: 25}");
  EXPECT_TRUE(pair.IsCurrent(DataRoot));
  EXPECT_TRUE(pair.IsAnyRewardToClaim());
  pair.NextThreshold = 25;
  EXPECT_FALSE(pair.IsCurrent(DataRoot));
}

TEST_F(MilestonesTest, OfAnEventDependOnItsScore) {
  const std::string row = "{Id: 1, Type: Summon, RankingThreshold: 150, Milestones: [3, 1, 2]}";
  auto event = ReceiveEvent<SummonEventData>(row);
  const auto& track = *event->MilestonesData;
  EXPECT_THAT(track.GetClosestMilestones(0, 3), IsEmpty());
  EXPECT_TRUE(track.AllMilestonesCollected());
  Receive<Tables::StaticMilestones>(R"({Collection: [
      {Id: 3, Type: Event, No: 3, RequiredPoints: 300},
      {Id: 1, Type: Event, No: 1, RequiredPoints: 100},
      {Id: 2, Type: Event, No: 2, RequiredPoints: 200},
      {Id: 4, Type: Event, No: 1, RequiredPoints: 50}, {Id: 5, Type: Quest, No: 1}]})");
  EXPECT_THAT(Points(track.GetClosestMilestones(150, 0)), ElementsAre(200));
  EXPECT_THAT(Points(track.GetClosestMilestones(150, -4)), ElementsAre(200));
  EXPECT_THAT(Points(track.GetClosestMilestones(150, 5)), ElementsAre(200, 300));
  EXPECT_THAT(Points(track.GetClosestMilestones(300, 0)), ElementsAre(300));
  EXPECT_THAT(Points(track.GetMilestonesBeforeLock(0)), ElementsAre(100));
  EXPECT_THAT(Points(track.GetMilestonesBeforeLock(1)), ElementsAre(100, 200));

  Server.On("api/items/collectmilestone",
            {AnsweringCommunicator::Written<Tables::PlayerMilestoneRef>(
                "{Id: 1, Type: Event, TakenBits: 3}")});
  track.ClaimAll(Services, 99, OnFinish);
  track.ClaimAll(Services, 250, OnFinish);
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre(testing::EndsWith("type=Event,Event&nos=1,2&event_id=1")));
  EXPECT_EQ(Finished, 1);
  EXPECT_FALSE(track.IsAnyMilestoneReadyToClaim(250));
  EXPECT_TRUE(track.IsAnyMilestoneReadyToClaim(300));
  EXPECT_EQ(track.LastMilestoneCollectedPoints(), 200U);

  // The callback is called even if the event's data is replaced before the answer.
  track.ClaimAll(Services, 300, OnFinish);
  event = ReceiveEvent<SummonEventData>(row);
  Server.AnswerAll();
  EXPECT_EQ(Finished, 2);
}

TEST_F(MilestonesTest, OfSummonEventsCanBeReset) {
  Store<Tables::StaticMilestones>("{Collection: [{Id: 1, Type: Event, No: 1, RequiredPoints: 9}]}");
  const std::string row = "{Id: 1, Type: Summon, MilestoneResetTimes: 2, Milestones: [1]}";
  auto event = ReceiveEvent<SummonEventData>(row);
  const CollectBadgeConfig badge = event->HomeBadgeData->Config();
  // The event may have several badges, one after the other or at once.
  std::vector<CollectBadgeConfig> badges = {badge, event->HomeBadgeData->Config()};
  std::string updates;
  for (CollectBadgeConfig& each : badges)
    each.Events->SubscribeToEvents([&updates] { updates += "."; });
  Server.On("api/events/resetmilestones");
  const auto claim = [this](int resets, int taken) {
    Store<Tables::PlayerEventRef>(
        "{Id: 1, EventId: 1, Score: 9, MilestonesResetCount: " + std::to_string(resets) + "}");
    Store<Tables::PlayerMilestoneRef>("{Id: 1, Type: Event, TakenBits: " + std::to_string(taken) +
                                      "}");
    Notify();
  };
  EXPECT_FALSE(badge.DoneDelegate());
  Receive<Tables::PlayerMilestoneRef>("{Id: 1, Type: Event}");
  EXPECT_EQ(updates, "..");
  claim(1, 0);
  EXPECT_TRUE(badge.DoneDelegate());
  EXPECT_FALSE(badge.ExclamationDelegate());
  event->ResetMilestones(Services, OnFinish);
  EXPECT_EQ(event->CompletedCount(), 1);
  claim(1, 1);
  EXPECT_FALSE(badge.DoneDelegate());
  EXPECT_TRUE(badge.ExclamationDelegate());
  event->ResetMilestones(Services, OnFinish);
  event = ReceiveEvent<SummonEventData>(row);  // new event data before the answer
  Server.AnswerAll();
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  EXPECT_EQ(Finished, 1);
  claim(2, 1);
  EXPECT_FALSE(event->CanBeReset());
  EXPECT_EQ(event->CompletedCount(), event->CompleteTimes());
}

TEST_F(MilestonesTest, OfCollectEventsCountEachKindOfHero) {
  Store<Tables::StaticMilestones>(R"({Collection: [
      {Id: 1, Type: Event, No: 1}, {Id: 2, Type: Event, No: 2}, {Id: 3, Type: Event, No: 3}]})");
  const auto event = ReceiveEvent<CollectHeroesEventData>(R"({Id: 1, Type: CollectHero,
      Milestones: [1, 2, 3], CollectHeroAmount: [2, 4], CollectHeroColor: [Green, Blue]})");
  const auto& track = *event->MilestonesData;
  EXPECT_EQ(track.GetRequiredAmountForMilestone(2), 4);
  EXPECT_EQ(track.GetRequiredAmountForMilestone(0), 0);
  EXPECT_EQ(track.GetRequiredColorForMilestone(3), Tables::HeroColor::Red);
  Server.On("api/items/collectmilestone");
  track.ClaimAll(Services, OnFinish);
  EXPECT_FALSE(event->HomeBadgeData->Config().DoneDelegate());
  // For a milestone without an amount, the player only has to take part.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 1, CollectHeroScores: [2, 3]}");
  EXPECT_TRUE(event->HomeBadgeData->Config().DoneDelegate());
  track.ClaimAll(Services, OnFinish);
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(testing::HasSubstr("nos=1,3&")));
}

}  // namespace
}  // namespace Brannick::Model
