#pragma once

#include <string>
#include <string_view>

#include "base/decimal_digits.h"

namespace Base {

// Writes a number the way a picture shows it: "0" is a digit that always stands, "#" one that
// stands when needed, "," groups the digits, "%" shows a hundredfold. Other characters, also those
// quoted or behind a backslash, go before or after the number. Up to three pictures, separated by
// ";", are for positive numbers, negative ones and zero.
std::string FollowPicture(const DecimalDigits& digits, std::string_view pictures);

}  // namespace Base
