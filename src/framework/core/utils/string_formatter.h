#pragma once

#include <cstdint>
#include <string>

// Numbers as people read them, the same in every language.
namespace Ostrel::Core::Utils::StringFormatter {

// "1023", "1.5 kB", "2 MB".
std::string BytesToHumanReadable(int64_t value, int roundDigits);

// Halves go to the even neighbour; no zeros at the end.
std::string Round(float value, int decimalPlaces);

// "00:59", "100:00"; the sign is dropped.
std::string FormatHourMinutesFromSeconds(int32_t seconds);

}  // namespace Ostrel::Core::Utils::StringFormatter
