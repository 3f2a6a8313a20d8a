#include "model/offers/transactions.h"

#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "framework/services/ports/purchases.h"
#include "model/offers/offers.h"
#include "tests/support/model/behaviour_recorder.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

struct TransactionsTest : testing::Test, ModelServices {
  TransactionsTest() {
    Services.SetNetworkCommunicatorBI(&Reports);
    Store<Tables::StaticOffers>(R"({Collection: [{Id: 3, Name: "Chest", ProductId: "offer.5",
        SubId: 8, Type: Gem, Price: P5, Image: 77}]})");
    Store<Tables::PlayerOfferRef>("{Id: 30, Offer: 3}");
    LogIn();
    Logger->TakeLines();
  }
  void Tap() { Collector.SetTransaction(DataRoot.PlayerOffersCache().Find(30).get(), StoreId); }
  void Answer(const std::string& failure, const std::string& id, uint32_t subId = 8) {
    Collector.UpdateTransactionDataAfterPurchase({.Product = &Product,
                                                  .ProductId = StoreId,
                                                  .SubId = subId,
                                                  .FailureReason = failure,
                                                  .TransactionId = id});
  }
  auto Stored() { return Services.LocalData()->TransactionsEventData().Get(); }

  const std::string StoreId = "dev.offer.5";  // may differ from the offer's ProductId
  BehaviourRecorder Reports;
  TransactionDataCollector Collector{Services};
  const Ostrel::Vantic::Ports::PlatformProduct Product{
      .LocalizedPrice = *Base::Decimal::Parse("4.90"), .IsoCurrencyCode = "EUR"};
};

TEST_F(TransactionsTest, EachStepIsReported) {
  Tap();
  const std::string tap = Reports.TakeRequests().at(0);
  EXPECT_THAT(tap, testing::MatchesRegex("bi/logpayment event_name=product_buy&bought_id=[0-9a-f]+&"
                                         "product_id=3&product_name=Chest&product_price=P5&"
                                         "product_type=Gem&icon_id=77"));
  Answer("", "T0", 9);
  EXPECT_THAT(Stored(), IsEmpty()) << "a purchase that the player didn't start isn't stored";
  EXPECT_THAT(Logger->TakeLines(), SizeIs(1));
  Answer("", "T1");
  EXPECT_THAT(Stored(), SizeIs(1));
  // The game may have restarted before the verification, so another collector continues.
  TransactionDataCollector next(Services);
  next.UpdateTransactionDataAfterVerification("T1", "ok");
  next.UpdateTransactionDataAfterVerification("T1", "ok");
  next.UpdateTransactionDataSummary(true, "T1");
  EXPECT_THAT(Reports.TakeRequests(),
              ElementsAre(AllOf(HasSubstr("event_name=payment&"),
                                HasSubstr("&currency=EUR&localized_price=4.9&status=auth&"
                                          "transaction_id=T1&product_price=P5&product_type=Gem"),
                                Not(HasSubstr("icon_id"))),
                          AllOf(HasSubstr("event_name=payment_verify&"), HasSubstr("&status=ok&")),
                          AllOf(HasSubstr("event_name=payment&"), HasSubstr("&status=accepted&"))));
  EXPECT_THAT(Stored(), IsEmpty());
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
}

TEST_F(TransactionsTest, CancelledOnesAreForgotten) {
  Tap();
  Tap();
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Warning: Had to remove volatile transaction data to avoid any "
                          "ambiguities. ProductId: offer.5, SubId: 8"));
  Answer("UserCancelled", "");
  EXPECT_THAT(Reports.TakeRequests().at(2), HasSubstr("&status=rejected&message=UserCancelled&"));
  Answer("", "T1");
  Collector.UpdateTransactionDataAfterVerification("T1", "ok");
  EXPECT_THAT(Stored(), IsEmpty());
  EXPECT_THAT(Reports.TakeRequests(), IsEmpty());
  EXPECT_THAT(Logger->TakeLines(), SizeIs(2));
}

TEST_F(TransactionsTest, RefusedOnesCanStillSucceed) {
  Tap();
  Answer("", "T1");
  Collector.UpdateTransactionDataAfterVerification("T1", "error");
  Collector.UpdateTransactionDataSummary(false, "T1");
  EXPECT_THAT(Stored(), SizeIs(1));
  Collector.UpdateTransactionDataAfterVerification("T1", "ok");
  Collector.UpdateTransactionDataSummary(true, "T1");
  EXPECT_THAT(Stored(), IsEmpty());
  EXPECT_THAT(Reports.TakeRequests(), SizeIs(6));
}

}  // namespace
}  // namespace Brannick::Model
