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

template <std::integral T>
constexpr std::optional<T> CheckedMultiply(T a, std::type_identity_t<T> b) {
  T product{};
  if (__builtin_mul_overflow(a, b, &product)) return std::nullopt;
  return product;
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

template <std::integral T>
constexpr T SaturatingMultiply(T a, std::type_identity_t<T> b) {
  T product{};
  if (!__builtin_mul_overflow(a, b, &product)) return product;
  return (a < 0) == (b < 0) ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
}

// The largest number for the lowest one, which has no counterpart.
template <std::signed_integral T>
constexpr T SaturatingAbsolute(T value) {
  return value < 0 ? SaturatingSubtract(T{0}, value) : value;
}

// The whole number nearest to the value in the range of the target.
template <std::integral To, std::integral From>
constexpr To SaturatingCast(From value) {
  To result{};
  if (!__builtin_add_overflow(value, From{0}, &result)) return result;
  return value < 0 ? std::numeric_limits<To>::min() : std::numeric_limits<To>::max();
}

// Goes on at the other end of the range.
template <std::integral T>
constexpr T WrappingAdd(T a, std::type_identity_t<T> b) {
  T sum{};
  __builtin_add_overflow(a, b, &sum);
  return sum;
}

template <std::integral T>
constexpr T WrappingSubtract(T a, std::type_identity_t<T> b) {
  T difference{};
  __builtin_sub_overflow(a, b, &difference);
  return difference;
}

template <std::integral T>
constexpr T WrappingMultiply(T a, std::type_identity_t<T> b) {
  T product{};
  __builtin_mul_overflow(a, b, &product);
  return product;
}

}  // namespace Base
