#pragma once

#include <cstdint>
#include <string>

#include "framework/services/analytics/analytics_event.h"

namespace Ostrel::Analytics::Properties {

// Sent when the player has bought a certain number of offers or spent a certain amount. Contains
// the total amount spent so far.
struct AnalyticsThresholdEvent : AnalyticsEvent {
  static constexpr const char* REVENUE_PARAM_NAME = "revenue";

  // Null if the event's value has been replaced.
  const std::string* Revenue() const;

 protected:
  AnalyticsThresholdEvent(std::string_view eventNamePrefix, uint32_t threshold,
                          std::string revenue);
};

struct AnalyticsPurchaseCountThresholdEvent final : AnalyticsThresholdEvent {
  AnalyticsPurchaseCountThresholdEvent(uint32_t threshold, std::string revenue)
      : AnalyticsThresholdEvent("payment_no", threshold, std::move(revenue)) {}
};

struct AnalyticsRevenueThresholdEvent final : AnalyticsThresholdEvent {
  AnalyticsRevenueThresholdEvent(uint32_t threshold, std::string revenue)
      : AnalyticsThresholdEvent("payment_tresh", threshold, std::move(revenue)) {}
};

}  // namespace Ostrel::Analytics::Properties
