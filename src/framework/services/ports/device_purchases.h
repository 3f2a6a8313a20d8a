#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "framework/services/ports/purchases.h"

namespace Ostrel::Vantic::Ports {

// Creates and reads the tokens that prove to a game server what a player has paid for. Only the
// store can create them, because it has the key. Tokens can be read on any thread.
class PurchaseTokens {
 public:
  struct Order {
    std::string Id;
    std::string ProductId;
  };

  explicit PurchaseTokens(std::string key) : _key(std::move(key)) {}

  std::string Make(const Order& order, const std::string& payload) const;
  // Returns the payload, or nullopt if the token is forged or belongs to another order.
  std::optional<std::string> Read(const Order& order, std::string_view token) const;

 private:
  std::string _key;
};

// Replaces the platform's store on devices that have none. Purchases that haven't been confirmed
// are saved in a file, and the next process delivers them again. This store can simulate all errors
// of a real one.
class DevicePurchases final : public IPurchases {
 public:
  struct Order {
    PlatformProduct Product;
    std::string Payload;
  };

  void Initialize(std::vector<ProductDefinition> products, IPurchasesListener& listener) override;
  const std::vector<PlatformProduct>& Products() const override { return _products; }
  void Buy(const std::string& productId, const std::string& payload) override;
  void Confirm(const Purchase& purchase) override;

  // The returned object uses the key that is stored on the device.
  static PurchaseTokens Tokens();

  // Asks the player whether he wants to pay. If this is null, everything is paid for at once.
  Base::Callback<void(const Order& order, Base::Callback<void(bool isAgreed)> answered)> Ask;
  // If set, the next Initialize or Buy fails for this reason.
  std::optional<InitializationFailureReason> InitializationFailure;
  std::optional<PurchaseFailureReason> PurchaseFailure;
  // Whether purchases get an unreadable receipt.
  bool HasBrokenReceipts = false;

 private:
  void Pay(const Order& order);
  void DeliverPending();
  void Deliver(const std::string& productId, const std::string& transactionId,
               const std::string& receipt);

  std::vector<PlatformProduct> _products;
  IPurchasesListener* _listener = nullptr;
  bool _isAsking = false;
  int _count = 0;
};

}  // namespace Ostrel::Vantic::Ports
