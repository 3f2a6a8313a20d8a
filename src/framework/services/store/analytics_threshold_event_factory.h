#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "framework/services/analytics/analytics_threshold_event.h"
#include "framework/services/store/purchased_product.h"

namespace Ostrel::Vantic::Payments {

// Writes a sum of money the way it is written where the player lives.
using CurrencyFormatter = std::function<std::string(double)>;

// What the player has paid in all, as the server counts it.
struct PaymentTotals {
  float SpentSum = 0;
  uint16_t BoughtOfferCount = 0;
};

// Tells which milestones the player has reached with a batch of purchases.
class AnalyticsThresholdEventFactory {
 public:
  using Events = std::vector<std::unique_ptr<Analytics::Properties::AnalyticsThresholdEvent>>;

  explicit AnalyticsThresholdEventFactory(CurrencyFormatter formatCurrency)
      : _formatCurrency(std::move(formatCurrency)) {}

  // The totals include the batch. For each purchase come the sums that it reached, and then the
  // number of purchases.
  Events GetEvents(std::span<const PurchasedProduct> purchasedProducts, PaymentTotals totals) const;

 private:
  const CurrencyFormatter _formatCurrency;
};

}  // namespace Ostrel::Vantic::Payments
