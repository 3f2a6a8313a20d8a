#pragma once

#include <array>
#include <string>
#include <vector>

#include "base/decimal.h"
#include "base/enum_names.h"

namespace Ostrel::Vantic::Ports {

enum class ProductType { Consumable, NonConsumable, Subscription };

struct ProductDefinition {
  std::string Id;
  ProductType Type = ProductType::Consumable;
};

// A product as the store of the platform offers it to this player.
struct PlatformProduct {
  ProductDefinition Definition;
  std::string LocalizedTitle;
  std::string LocalizedDescription;
  std::string LocalizedPriceText;
  Base::Decimal LocalizedPrice;
  std::string IsoCurrencyCode;
};

// A product that the player has paid for.
struct Purchase {
  PlatformProduct Product;
  std::string TransactionId;
  std::string Receipt;  // JSON
};

enum class PurchaseFailureReason {
  PurchasingUnavailable,
  ExistingPurchasePending,
  ProductUnavailable,
  SignatureInvalid,
  UserCancelled,
  PaymentDeclined,
  DuplicateTransaction,
  Unknown,
};

constexpr auto EnumNames(PurchaseFailureReason) {
  using enum PurchaseFailureReason;
  return std::to_array<Base::EnumEntry>({{PurchasingUnavailable, "PurchasingUnavailable"},
                                         {ExistingPurchasePending, "ExistingPurchasePending"},
                                         {ProductUnavailable, "ProductUnavailable"},
                                         {SignatureInvalid, "SignatureInvalid"},
                                         {UserCancelled, "UserCancelled"},
                                         {PaymentDeclined, "PaymentDeclined"},
                                         {DuplicateTransaction, "DuplicateTransaction"},
                                         {Unknown, "Unknown"}});
}

enum class InitializationFailureReason { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };

constexpr auto EnumNames(InitializationFailureReason) {
  using enum InitializationFailureReason;
  return std::to_array<Base::EnumEntry>({{PurchasingUnavailable, "PurchasingUnavailable"},
                                         {NoProductsAvailable, "NoProductsAvailable"},
                                         {AppNotKnown, "AppNotKnown"}});
}

// Called on the main thread, in a later frame than the call that caused the event.
class IPurchasesListener {
 public:
  virtual ~IPurchasesListener() = default;
  virtual void OnInitialized() = 0;
  virtual void OnInitializeFailed(InitializationFailureReason reason) = 0;
  virtual void OnPurchased(const Purchase& purchase) = 0;
  virtual void OnPurchaseFailed(const PlatformProduct& product, PurchaseFailureReason reason) = 0;
};

// The platform's store. A paid purchase stays pending there until it is confirmed, and is delivered
// again in each process that initializes the store.
class IPurchases {
 public:
  virtual ~IPurchases() = default;
  // Called once per process, or again after a failure.
  virtual void Initialize(std::vector<ProductDefinition> products,
                          IPurchasesListener& listener) = 0;
  // Empty until the store is initialized.
  virtual const std::vector<PlatformProduct>& Products() const = 0;
  // The receipt will contain the payload.
  virtual void Buy(const std::string& productId, const std::string& payload) = 0;
  // The store then forgets the purchase, and the product can be bought again.
  virtual void Confirm(const Purchase& purchase) = 0;
};

}  // namespace Ostrel::Vantic::Ports
