/*
 * Takes purchases through `BrannickStore` from the tap to the reward. The platform's store
 * completes a payment while `Driver` steps, the listener then keeps the transaction as not
 * confirmed, and the server is asked to verify it. Its answer decides whether the transaction is
 * confirmed, the buyer's callback is called and the screen is unblocked. The platform's store and
 * its listener are shared by the tests, so the fixture confirms what is left at the end. Free
 * offers skip the payment and are requested from the server directly.
 */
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
// These are ids of the player's offers, not of the static ones: 5 refers to the static offer 1002,
// and 6 to 1001.
constexpr uint64_t kPaidOffer = 5;
constexpr uint64_t kFreeOffer = 6;

class BrannickStoreTest : public ScreenTest {
 protected:
  BrannickStoreTest() {
    ReceiveSample<Tables::StaticOffers>();
    Receive<Tables::PlayerOfferRef>("{Id: 5, Offer: 1002}");
    Receive<Tables::PlayerOfferRef>("{Id: 6, Offer: 1001}");
    Driver.Step(2);
    // The verdict is made when the server answers, because the id of the transaction isn't known
    // before the purchase.
    Server.On(kVerify, [this](const auto&) { return Verdict("ok"); });
  }
  // Confirms all purchases, since the platform's store outlives each test.
  ~BrannickStoreTest() override { Services.Store()->ConfirmAllTransactions(); }

  // Builds the server's answer about the newest unconfirmed transaction. There must be one, since
  // `back()` of an empty list is undefined. With `ok` the transaction is listed as confirmed, with
  // another status as an error.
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
    // Rewards are added only to a confirmed purchase, as a separate table in the same answer.
    if (status == "ok" && HasGoods) {
      tables.push_back(AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{}]}"));
    }
    return tables;
  }

  void Buy(uint64_t offer, Base::Callback<void()> onBought = {}) {
    Services.Store()->Buy(DataRoot.PlayerOffersCache().Find(offer).get(), std::move(onBought));
    // Gives the platform's store time to complete the payment, so that the request to verify it is
    // waiting when this returns.
    Driver.Step(2);
  }
  // A purchase with a callback leaves it to the buyer to show the goods, so no rewards popup
  // appears.
  void BuyQuietly(uint64_t offer) {
    Buy(offer, [this] { ++Bought; });
  }
  // Tries to buy an offer, and returns how often the server was asked to verify the purchase.
  long TryToBuy(uint64_t offer) {
    // Drops older requests, so that the count covers this purchase alone. A result of 0 means that
    // it ended before the server was asked to verify it.
    Server.TakeRequests();
    BuyQuietly(offer);
    Server.AnswerAll();
    EXPECT_FALSE(IsBlocked());
    return std::ranges::count_if(Server.TakeRequests(), [](const std::string& request) {
      return request.starts_with(kVerify);
    });
  }
  bool IsBlocked() const { return Screens().InputBlocker()->IsBlocking(); }
  static DevicePurchases& Platform() {
    return static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases);
  }

  int Bought = 0;
  bool HasGoods = true;
};

TEST_F(BrannickStoreTest, SellsOnceAndShowsTheGoods) {
  EXPECT_EQ(Services.Store()->PriceOf("com.brannick.game.offer.5"), "€4.99");
  EXPECT_FALSE(Services.Store()->PriceOf("com.brannick.game.offer.7"));
  Buy(kPaidOffer);
  EXPECT_TRUE(IsBlocked());
  BuyQuietly(kPaidOffer);  // ignored, since the first purchase still runs
  // `Bought` stays 0 because the second purchase, the one with a callback, was ignored. The first
  // has no callback, so the store itself shows the popup.
  Server.AnswerAll();
  Driver.Step(2);
  EXPECT_EQ(Bought, 0);
  EXPECT_FALSE(IsBlocked());
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));

  HasGoods = false;
  Services.Store()->CheckUnverifiedTransactions();
  EXPECT_FALSE(Server.IsWaitingForResponse()) << "no purchase is left to verify";
}

TEST_F(BrannickStoreTest, HasAProductForEachPriceOfAnOffer) {
  for (const auto& offer : DataRoot.StaticOffers().Collection()) {
    const auto product = offer.ProductId();
    // An offer without a product passes. The message is evaluated only on failure, and then there
    // is a product to print.
    EXPECT_TRUE(!product || Services.Store()->PriceOf(*product)) << *product;
  }
}

TEST_F(BrannickStoreTest, OnlyTheBuyerIsNotified) {
  EXPECT_EQ(TryToBuy(kPaidOffer), 1);
  EXPECT_EQ(Bought, 1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::RewardsPopup));

  // The next purchase doesn't call the callback of the last one.
  Buy(kPaidOffer);
  Server.AnswerAll();
  EXPECT_EQ(Bought, 1);
}

TEST_F(BrannickStoreTest, BuyersAreAskedToProtectTheirAccount) {
  SocialManager social(Logger, Services);
  // The services get the address of a local object, so it is taken back at the end of the test.
  Services.SetSocialManager(&social);
  Server.On("api/offers/getfree",
            {AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{}]}")});
  // Both answers to the question must complete the purchase, for free and for paid offers alike.
  for (const auto& [offer, answer] :
       {std::pair(kFreeOffer, "ConfirmationPopup/Left"), {kPaidOffer, "ConfirmationPopup/Right"}}) {
    TryToBuy(offer);
    // `std::exchange` also resets the counter, so each check covers just the time since the last
    // one.
    EXPECT_EQ(std::exchange(Bought, 0), 0) << "the question is shown before the purchase";
    ASSERT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Driver.Tap(answer));
    EXPECT_EQ(std::exchange(Bought, 0), 1);
  }
  EXPECT_TRUE(Screens().IsVisible(PanelType::AccountManagement));
  Services.SetSocialManager(nullptr);
}

TEST_F(BrannickStoreTest, AFailedPurchaseUnblocksTheScreen) {
  Platform().PurchaseFailure = PurchaseFailureReason::UserCancelled;
  EXPECT_EQ(TryToBuy(kPaidOffer), 0);
  const auto isToldOfFailure = testing::HasSubstr(Texts.Translate("I_PURCHASE_FAILED"));
  EXPECT_THAT(Driver.Dump(), testing::Not(isToldOfFailure))
      << "no error is shown if the player has cancelled";
  // A failure applies to one purchase: those in the loop below reach the server although it is not
  // reset.
  Platform().PurchaseFailure = PurchaseFailureReason::PaymentDeclined;
  EXPECT_EQ(TryToBuy(kPaidOffer), 0);
  EXPECT_THAT(Driver.Dump(), isToldOfFailure);

  for (const char* const status : {"error", "empty"}) {
    // `status` is captured by value, because the server keeps this function beyond the current
    // round of the loop.
    Server.On(kVerify, [this, status](const auto&) { return Verdict(status); });
    EXPECT_EQ(TryToBuy(kPaidOffer), 1) << status;
    EXPECT_EQ(Services.LocalData()->TransactionsEventData().Get().back().Status, "rejected");
  }
  // The first answer only confirms another purchase. The second one confirms all purchases, but
  // doesn't call the buyer's callback.
  for (const char* const answer :
       {"{Status: \"ok\", ConfirmedProducts: [{TransactionId: \"other\"}]}",
        "{Status: \"fixall\"}"}) {
    Server.On(kVerify, {AnsweringCommunicator::Written<Tables::PaymentStatus>(answer)});
    EXPECT_EQ(TryToBuy(kPaidOffer), 1) << answer;
  }
  // Even if the request itself is refused, the screen must be unblocked, which `TryToBuy` checks.
  Server.Refuse(kVerify);
  EXPECT_EQ(TryToBuy(kPaidOffer), 1);

  // Replaces the static offer that the player's offer refers to. Its new price has no product, so
  // no payment begins.
  Receive<Tables::StaticOffers>("{Collection: [{Id: 1002, Price: P1}]}");
  EXPECT_EQ(TryToBuy(kPaidOffer), 0) << "the store has no such product";
  EXPECT_EQ(Bought, 0);
}

// The server is asked twice to verify an older purchase, while the player buys the same product.
TEST_F(BrannickStoreTest, AnOlderPurchaseDoesNotAffectTheRunningOne) {
  auto& listener = VanticStoreListener::Current();
  // A reference, so that the checks below see the list as it is at that moment.
  const auto& pending = listener.NotConfirmedTransactions();
  const auto answer = [&](const std::string& status, const std::string& id) {
    const std::string purchase = status == "ok"
                                     ? "ConfirmedProducts: [{TransactionId: \"" + id +
                                           "\", ProductId: \"com.brannick.game.offer.5\"}]"
                                     : "ErrorTransactionIds: [\"" + id + "\"]";
    Server.On(kVerify, {AnsweringCommunicator::Written<Tables::PaymentStatus>(
                           "{Status: \"" + status + "\", " + purchase + "}")});
    // Replaces the answer set just before by one without any tables.
    if (status == "none") Server.On(kVerify);
    Server.AnswerNext();
  };
  for (const std::string status : {"ok", "error", "empty", "none"}) {
    // The answer names the right transaction, no usable id, or the id of an unrelated order. In
    // the last two cases the store has to find out by itself which purchase is meant.
    for (const auto& [isNamed, otherId] : {std::pair(true, ""), {false, ""}, {false, "order 7"}}) {
      for (const bool isPaid : {true, false}) {
        SCOPED_TRACE(status + (isNamed ? ", by its id" : otherId) + (isPaid ? ", paid" : ""));
        Platform().Buy("com.brannick.game.offer.5", "1002");
        Driver.Step(2);
        const auto older = pending.back();
        // Reports the same transaction again, which adds the second request to verify it.
        listener.OnPurchased(older);
        // Doesn't use the helper `Buy`, which would step the driver and so complete the payment in
        // both cases of `isPaid`.
        Services.Store()->Buy(DataRoot.PlayerOffersCache().Find(kPaidOffer).get(),
                              [this] { ++Bought; });
        // If paid, the new transaction is already in the list when the answers about the older one
        // arrive. Otherwise they arrive while the payment still runs.
        if (isPaid) Driver.Step(2);
        for (int i = 0; i < 2; ++i)
          answer(status, isNamed ? older.TransactionId : otherId);
        Driver.Step(2);
        EXPECT_TRUE(IsBlocked());
        EXPECT_EQ(Bought, 0);
        // With `ok` the older purchase is confirmed and just the new one is left. With the other
        // statuses both remain, and the next answer removes only the new one, so the count goes
        // from 2 to 1.
        ASSERT_EQ(pending.size(), status == "ok" ? 1 : 2);
        answer("ok", isNamed ? pending.back().TransactionId : otherId);
        EXPECT_FALSE(IsBlocked());
        EXPECT_EQ(std::exchange(Bought, 0), 1);
        EXPECT_EQ(pending.size(), status == "ok" ? 0 : 1);
        // Removes what is left, since the next combination counts the pending transactions again.
        Services.Store()->ConfirmAllTransactions();
      }
    }
  }
}

// The server's answer contains no transaction id.
TEST_F(BrannickStoreTest, AFailedVerificationDoesNotUseUpTheNextAnswer) {
  for (int i = 0; i < 2; ++i)
    Platform().Buy("com.brannick.game.offer.5", "1002");
  Driver.Step(2);
  const auto& pending = VanticStoreListener::Current().NotConfirmedTransactions();
  // A copy, because the transaction may leave the list before the id is compared.
  const std::string unverified = pending.front().TransactionId;
  // The first purchase's request is lost, so the answer that follows belongs to the second. It
  // names only the product, which both purchases share, and must not be credited to the first.
  Server.LoseNext();
  Server.On(
      kVerify,
      {AnsweringCommunicator::Written<Tables::PaymentStatus>(
          "{Status: \"ok\", ConfirmedProducts: [{ProductId: \"com.brannick.game.offer.5\"}]}")});
  Server.AnswerNext();
  ASSERT_EQ(pending.size(), 1U);
  EXPECT_EQ(pending.front().TransactionId, unverified);
}

TEST_F(BrannickStoreTest, FreeOffersComeFromTheServer) {
  Server.On("api/offers/getfree",
            {AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{}]}")});
  Buy(kFreeOffer);
  Server.AnswerAll();
  // The request carries the id of the player's offer, 6, and not the static 1001.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/offers/getfree offer_id=6"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));

  // An answer without rewards is no purchase, so the callback must not be called.
  Server.On("api/offers/getfree", {AnsweringCommunicator::Written<Tables::Alert>("{}")});
  TryToBuy(kFreeOffer);
  EXPECT_EQ(Bought, 0);
}

}  // namespace
