/*
 * Plays purchases through the store against the device's purchase port and compares the order of
 * its callbacks, kept as one text. A purchase starts with Buy, is reported by the port while
 * frames run, goes to the verification callback and stays pending until the server's answer is
 * passed to OnTransactionSuccess. Pending purchases outlive a GameRun, and some tests also reset
 * the process state to see what comes back from the platform and from disk. Frames only advance in
 * TakeStory or by explicit steps, so where those calls stand decides what the store has seen.
 */
#include "framework/services/store/vantic_store.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/core/kernel/process_state.h"
#include "framework/services/analytics/analytics_event.h"
#include "framework/services/ports/device_purchases.h"
#include "platform/device/host.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic::Payments {
namespace {

// Both kinds of event go into the same text, so the tests also see whether a purchase is recorded
// before its milestones.
struct RecordingAnalytics final : Analytics::IAnalyticsService {
  void Initialize() override {}
  void SendEvent(const Analytics::AnalyticsEvent& event) override { Events += event.Name + ";"; }
  void SendPurchaseEvent(const Analytics::AnalyticsPurchaseEvent& event) override {
    Events += event.ItemId + " " + event.Amount.ToText() + " " + event.Signature + ";";
  }
  std::string Events;
};

// One run of the game, with its own store. All calls from the store are recorded in `Story`.
struct GameRun : IPurchasedProductsStorage {
  explicit GameRun(const std::shared_ptr<Ports::IPurchases>& purchases)
      : Store({.Logger = Logger, .Analytics = &Analytics, .Purchases = purchases}) {
    Store.Initialize(
        {.Products = {{"offer.5"}, {"offer.10"}},
         .Callbacks = {.TransactionStart = [this] { Story += "start;"; },
                       .TransactionEnd = [this] { Story += "end;"; },
                       .StoreDialogClosed =
                           [this](const VanticStore::DialogResult& result) {
                             // The reason is empty after a success, so "closed offer.5;" means
                             // paid and "closed offer.10Unknown;" means failed.
                             Story += "closed " + result.ProductId + result.FailureReason + ";";
                             TransactionId = result.TransactionId;
                           },
                       .BuyVerification =
                           [this](const auto&, const auto& data, const auto& subIds) {
                             Story += "verify";
                             for (const uint32_t subId : subIds)
                               Story += " " + std::to_string(subId);
                             Story += ";";
                             // Only the data of the latest verification is kept, so a test that
                             // looks for one particular call has to clear it first.
                             TransactionData = data;
                           },
                       .CannotVerify = [this] { Story += "can't verify;"; },
                       .FakeBuy =
                           [this](const std::string& productId, uint32_t, const auto& completed) {
                             // Completes at once, inside the callback, so "end;" follows directly
                             // after "fake".
                             Story += "fake " + productId + ";";
                             completed();
                           }},
         .Storage = this,
         .CoroutineRunner =
             &Platform::GameObject::Create("runner").Add<Wrappers::DefaultCoroutineRunner>()});
    Store.SetCanProcessPurchases(true);
  }
  LocalDataSetting<SubIds>& PurchasedSubIds() override { return Bought; }

  // Runs two frames before it returns the story and empties it. Calls made just before it
  // therefore have time to be answered, and each expectation covers only what happened since the
  // previous call.
  std::string TakeStory() {
    Platform::Runtime::Current().Step(0.1);
    Platform::Runtime::Current().Step(0.1);
    return std::exchange(Story, {});
  }

  std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  PlayerPrefsLocalDataStorage Storage{Logger, "KP_", Platform::Host::Current().Settings(), nullptr};
  LocalDataGroup Shared{Logger, "shared", Storage};
  LocalDataSetting<SubIds>& Bought = Shared.Create<SubIds>("purchased_sub_ids");
  RecordingAnalytics Analytics;
  std::string Story;
  std::string TransactionId;
  std::string TransactionData;
  // Declared last, so it is built after the logger and analytics it receives and destroyed before
  // the strings its callbacks write to.
  VanticStore Store;
};

struct VanticStoreTest : testing::Test {
  // The process state is shared by the tests in this program. Without the reset, the next test
  // would start with what this one left behind.
  ~VanticStoreTest() override { Kernel::ProcessState::Reset(); }

  // Ends the process. The next one finds the platform's store unchanged.
  void RestartProcess() {
    Kernel::ProcessState::Reset();
    Purchases = std::make_shared<Ports::DevicePurchases>();
  }

  Platform::Runtime Runtime;
  std::shared_ptr<Ports::DevicePurchases> Purchases = std::make_shared<Ports::DevicePurchases>();
};

TEST_F(VanticStoreTest, PricesFollowThePlayersLanguage) {
  std::string& language = Platform::Host::Current().Device().LanguageCode;
  // This is a reference into the host's device, so the change reaches beyond this test and has to
  // be undone at the end. A failed EXPECT_EQ doesn't leave the function, so the language is still
  // restored.
  const std::string before = std::exchange(language, "de");
  GameRun run(Purchases);
  run.TakeStory();  // also runs two frames, in which the store loads its products
  EXPECT_EQ(run.Store.GetProduct("offer.5")->FormattedPrice, "4,99\u00A0€");
  language = before;
}

TEST_F(VanticStoreTest, OnlyTheServersAnswerEndsAPurchase) {
  GameRun run(Purchases);
  // This call is dropped without any callback, not even "end;". The frames in the TakeStory below
  // then finish the initialisation, so the same call works afterwards.
  run.Store.Buy("offer.5", 7);
  EXPECT_EQ(run.TakeStory(), "") << "the store isn't initialised yet";
  EXPECT_EQ(run.Store.GetProduct("offer.5")->FormattedPrice, "€4.99");

  run.Store.Buy("offer.5", 7);
  EXPECT_EQ(run.TakeStory(), "start;closed offer.5;verify 7;");
  EXPECT_EQ(run.TransactionData.find(R"({"orderId":"GPA.)"), 0) << run.TransactionData;
  // A failed answer ends the transaction for the player but keeps the purchase pending, which is
  // why the next check verifies it again.
  run.Store.OnTransactionFails();
  run.Store.CheckUnverifiedTransactions();
  EXPECT_EQ(run.TakeStory(), "end;verify 7;");

  // The answer names no transaction, only the product and sub id, and still settles the purchase:
  // the check after it adds no "verify".
  const PurchasedProduct confirmed = {.ProductId = "offer.5", .SubId = 7, .Price = 4.99F};
  for (int i = 0; i < 2; ++i)  // the server confirms the purchase twice
    run.Store.OnTransactionSuccess({&confirmed, 1}, {.SpentSum = 10, .BoughtOfferCount = 2});
  run.Store.CheckUnverifiedTransactions();
  EXPECT_EQ(run.TakeStory(), "end;end;");
  // The spent sum was 10 - 4.99 = 5.01 before, so this payment reaches both 6 and 10, and it is
  // the second one. The repeated answer only adds another "end;".
  EXPECT_EQ(run.Analytics.Events,
            "offer.5 4.99 recorded;payment_tresh_6;payment_tresh_10;payment_no_2;")
      << "each purchase is recorded once";
  EXPECT_TRUE(run.Bought.Get().empty());
}

TEST_F(VanticStoreTest, EachProductOfABatchSendsAllMilestones) {
  GameRun run(Purchases);
  run.TakeStory();
  // TakeStory lets the first purchase finish before the second one starts.
  for (const std::string id : {"offer.5", "offer.10"}) {
    run.Store.Buy(id, 7);
    run.TakeStory();
  }
  // The prices add up to the whole spent sum, so the batch starts from 0 and passes 6 and 10. The
  // milestones are worked out for the batch and sent after each product. The recorded amounts of
  // 4.99 and 9.99 come from elsewhere than these prices of 5 and 10.
  const PurchasedProduct confirmed[] = {{.ProductId = "offer.5", .SubId = 7, .Price = 5},
                                        {.ProductId = "offer.10", .SubId = 7, .Price = 10}};
  run.Store.OnTransactionSuccess(confirmed, {.SpentSum = 15, .BoughtOfferCount = 2});
  const std::string milestones = "payment_tresh_6;payment_tresh_10;payment_no_2;";
  EXPECT_EQ(run.Analytics.Events,
            "offer.5 4.99 recorded;" + milestones + "offer.10 9.99 recorded;" + milestones);
}

TEST_F(VanticStoreTest, AnAnswerConfirmsOnlyItsOwnPurchase) {
  GameRun run(Purchases);
  run.TakeStory();
  // Both purchases are of the same product with the same sub id, so only the transaction id tells
  // them apart.
  std::string transactionIds[2];
  for (std::string& id : transactionIds) {
    run.Store.Buy("offer.5", 7);
    run.TakeStory();
    id = run.TransactionId;
  }
  // Names the second purchase. The repeated answer must not fall back to the first one just
  // because the product matches.
  const PurchasedProduct confirmed = {.TransactionId = transactionIds[1], .ProductId = "offer.5"};
  for (int i = 0; i < 2; ++i)  // the server confirms the purchase twice
    run.Store.OnTransactionSuccess({&confirmed, 1}, {});
  // Cleared so that the id found below can only come from this check, not from an earlier
  // verification.
  run.TransactionData.clear();
  run.Store.CheckUnverifiedTransactions();
  EXPECT_THAT(run.TransactionData, testing::HasSubstr(transactionIds[0]))
      << "the first purchase is still unconfirmed";
}

TEST_F(VanticStoreTest, PaidPurchasesSurviveTheEndOfTheGame) {
  {
    GameRun run(Purchases);
    run.TakeStory();
    run.Store.Buy("offer.5", 7);
    // No frame has run since Buy, so the store shuts down while the purchase is still on its way.
    run.Store.Shutdown();
  }
  Runtime.Step(0.1);
  Runtime.Step(0.1);  // the player pays while the game restarts inside the process
  {
    GameRun run(Purchases);
    // The process goes on, and so does the purchases object. The new run can verify the purchase
    // without a "start" or "closed" of its own.
    run.Store.CheckUnverifiedTransactions();
    EXPECT_EQ(run.TakeStory(), "verify 7;") << "the receipt contains the offer's id";
  }
  RestartProcess();
  GameRun run(Purchases);
  // In a new process, the platform hands over the unconfirmed purchase again. The dialog result
  // then has neither a product id nor a failure reason, which leaves "closed ;".
  EXPECT_EQ(run.TakeStory(), "closed ;verify 7;");
  // Confirming settles the purchase with the platform as well, so the run after the next restart
  // has nothing to report.
  run.Store.ConfirmAllTransactions();
  RestartProcess();
  EXPECT_EQ(GameRun(Purchases).TakeStory(), "");
}

TEST_F(VanticStoreTest, SellsEvenIfItsFileIsDamaged) {
  GameRun(Purchases).TakeStory();
  // The first run has ended by now, so this purchase goes straight to the port, with the sub id 7
  // as its text.
  Purchases->Buy("offer.5", "7");
  Runtime.Step(0.1);
  const auto file =
      Platform::Host::Current().Device().PersistentDataFolder / "store" / "pending_purchases";
  // Half of the file is left, so it still exists but can't be read as a whole. The next process
  // starts with an empty story and goes on selling.
  std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
  RestartProcess();
  GameRun run(Purchases);
  EXPECT_EQ(run.TakeStory(), "");
  run.Store.Buy("offer.5", 7);
  EXPECT_EQ(run.TakeStory(), "start;closed offer.5;verify 7;");

  // From here on, the file can't be written.
  std::filesystem::remove(file);
  // A folder takes the file's place. Since it isn't empty, a plain remove can't clear it away
  // either.
  std::filesystem::create_directories(file / "full");
  run.Store.ConfirmAllTransactions();
  run.Store.Buy("offer.10", 1);
  EXPECT_EQ(run.TakeStory(), "start;closed offer.10Unknown;end;")
      << "a purchase that can't be saved must fail before it is paid";
}

TEST_F(VanticStoreTest, EveryFailureEndsTheTransaction) {
  // Counts for one attempt: it is never taken back here, yet the second run gets its products.
  Purchases->InitializationFailure = Ports::InitializationFailureReason::NoProductsAvailable;
  EXPECT_EQ(GameRun(Purchases).TakeStory(), "");
  GameRun run(Purchases);  // this run tries again
  run.TakeStory();
  // Walks the enum's own entries, so a new reason is tested without a change here. After the loop
  // the last reason isn't reset, but the next purchase goes through, so a reason applies to a
  // single purchase.
  for (const auto& [reason, name] : Base::kEnumEntries<Ports::PurchaseFailureReason>) {
    Purchases->PurchaseFailure = static_cast<Ports::PurchaseFailureReason>(reason);
    run.Store.Buy("offer.5", 7);
    EXPECT_EQ(run.TakeStory(), "start;closed offer.5" + std::string(name) + ";end;");
  }
  // The purchase itself succeeds, so the dialog closes without a reason. With no readable receipt
  // there is nothing to verify, and the transaction ends at once.
  Purchases->HasBrokenReceipts = true;
  run.Store.Buy("offer.5", 7);
  EXPECT_EQ(run.TakeStory(), "start;closed offer.5;can't verify;end;");
  run.Store.UseFakeBuy = true;
  run.Store.Buy("offer.10", 1);
  EXPECT_EQ(run.TakeStory(), "start;fake offer.10;end;");
}

}  // namespace
}  // namespace Ostrel::Vantic::Payments
