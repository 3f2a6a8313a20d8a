#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "base/decimal.h"
#include "base/ordered_map.h"

namespace Ostrel::Analytics {

using AnalyticsTexts = Base::OrderedMap<std::string, std::string>;
using AnalyticsValue = std::variant<std::monostate, int64_t, std::string, AnalyticsTexts>;
using AnalyticsParameters = Base::OrderedMap<std::string, AnalyticsValue>;

// Something that happened in the game, for the analytics services.
struct AnalyticsEvent {
  explicit AnalyticsEvent(std::string name) : Name(std::move(name)) {}
  virtual ~AnalyticsEvent() = default;

  // Both functions return the event, so that calls can be chained. AddParameter throws
  // std::invalid_argument if the event already has a parameter with this name.
  AnalyticsEvent& SetValue(AnalyticsValue value);
  AnalyticsEvent& AddParameter(std::string_view key, AnalyticsValue value);

  // For the log.
  std::string ToString() const;

  std::string Name;
  AnalyticsValue Value;
  AnalyticsParameters Parameters;
  std::vector<std::string> Segments;
};

// A payment of the player.
struct AnalyticsPurchaseEvent {
  // For the log. Omits the receipt and the signature, which are as valuable as the purchase itself.
  std::string ToString() const;

  Base::Decimal Amount;
  std::string Currency;  // for example "EUR"
  std::string ItemId;    // the product's id in the platform's store
  std::string ItemType;
  std::string CartType;
  std::string Receipt;
  std::string Signature;
  AnalyticsParameters Parameters;
};

using IAnalyticsEvent = AnalyticsEvent;
using IAnalyticsPurchaseEvent = AnalyticsPurchaseEvent;

}  // namespace Ostrel::Analytics
