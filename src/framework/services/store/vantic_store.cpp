/*
 * Takes a purchase from the platform's dialog through the server's verification to its
 * confirmation at the platform. Buy opens the dialog, and the listener reports the outcome to
 * ProcessPurchase or OnPurchaseFailed. Validate reads the receipt, stores the offer's id and hands
 * the purchase to the game, whose server answer comes back through OnTransactionSuccess or
 * OnTransactionFails. The listener's list of unconfirmed purchases is what links these steps, so a
 * purchase can be sent again later. Initialize must come first, because the callbacks and the
 * storage come from the game.
 */
#include "framework/services/store/vantic_store.h"

#include <algorithm>
#include <utility>

#include "base/format.h"
#include "base/number_text.h"
#include "framework/services/analytics/analytics_event.h"
#include "framework/services/store/receipt.h"
#include "framework/services/store/vantic_store_listener.h"

namespace Ostrel::Vantic::Payments {
namespace {

// The result refers to the product's own string, so it must not outlive the product.
const std::string& IdOf(const Ports::PlatformProduct& product) {
  return product.Definition.Id;
}

// CurrencySymbol and CountryCode stay empty, and the price is the text that the platform has
// already formatted.
StoreProduct ToStoreProduct(const Ports::PlatformProduct& product) {
  return {.ID = IdOf(product),
          .Name = product.LocalizedTitle,
          .Description = product.LocalizedDescription,
          .CurrencySymbol = {},
          .CurrencyCode = product.IsoCurrencyCode,
          .FormattedPrice = product.LocalizedPriceText,
          .CountryCode = {}};
}

}  // namespace

// The logger must be set up before the services are moved from. This holds because _logger is
// declared before _services in the class, and members are initialized in the order of their
// declaration.
VanticStore::VanticStore(Services services)
    : _logger(services.Logger, "STORE"), _services(std::move(services)) {}

void VanticStore::Initialize(Game game) {
  _logger.Info("initialization starts");
  // The game is stored before the listener gets this store, because the functions that the
  // listener calls use the game's callbacks.
  _game = std::move(game);
  VanticStoreListener& listener = VanticStoreListener::Current();
  listener.Setup(*this);
  // A repeated call still replaces the game and registers the store with the listener, but doesn't
  // load the products again.
  if (_isInitialized) return _logger.Info("initialization neglected, already initialized");
  // The listener can be initialized already when this store is not, for example if an earlier
  // store did it. Then the products are taken over at once.
  if (listener.IsInitialized()) return OnInitialized();
  listener.InitializePlatform(*_services.Purchases, _game.Products);
}

void VanticStore::OnInitialized() {
  _isInitialized = true;
  // This invalidates the pointers that GetProduct has returned.
  _storeProducts.clear();
  for (const Ports::PlatformProduct& product : _services.Purchases->Products()) {
    _storeProducts.push_back(ToStoreProduct(product));
    _logger.Info("received product: " + IdOf(product));
  }
  // The event is emptied before its callbacks run, so none of them can be called a second time. As
  // _isInitialized is already set, a callback that subscribes again gets false.
  std::exchange(_onInitializedOnce, {})();
}

// The store stays uninitialized, so Buy does nothing but log, and the subscribers keep waiting.
void VanticStore::OnInitializeFailed(Ports::InitializationFailureReason reason) {
  _logger.Info(Base::Format("Purchasing is not supported: {0}", reason));
}

bool VanticStore::SubscribeForInitialization(Base::Callback<void()> callback) {
  if (_isInitialized) return false;
  _onInitializedOnce.Add(std::move(callback));
  return true;
}

void VanticStore::Shutdown() {
  VanticStoreListener::Current().Clear();
}

// The pointer refers to an element of _storeProducts and is valid until OnInitialized fills the
// list again.
const StoreProduct* VanticStore::GetProduct(std::string_view productId) const {
  const auto found = std::ranges::find(_storeProducts, productId, &StoreProduct::ID);
  return found == _storeProducts.end() ? nullptr : &*found;
}

// Searches the platform's own products, not the converted ones in _storeProducts, because
// confirming and logging need the platform's data.
const Ports::PlatformProduct* VanticStore::GetVanticProduct(const std::string& productId) {
  if (!_isInitialized) {
    _logger.Info("Purchasing is not supported can't get product from vantic store");
    return nullptr;
  }
  const auto& products = _services.Purchases->Products();
  const auto found = std::ranges::find(products, productId, IdOf);
  if (found != products.end()) return &*found;
  _logger.Error("Purchasing is supported but no product was found in received controller by id: " +
                productId);
  return nullptr;
}

void VanticStore::Buy(const std::string& productId, uint32_t subId) {
  if (!_isInitialized) return _logger.Info("cannot buy, store is not initialized");
  if (productId.empty()) return _logger.Error("null product id to buy");
  // The ids are remembered because the reports to StoreDialogClosed take them from here, and
  // RememberSubId falls back on them if the receipt names no offer.
  _boughtProductID = productId;
  _boughtProductSubID = subId;
  _logger.Info("buying " + productId);
  _game.Callbacks.TransactionStart();
  if (UseFakeBuy) {
    // The platform isn't involved here, so no listener call will follow. The game ends the
    // transaction itself by calling the callback it is given.
    _game.Callbacks.FakeBuy(productId, subId, _game.Callbacks.TransactionEnd);
  } else {
    // The offer's id travels as the payload of the purchase, so 42 becomes "42". RememberSubId
    // reads it back from the receipt.
    _services.Purchases->Buy(productId, std::to_string(subId));
  }
}

void VanticStore::OnPurchaseFailed(const Ports::PlatformProduct& product,
                                   Ports::PurchaseFailureReason reason) {
  using enum Ports::PurchaseFailureReason;
  _game.Callbacks.StoreDialogClosed({.Product = &product,
                                     .ProductId = _boughtProductID,
                                     .SubId = _boughtProductSubID,
                                     .FailureReason = Base::EnumText(reason),
                                     .TransactionId = {}});
  // The transaction ends for each reason, even a cancellation, or the player would stay locked
  // out. The checks below only decide what is logged.
  _game.Callbacks.TransactionEnd();
  if (reason == UserCancelled) return;
  if (reason == SignatureInvalid) return _logger.Error("SIGNATURE NOT VALID !!!!");
  _logger.Warning(Base::Format("Purchase have failed because of: {0}", reason),
                  {Base::Format("Purchase failed, Product details: Id ({0})", IdOf(product))});
}

void VanticStore::ProcessPurchase(const Ports::Purchase& purchase) {
  if (!SendVerificationRequest) {
    return _logger.Info("TEST - disabled validation request sending...");
  }
  const std::string& productId = IdOf(purchase.Product);
  // Nothing is sent to the server from here while the game is loading. CheckUnverifiedTransactions
  // can send the purchase later if the listener still lists it as unconfirmed.
  if (!_canProcessPurchases) {
    return _logger.Info(
        Base::Format("Product purchase processing is waiting for loading to end: "
                     "TransactionId({0}), ProductId({1})",
                     purchase.TransactionId, productId));
  }
  _logger.Info("process purchase: " + productId);
  _game.Callbacks.StoreDialogClosed({.Product = &purchase.Product,
                                     .ProductId = _boughtProductID,
                                     .SubId = _boughtProductSubID,
                                     .FailureReason = {},
                                     .TransactionId = purchase.TransactionId});
  Validate(purchase);
}

void VanticStore::CheckUnverifiedTransactions() {
  // This must be a copy. Validate calls the game, and if that leads to a confirmation, the
  // listener's list changes during the loop.
  const auto purchases = VanticStoreListener::Current().NotConfirmedTransactions();
  for (const Ports::Purchase& purchase : purchases)
    Validate(purchase);
}

void VanticStore::Validate(const Ports::Purchase& purchase) {
  // Tries again after a second, and goes on doing so until SetCanProcessPurchases allows it. The
  // game's CoroutineRunner must not be null here.
  if (!_canProcessPurchases) {
    _game.CoroutineRunner->Run(ValidateLater(purchase));
    return;
  }
  const std::optional<Receipt> receipt = ReadReceipt(purchase.Receipt);
  if (!receipt) {
    _logger.Warning(purchase.Receipt.empty()
                        ? "Purchased product do not have receipt"
                        : "Cannot return transaction data exception was thrown");
    _logger.Warning("empty transaction data");
    // The purchase is not confirmed, because the server has never seen it. No answer will come
    // either, so the transaction has to end here.
    _game.Callbacks.CannotVerify();
    return _game.Callbacks.TransactionEnd();
  }
  // The offer must be stored before CollectSubIds reads the storage, or its id would be absent
  // from the request. On this path the transaction stays open until the server's answer.
  RememberSubId(IdOf(purchase.Product), *receipt);
  _game.Callbacks.BuyVerification(purchase, receipt->TransactionData, CollectSubIds());
}

// The purchase is taken by value, because the coroutine continues after the caller's reference may
// have become invalid.
Platform::Routine VanticStore::ValidateLater(Ports::Purchase purchase) {
  co_await Platform::WaitSeconds(1);
  Validate(purchase);
}

// If the game ended while the player was paying, only the receipt still contains the offer's id.
void VanticStore::RememberSubId(const std::string& productId, const Receipt& receipt) {
  const bool isBoughtLast = _boughtProductID == productId;
  // The receipt takes precedence over memory: a payload of "42" gives 42 even after a restart. If
  // it holds no number, the offer of the last Buy is used when the product matches, and otherwise
  // 0, which stands for an unknown offer.
  const uint32_t subId = Base::ParseWhole<uint32_t>(receipt.DeveloperPayload)
                             .value_or(isBoughtLast ? _boughtProductSubID : 0);
  // This must follow the line above, which still needs the remembered offer.
  if (isBoughtLast) ForgetBoughtProduct();
  auto& setting = _game.Storage->PurchasedSubIds();
  auto all = setting.Get();
  const PurchasedSubId bought = {productId, subId};
  // Validate can run several times for one purchase, so a pair that is stored already isn't added
  // again.
  if (subId == 0 || std::ranges::count(all, bought) > 0) return;
  all.insert(all.begin(), bought);
  setting.Set(all);
}

void VanticStore::ForgetBoughtProduct() {
  _boughtProductID.clear();
  _boughtProductSubID = 0;
}

// Returns the offers of all stored purchases, not just of the one being verified, with the newest
// first, since RememberSubId inserts at the front.
std::vector<uint32_t> VanticStore::CollectSubIds() const {
  std::vector<uint32_t> subIds;
  for (const PurchasedSubId& each : _game.Storage->PurchasedSubIds().Get()) {
    if (!each.ProductId.empty() && each.SubId != 0) subIds.push_back(each.SubId);
  }
  return subIds;
}

void VanticStore::OnTransactionSuccess(std::span<const PurchasedProduct> purchasedProducts,
                                       PaymentTotals totals) {
  if (purchasedProducts.empty()) {
    _logger.Warning("Can't confirm any product, given products list is null or count is <= 0");
  }
  for (const PurchasedProduct& purchased : purchasedProducts) {
    const Ports::PlatformProduct* const product = GetVanticProduct(purchased.ProductId);
    const std::string receipt = Confirm(purchased, product);
    if (!product || receipt.empty()) continue;  // the product is unknown, or was confirmed before
    LogPurchase(*product, receipt);
    LogMultiPurchase(purchasedProducts, totals);
  }
  // This is also reached if the list is empty or nothing could be confirmed, so the player isn't
  // left locked.
  _game.Callbacks.TransactionEnd();
}

// The purchase isn't confirmed and its stored offer remains, so CheckUnverifiedTransactions can
// send it again.
void VanticStore::OnTransactionFails() {
  _game.Callbacks.TransactionEnd();
  ForgetBoughtProduct();
}

// Confirms the purchase and returns its receipt, or an empty string if there is nothing to confirm.
// The player may have bought the product twice before the server answers, so only the purchase with
// the given transaction is confirmed.
std::string VanticStore::Confirm(const PurchasedProduct& purchased,
                                 const Ports::PlatformProduct* product) {
  const std::string& productId = purchased.ProductId;
  auto& setting = _game.Storage->PurchasedSubIds();
  auto subIds = setting.Get();
  // The stored offer is removed before anything can return early, because the server's answer
  // settles it even if the platform no longer knows the product.
  if (std::erase(subIds, PurchasedSubId{productId, purchased.SubId}) > 0) setting.Set(subIds);
  if (!product) {
    _logger.Warning(
        "Can't get product from store but it was received as confirmed from server. "
        "Product type: " +
        productId);
    return "";
  }
  VanticStoreListener& listener = VanticStoreListener::Current();
  const auto& pending = listener.NotConfirmedTransactions();
  const auto found = std::ranges::find_if(pending, [&](const Ports::Purchase& each) {
    // Without a transaction id, the first pending purchase of the product is taken.
    return purchased.TransactionId.empty() ? IdOf(each.Product) == productId
                                           : each.TransactionId == purchased.TransactionId;
  });
  if (found == pending.end()) {
    _logger.Info(productId + " product was not removed from list of not Confirmed transactions");
    return "";
  }
  // A copy is needed because Forget changes the list that the iterator points into, and the
  // receipt is still returned afterwards.
  const Ports::Purchase purchase = *found;
  _logger.Info("Confirming product: " + productId);
  _services.Purchases->Confirm(purchase);
  _logger.Info("Trying to remove: " + productId + " from the not confirmed products");
  // From now on, a repeated answer with the same transaction id finds nothing pending. Confirm
  // then returns an empty string, and the purchase isn't logged twice.
  listener.Forget(purchase);
  _logger.Info(productId +
               " product is successfully removed from list of not Confirmed transactions");
  return purchase.Receipt;
}

void VanticStore::ConfirmAllTransactions() {
  if (!_isInitialized) return;
  VanticStoreListener& listener = VanticStoreListener::Current();
  // The list is copied because Forget changes the original within the loop.
  const auto purchases = listener.NotConfirmedTransactions();
  for (const Ports::Purchase& purchase : purchases) {
    _logger.Info("Confirming pending transaction" + IdOf(purchase.Product));
    _services.Purchases->Confirm(purchase);
    listener.Forget(purchase);
  }
}

void VanticStore::LogPurchase(const Ports::PlatformProduct& product, const std::string& receipt) {
  // Amount and currency are what the platform charges in the player's country, unlike the prices
  // in PurchasedProduct, which are in the server's currency.
  Analytics::AnalyticsPurchaseEvent event = {.Amount = product.LocalizedPrice,
                                             .Currency = product.IsoCurrencyCode,
                                             .ItemId = IdOf(product)};
  // An unreadable receipt doesn't stop the event: it is sent with an empty receipt and signature.
  if (const std::optional<Receipt> content = ReadReceipt(receipt)) {
    event.Receipt = content->SignedData;
    event.Signature = content->Signature;
  } else {
    _logger.Error("purchase get payload error");
  }
  if (event.Receipt.empty()) _logger.Warning("cannot get receipt from google play purchase");
  if (event.Signature.empty()) _logger.Info("cannot get signature from google play purchase");
  _services.Analytics->SendPurchaseEvent(event);
}

void VanticStore::LogMultiPurchase(std::span<const PurchasedProduct> purchasedProducts,
                                   PaymentTotals totals) {
  const auto events = AnalyticsThresholdEventFactory::GetEvents(purchasedProducts, totals);
  if (events.empty()) return;
  _logger.Info(
      Base::Format("Sending appsflyer events: amount of events: {0}, currentSpentSum: {1}, "
                   "boughtOfferCount: {2}",
                   events.size(), totals.SpentSum, totals.BoughtOfferCount));
  for (const auto& event : events)
    _services.Analytics->SendEvent(*event);
}

}  // namespace Ostrel::Vantic::Payments
