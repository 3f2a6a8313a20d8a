#pragma once

#include <string>
#include <string_view>

#include "base/decimal_digits.h"

namespace Base {

// Formats a number by a pattern, such as "0.##":
//
//   0   a digit that is always written
//   #   a digit that is left out if it isn't needed
//   ,   groups the digits before the point
//   %   shows the number multiplied by 100
//
// Other characters, also quoted ones and those behind a backslash, go before or after the number.
// Up to three patterns, separated by ";", are for positive numbers, negative ones and zero.
std::string FormatByPattern(const DecimalDigits& digits, std::string_view patterns);

}  // namespace Base
