/*
 * Calculates the scroll position that brings an object to the middle of a view, by correcting the
 * current position by the distance between the two centres. Nothing is scrolled here; the caller
 * has to apply the result.
 */
#include "ui/toolkit/scrolling/scroll_tools.h"

#include <algorithm>

#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"

namespace Brannick::Ui::ScrollTools {
namespace {

using Platform::Axis;

float CenterOn(Axis axis, const Platform::ScrollView& view, const Platform::RectTransform& target) {
  const Platform::Vector2 way =
      view.ViewBounds().Center() - target.BoundsIn(view.Viewport()).Center();
  // With a view of 400 and content of 1000, 600 can be scrolled. A target 150 to the right of the
  // middle gives -150 / 600 = -0.25, so position 0.2 becomes 0.45.
  const float position =
      view.NormalizedPosition(axis) - NormalizeScrollDistance(view, axis, On(axis, way));
  // A target near an end of the content can't reach the middle; the view then stops at that end.
  return std::clamp(position, 0.0F, 1.0F);
}

}  // namespace

float GetHorizontalCenter(const Platform::ScrollView& view, const Platform::RectTransform& target) {
  return CenterOn(Axis::Horizontal, view, target);
}

float GetVerticalCenter(const Platform::ScrollView& view, const Platform::RectTransform& target) {
  return CenterOn(Axis::Vertical, view, target);
}

float NormalizeScrollDistance(const Platform::ScrollView& view, Axis axis, float distance) {
  const float hidden = On(axis, view.ContentBounds().Size()) - On(axis, view.ViewBounds().Size());
  return hidden > 0 ? distance / hidden : 0;
}

}  // namespace Brannick::Ui::ScrollTools
