#pragma once

#include <cmath>
#include <concepts>
#include <limits>

// Floating-point values to whole numbers, with the direction in the name. Values outside the range
// of the target give its nearest limit, and what is not a number gives 0.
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

// Keeps a number of decimals; halves go to the even neighbour.
double HalfToEvenDecimals(double value, int decimals);

}  // namespace Base
