#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "framework/core/events/weak_event.h"
#include "framework/core/log/logger.h"
#include "framework/services/store/vantic_store.h"
#include "model/offers/transactions.h"
#include "model/records/reward_entry_slot.h"
#include "platform/frame/routine.h"

namespace Brannick {

namespace Data {
class DataUpdatedEventArgs;
}
namespace Tables {
class ConfirmedProduct;
class PaymentStatus;
}  // namespace Tables

// Sells the game's offers: the platform's store takes the money, the game server looks at the
// receipt and hands out the goods. One purchase runs at a time; meanwhile input is blocked.
class BrannickStore final : public Base::Living {
 public:
  using Product = Ostrel::Vantic::Payments::StoreProduct;
  using Update = Data::DataUpdatedEventArgs;

  BrannickStore(ServiceLocator& services, std::shared_ptr<Ostrel::Core::IOstrelLogger> logger,
                IApplicationController& application);

  // Once the player is logged in.
  void Initialize();
  // Raised once, when there are products.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> InitializedEvent;

  const std::vector<Product>& Products() const { return _store.Products(); }
  // By the id that offers name. Null when there is none, or none yet.
  const Product* GetProduct(std::string_view productId) const;
  // As the player sees it; nothing while the platform hasn't told it.
  std::optional<std::string> PriceOf(std::string_view productId) const;

  // Free offers come from the game server at once. `onBought` is called when the player has his
  // goods, and may have been asked to protect his account; without it the store itself shows what
  // he got.
  void Buy(const Model::OfferInstance* offer, Base::Callback<void()> onBought = {});
  void Buy(const std::string& productId, uint32_t subId);

  // Has the server look again at what was paid for and never confirmed: once a run, as soon as
  // there are products.
  void CheckUnverifiedTransactions();
  void ConfirmAllTransactions() { _store.ConfirmAllTransactions(); }

  // For developers: buying costs nothing, and receipts aren't sent.
  bool UseFakeBuy() const { return _store.UseFakeBuy; }
  void SetUseFakeBuy(bool isFake) { _store.UseFakeBuy = isFake; }
  void SetSendVerificationRequest(bool isSending) { _store.SendVerificationRequest = isSending; }

 private:
  using DialogResult = Ostrel::Vantic::Payments::VanticStore::DialogResult;
  using PaidPurchase = Ostrel::Vantic::Ports::Purchase;
  using SubIds = std::vector<uint32_t>;

  void OnStoreInitialized() { InitializedEvent.Invoke({}); }
  void ClaimFree(const Model::OfferInstance& offer);
  void FakeBuy(const std::string& productId, uint32_t subId,
               const Base::Callback<void()>& completed);
  void OnDialogClosed(const DialogResult& result);
  void Verify(const PaidPurchase& paid, const std::string& transactionData, const SubIds& subIds);
  void OnTransactionResult(const Update& update);
  void TrackVerification(std::string_view transactionId, bool isConfirmed);
  std::string TransactionOf(const Tables::ConfirmedProduct& confirmed);
  void OnConfirmed(const Tables::PaymentStatus& payment, const Update& update);
  void OnRefused();
  void HandOver(Base::Callback<void()> onBought, const Update& update);
  void HandOverAtHome(const Update& update);
  // Of payments that came through late, until the player has seen them: other answers replace the
  // table, and the game may restart before.
  std::vector<Model::RewardEntrySlot>& LateRewards() const;
  void WaitForHome();
  Platform::Routine ShowLateRewards();
  bool IsPlayerAtHome() const;
  void AskToProtectAccount(Base::Callback<void()> onAsked) const;
  Base::Callback<void()> End();

  void Block() const;
  void Unblock() const;
  void Toast(std::string_view tag) const;

  // What somebody buys at this moment. Its transaction begins when the platform has been paid.
  struct Purchase {
    Base::Callback<void()> OnBought;
    std::string TransactionId;
  };
  bool IsRunning(std::string_view transactionId) const {
    return _purchase && !transactionId.empty() && _purchase->TransactionId == transactionId;
  }

  ServiceLocator& _services;
  Ostrel::Core::OstrelLoggerWrapper _logger;
  Ostrel::Vantic::Payments::VanticStore _store;
  Model::TransactionDataCollector _tracker;
  std::optional<Purchase> _purchase;
  // What the server is asked about, in the order of its answers. Each goes with its request, also
  // with one that fails for good.
  std::vector<std::weak_ptr<const PaidPurchase>> _asked;
  Platform::RoutineHandle _waitingForHome;
  bool _hasCheckedTransactions = false;
};

}  // namespace Brannick
