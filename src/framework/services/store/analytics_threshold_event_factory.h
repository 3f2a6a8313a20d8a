#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "framework/services/analytics/analytics_threshold_event.h"
#include "framework/services/store/purchased_product.h"

namespace Ostrel::Vantic::Payments {

// Formats a sum of money for the player's language and country.
using CurrencyFormatter = std::function<std::string(double)>;

// The player's total payments, as counted by the server.
struct PaymentTotals {
  float SpentSum = 0;
  uint16_t BoughtOfferCount = 0;
};

// Creates events for the payment milestones that the player has reached with a batch of purchases.
class AnalyticsThresholdEventFactory {
 public:
  using Events = std::vector<std::unique_ptr<Analytics::Properties::AnalyticsThresholdEvent>>;

  explicit AnalyticsThresholdEventFactory(CurrencyFormatter formatCurrency)
      : _formatCurrency(std::move(formatCurrency)) {}

  // `totals` must include these purchases. For each purchase, the events for sums of money come
  // first, and then the one for the number of purchases.
  Events GetEvents(std::span<const PurchasedProduct> purchasedProducts, PaymentTotals totals) const;

 private:
  const CurrencyFormatter _formatCurrency;
};

}  // namespace Ostrel::Vantic::Payments
