#pragma once

#include <concepts>
#include <cstdint>

// Flags in whole numbers. Bits are counted from the lowest one; a count past the number's size
// begins anew at its lowest bit.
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

// The value with that bit set or cleared.
template <std::integral T, std::integral Index>
constexpr T SetBit(T value, Index index, bool set) {
  const T mask = BitMask(value, index);
  return set ? value | mask : value & ~mask;
}

}  // namespace Ostrel::Core::Utils::BitwiseUtils
