#pragma once

#include <concepts>
#include <limits>
#include <optional>
#include <type_traits>

// Integer arithmetic with a defined result on overflow.
namespace Base {

// Returns nullopt on overflow.
template <std::integral T>
constexpr std::optional<T> CheckedAdd(T a, std::type_identity_t<T> b) {
  T sum{};
  if (__builtin_add_overflow(a, b, &sum)) return std::nullopt;
  return sum;
}

// Returns the nearest limit on overflow.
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

// The lowest number has no absolute value in its type, so the result is the type's largest number.
template <std::signed_integral T>
constexpr T SaturatingAbsolute(T value) {
  return value < 0 ? SaturatingSubtract(T{0}, value) : value;
}

// Wraps around on overflow.
template <std::integral T>
constexpr T WrappingSubtract(T a, std::type_identity_t<T> b) {
  T difference{};
  __builtin_sub_overflow(a, b, &difference);
  return difference;
}

}  // namespace Base
