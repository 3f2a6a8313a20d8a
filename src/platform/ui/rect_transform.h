#pragma once

#include <array>

#include "platform/scene/transform.h"
#include "platform/ui/axis.h"

namespace Platform {

// A transform with a size. Its anchors are two points of the parent's rectangle, or of the screen
// if there is no parent rectangle. They are relative to the parent's size and counted from its
// lower left corner. If the anchors differ, the rectangle grows and shrinks with the parent. The
// pivot is the point of the rectangle that its position refers to, and the centre of its rotation.
class RectTransform : public Transform {
 public:
  RectTransform() { _rectangle = this; }

  Vector2 AnchorMin() const { return _anchorMin; }
  Vector2 AnchorMax() const { return _anchorMax; }
  void SetAnchorMax(Vector2 anchor) { SetAnchors(_anchorMin, anchor); }
  void SetAnchors(Vector2 min, Vector2 max);
  Vector2 Pivot() const { return _pivot; }
  void SetPivot(Vector2 pivot);

  // The offset from the anchors to the pivot.
  Vector2 AnchoredPosition() const { return _anchoredPosition; }
  void SetAnchoredPosition(Vector2 position);
  // How much larger the rectangle is than the space between its anchors.
  Vector2 SizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(Vector2 delta);
  // The offsets from the lower anchor to the lower left corner, and from the upper anchor to the
  // upper right corner.
  Vector2 OffsetMin() const;
  Vector2 OffsetMax() const;
  void SetOffsetMin(Vector2 offset);
  void SetOffsetMax(Vector2 offset);

  // The size that results from the anchors and SizeDelta. Setting it leaves the anchors unchanged.
  Vector2 Size() const;
  float Width() const { return Size().X; }
  float Height() const { return Size().Y; }
  void SetSize(Vector2 size);
  void SetSizeOn(Axis axis, float size);
  // The rectangle in its own space, whose origin is the pivot.
  Platform::Rect Rect() const;

  // Lower left, upper left, upper right, lower right.
  std::array<Vector3, 4> WorldCorners() const;
  // Returns the bounding box in the space of another transform.
  Platform::Rect BoundsIn(const Platform::Transform& space) const;
  bool Contains(const Vector3& worldPoint) const;

  // Anchors the rectangle to the parent's upper left corner. `distance` is the space between this
  // corner and the rectangle, to the right or downwards. Without `size`, the rectangle keeps its
  // size.
  void PlaceFromCorner(Axis axis, float distance);
  void PlaceFromCorner(Axis axis, float distance, float size);

  Vector3 LocalPosition() const override;
  void SetLocalPosition(const Vector3& position) override;

  void Describe(Fields& fields) override;
  void TakeOver(const Platform::Transform& old) override;
  void OnEnabled() override { _toldSize = Size(); }
  void OnParentChanged() override { TellSize(); }
  void OnAnimationApplied() override { TellSize(); }

  // Logs an error about a bad value, such as "Canvas/Row: ...", but only the first one of each
  // object.
  void Complain(std::string_view text);

 private:
  friend class Layout;
  friend class PointInSpaces;
  friend class ScreenView;
  friend class ScreenLister;

  Vector2 ParentSize() const;
  Vector2 SizeWithin(Vector2 parentSize) const {
    return Multiply(parentSize, _anchorMax - _anchorMin) + _sizeDelta;
  }
  Vector2 AnchorPoint() const;
  // Returns the point in the parent's space from which AnchoredPosition() is measured. It lies
  // between the two anchors, for example in the middle if the pivot is centred.
  Vector2 AnchorPointWithin(Vector2 parentSize, Vector2 parentPivot) const {
    const Vector2 anchor = _anchorMin + Multiply(_anchorMax - _anchorMin, _pivot);
    return Multiply(parentSize, anchor - parentPivot);
  }
  bool Accept(Vector2 value, std::string_view field);
  void TieToCorner();
  float LocalX() const { return LocalPosition().X; }
  float LocalY() const { return LocalPosition().Y; }
  void SetLocalX(float x);
  void SetLocalY(float y);
  void TellSize();

  Vector2 _anchorMin{0.5F, 0.5F};
  Vector2 _anchorMax{0.5F, 0.5F};
  Vector2 _pivot{0.5F, 0.5F};
  Vector2 _anchoredPosition;
  Vector2 _sizeDelta{100, 100};
  Vector2 _toldSize;  // the size that the object's components were last notified of
  bool _hasComplained = false;
  bool _awaitsLayout = false;
};

}  // namespace Platform
