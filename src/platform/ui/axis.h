#pragma once

#include <cmath>

#include "base/enum_names.h"
#include "platform/math/vector.h"

namespace Platform {

enum class Axis : uint8_t { Horizontal, Vertical };
constexpr auto EnumNames(Axis) {
  using enum Axis;
  return std::to_array<Base::EnumEntry>({{Horizontal, "Horizontal"}, {Vertical, "Vertical"}});
}

constexpr float& On(Axis axis, Vector2& value) {
  return axis == Axis::Horizontal ? value.X : value.Y;
}
constexpr float On(Axis axis, const Vector2& value) {
  return axis == Axis::Horizontal ? value.X : value.Y;
}

// Whether the value is finite, so neither infinity nor NaN.
inline bool IsNumber(float value) {
  return std::isfinite(value);
}
inline bool IsNumber(Vector2 value) {
  return std::isfinite(value.X) && std::isfinite(value.Y);
}

}  // namespace Platform
