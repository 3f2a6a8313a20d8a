/*
 * Works out which payment milestones a batch of purchases has reached. GetEvents takes the batch
 * off the totals to get the state before it, then replays the purchases one by one.
 */
#include "framework/services/store/analytics_threshold_event_factory.h"

#include <unicode/numfmt.h>

#include <algorithm>
#include <string>

#include "base/number_text.h"

namespace Ostrel::Vantic::Payments {
namespace {

constexpr uint32_t CountThresholds[] = {2, 3, 5, 10};
constexpr uint32_t RevenueThresholds[] = {6, 10, 50, 100};

// Returns a text such as "$1,234.50".
std::string FormatDollars(double sum) {
  UErrorCode error = U_ZERO_ERROR;
  const std::unique_ptr<icu::NumberFormat> format(
      icu::NumberFormat::createCurrencyInstance(icu::Locale::getUS(), error));
  // This check must come before the format is used, because a failed creation leaves nothing to
  // format with.
  if (U_FAILURE(error)) return Base::FixedText(sum, 2);
  icu::UnicodeString written;
  std::string text;
  return format->format(sum, written).toUTF8String(text);
}

}  // namespace

AnalyticsThresholdEventFactory::Events AnalyticsThresholdEventFactory::GetEvents(
    std::span<const PurchasedProduct> purchasedProducts, PaymentTotals totals) {
  using namespace Analytics::Properties;
  float batchSum = 0;
  for (const PurchasedProduct& product : purchasedProducts)
    batchSum += product.Price;
  float sum = totals.SpentSum - batchSum;
  uint32_t count = totals.BoughtOfferCount - static_cast<uint32_t>(purchasedProducts.size());

  Events events;
  for (const PurchasedProduct& product : purchasedProducts) {
    const float sumBefore = std::exchange(sum, sum + product.Price);
    for (const uint32_t threshold : RevenueThresholds) {
      const auto limit = static_cast<float>(threshold);
      // An event needs the sum to pass from below the limit to at least the limit. With a total of
      // 12 after two purchases of 5, the sum goes 2, 7, 12: the first purchase reaches 6 and the
      // second reaches 10.
      if (sumBefore >= limit || sum < limit) continue;
      events.push_back(
          std::make_unique<AnalyticsRevenueThresholdEvent>(threshold, FormatDollars(sum)));
    }
    if (std::ranges::count(CountThresholds, ++count) == 0) continue;
    events.push_back(
        std::make_unique<AnalyticsPurchaseCountThresholdEvent>(count, FormatDollars(sum)));
  }
  return events;
}

}  // namespace Ostrel::Vantic::Payments
