/*
 * Works out a rectangle's size and position from its anchors, pivot, anchored position and size
 * delta. Results are computed on demand, and Size() may climb through the parents up to the
 * screen. Setters that can change the size check their values with Accept(), store them and call
 * TellSize(), which notifies the layout and passes the change on to stretched children.
 * PlaceFromCorner() ties both anchors to one corner, after which the parent's size no longer
 * affects the rectangle's own.
 */
#include "platform/ui/rect_transform.h"

#include <algorithm>

#include "platform/device/log.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/layout.h"
#include "platform/ui/ray_casts.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

const Registered<RectTransform> registered;

constexpr Vector2 kUpperLeft{0, 1};
constexpr Vector2 kMiddle{0.5F, 0.5F};

}  // namespace

void RectTransform::Complain(std::string_view text) {
  if (std::exchange(_hasComplained, true)) return;
  Log::Error(Object().Path() + ": " + std::string(text), this);
}

bool RectTransform::Accept(Vector2 value, std::string_view field) {
  if (IsNumber(value)) return true;
  Complain("RectTransform." + std::string(field) + " must be a finite number");
  return false;
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  // Checks both before storing either, so a bad value leaves the old pair in place.
  if (!Accept(min, "_anchorMin") || !Accept(max, "_anchorMax")) return;
  _anchorMin = min;
  _anchorMax = max;
  TellSize();
}

void RectTransform::SetPivot(Vector2 pivot) {
  if (pivot == _pivot || !Accept(pivot, "_pivot")) return;
  _pivot = pivot;
  // A new pivot counts as a new size: it is the origin of the rectangle's own space, so the edges
  // have moved in this space.
  if (Object().IsActiveInHierarchy()) Layout::Current().TellResized(*this);
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
  if (Accept(position, "_anchoredPosition")) _anchoredPosition = position;
}

void RectTransform::SetSizeDelta(Vector2 delta) {
  if (!Accept(delta, "_sizeDelta")) return;
  _sizeDelta = delta;
  TellSize();
}

Vector2 RectTransform::OffsetMin() const {
  // The size delta is enough here, since AnchorPointWithin() already measures from the pivot's
  // share of the space between the anchors.
  return _anchoredPosition - Multiply(_sizeDelta, _pivot);
}

Vector2 RectTransform::OffsetMax() const {
  return OffsetMin() + _sizeDelta;
}

void RectTransform::SetOffsetMin(Vector2 offset) {
  const Vector2 change = offset - OffsetMin();
  // The upper right corner must stay where it is. With a change of 10 and a pivot of 0.5, the
  // position moves by 5 and the size falls by 10.
  SetAnchoredPosition(_anchoredPosition + change - Multiply(change, _pivot));
  SetSizeDelta(_sizeDelta - change);
}

void RectTransform::SetOffsetMax(Vector2 offset) {
  const Vector2 change = offset - OffsetMax();
  SetAnchoredPosition(_anchoredPosition + Multiply(change, _pivot));
  SetSizeDelta(_sizeDelta + change);
}

// Without a parent rectangle, the parent is the screen, with the pivot in its centre.
Vector2 RectTransform::ParentSize() const {
  const Platform::Transform* const parent = Parent();
  const RectTransform* const rectangle = parent ? parent->AsRectangle() : nullptr;
  return rectangle ? rectangle->Size() : ScreenView::Current().CanvasSize();
}

Vector2 RectTransform::Size() const {
  // With equal anchors the parent's size has no influence, which also ends the climb through the
  // parents.
  if (_anchorMin == _anchorMax) return _sizeDelta;
  return SizeWithin(ParentSize());
}

void RectTransform::SetSize(Vector2 size) {
  // Size() minus the size delta is the part that comes from the parent. If that is 200, a size of
  // 150 needs a delta of -50.
  SetSizeDelta(size - (Size() - _sizeDelta));
}

void RectTransform::SetSizeOn(Axis axis, float size) {
  Vector2 delta = _sizeDelta;
  On(axis, delta) = size - (On(axis, Size()) - On(axis, _sizeDelta));
  SetSizeDelta(delta);
}

Rect RectTransform::Rect() const {
  const Vector2 size = Size();
  return {-size.X * _pivot.X, -size.Y * _pivot.Y, size.X, size.Y};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
  const Platform::Rect rect = Rect();
  return {ToWorld({rect.X, rect.Y}), ToWorld({rect.X, rect.Top()}),
          ToWorld({rect.Right(), rect.Top()}), ToWorld({rect.Right(), rect.Y})};
}

Rect RectTransform::BoundsIn(const Platform::Transform& space) const {
  Vector2 min{INFINITY, INFINITY};
  Vector2 max = -min;
  const Platform::Rect rect = Rect();
  // Rotation can make any corner the outermost one, so all four are compared.
  for (const Vector2 corner : {Vector2{rect.X, rect.Y}, Vector2{rect.X, rect.Top()},
                               Vector2{rect.Right(), rect.Top()}, Vector2{rect.Right(), rect.Y}}) {
    const Vector3 point = ToSpace(space, corner);
    min = {std::min(min.X, point.X), std::min(min.Y, point.Y)};
    max = {std::max(max.X, point.X), std::max(max.Y, point.Y)};
  }
  return {min.X, min.Y, max.X - min.X, max.Y - min.Y};
}

bool RectTransform::Contains(const Vector3& worldPoint) const {
  const Vector3 scale = Scale();
  // A scale of zero can't be reversed by ToLocal(), so such a rectangle contains no point.
  return scale.X != 0 && scale.Y != 0 && Rect().Contains(ToLocal(worldPoint).Flat());
}

void RectTransform::TieToCorner() {
  if (_anchorMin == kUpperLeft && _anchorMax == kUpperLeft) return;
  // Must be read before the anchors change, since Size() depends on them.
  _sizeDelta = Size();
  _anchorMin = _anchorMax = kUpperLeft;
}

void RectTransform::PlaceFromCorner(Axis axis, float distance) {
  PlaceFromCorner(axis, distance, On(axis, Size()));
}

void RectTransform::PlaceFromCorner(Axis axis, float distance, float size) {
  if (!Accept({distance, distance}, "_anchoredPosition") || !Accept({size, size}, "_sizeDelta")) {
    return;
  }
  TieToCorner();
  On(axis, _sizeDelta) = size;
  if (axis == Axis::Horizontal) {
    _anchoredPosition.X = distance + size * _pivot.X;
  } else {
    // Y points upwards while the distance counts downwards. A distance of 10, a size of 40 and a
    // pivot of 0.5 give -30, so the upper edge is at -10.
    _anchoredPosition.Y = -distance - size * (1 - _pivot.Y);
  }
  TellSize();
}

Vector2 RectTransform::AnchorPoint() const {
  const Platform::Transform* const parent = Parent();
  const RectTransform* const rectangle = parent ? parent->AsRectangle() : nullptr;
  const Vector2 pivot = rectangle ? rectangle->_pivot : kMiddle;
  // Usually the anchors are at the parent's pivot. Then the parent's size doesn't matter.
  if (AnchorPointWithin({1, 1}, pivot) == Vector2{}) return {};
  // In a parent 200 wide with a centred pivot, anchors at 1 give 200 * (1 - 0.5) = 100, its right
  // edge.
  return AnchorPointWithin(ParentSize(), pivot);
}

// X and Y follow from the anchors. The base class only stores the depth.
Vector3 RectTransform::LocalPosition() const {
  return {AnchorPoint() + _anchoredPosition, Transform::LocalPosition().Z};
}

void RectTransform::SetLocalPosition(const Vector3& position) {
  Transform::SetLocalPosition({0, 0, position.Z});
  SetAnchoredPosition(position.Flat() - AnchorPoint());
}

void RectTransform::SetLocalX(float x) {
  SetAnchoredPosition({x - AnchorPoint().X, _anchoredPosition.Y});
}

void RectTransform::SetLocalY(float y) {
  SetAnchoredPosition({_anchoredPosition.X, y - AnchorPoint().Y});
}

void RectTransform::TakeOver(const Platform::Transform& old) {
  Transform::TakeOver(old);
  if (const RectTransform* const rectangle = old.AsRectangle()) {
    _anchorMin = rectangle->_anchorMin;
    _anchorMax = rectangle->_anchorMax;
    _pivot = rectangle->_pivot;
    _sizeDelta = rectangle->_sizeDelta;
    RayCasts::Current().FollowReplaced(*this);
  }
  // Comes after the anchors and the pivot are copied, because the conversion to an anchored
  // position uses them.
  SetLocalPosition(old.LocalPosition());
}

// Also notifies children with two different anchors, since their sizes have changed as well.
void RectTransform::TellSize() {
  const GameObject& object = Object();
  if (!object.IsActiveInHierarchy()) return;
  const Vector2 size = Size();
  if (size == _toldSize) return;
  // Stored before the notifications, so a nested call with the same size returns at once.
  _toldSize = size;
  Layout::Current().TellResized(*this);
  for (size_t i = 0; i < object.ChildCount(); ++i) {
    RectTransform* const child = object.Child(i).Transform().AsRectangle();
    if (child && child->_anchorMin != child->_anchorMax) child->TellSize();
  }
}

void RectTransform::Describe(Fields& fields) {
  Transform::Describe(fields);
  fields(FIELDS(_anchorMin, _anchorMax, _pivot, _anchoredPosition, _sizeDelta));
  // These two fields are handed over without their setters, so OnAnimationApplied() calls
  // TellSize() to notice a new size.
  fields.Animated("anchoredPosition", _anchoredPosition);
  fields.Animated("sizeDelta", _sizeDelta);
  fields.Animated<&RectTransform::LocalX, &RectTransform::SetLocalX>("localPosition.X");
  fields.Animated<&RectTransform::LocalY, &RectTransform::SetLocalY>("localPosition.Y");
}

}  // namespace Platform
