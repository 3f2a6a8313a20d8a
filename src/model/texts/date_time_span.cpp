#include "model/texts/date_time_span.h"

#include <algorithm>

namespace Brannick::Model {
namespace {

using std::chrono::days;
using std::chrono::floor;
using std::chrono::local_days;
using std::chrono::months;

// If the resulting month is too short, returns its last day.
DateTime AddMonths(DateTime time, int32_t count) {
  const auto day = floor<days>(time);
  const std::chrono::year_month_day from(day);
  const std::chrono::year_month month = from.year() / from.month() + months(count);
  const std::chrono::year_month_day same = month / from.day();
  const std::chrono::year_month_day last = month / std::chrono::last;
  return local_days(same.ok() ? same : last) + (time - day);
}

// Returns how often the step can be added without passing the end.
template <class Add>
int32_t CountSteps(DateTime end, Add add) {
  int32_t count = 0;
  while (add(count + 1) <= end)
    ++count;
  return count;
}

}  // namespace

DateTimeSpan DateTimeSpan::CompareDates(DateTime first, DateTime second) {
  DateTime current = std::min(first, second);
  const DateTime later = std::max(first, second);
  const auto addYears = [&](int32_t years) { return AddMonths(current, 12 * years); };
  const auto addMonths = [&](int32_t count) { return AddMonths(current, count); };
  DateTimeSpan span;
  span.Years = CountSteps(later, addYears);
  current = addYears(span.Years);
  span.Months = CountSteps(later, addMonths);
  current = addMonths(span.Months);
  const std::chrono::hh_mm_ss rest(later - current);
  span.Days = rest.hours() / days(1);
  span.Hours = static_cast<int32_t>(rest.hours().count() % 24);
  span.Minutes = static_cast<int32_t>(rest.minutes().count());
  return span;
}

}  // namespace Brannick::Model
