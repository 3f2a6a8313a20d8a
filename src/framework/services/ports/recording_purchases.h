#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "framework/services/ports/purchases.h"

namespace Ostrel::Vantic::Ports {

// A store where everything is paid for at once. What was bought and not confirmed is kept in a file
// of the device, and delivered again by the next process. It can be told to fail in every way that
// a store fails.
class RecordingPurchases final : public IPurchases {
 public:
  void Initialize(std::vector<ProductDefinition> products, IPurchasesListener& listener) override;
  const std::vector<PlatformProduct>& Products() const override { return _products; }
  void Buy(const std::string& productId, const std::string& payload) override;
  void Confirm(const Purchase& purchase) override;

  // The next calls fail for these reasons.
  std::optional<InitializationFailureReason> InitializationFailure;
  std::optional<PurchaseFailureReason> PurchaseFailure;
  // Buying then gives a receipt that nobody can read.
  bool HasBrokenReceipts = false;

 private:
  void Deliver(const std::string& productId, const std::string& transactionId,
               const std::string& receipt);

  std::vector<PlatformProduct> _products;
  IPurchasesListener* _listener = nullptr;
  int _count = 0;
};

}  // namespace Ostrel::Vantic::Ports
