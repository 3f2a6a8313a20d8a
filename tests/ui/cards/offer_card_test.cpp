#include "ui/cards/offers/offer_card.h"

#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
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

namespace Brannick::Ui {
namespace {

using Ostrel::Vantic::Ports::DevicePurchases;
using Ostrel::Vantic::Ports::OutsideServices;
using Ostrel::Vantic::Ports::PurchaseFailureReason;
using testing::ElementsAre;

constexpr uint64_t kPaid = 5;
constexpr uint64_t kFree = 6;
constexpr auto kCard = R"(
    object "Card" {
      RectTransform { _sizeDelta: (300, 400) }
      OfferBehaviour { _showConfirmationPopup: false }
      AvailabilityOfferBehaviourExtension {}
    })";

class OfferCardTest : public ScreenTest {
 protected:
  OfferCardTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticOffers>();
    Receive<Tables::PlayerOfferRef>("{Id: 5, Offer: 1002}");
    Receive<Tables::PlayerOfferRef>("{Id: 6, Offer: 1001}");
    Driver.Step(2);
    _card->NothingBoughtEvent.SubscribeOnceAsWeak(
        {_card.Get(), [this](const Ostrel::Core::EventArgs&) { ++NothingBought; }});
  }
  // The platform's store outlives each test.
  ~OfferCardTest() override { Services.Store()->ConfirmAllTransactions(); }

  void Show(uint64_t offer) {
    _card->Setup(DataRoot.PlayerOffersCache().Find(offer));
    Driver.Step();
  }
  testing::AssertionResult Tap() {
    auto tapped = Driver.Tap("Card/OnClick");
    Driver.Step(2);
    Server.AnswerAll();
    Driver.Step(2);
    return tapped;
  }

  int NothingBought = 0;

 private:
  const Platform::Handle<OfferBehaviour> _card =
      Platform::ReadObject(kCard, "test", &Screens().GetTopMostPanel()->PanelBehaviour()->Object())
          .Get<OfferBehaviour>();
};

TEST_F(OfferCardTest, CanBeTappedAgainWhenNothingWasBought) {
  Show(kPaid);
  EXPECT_THAT(Driver.TextOf("Card"), testing::HasSubstr("€4.99"));
  auto& platform = static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases);
  platform.PurchaseFailure = PurchaseFailureReason::UserCancelled;
  EXPECT_TRUE(Tap());
  EXPECT_EQ(NothingBought, 1) << "the player declined";
  platform.PurchaseFailure.reset();
  Server.Refuse("api/offers/androidverify");
  EXPECT_TRUE(Tap());
  EXPECT_EQ(NothingBought, 2) << "the server doesn't know of any payment";
  EXPECT_TRUE(Tap());
  EXPECT_EQ(NothingBought, 3);
}

TEST_F(OfferCardTest, AFreeOfferIsGoneOnceItWasTaken) {
  Show(kFree);
  EXPECT_THAT(Driver.TextOf("Card"), testing::Not(testing::HasSubstr("€")));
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

TEST_F(OfferCardTest, ThePriceMayComeLater) {
  BrannickStore late(Services, Logger, Application);
  auto* const usual = Services.Store();
  Services.SetStore(&late);
  Show(kPaid);
  EXPECT_THAT(Driver.TextOf("Card"), testing::Not(testing::HasSubstr("€")));
  EXPECT_TRUE(Tap());
  EXPECT_EQ(NothingBought, 0) << "nobody buys without a price";
  late.Initialize();
  Driver.Step(2);
  EXPECT_THAT(Driver.TextOf("Card"), testing::HasSubstr("€4.99"));
  Services.SetStore(usual);
}

}  // namespace
}  // namespace Brannick::Ui
