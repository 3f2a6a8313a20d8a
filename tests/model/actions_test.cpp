/*
 * Calls the player's actions on a model filled with small text tables and checks which requests
 * reach the recording server, which popups open and what is logged. Tables are either received, or
 * stored one by one and then announced with Notify before anything reads them. An action first
 * checks the local data, so a refused claim shows up as a missing request. Requests are answered
 * only in AnswerAll, so state that depends on an answer changes there.
 */
#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "framework/services/device/notification_manager.h"
#include "model/offers/offers.h"
#include "model/records/rewards_popup_config.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum Tables::MilestoneType;

struct ActionsTest : testing::Test, ModelServices {
  std::shared_ptr<QuestMilestone> Milestone(uint32_t id) {
    return DataRoot.QuestMilestones().Find(id);
  }
  // Returns the number of locked rewards in each popup that was opened since the last call.
  std::vector<size_t> TakeLockedRewards() {
    std::vector<size_t> counts;
    // Each opened panel has to carry a RewardsPopupConfig, since the result of Find is used
    // without a check.
    for (const auto& [type, config] : Panels.Take())
      counts.push_back(config->Find<RewardsPopupConfig>()->LockedRewards.size());
    return counts;
  }

  int Answers = 0;
  Base::Callback<void()> OnAnswered = [this] { ++Answers; };
  // An answer with one reward, which opens a popup. An answer without tables opens none.
  const AnsweringCommunicator::Tables Rewards = {
      AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{Amount: 1}]}")};
};

TEST_F(ActionsTest, PassesLastUntilTheyExpire) {
  const PlayerGamePasses& passes = Player.PlayerGamePasses();
  // The passes are compared with the server's time, here one second before the offer expires.
  Receive<Tables::WorldState>("{ServerTimestamp: 999}");
  Receive<Tables::StaticOffers>(
      "{Collection: [{Id: 1, Type: GamePass, PremiumMilestone: QuestPass, BuyLimit: 1, "
      "VisibleAfterBuy: true}]}");
  EXPECT_FALSE(passes.GetGamePassStatus(PremiumPass));
  Receive<Tables::PlayerOfferRef>("{Id: 1, Offer: 1, ExpireTs: 1000}");
  // Once the player has an offer, a type that no offer sells counts as open. Offer 1 sells
  // QuestPass, so that one stays closed until it is bought, although its end is already known.
  EXPECT_TRUE(passes.GetGamePassStatus(PremiumPass));
  EXPECT_FALSE(passes.GetGamePassStatus(QuestPass));
  EXPECT_EQ(passes.GetGamePassEndTs(QuestPass), 1000);
  // The same record with Count 1 means that the offer was bought.
  Receive<Tables::PlayerOfferRef>("{Id: 1, Offer: 1, ExpireTs: 1000, Count: 1}");
  EXPECT_TRUE(passes.GetGamePassStatus(QuestPass));
  EXPECT_EQ(passes.GetGamePassEndTs(QuestPass), 1000);
  // The end is exclusive: at exactly 1000 the pass is closed, but its end is still reported.
  Receive<Tables::WorldState>("{ServerTimestamp: 1000}");
  EXPECT_FALSE(passes.GetGamePassStatus(QuestPass));
  EXPECT_EQ(passes.GetGamePassEndTs(QuestPass), 1000);
  // One second after the game pass has expired, its rewards can be claimed without a pass, unless
  // another pass is on offer.
  Receive<Tables::WorldState>("{ServerTimestamp: 1001}");
  EXPECT_TRUE(passes.GetGamePassStatus(QuestPass));
  EXPECT_EQ(passes.GetGamePassEndTs(QuestPass), std::nullopt);
  // Another record of the same offer, not bought and valid until 9000, closes the pass again.
  Receive<Tables::PlayerOfferRef>("{Id: 2, Offer: 1, ExpireTs: 9000}");
  EXPECT_FALSE(passes.GetGamePassStatus(QuestPass));
  // The old record is marked as bought but has no expiry now. It doesn't open the pass while the
  // unbought one is on offer.
  Receive<Tables::PlayerOfferRef>("{Id: 1, Offer: 1, Count: 1}");
  EXPECT_FALSE(passes.GetGamePassStatus(QuestPass));
}

TEST_F(ActionsTest, MilestonesAreClaimedInPairs) {
  const PlayerMilestoneActions& actions = Player.PlayerMilestoneActions();
  // Milestones with the same No form a pair: 1 with 3 and 2 with 4. Milestone 1 needs no points,
  // so it is reached from the start, while 2 needs 9.
  Store<Tables::StaticMilestones>(R"({Collection: [
      {Id: 1, Type: FreePass, No: 1}, {Id: 2, Type: FreePass, No: 2, RequiredPoints: 9},
      {Id: 3, Type: PremiumPass, No: 1, RewardItems: [{ItemId: 4, Amount: 1}]},
      {Id: 4, Type: PremiumPass, No: 2, RewardItems: [{ItemId: 4, Amount: 2}]}]})");
  Notify();
  Server.On("api/items/collectmilestone", Rewards);
  actions.CollectMilestone(*Milestone(1), nullptr);  // ignored, since there are no offers yet
  Store<Tables::StaticOffers>(
      "{Collection: [{Id: 1, Type: GamePass, PremiumMilestone: PremiumPass}]}");
  Store<Tables::PlayerOfferRef>("{Id: 1, Offer: 1}");
  Notify();
  actions.CollectMilestone(*Milestone(2), nullptr);  // ignored, since it hasn't been reached
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  actions.CollectMilestone(*Milestone(1), Milestone(1));
  const MilestonePairSlot pair{.FreeMilestone = Milestone(1), .PremiumMilestone = Milestone(3)};
  // The premium pass isn't bought yet, so only the free half is requested. The one item of
  // milestone 3 appears as a locked reward, which gives the counts 0 and 1.
  actions.CollectMilestonePair(pair);
  Server.AnswerAll();
  EXPECT_THAT(TakeLockedRewards(), ElementsAre(0, 1));
  // Rewards for the same item are added up: 1 from milestone 3 and 2 from milestone 4 make 3.
  EXPECT_EQ(actions.GetPremiumRewards(PremiumPass),
            (std::vector<RewardEntrySlot>{{.ItemTemplateId = 4, .Amount = 3}}));

  // The pass is bought now, and the time of 10 is before its expiry at 90, so the same pair is
  // claimed in full.
  Store<Tables::WorldState>("{ServerTimestamp: 10}");
  Store<Tables::PlayerOfferRef>("{Id: 1, Offer: 1, Count: 1, ExpireTs: 90}");
  Notify();
  // Replaces the earlier answer with an empty one, so no popup opens this time.
  Server.On("api/items/collectmilestone");
  actions.CollectMilestonePair(pair);
  Server.AnswerAll();
  EXPECT_THAT(TakeLockedRewards(), IsEmpty());
  // Types and numbers are parallel lists: the first number belongs to FreePass and the second to
  // PremiumPass.
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre("api/items/collectmilestone type=FreePass&nos=1",
                          "api/items/collectmilestone type=FreePass&nos=1",
                          "api/items/collectmilestone type=FreePass,PremiumPass&nos=1,1"));
}

TEST_F(ActionsTest, OnlyFreeOffersAreClaimed) {
  const PlayerOffersActions& actions = Player.PlayerOffersActions();
  // Offer 1 is free and may be taken once, offer 2 costs money. The player's records have ids of
  // their own, 10 and 20: the request uses those, the warnings use 1 and 2.
  Store<Tables::StaticOffers>(
      "{Collection: [{Id: 1, Price: P0, BuyLimit: 1, VisibleAfterBuy: true}, {Id: 2, Price: P1}]}");
  Store<Tables::PlayerOfferRef>("{Id: 10, Offer: 1}");
  Store<Tables::PlayerOfferRef>("{Id: 20, Offer: 2}");
  Notify();
  bool isTold = false;
  const auto onClaimed = [&](const Data::DataUpdatedEventArgs& args) {
    // Set anew by each answer. It is true only if the player's offers were among the updated
    // tables.
    isTold = args.WasTypeUpdated<Tables::PlayerOfferRef>();
  };
  Server.On(
      "api/offers/getfree",
      {AnsweringCommunicator::Written<Tables::PlayerOfferRef>("{Id: 10, Offer: 1, Count: 1}")});
  // 20 is refused because of its price. The first 10 is claimed, and its answer sets Count to 1,
  // which reaches the limit, so the second 10 is refused. This needs the answer inside the loop,
  // before the next attempt.
  for (const uint64_t id : {20, 10, 10}) {
    actions.ClaimFreeOffer(*DataRoot.PlayerOffersCache().Find(id), onClaimed);
    Server.AnswerAll();
  }
  EXPECT_TRUE(isTold);
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/offers/getfree offer_id=10"));
  EXPECT_THAT(
      Logger->TakeLines(),
      testing::IsSupersetOf({"Warning: Tried to claim purchasable offer as free, ID: 2",
                             "Warning: Tried to exceed buy limit for a free offer, ID: 1"}));
}

TEST_F(ActionsTest, ClaimingIdleRewardsReschedulesTheReminder) {
  // Stands in for the game's notifications. Types are appended without a separator, so a second
  // reschedule would show up as a longer text.
  struct Notifications final : Ostrel::Vantic::INotificationImplementation {
    const MessagesByType& Messages() const override { return Texts; }
    const std::vector<std::string>& TypesWithApplicationBadge() const override { return None; }
    void Reschedule(std::string_view type) override { Rescheduled += type; }
    MessagesByType Texts;
    std::vector<std::string> None;
    std::string Rescheduled;
  } notifications;
  // Keeps using the notifications it is initialised with, so it is declared after them and
  // destroyed first.
  Ostrel::Vantic::NotificationManager manager(
      Logger, std::make_unique<Ostrel::Vantic::MockedNotificationManger>(), *Services.LocalData(),
      Runner, {});
  manager.Initialize(notifications);
  Services.SetNotificationManager(&manager);
  Server.On("api/idle/preview");
  // Finally also runs after a refusal, so both calls count as answered. Together they reschedule
  // the reminder exactly once.
  Server.Refuse("api/idle/collect");
  Player.PlayerIdle().PreviewIdleRewards().For(&Player).Finally(OnAnswered);
  Player.PlayerIdle().ClaimIdleRewards().For(&Player).Finally(OnAnswered);
  Server.AnswerAll();
  EXPECT_EQ(Answers, 2);
  EXPECT_EQ(notifications.Rescheduled, "idle_rewards");
}

}  // namespace
}  // namespace Brannick::Model
