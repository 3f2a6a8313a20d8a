/*
 * Taps a single offer card and checks what reaches the purchase service, the server and the text
 * on the card. The fixture hangs the card below the topmost panel and counts BeforeBuyEvent; a
 * test sets the card up with Show, and Tap carries the purchase through to the server's answer.
 * The last test works out the rewards of an offer and how many of them a small card shows.
 */
#include "ui/cards/offers/offer_card.h"

#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/items.h"
#include "data/tables/static/offers.h"
#include "framework/services/ports/device_purchases.h"
#include "framework/services/ports/outside_services.h"
#include "model/offers/offers.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/offers/offer_extensions.h"

namespace Brannick::Ui {
namespace {

using Ostrel::Vantic::Ports::DevicePurchases;
using Ostrel::Vantic::Ports::OutsideServices;
using Ostrel::Vantic::Ports::PurchaseFailureReason;
using testing::ElementsAre;
using testing::Pair;

// These are ids of the player's offers; the static offers behind them are 1002 and 1001.
constexpr uint64_t kPaid = 5;
constexpr uint64_t kFree = 6;
// Without the confirmation popup a tap leads straight to the purchase.
constexpr auto kCard = R"(
    object "Card" {
      RectTransform { _sizeDelta: (300, 400) }
      OfferBehaviour { _showConfirmationPopup: false }
      AvailabilityOfferBehaviourExtension {}
    })";

class OfferCardTest : public ScreenTest {
 protected:
  // The initializer of _card runs before this body, so its event can be subscribed to here.
  OfferCardTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticOffers>();
    Receive<Tables::PlayerOfferRef>("{Id: 5, Offer: 1002}");
    Receive<Tables::PlayerOfferRef>("{Id: 6, Offer: 1001}");
    Driver.Step(2);
    _card->BeforeBuyEvent.SubscribeOnceAsWeak(
        {_card.Get(), [this](const Ostrel::Core::EventArgs&) { ++Purchases; }});
  }
  // Confirms all purchases, since the platform's store outlives each test.
  ~OfferCardTest() override { Services.Store()->ConfirmAllTransactions(); }

  void Show(uint64_t offer) {
    _card->Setup(DataRoot.PlayerOffersCache().Find(offer));
    Driver.Step();
  }
  // The result tells whether the tap succeeded, not whether something was bought. The steps before
  // AnswerAll let the request go out, those after it let the card take in the answer.
  testing::AssertionResult Tap() {
    auto tapped = Driver.Tap("Card/OnClick");
    Driver.Step(2);
    Server.AnswerAll();
    Driver.Step(2);
    return tapped;
  }

  int Purchases = 0;  // how many purchases were started

 private:
  const Platform::Handle<OfferBehaviour> _card =
      Platform::ReadObject(kCard, "test", &Screens().GetTopMostPanel()->PanelBehaviour()->Object())
          .Get<OfferBehaviour>();
};

// Purchases counts starts, not successes: the store's refusal and then the server's must each
// leave the card ready for another start.
TEST_F(OfferCardTest, CanBeTappedAgainWhenNothingWasBought) {
  Show(kPaid);
  EXPECT_THAT(Driver.TextOf("Card"), testing::HasSubstr("€4.99"));
  auto& platform = static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases);
  platform.PurchaseFailure = PurchaseFailureReason::UserCancelled;
  EXPECT_TRUE(Tap());
  EXPECT_EQ(Purchases, 1) << "the player declined";
  platform.PurchaseFailure.reset();
  Server.Refuse("api/offers/androidverify");
  EXPECT_TRUE(Tap());
  EXPECT_EQ(Purchases, 2) << "the server doesn't know of any payment";
  EXPECT_TRUE(Tap());
  EXPECT_EQ(Purchases, 3);
}

TEST_F(OfferCardTest, AFreeOfferCanOnlyBeTakenOnce) {
  Show(kFree);
  EXPECT_THAT(Driver.TextOf("Card"), testing::Not(testing::HasSubstr("€")));
  // The answer raises Count to 1, and showing the card again takes up that state. Whether the
  // second tap hits anything doesn't matter, just that no request follows.
  Server.On(
      "api/offers/getfree",
      {AnsweringCommunicator::Written<Tables::PlayerOfferRef>("{Id: 6, Offer: 1001, Count: 1}"),
       AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Tap());
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/offers/getfree offer_id=6"));
  Show(kFree);
  (void)Tap();
  EXPECT_TRUE(Server.TakeRequests().empty()) << "it is sold out";
}

// The offer ended one second before the server's time. The tap itself still works, but brings a
// message in place of a request.
TEST_F(OfferCardTest, AnExpiredOfferCannotBeBought) {
  Receive<Tables::WorldState>("{ServerTimestamp: 1700000000}");
  Receive<Tables::PlayerOfferRef>("{Id: 5, Offer: 1002, ExpireTs: 1699999999}");
  Show(kPaid);
  EXPECT_TRUE(Tap());
  EXPECT_TRUE(Server.TakeRequests().empty());
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("This offer is over."));
}

TEST_F(OfferCardTest, ThePriceMayArriveLater) {
  BrannickStore late(Services, Logger, Application);
  auto* const usual = Services.Store();
  Services.SetStore(&late);
  Show(kPaid);
  EXPECT_THAT(Driver.TextOf("Card"), testing::Not(testing::HasSubstr("€")));
  EXPECT_TRUE(Tap());
  EXPECT_EQ(Purchases, 0) << "nobody buys without a price";
  // The card isn't set up again after this: the price must reach it by itself.
  late.Initialize();
  Driver.Step(2);
  EXPECT_THAT(Driver.TextOf("Card"), testing::HasSubstr("€4.99"));
  // The late store dies with this test, and the fixture's destructor calls Services.Store() after
  // that, so the usual one must be back by then.
  Services.SetStore(usual);
}

TEST_F(OfferCardTest, RewardsGrowWithTheTeamLevel) {
  Store<Tables::StaticOffers>(R"({Collection: [{Id: 1, Rewards: [
      {Reward: {ItemId: 2, Amount: 7}, Importance: Normal, Show: true, UseMulTable: true},
      {Reward: {ItemId: 3, Amount: 10}, Importance: Normal, AmountMul: 0.25, Show: true},
      {Reward: {ItemId: 4, Amount: 1}, Importance: Normal},
      {HeroReward: 103, Importance: Main, Show: true},
      {Reward: {ItemId: 5, Amount: 9}, Importance: Low, Show: true}]}]})");
  Store<Tables::StaticOfferRewardsMultipliers>(R"({Collection: [
      {Id: 1, Item: 2, TeamLevel: 1, Multiplier: 1}, {Id: 2, Item: 2, TeamLevel: 10, Multiplier: 1.5},
      {Id: 3, Item: 2, TeamLevel: 20, Multiplier: 3}]})");
  Receive<Tables::PlayerOfferRef>("{Id: 7, Offer: 1, MatchedAtLevel: 15}");
  // An entry is either a hero or an item and its other id is 0, so the sum gives the one that is
  // set.
  const auto rewards = [this](const std::vector<Tables::OfferRewardImportance>& importances) {
    std::vector<std::pair<int, int>> shown;
    for (const auto& entry : RewardsOfferBehaviourExtension::RewardsOf(
             *DataRoot.PlayerOffersCache().Find(7), importances))
      shown.emplace_back(entry.HeroTemplateId + entry.ItemTemplateId, entry.Amount);
    return shown;
  };
  // At level 15 item 2 takes the multiplier of level 10, the highest reached: 7 * 1.5 = 10.5, cut
  // to 10. Item 3 gets 10 * 0.25 * 15 = 37.5, cut to 37. The main reward comes first, item 4 is
  // left out for want of Show, and an empty list of importances means all.
  EXPECT_THAT(rewards({}), ElementsAre(Pair(103, 1), Pair(2, 10), Pair(3, 37), Pair(5, 9)));
  EXPECT_THAT(rewards({Tables::OfferRewardImportance::Low}), ElementsAre(Pair(5, 9)));

  const Platform::GameObject& card =
      Platform::ReadObject(R"(
      object "SmallCard" {
        RectTransform {}
        RewardsOfferBehaviourExtension {
          _rewards: [{ RewardImportances: [] Grid: "./Grid" MaxAmount: 1 }]
        }
        object "Grid" { RectTransform { _sizeDelta: (140, 170) } RewardEntryGridCollection {} }
      })",
                           "test", &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
  card.Get<RewardsOfferBehaviourExtension>()->SetupExtension(DataRoot.PlayerOffersCache().Find(7));
  Driver.Step();
  // Four rewards qualify, but MaxAmount is 1.
  EXPECT_THAT(Driver.ListOf("SmallCard/Grid/Content"), testing::SizeIs(1));
}

}  // namespace
}  // namespace Brannick::Ui
