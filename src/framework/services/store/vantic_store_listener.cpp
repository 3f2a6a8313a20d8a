/*
 * Tracks how far the platform's initialization has come and which purchases still await
 * confirmation, and forwards the platform's callbacks to the store if one is set. State and
 * purchases are recorded before the store is called, so it finds them up to date. Without a store,
 * only the notification is dropped.
 */
#include "framework/services/store/vantic_store_listener.h"

#include <utility>

#include "framework/core/kernel/process_state.h"
#include "framework/services/store/vantic_store.h"

namespace Ostrel::Vantic::Payments {

VanticStoreListener& VanticStoreListener::Current() {
  return Kernel::ProcessState::Current().Slot<VanticStoreListener>();
}

void VanticStoreListener::Setup(VanticStore& store) {
  _store = &store;
}

void VanticStoreListener::InitializePlatform(Ports::IPurchases& purchases,
                                             std::vector<Ports::ProductDefinition> products) {
  if (_state != State::Idle) return;
  // Set before the call, so that the result of a callback made during Initialize isn't
  // overwritten.
  _state = State::Initializing;
  purchases.Initialize(std::move(products), *this);
}

void VanticStoreListener::Forget(const Ports::Purchase& purchase) {
  // Copies the id, because `purchase` may be an element of the very vector that is being changed.
  std::erase_if(_notConfirmedTransactions, [id = purchase.TransactionId](const auto& each) {
    return each.TransactionId == id;
  });
}

void VanticStoreListener::OnInitialized() {
  _state = State::Initialized;
  if (_store) _store->OnInitialized();
}

void VanticStoreListener::OnInitializeFailed(Ports::InitializationFailureReason reason) {
  _state = State::Idle;
  if (_store) _store->OnInitializeFailed(reason);
}

void VanticStoreListener::OnPurchased(const Ports::Purchase& purchase) {
  // A repeated delivery replaces the old entry, so each transaction id is listed only once.
  Forget(purchase);
  _delivered.insert(purchase.TransactionId);
  _notConfirmedTransactions.push_back(purchase);
  if (_store) _store->ProcessPurchase(purchase);
}

void VanticStoreListener::OnPurchaseFailed(const Ports::PlatformProduct& product,
                                           Ports::PurchaseFailureReason reason) {
  if (_store) _store->OnPurchaseFailed(product, reason);
}

}  // namespace Ostrel::Vantic::Payments
