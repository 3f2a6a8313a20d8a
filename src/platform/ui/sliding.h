#pragma once

#include "base/enum_names.h"
#include "platform/ui/axis.h"
#include "platform/ui/rect_transform.h"

namespace Platform {

// The direction in which the value of a slider or scroll bar grows.
enum class SlideDirection : uint8_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
constexpr auto EnumNames(SlideDirection) {
  using enum SlideDirection;
  return std::to_array<Base::EnumEntry>({{LeftToRight, "LeftToRight"},
                                         {RightToLeft, "RightToLeft"},
                                         {BottomToTop, "BottomToTop"},
                                         {TopToBottom, "TopToBottom"}});
}

constexpr Axis AxisOf(SlideDirection direction) {
  return direction == SlideDirection::LeftToRight || direction == SlideDirection::RightToLeft
             ? Axis::Horizontal
             : Axis::Vertical;
}

constexpr bool IsReversed(SlideDirection direction) {
  return direction == SlideDirection::RightToLeft || direction == SlideDirection::TopToBottom;
}

// Anchors a part to a section of its parent. `begin` and `end` are from 0 to 1 in this direction.
void TieTo(RectTransform& part, SlideDirection direction, float begin, float end);

// Returns where a screen point is along a rectangle, from 0 to 1 in this direction.
float FractionAt(const RectTransform& area, SlideDirection direction, Vector2 screen);

}  // namespace Platform
