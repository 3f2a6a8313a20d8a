#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "base/event.h"
#include "base/record.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/ports/purchases.h"
#include "framework/services/storage/local_data.h"
#include "framework/services/store/analytics_threshold_event_factory.h"
#include "framework/services/store/purchased_product.h"

namespace Ostrel::Vantic::Payments {

// A product as the screens show it.
struct StoreProduct {
  std::string ID;
  std::string Name;
  std::string Description;
  std::string CurrencySymbol;
  std::string CurrencyCode;
  std::string FormattedPrice;
  std::string CountryCode;
};

// The product and the offer of a paid purchase, stored until the server confirms it.
struct PurchasedSubId {
  std::string ProductId;
  uint32_t SubId = 0;
  RECORD(ProductId, SubId);
  static constexpr auto JsonNames() { return std::to_array<std::string_view>({"Item1", "Item2"}); }

  bool operator==(const PurchasedSubId&) const = default;
};

class IPurchasedProductsStorage {
 public:
  using SubIds = std::vector<PurchasedSubId>;

  virtual ~IPurchasedProductsStorage() = default;
  virtual LocalDataSetting<SubIds>& PurchasedSubIds() = 0;
};

struct Receipt;

// Sells the products of the platform's store. A paid purchase stays pending at the platform until
// the game server has verified it and granted the goods, so nothing is lost if the game ends in
// between. For the main thread only.
class VanticStore : public Base::Living {
 public:
  // The result of the platform's purchase dialog.
  struct DialogResult {
    const Ports::PlatformProduct* Product = nullptr;
    std::string ProductId;  // from the last call of Buy, like SubId; empty after a restart
    uint32_t SubId = 0;
    std::string FailureReason;  // empty on success
    std::string TransactionId;  // only set on success
  };
  // The functions that the game provides for the store.
  struct Callbacks {
    // Between the calls of TransactionStart and TransactionEnd, the player can't do anything else.
    Base::Callback<void()> TransactionStart;
    Base::Callback<void()> TransactionEnd;
    Base::Callback<void(const DialogResult&)> StoreDialogClosed;
    // Sends the receipt to the server. The game passes the answer to OnTransactionSuccess,
    // OnTransactionFails or ConfirmAllTransactions.
    Base::Callback<void(const Ports::Purchase& purchase, const std::string& transactionData,
                        const std::vector<uint32_t>& subIds)>
        BuyVerification;
    Base::Callback<void()> CannotVerify;
    // Asks the server to grant the offer without payment.
    Base::Callback<void(const std::string& productId, uint32_t subId,
                        Base::Callback<void()> completed)>
        FakeBuy;
  };
  struct Game {
    std::vector<Ports::ProductDefinition> Products;
    VanticStore::Callbacks Callbacks;
    IPurchasedProductsStorage* Storage = nullptr;
    Wrappers::ICoroutineRunner* CoroutineRunner = nullptr;
  };

  struct Services {
    std::shared_ptr<Core::IOstrelLogger> Logger;
    Analytics::IAnalyticsService* Analytics = nullptr;
    std::shared_ptr<Ports::IPurchases> Purchases;
  };
  explicit VanticStore(Services services);

  // Loads the products. The platform's store itself is only initialized once per process.
  void Initialize(Game game);
  bool IsInitialized() const { return _isInitialized; }
  // Calls the callback once, when the products are loaded. If they are loaded already, returns
  // false and ignores the callback.
  bool SubscribeForInitialization(Base::Callback<void()> callback);

  const std::vector<StoreProduct>& Products() const { return _storeProducts; }
  // Null if there is no such product.
  const StoreProduct* GetProduct(std::string_view productId) const;

  // Purchases wait until the game can process them.
  bool CanProcessPurchases() const { return _canProcessPurchases; }
  void SetCanProcessPurchases(bool canProcess) { _canProcessPurchases = canProcess; }

  // The sub id identifies the offer, because several offers can share one product.
  void Buy(const std::string& productId, uint32_t subId);

  // These three functions are called with the server's answer: it has granted the products, it has
  // refused the purchase, or all pending purchases are settled.
  void OnTransactionSuccess(std::span<const PurchasedProduct> purchasedProducts,
                            PaymentTotals totals);
  void OnTransactionFails();
  void ConfirmAllTransactions();

  // Sends all pending purchases to the server again.
  void CheckUnverifiedTransactions();
  // After this call, purchases wait for the next run's store.
  void Shutdown();

  // Called by VanticStoreListener.
  void OnInitialized();
  void OnInitializeFailed(Ports::InitializationFailureReason reason);
  void ProcessPurchase(const Ports::Purchase& purchase);
  void OnPurchaseFailed(const Ports::PlatformProduct& product, Ports::PurchaseFailureReason reason);

  // These two settings are for developers: whether receipts are sent to the server, and whether
  // products are granted without payment.
  bool SendVerificationRequest = true;
  bool UseFakeBuy = false;

 private:
  void Validate(const Ports::Purchase& purchase);
  Platform::Routine ValidateLater(Ports::Purchase purchase);
  void RememberSubId(const std::string& productId, const Receipt& receipt);
  void ForgetBoughtProduct();
  std::vector<uint32_t> CollectSubIds() const;
  std::string Confirm(const PurchasedProduct& purchased, const Ports::PlatformProduct* product);
  const Ports::PlatformProduct* GetVanticProduct(const std::string& productId);
  void LogPurchase(const Ports::PlatformProduct& product, const std::string& receipt);
  void LogMultiPurchase(std::span<const PurchasedProduct> purchasedProducts, PaymentTotals totals);

  Core::OstrelLoggerWrapper _logger;
  const Services _services;
  Game _game;
  std::vector<StoreProduct> _storeProducts;
  Base::Event<> _onInitializedOnce;
  // The product and offer of the last call of Buy, until its receipt is processed or the server
  // refuses a purchase.
  std::string _boughtProductID;
  uint32_t _boughtProductSubID = 0;
  bool _isInitialized = false;
  bool _canProcessPurchases = false;
};

using IStore = VanticStore;

}  // namespace Ostrel::Vantic::Payments
