#include "framework/core/utils/string_formatter.h"

#include <cmath>

#include "base/format.h"
#include "base/number_text.h"
#include "base/rounding.h"

namespace Ostrel::Core::Utils::StringFormatter {

std::string BytesToHumanReadable(int64_t value, int roundDigits) {
  double shown = static_cast<double>(value);
  if (std::abs(shown) < 1024) return std::to_string(value);
  const char* unit = "";
  for (const char* next : {" kB", " MB", " GB", " TB"}) {
    if (std::abs(shown) < 1024) break;
    shown /= 1024;
    unit = next;
  }
  return Round(static_cast<float>(shown), roundDigits) + unit;
}

std::string Round(float value, int decimalPlaces) {
  const double rounded = Base::HalfToEvenDecimals(value, decimalPlaces);
  return Base::ToText(rounded == 0 ? 0.0 : rounded);  // never "-0"
}

std::string FormatHourMinutesFromSeconds(int32_t seconds) {
  const int64_t positive = std::abs(int64_t{seconds});
  return Base::Format("{0:D2}:{1:D2}", positive / 3600, positive / 60 % 60);
}

}  // namespace Ostrel::Core::Utils::StringFormatter
