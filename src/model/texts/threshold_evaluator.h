#pragma once

#include <algorithm>
#include <ranges>

#include "services/log/glog.h"

namespace Brannick::Model {

struct ThresholdEvaluator {
  // Returns the step of the first threshold that isn't below the value. If there is none, returns
  // the last step.
  template <std::ranges::random_access_range Steps, std::ranges::random_access_range Thresholds>
  static std::ranges::range_value_t<Steps> Evaluate(
      const std::ranges::range_value_t<Thresholds>& value, const Steps& steps,
      const Thresholds& thresholds) {
    if (std::ranges::empty(steps)) {
      GLog::Error("Steps should have at least one value");
      return {};
    }
    if (std::ranges::size(steps) != std::ranges::size(thresholds)) {
      GLog::Error("Steps and thresholds should have the same size");
      return {};
    }
    const auto reached =
        std::ranges::find_if(thresholds, [&](const auto& threshold) { return value <= threshold; });
    const auto index = std::min<std::ptrdiff_t>(reached - std::ranges::begin(thresholds),
                                                std::ranges::ssize(steps) - 1);
    return std::ranges::begin(steps)[index];
  }
};

}  // namespace Brannick::Model
