#pragma once

#include <cstdint>
#include <string>

#include "framework/services/analytics/analytics_event.h"

namespace Ostrel::Analytics::Properties {

// The player has bought so many offers, or spent so much. It carries the total spent so far.
struct AnalyticsThresholdEvent : AnalyticsEvent {
  static constexpr const char* REVENUE_PARAM_NAME = "revenue";

  // Null when somebody gave the event another value.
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
