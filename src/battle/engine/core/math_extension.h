#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

namespace Brannick::Core::Battle::MathExtension {

template <typename T>
constexpr T Clamp(T val, T min, T max) {
  if (val < min) return min;
  return val > max ? max : val;
}

// For floats, this is the same as exact equality.
inline bool Approximately(float a, float b) {
  return std::fabs(a - b) < std::numeric_limits<float>::denorm_min();
}

inline bool Approximately(double a, double b) {
  constexpr double tolerance = 1e-6f;
  constexpr double least = 8.0 * std::numeric_limits<float>::denorm_min();
  return std::fabs(b - a) < std::max(tolerance * std::max(std::fabs(a), std::fabs(b)), least);
}

// Maps x from the range between xMin and xMax to the range between a and b. Only correct if xMin is
// 0.
constexpr std::int64_t Normalize(std::int64_t a, std::int64_t b, std::int64_t x, std::int64_t xMin,
                                 std::int64_t xMax) {
  return a - xMin + ((x - xMin) * (b - a)) / xMax;
}

// The formula with which all damage begins: (factor * attack / defence) ^ power. Heroes, enemies
// and skills then use random numbers, bonuses and rounding in their own way.
inline double GetStrength(double factor, std::int64_t attack, std::int64_t defense, double power) {
  return std::pow(factor * static_cast<double>(attack) / static_cast<double>(defense), power);
}

}  // namespace Brannick::Core::Battle::MathExtension
