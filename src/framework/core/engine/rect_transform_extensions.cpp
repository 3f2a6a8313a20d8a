/*
 * Compares UI rectangles in world space and keeps a rectangle within the screen or another
 * rectangle. To do the latter, KeepStaticRectInScreen puts the rectangle back at its original
 * position, finds its middle in pixels, limits each axis with KeepBetween and converts the result
 * back for the parent. The caller owns the parent, original position and half size, and has to
 * pass the same variables each time, because they are filled in once and then reused.
 */
#include "framework/core/engine/rect_transform_extensions.h"

#include <cmath>

#include "platform/ui/camera.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"

namespace Ostrel::Vantic {
namespace {

using Platform::Camera;
using Platform::Rect;
using Platform::RectTransform;
using Platform::Vector2;

// The size is negative on an axis where the corners are in reverse order, as for a mirrored
// rectangle.
Rect BetweenCorners(Vector2 lowerLeft, Vector2 upperRight) {
  const Vector2 size = upperRight - lowerLeft;
  return {lowerLeft.X, lowerLeft.Y, size.X, size.Y};
}

// Swaps the edges of a negative side without changing the covered area: X 10 with width -4 becomes
// X 6 with width 4.
Rect Upright(Rect rect) {
  if (rect.Width < 0) rect = {rect.Right(), rect.Y, -rect.Width, rect.Height};
  if (rect.Height < 0) rect = {rect.X, rect.Top(), rect.Width, -rect.Height};
  return rect;
}

Rect ScreenRect(const RectTransform& rectangle, const Camera& camera) {
  const auto corners = rectangle.WorldCorners();
  return BetweenCorners(camera.WorldToScreenPoint(corners[0]).Flat(),
                        camera.WorldToScreenPoint(corners[2]).Flat());
}

Vector2 HalfSizeOnScreen(const RectTransform& rectangle, const Camera& camera) {
  const Rect rect = ScreenRect(rectangle, camera);
  // Drops the sign, because KeepBetween needs a half size that isn't negative, even for a mirrored
  // rectangle.
  return {std::fabs(rect.Width) / 2, std::fabs(rect.Height) / 2};
}

// `middle` is the middle of a range. If the range begins below `low`, moves it up to there.
// Otherwise, if it ends above `high`, moves it down to there. Returns whether the range was moved.
bool KeepBetween(float& middle, float halfSize, float low, float high) {
  // Between 0 and 100 with a half size of 10, a middle of 5 becomes 10 and one of 97 becomes 90. A
  // range that is too long is aligned with `low`: a half size of 60 moves a middle of 50 to 60,
  // and the range ends at 120.
  if (middle - low < halfSize) {
    middle = low + halfSize;
  } else if (middle > high - halfSize) {
    middle = high - halfSize;
  } else {
    return false;
  }
  return true;
}

// Returns the area that the game covers, in pixels. On a wide screen, the areas beside it are
// empty.
Rect GameOnScreen() {
  const auto& view = Platform::ScreenView::Current();
  const Vector2 size = Multiply(view.CanvasSize(), view.PixelsPerUnit());
  // Centres the game: if it covers 1000 of 1600 pixels in width, it begins at 300.
  const Vector2 corner = (view.ScreenSize() - size) * 0.5F;
  return {corner.X, corner.Y, size.X, size.Y};
}

}  // namespace

Rect RectTransformExtensions::WorldRect(const RectTransform& rectangle) {
  const auto corners = rectangle.WorldCorners();
  return BetweenCorners(corners[0].Flat(), corners[2].Flat());
}

bool RectTransformExtensions::Overlaps(const RectTransform& a, const RectTransform& b,
                                       bool allowInverse) {
  const Rect first = WorldRect(a);
  const Rect second = WorldRect(b);
  // Without `allowInverse`, mirrored rectangles are compared with their negative sizes as they
  // are.
  return allowInverse ? Upright(first).Overlaps(Upright(second)) : first.Overlaps(second);
}

bool RectTransformExtensions::Contains(const RectTransform& a, const RectTransform& b) {
  const Rect outer = WorldRect(a);
  const Rect inner = WorldRect(b);
  // Two opposite corners are enough, because both rectangles are parallel to the axes.
  return outer.Contains({inner.X, inner.Y}) && outer.Contains({inner.Right(), inner.Top()});
}

RectTransformExtensions::ModifiedAxis RectTransformExtensions::KeepStaticRectInScreen(
    RectTransform* rectangle, const Camera* camera, Platform::Handle<RectTransform>& parentRect,
    std::optional<Vector2>& originalPosition, std::optional<Vector2>& screenDiff,
    const RectTransform* containmentRect) {
  if (!rectangle) return ModifiedAxis::None;
  if (!parentRect) {
    const Platform::Transform* const parent = rectangle->Parent();
    parentRect = parent ? parent->AsRectangle() : nullptr;
  }
  // Recorded even if there is no camera yet, so that it's the position from before any correction.
  if (!originalPosition) originalPosition = rectangle->AnchoredPosition();
  if (!camera || !parentRect) return ModifiedAxis::None;
  // Measured once, so later changes in size go unnoticed; KeepDynamicRectInScreen is for
  // rectangles that change.
  if (!screenDiff) screenDiff = HalfSizeOnScreen(*rectangle, *camera);

  const Rect space = containmentRect ? ScreenRect(*containmentRect, *camera) : GameOnScreen();
  // Each call starts from the original position, not from the last corrected one. Otherwise, the
  // rectangle would stay at the edge after there is room for it again.
  rectangle->SetAnchoredPosition(*originalPosition);
  const Vector2 pivot = rectangle->Pivot();
  // The offset from the pivot to the middle: with a half width of 50, it's 50 for a pivot of 0, 0
  // for 0.5 and -50 for 1.
  const Vector2 toMiddle{screenDiff->X * (1 - 2 * pivot.X), screenDiff->Y * (1 - 2 * pivot.Y)};
  Vector2 middle = camera->WorldToScreenPoint(rectangle->Position()).Flat() + toMiddle;

  ModifiedAxis modified = ModifiedAxis::None;
  if (KeepBetween(middle.X, screenDiff->X, space.X, space.Right())) {
    modified |= ModifiedAxis::Horizontal;
  }
  if (KeepBetween(middle.Y, screenDiff->Y, space.Y, space.Top())) {
    modified |= ModifiedAxis::Vertical;
  }
  if (modified != ModifiedAxis::None) {
    // Takes the offset off again, because the position refers to the pivot, not to the middle. If
    // neither axis was moved, the original position set above stays.
    rectangle->SetAnchoredPosition(camera->ScreenPointToLocal(*parentRect, middle - toMiddle));
  }
  return modified;
}

RectTransformExtensions::ModifiedAxis RectTransformExtensions::KeepDynamicRectInScreen(
    RectTransform* rectangle, const Camera* camera, Platform::Handle<RectTransform>& parentRect,
    std::optional<Vector2>& originalPosition, const RectTransform* containmentRect) {
  // Empty on each call, so the size on screen is measured anew every time.
  std::optional<Vector2> screenDiff;
  return KeepStaticRectInScreen(rectangle, camera, parentRect, originalPosition, screenDiff,
                                containmentRect);
}

}  // namespace Ostrel::Vantic
