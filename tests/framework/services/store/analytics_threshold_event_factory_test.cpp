/*
 * Runs a table of payments through the event factory and joins the names and revenues of the
 * resulting events into one text, so that their order is checked too.
 */
#include "framework/services/store/analytics_threshold_event_factory.h"

#include <gtest/gtest.h>

namespace Ostrel::Vantic::Payments {
namespace {

TEST(AnalyticsThresholdEventFactory, CreatesAnEventForEachMilestoneOfABatch) {
  const struct {
    std::vector<float> Prices;
    // The totals already include the batch. Prices 3 and 3 with a sum of 8 mean that 2 was spent
    // before, so the batch passes 6 but not 10. A sum of exactly 10 counts as reached.
    PaymentTotals Totals;
    std::string Events;
  } cases[] = {
      {{7}, {7, 1}, "payment_tresh_6 $7.00;"},
      {{5}, {60, 3}, "payment_no_3 $60.00;"},
      {{3, 3}, {8, 2}, "payment_tresh_6 $8.00;payment_no_2 $8.00;"},
      {{59.5},
       {59.5, 1},
       "payment_tresh_6 $59.50;payment_tresh_10 $59.50;payment_tresh_50 $59.50;"},
      {{4}, {10, 2}, "payment_tresh_10 $10.00;payment_no_2 $10.00;"},
      {{4}, {1204, 5}, "payment_no_5 $1,204.00;"},
      {{4}, {14, 4}, ""},  // the sum was already 10 before this payment
  };
  for (const auto& [prices, totals, expected] : cases) {
    std::vector<PurchasedProduct> products;
    for (const float price : prices)
      products.push_back({.Price = price});
    std::string events;
    for (const auto& event : AnalyticsThresholdEventFactory::GetEvents(products, totals))
      events += event->Name + " " + *event->Revenue() + ";";
    EXPECT_EQ(events, expected);
  }
}

}  // namespace
}  // namespace Ostrel::Vantic::Payments
