#pragma once

#include <concepts>
#include <cstdint>

// Helpers for bit flags in integers. Index 0 is the lowest bit. An index past the highest bit wraps
// around to the lowest one.
namespace Ostrel::Core::Utils::BitwiseUtils {

template <std::integral T>
constexpr uint32_t MaxBits(T) {
  return sizeof(T) * 8;
}

template <std::integral T, std::integral Index>
constexpr T BitMask(T value, Index index) {
  return static_cast<T>(uint64_t{1} << (static_cast<uint64_t>(index) & (MaxBits(value) - 1)));
}

template <std::integral T, std::integral Index>
constexpr bool GetBit(T value, Index index) {
  return (value & BitMask(value, index)) != 0;
}

// Returns the value with the bit at `index` set or cleared.
template <std::integral T, std::integral Index>
constexpr T SetBit(T value, Index index, bool set) {
  const T mask = BitMask(value, index);
  return set ? value | mask : value & ~mask;
}

}  // namespace Ostrel::Core::Utils::BitwiseUtils
