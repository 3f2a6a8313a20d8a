#pragma once

#include <chrono>
#include <cstdint>

namespace Brannick::Model {

// A date and time on the player's calendar.
using DateTime = std::chrono::local_time<std::chrono::microseconds>;

// The time between two dates in calendar units.
struct DateTimeSpan {
  int32_t Years = 0;
  int32_t Months = 0;
  int32_t Days = 0;
  int32_t Hours = 0;
  int32_t Minutes = 0;

  // The order of the dates doesn't matter.
  static DateTimeSpan CompareDates(DateTime first, DateTime second);

  bool operator==(const DateTimeSpan&) const = default;
};

}  // namespace Brannick::Model
