#pragma once

#include <cmath>
#include <concepts>
#include <limits>

// Rounds floating-point values to integers, in the direction that the function's name says. Values
// outside the range of the result type give its nearest limit, and NaN gives 0.
namespace Base {

namespace Detail {

template <std::integral To>
constexpr To ToRange(double value) {
  using Limits = std::numeric_limits<To>;
  constexpr double lowest = static_cast<double>(Limits::min());
  // The first value past the range is a power of two, which a double holds exactly.
  constexpr double past = 2.0 * static_cast<double>(To{1} << (Limits::digits - 1));
  if (value != value) return 0;
  if (value < lowest) return Limits::min();
  if (value >= past) return Limits::max();
  return static_cast<To>(value);
}

}  // namespace Detail

template <std::integral To>
constexpr To TowardZero(double value) {
  return Detail::ToRange<To>(value);
}

template <std::integral To>
To Floor(double value) {
  return Detail::ToRange<To>(std::floor(value));
}

template <std::integral To>
To Ceiling(double value) {
  return Detail::ToRange<To>(std::ceil(value));
}

template <std::integral To>
To HalfToEven(double value) {
  return Detail::ToRange<To>(std::nearbyint(value));
}

template <std::integral To>
To HalfAwayFromZero(double value) {
  return Detail::ToRange<To>(std::round(value));
}

// Rounds to a number of decimals, halves to even.
double HalfToEvenDecimals(double value, int decimals);

}  // namespace Base
