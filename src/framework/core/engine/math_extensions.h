/*
 * Compares floats with an absolute tolerance: a difference of exactly `precision` still counts as
 * equal, and NaN equals nothing.
 */
#pragma once

#include <cmath>

namespace Ostrel::Vantic::MathExtensions {

inline bool AlmostEquals(float a, float b, float precision) {
  return std::fabs(a - b) <= precision;
}

}  // namespace Ostrel::Vantic::MathExtensions
