#include "framework/services/device/local_time.h"

#include <cstdio>
#include <cstdlib>
#include <optional>

#include "base/format.h"
#include "base/json.h"

namespace Ostrel::Vantic {
namespace {

using namespace std::chrono;

using Ticks = duration<int64_t, std::ratio<1, 10'000'000>>;

std::string FractionText(Ticks ticks) {
  if (ticks.count() == 0) return "";
  std::string text = Base::Format(".{0:D7}", ticks.count());
  return text.substr(0, text.find_last_not_of('0') + 1);
}

// Reads a fraction such as ".25" and removes it from the text.
Ticks TakeFraction(std::string_view& text) {
  int64_t ticks = 0;
  if (!text.starts_with('.')) return Ticks(0);
  text.remove_prefix(1);
  for (int64_t unit = Ticks::period::den / 10; !text.empty() && text[0] >= '0' && text[0] <= '9';
       unit /= 10, text.remove_prefix(1))
    ticks += unit * (text[0] - '0');
  return Ticks(ticks);
}

// Reads an offset such as "+01:00". "Z" and an empty string mean 0.
std::optional<seconds> ParseOffset(const std::string& text) {
  if (text.empty() || text == "Z") return 0s;
  int hoursAhead = 0, minutesAhead = 0, end = 0;
  if (std::sscanf(text.c_str(), "%3d:%2d%n", &hoursAhead, &minutesAhead, &end) != 2 ||
      std::cmp_not_equal(end, text.size())) {
    return std::nullopt;
  }
  return hours(hoursAhead) + minutes(text[0] == '-' ? -minutesAhead : minutesAhead);
}

std::optional<LocalTime> Parse(const std::string& text) {
  int y = 0, mo = 0, d = 0, h = 0, mi = 0, s = 0, end = 0;
  if (std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d%n", &y, &mo, &d, &h, &mi, &s, &end) != 6) {
    return std::nullopt;
  }
  const year_month_day date = year(y) / mo / d;
  std::string_view rest = std::string_view(text).substr(end);
  const Ticks fraction = TakeFraction(rest);
  const std::optional<seconds> offset = ParseOffset(std::string(rest));
  if (!date.ok() || !offset) return std::nullopt;
  return LocalTime{sys_days(date) + hours(h) + minutes(mi) + seconds(s) + fraction - *offset,
                   *offset};
}

}  // namespace

LocalTime LocalTime::In(seconds time, const Platform::Clock& clock) {
  const Platform::Clock::Moment moment = clock.Now() + time;
  return {moment, clock.LocalOffset(moment)};
}

std::string LocalTime::ToText() const {
  const auto local = floor<Ticks>(Moment + Offset);
  const auto day = floor<days>(local);
  const year_month_day date(day);
  const hh_mm_ss time(local - day);
  const auto minutesAhead = duration_cast<minutes>(Offset).count();
  return Base::Format("{0:D4}-{1:D2}-{2:D2}T", int{date.year()}, unsigned{date.month()},
                      unsigned{date.day()}) +
         Base::Format("{0:D2}:{1:D2}:{2:D2}{3}", time.hours().count(), time.minutes().count(),
                      time.seconds().count(), FractionText(time.subseconds())) +
         Base::Format("{0}{1:D2}:{2:D2}", minutesAhead < 0 ? "-" : "+", std::abs(minutesAhead) / 60,
                      std::abs(minutesAhead) % 60);
}

void WriteJson(Base::JsonWriter& writer, const LocalTime& time) {
  writer.Text(time.ToText());
}

void ReadJson(const Base::JsonValue& value, LocalTime& time) {
  const std::optional<LocalTime> read = Parse(std::string(value.Text()));
  if (!read) value.Refuse("a date with its time is expected");
  time = *read;
}

}  // namespace Ostrel::Vantic
