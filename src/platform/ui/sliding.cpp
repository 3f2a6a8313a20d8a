#include "platform/ui/sliding.h"

#include <algorithm>

#include "platform/ui/camera.h"

namespace Platform {

void TieTo(RectTransform& part, SlideDirection direction, float begin, float end) {
  if (IsReversed(direction)) {
    begin = 1 - std::exchange(end, 1 - begin);
  }
  const Axis axis = AxisOf(direction);
  Vector2 min = part.AnchorMin();
  Vector2 max = part.AnchorMax();
  On(axis, min) = begin;
  On(axis, max) = end;
  part.SetAnchors(min, max);
}

float FractionAt(const RectTransform& area, SlideDirection direction, Vector2 screen) {
  const Axis axis = AxisOf(direction);
  const Rect rect = area.Rect();
  const float size = On(axis, rect.Size());
  if (!(size > 0)) return 0;
  const float start = axis == Axis::Horizontal ? rect.X : rect.Y;
  const float distance = On(axis, Camera::Main().ScreenPointToLocal(area, screen)) - start;
  const float fraction = std::clamp(distance / size, 0.0F, 1.0F);
  return IsReversed(direction) ? 1 - fraction : fraction;
}

}  // namespace Platform
