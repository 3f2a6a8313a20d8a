#pragma once

#include <chrono>
#include <cstdint>

// When days, weeks and months begin for the players, in seconds since 1970, on the server's clock.
namespace Brannick::Server {

constexpr std::int64_t kDay = 24 * 60 * 60;

constexpr std::int64_t DayNumber(std::int64_t now) {
  return now / kDay;
}

constexpr std::int64_t NextDay(std::int64_t now) {
  return (DayNumber(now) + 1) * kDay;
}

// Weeks begin on Monday. 1970 began on a Thursday.
constexpr std::int64_t NextWeek(std::int64_t now) {
  return (DayNumber(now) - (DayNumber(now) + 3) % 7 + 7) * kDay;
}

constexpr std::chrono::year_month_day DateOf(std::int64_t now) {
  return std::chrono::sys_days{std::chrono::days{DayNumber(now)}};
}

constexpr std::int64_t MonthNumber(std::int64_t now) {
  const auto today = DateOf(now);
  return int{today.year()} * 12 + unsigned{today.month()};
}

constexpr std::int64_t NextMonth(std::int64_t now) {
  using namespace std::chrono;
  const year_month_day today = DateOf(now);
  return sys_days{(today.year() / today.month() + months{1}) / 1}.time_since_epoch().count() * kDay;
}

}  // namespace Brannick::Server
