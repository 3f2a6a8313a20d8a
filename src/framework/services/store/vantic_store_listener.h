#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/weak.h"
#include "framework/services/ports/purchases.h"

namespace Ostrel::Vantic::Payments {

class VanticStore;

// Receives purchases from the platform as long as the process lives, and passes them to the store
// of the current run. The platform delivers each purchase only once per process. So the listener
// keeps all purchases that the server hasn't confirmed, even while there is no store.
class VanticStoreListener final : public Ports::IPurchasesListener {
 public:
  static VanticStoreListener& Current();

  void Setup(VanticStore& store);
  void Clear() { _store = nullptr; }

  // Initializes the platform's store, but only once per process, or again after a failure.
  void InitializePlatform(Ports::IPurchases& purchases,
                          std::vector<Ports::ProductDefinition> products);
  bool IsInitialized() const { return _state == State::Initialized; }

  const std::vector<Ports::Purchase>& NotConfirmedTransactions() const {
    return _notConfirmedTransactions;
  }
  void Forget(const Ports::Purchase& purchase);
  // Whether the transaction was delivered in this process, even if it has been confirmed since.
  bool HasDelivered(std::string_view transactionId) const {
    return _delivered.contains(transactionId);
  }

  void OnInitialized() override;
  void OnInitializeFailed(Ports::InitializationFailureReason reason) override;
  void OnPurchased(const Ports::Purchase& purchase) override;
  void OnPurchaseFailed(const Ports::PlatformProduct& product,
                        Ports::PurchaseFailureReason reason) override;

 private:
  enum class State { Idle, Initializing, Initialized };

  Base::Weak<VanticStore> _store;
  State _state = State::Idle;
  std::vector<Ports::Purchase> _notConfirmedTransactions;
  std::set<std::string, std::less<>> _delivered;
};

}  // namespace Ostrel::Vantic::Payments
