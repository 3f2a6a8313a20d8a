#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "framework/services/analytics/analytics_threshold_event.h"
#include "framework/services/store/purchased_product.h"

namespace Ostrel::Vantic::Payments {

// The player's total payments, as counted by the server. It counts in dollars, whatever currency
// the player has paid in.
struct PaymentTotals {
  float SpentSum = 0;
  uint16_t BoughtOfferCount = 0;
};

// Creates events for the payment milestones that the player has reached with a batch of purchases.
class AnalyticsThresholdEventFactory {
 public:
  using Events = std::vector<std::unique_ptr<Analytics::Properties::AnalyticsThresholdEvent>>;

  // `totals` must include these purchases. For each purchase, the events for sums of money come
  // first, and then the one for the number of purchases.
  static Events GetEvents(std::span<const PurchasedProduct> purchasedProducts,
                          PaymentTotals totals);
};

}  // namespace Ostrel::Vantic::Payments
