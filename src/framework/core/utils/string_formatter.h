#pragma once

#include <cstdint>
#include <string>

// Formats numbers for people, in the same way in every language.
namespace Ostrel::Core::Utils::StringFormatter {

// For example "1023", "1.5 kB" or "2 MB".
std::string BytesToHumanReadable(int64_t value, int roundDigits);

// Rounds halves to the even neighbour. Returns no trailing zeros.
std::string Round(float value, int decimalPlaces);

// Returns hours and minutes, for example "00:59" or "100:00". Drops the sign of negative times.
std::string FormatHourMinutesFromSeconds(int32_t seconds);

}  // namespace Ostrel::Core::Utils::StringFormatter
