#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "framework/services/ports/purchases.h"

namespace Ostrel::Vantic::Ports {

// The tokens by which a game server sees what a player has paid for. Only the store, which has the
// key, can make them. They may be read by any thread.
class PurchaseTokens {
 public:
  struct Order {
    std::string Id;
    std::string ProductId;
  };

  explicit PurchaseTokens(std::string key) : _key(std::move(key)) {}

  std::string Make(const Order& order, const std::string& payload) const;
  // The payload; nothing when the token was made up or belongs to another order.
  std::optional<std::string> Read(const Order& order, std::string_view token) const;

 private:
  std::string _key;
};

// The store of a device that has none. What was bought and not confirmed is kept in a file, and
// delivered again by the next process. It can be told to fail in every way that a store fails.
class DevicePurchases final : public IPurchases {
 public:
  struct Question {
    PlatformProduct Product;
    std::string Payload;
  };

  void Initialize(std::vector<ProductDefinition> products, IPurchasesListener& listener) override;
  const std::vector<PlatformProduct>& Products() const override { return _products; }
  void Buy(const std::string& productId, const std::string& payload) override;
  void Confirm(const Purchase& purchase) override;

  // Made by a key that the device keeps.
  static PurchaseTokens Tokens();

  // Asks the player whether he pays. Without it everything is paid for at once.
  Base::Callback<void(const Question& question, Base::Callback<void(bool isAgreed)> answered)> Ask;
  // The next calls fail for these reasons.
  std::optional<InitializationFailureReason> InitializationFailure;
  std::optional<PurchaseFailureReason> PurchaseFailure;
  // Buying then gives a receipt that nobody can read.
  bool HasBrokenReceipts = false;

 private:
  void Pay(const Question& order);
  void DeliverPending();
  void Deliver(const std::string& productId, const std::string& transactionId,
               const std::string& receipt);

  std::vector<PlatformProduct> _products;
  IPurchasesListener* _listener = nullptr;
  bool _isAsking = false;
  int _count = 0;
};

}  // namespace Ostrel::Vantic::Ports
