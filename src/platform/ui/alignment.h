#pragma once

#include "base/enum_names.h"
#include "platform/ui/axis.h"

namespace Platform {

// Nine places in a rectangle, row by row from the upper left.
enum class Alignment : uint8_t {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight,
};
constexpr auto EnumNames(Alignment) {
  using enum Alignment;
  return std::to_array<Base::EnumEntry>({{UpperLeft, "UpperLeft"},
                                         {UpperCenter, "UpperCenter"},
                                         {UpperRight, "UpperRight"},
                                         {MiddleLeft, "MiddleLeft"},
                                         {MiddleCenter, "MiddleCenter"},
                                         {MiddleRight, "MiddleRight"},
                                         {LowerLeft, "LowerLeft"},
                                         {LowerCenter, "LowerCenter"},
                                         {LowerRight, "LowerRight"}});
}

// Returns the position on the axis: 0 for left and upper, 0.5 for the middle, 1 for right and
// lower.
constexpr float FractionOn(Axis axis, Alignment alignment) {
  const int index = static_cast<int>(alignment);
  return static_cast<float>(axis == Axis::Horizontal ? index % 3 : index / 3) * 0.5F;
}

}  // namespace Platform
