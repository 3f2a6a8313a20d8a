#pragma once

#include <concepts>
#include <limits>
#include <optional>
#include <type_traits>

// Whole-number arithmetic that says what happens at the end of the range.
namespace Base {

// Nothing when the sum leaves the range.
template <std::integral T>
constexpr std::optional<T> CheckedAdd(T a, std::type_identity_t<T> b) {
  T sum{};
  if (__builtin_add_overflow(a, b, &sum)) return std::nullopt;
  return sum;
}

// Stops at the nearest limit.
template <std::integral T>
constexpr T SaturatingAdd(T a, std::type_identity_t<T> b) {
  T sum{};
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  return b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template <std::integral T>
constexpr T SaturatingSubtract(T a, std::type_identity_t<T> b) {
  T difference{};
  if (!__builtin_sub_overflow(a, b, &difference)) return difference;
  return b < 0 ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
}

// The largest number for the lowest one, which has no counterpart.
template <std::signed_integral T>
constexpr T SaturatingAbsolute(T value) {
  return value < 0 ? SaturatingSubtract(T{0}, value) : value;
}

// Goes on at the other end of the range.
template <std::integral T>
constexpr T WrappingSubtract(T a, std::type_identity_t<T> b) {
  T difference{};
  __builtin_sub_overflow(a, b, &difference);
  return difference;
}

}  // namespace Base
