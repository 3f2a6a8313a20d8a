/*
 * Builds the event's name from prefix and threshold, so "payment_no" and 5 give "payment_no_5",
 * and keeps the revenue in the event's value.
 */
#include "framework/services/analytics/analytics_threshold_event.h"

#include "base/format.h"

namespace Ostrel::Analytics::Properties {

AnalyticsThresholdEvent::AnalyticsThresholdEvent(std::string_view eventNamePrefix,
                                                 uint32_t threshold, std::string revenue)
    : AnalyticsEvent(Base::Format("{0}_{1}", eventNamePrefix, threshold)) {
  SetValue(AnalyticsTexts{{REVENUE_PARAM_NAME, std::move(revenue)}});
}

const std::string* AnalyticsThresholdEvent::Revenue() const {
  // get_if gives null when the value now holds another type.
  const auto* const texts = std::get_if<AnalyticsTexts>(&Value);
  return texts ? texts->Find(REVENUE_PARAM_NAME) : nullptr;
}

}  // namespace Ostrel::Analytics::Properties
