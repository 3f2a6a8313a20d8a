#pragma once

#include <chrono>
#include <cstdint>

namespace Brannick::Model {

// A date and time on the player's calendar.
using DateTime = std::chrono::local_time<std::chrono::microseconds>;

// The distance between two dates as the calendar counts it.
struct DateTimeSpan {
  int32_t Years = 0;
  int32_t Months = 0;
  int32_t Days = 0;
  int32_t Hours = 0;
  int32_t Minutes = 0;

  // The same whichever comes first.
  static DateTimeSpan CompareDates(DateTime first, DateTime second);

  bool operator==(const DateTimeSpan&) const = default;
};

}  // namespace Brannick::Model
