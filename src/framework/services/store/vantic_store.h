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

// Somebody began to buy a product for this offer, and the server has not confirmed it yet.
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

// Sells the products of the platform's store. What the player has paid for stays pending at the
// platform until the game server has verified it: only its answer hands out the goods. So nothing
// is lost when the game ends in between. For the main thread only.
class VanticStore : public Base::Living {
 public:
  // How the platform's dialog has ended.
  struct DialogResult {
    const Ports::PlatformProduct* Product = nullptr;
    std::string ProductId;  // and sub id of what was bought last, empty after a restart
    uint32_t SubId = 0;
    std::string FailureReason;  // empty for a success
    std::string TransactionId;  // only of a success
  };
  // What the game does for the store.
  struct Callbacks {
    // Between them the player can't do anything else.
    Base::Callback<void()> TransactionStart;
    Base::Callback<void()> TransactionEnd;
    Base::Callback<void(const DialogResult&)> StoreDialogClosed;
    // Sends the receipt to the server, whose answer comes back as one of the calls below.
    Base::Callback<void(const Ports::Purchase& purchase, const std::string& transactionData,
                        const std::vector<uint32_t>& subIds)>
        BuyVerification;
    Base::Callback<void()> CannotVerify;
    // Has the server grant the offer without payment.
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
    CurrencyFormatter FormatCurrency;
  };
  explicit VanticStore(Services services);

  // Loads the products. The platform itself is initialised once a process.
  void Initialize(Game game);
  bool IsInitialized() const { return _isInitialized; }
  // Raised once, when the products are there. Returns false, and forgets the callback, when they
  // are there already.
  bool SubscribeForInitialization(Base::Callback<void()> callback);

  const std::vector<StoreProduct>& Products() const { return _storeProducts; }
  // Null when there is none.
  const StoreProduct* GetProduct(std::string_view productId) const;

  // Purchases wait until the game says that it can process them.
  bool CanProcessPurchases() const { return _canProcessPurchases; }
  void SetCanProcessPurchases(bool canProcess) { _canProcessPurchases = canProcess; }

  // The sub id tells which of the offers that share the product is bought.
  void Buy(const std::string& productId, uint32_t subId);

  // The server's answers: it has granted these products, it has refused, or all that is pending is
  // settled.
  void OnTransactionSuccess(std::span<const PurchasedProduct> purchasedProducts,
                            PaymentTotals totals);
  void OnTransactionFails();
  void ConfirmAllTransactions();

  // Sends everything that is pending to the server again.
  void CheckUnverifiedTransactions();
  // From now on purchases wait for the next store.
  void Shutdown();

  // What the platform tells, by way of its listener.
  void OnInitialized();
  void OnInitializeFailed(Ports::InitializationFailureReason reason);
  void ProcessPurchase(const Ports::Purchase& purchase);
  void OnPurchaseFailed(const Ports::PlatformProduct& product, Ports::PurchaseFailureReason reason);

  // For developers: whether receipts are sent at all, and whether buying costs anything.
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
  const AnalyticsThresholdEventFactory _analyticsThresholdEventFactory;
  Game _game;
  std::vector<StoreProduct> _storeProducts;
  Base::Event<> _onInitializedOnce;
  // What was bought last, until the purchase is known to the server's side of the list.
  std::string _boughtProductID;
  uint32_t _boughtProductSubID = 0;
  bool _isInitialized = false;
  bool _canProcessPurchases = false;
};

using IStore = VanticStore;

}  // namespace Ostrel::Vantic::Payments
