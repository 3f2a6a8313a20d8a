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

// Sells the game's offers. The platform's store takes the payment, and the game server verifies the
// receipt and grants the goods. Only one purchase runs at a time, and it blocks input.
class BrannickStore final : public Base::Living {
 public:
  using Product = Ostrel::Vantic::Payments::StoreProduct;
  using Update = Data::DataUpdatedEventArgs;

  BrannickStore(ServiceLocator& services, std::shared_ptr<Ostrel::Core::IOstrelLogger> logger,
                IApplicationController& application);

  // Called when the player has logged in.
  void Initialize();
  // Raised once, when the products are known.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> InitializedEvent;

  const std::vector<Product>& Products() const { return _store.Products(); }
  // Finds a product by the id that offers use. Null if there is no such product, or it isn't known
  // yet.
  const Product* GetProduct(std::string_view productId) const;
  // Returns the price as text for the player. Empty until the platform has sent it.
  std::optional<std::string> PriceOf(std::string_view productId) const;

  // The game server grants free offers at once. `onBought` is called after the player has received
  // the goods, and has possibly been asked to protect his account. Without `onBought`, the store
  // itself shows what the player got.
  void Buy(const Model::OfferInstance* offer, Base::Callback<void()> onBought = {});
  void Buy(const std::string& productId, uint32_t subId);

  // Asks the server again to verify purchases that were paid but never confirmed. This happens once
  // per run, as soon as the products are known.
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
  // The rewards of payments that were confirmed late. They are kept until the player has seen them,
  // since other answers replace the table of rewards, and the game may restart.
  std::vector<Model::RewardEntrySlot>& LateRewards() const;
  void WaitForHome();
  Platform::Routine ShowLateRewards();
  bool IsPlayerAtHome() const;
  void AskToProtectAccount(Base::Callback<void()> onAsked) const;
  Base::Callback<void()> End();

  void Block() const;
  void Unblock() const;
  void Toast(std::string_view tag) const;

  // The purchase that is running. Its transaction begins when the platform has received the
  // payment.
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
  // The purchases that the server is verifying, in the order of its answers. Each one expires with
  // its request, even if the request fails.
  std::vector<std::weak_ptr<const PaidPurchase>> _asked;
  Platform::RoutineHandle _waitingForHome;
  bool _hasCheckedTransactions = false;
};

}  // namespace Brannick
