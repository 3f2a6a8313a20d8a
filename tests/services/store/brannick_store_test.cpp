#include "services/store/brannick_store.h"

#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/offers.h"
#include "framework/services/ports/device_purchases.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/store/vantic_store_listener.h"
#include "model/offers/offers.h"
#include "services/social/social_manager.h"
#include "tests/support/app/screen_test.h"

using namespace Brannick;
using Ostrel::Vantic::Payments::VanticStoreListener;
using Ostrel::Vantic::Ports::DevicePurchases;
using Ostrel::Vantic::Ports::OutsideServices;
using Ostrel::Vantic::Ports::PurchaseFailureReason;
using testing::ElementsAre;

namespace {

constexpr auto kVerify = "api/offers/androidverify";
constexpr uint64_t kPaidOffer = 5;
constexpr uint64_t kFreeOffer = 6;

class BrannickStoreTest : public ScreenTest {
 protected:
  BrannickStoreTest() {
    ReceiveSample<Tables::StaticOffers>();
    Receive<Tables::PlayerOfferRef>("{Id: 5, Offer: 1002}");
    Receive<Tables::PlayerOfferRef>("{Id: 6, Offer: 1001}");
    Driver.Step(2);
    Server.On(kVerify, [this](const auto&) { return Verdict("ok"); });
  }
  // The platform's store outlives each test.
  ~BrannickStoreTest() override { Services.Store()->ConfirmAllTransactions(); }

  AnsweringCommunicator::Tables Verdict(const std::string& status) const {
    const std::string id =
        VanticStoreListener::Current().NotConfirmedTransactions().back().TransactionId;
    const std::string confirmed =
        "{TransactionId: \"" + id + "\", ProductId: \"com.brannick.game.offer.5\", SubId: 1002}";
    AnsweringCommunicator::Tables tables = {AnsweringCommunicator::Written<Tables::PaymentStatus>(
        "{Status: \"" + status + "\", " +
        (status == "ok" ? "ConfirmedProducts: [" + confirmed + "]"
                        : "ErrorTransactionIds: [\"" + id + "\"]") +
        "}")};
    if (status == "ok" && HasGoods) {
      tables.push_back(AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{}]}"));
    }
    return tables;
  }

  void Buy(uint64_t offer, bool showsGoods = true) {
    Services.Store()->Buy(DataRoot.PlayerOffersCache().Find(offer).get(),
                          {.OnBought = showsGoods ? Base::Callback<void()>()
                                                  : [this] { Story.emplace_back("goods"); },
                           .OnEnded =
                               [this](PurchaseEnd end) {
                                 Story.emplace_back(end == PurchaseEnd::Bought      ? "bought"
                                                    : end == PurchaseEnd::Cancelled ? "cancelled"
                                                                                    : "failed");
                               }});
    Driver.Step(2);
  }
  bool IsBlocked() const { return Screens().InputBlocker()->IsBlocking(); }
  std::vector<std::string> TakeStory() { return std::exchange(Story, {}); }
  static DevicePurchases& Platform() {
    return static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases);
  }

  std::vector<std::string> Story;
  bool HasGoods = true;
};

TEST_F(BrannickStoreTest, SellsOnceAndShowsTheGoods) {
  EXPECT_EQ(Services.Store()->PriceOf("com.brannick.game.offer.5"), "€4.99");
  EXPECT_FALSE(Services.Store()->PriceOf("com.brannick.game.offer.7"));
  Buy(kPaidOffer);
  EXPECT_TRUE(IsBlocked());
  Buy(kPaidOffer);
  EXPECT_THAT(TakeStory(), ElementsAre("cancelled")) << "the first one still runs";
  Server.AnswerAll();
  Driver.Step(2);
  EXPECT_THAT(TakeStory(), ElementsAre("bought"));
  EXPECT_FALSE(IsBlocked());
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));

  HasGoods = false;
  Services.Store()->CheckUnverifiedTransactions();
  EXPECT_FALSE(Server.IsWaitingForResponse()) << "all is confirmed";
}

TEST_F(BrannickStoreTest, TellsTheBuyerAloneWhatItEndedWith) {
  Buy(kPaidOffer, false);
  Server.AnswerAll();
  EXPECT_THAT(TakeStory(), ElementsAre("bought", "goods"));
  EXPECT_FALSE(Screens().IsVisible(PanelType::RewardsPopup));

  // The next purchase has a buyer of its own.
  Buy(kPaidOffer);
  Server.AnswerAll();
  EXPECT_THAT(TakeStory(), ElementsAre("bought"));
}

TEST_F(BrannickStoreTest, WhoeverBuysIsAskedToProtectHisAccount) {
  SocialManager social(Logger, Services);
  Services.SetSocialManager(&social);
  Server.On("api/offers/getfree",
            {AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{}]}")});
  for (const auto& [offer, answer] :
       {std::pair(kFreeOffer, "ConfirmationPopup/Left"), {kPaidOffer, "ConfirmationPopup/Right"}}) {
    Buy(offer, false);
    Server.AnswerAll();
    EXPECT_THAT(TakeStory(), ElementsAre("bought")) << "the goods follow the question";
    ASSERT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Driver.Tap(answer));
    EXPECT_THAT(TakeStory(), ElementsAre("goods"));
  }
  EXPECT_TRUE(Screens().IsVisible(PanelType::AccountManagement));
  Services.SetSocialManager(nullptr);
}

TEST_F(BrannickStoreTest, WhatFailsFreesTheScreen) {
  Platform().PurchaseFailure = PurchaseFailureReason::UserCancelled;
  Buy(kPaidOffer, false);
  EXPECT_THAT(TakeStory(), ElementsAre("cancelled"));
  EXPECT_FALSE(IsBlocked());
  const auto isToldOfFailure = testing::HasSubstr(Texts.Translate("I_PURCHASE_FAILED"));
  EXPECT_THAT(Driver.Dump(), testing::Not(isToldOfFailure)) << "he wanted it so";
  Platform().PurchaseFailure = PurchaseFailureReason::PaymentDeclined;
  Buy(kPaidOffer, false);
  EXPECT_THAT(TakeStory(), ElementsAre("failed"));
  EXPECT_THAT(Driver.Dump(), isToldOfFailure);

  for (const char* const status : {"error", "empty"}) {
    Server.On(kVerify, [this, status](const auto&) { return Verdict(status); });
    Buy(kPaidOffer, false);
    Server.AnswerAll();
    EXPECT_THAT(TakeStory(), ElementsAre("failed")) << status;
    EXPECT_FALSE(IsBlocked()) << status;
    EXPECT_EQ(Services.LocalData()->TransactionsEventData().Get().back().Status, "rejected");
  }
  // The answer tells of another purchase alone, or has all of them confirmed.
  for (const char* const answer :
       {"{Status: \"ok\", ConfirmedProducts: [{TransactionId: \"other\"}]}",
        "{Status: \"fixall\"}"}) {
    Server.On(kVerify, {AnsweringCommunicator::Written<Tables::PaymentStatus>(answer)});
    Buy(kPaidOffer, false);
    Server.AnswerAll();
    EXPECT_THAT(TakeStory(), ElementsAre("failed")) << answer;
    EXPECT_FALSE(IsBlocked()) << answer;
  }
  Server.Refuse(kVerify);
  Buy(kPaidOffer, false);
  Server.AnswerAll();
  EXPECT_THAT(TakeStory(), ElementsAre("failed"));
  EXPECT_FALSE(IsBlocked());

  Receive<Tables::StaticOffers>("{Collection: [{Id: 1002, Price: P1}]}");
  Buy(kPaidOffer, false);
  EXPECT_THAT(TakeStory(), ElementsAre("failed")) << "no product stands behind it";
}

TEST_F(BrannickStoreTest, FreeOffersComeFromTheServer) {
  Server.On("api/offers/getfree",
            {AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{}]}")});
  Buy(kFreeOffer);
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/offers/getfree offer_id=6"));
  EXPECT_THAT(TakeStory(), ElementsAre("bought"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));

  Server.On("api/offers/getfree", {AnsweringCommunicator::Written<Tables::Alert>("{}")});
  Buy(kFreeOffer, false);
  Server.AnswerAll();
  EXPECT_THAT(TakeStory(), ElementsAre("failed"));
}

}  // namespace
