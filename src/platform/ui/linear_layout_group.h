#pragma once

#include "platform/ui/layout_group.h"

namespace Platform {

// Puts the children one after the other. Those that say how large they want to be get their size
// from it, as far as there is room; the others keep the size that they have.
class LinearLayoutGroup : public LayoutGroup {
 public:
  void SetSpacing(float spacing) { SetProperty(_spacing, spacing, "_spacing"); }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override;
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;
  void Describe(Fields& fields) override;

 protected:
  explicit LinearLayoutGroup(Axis direction) : _direction(direction) {}

 private:
  struct Slot {
    LayoutSizes Sizes;
    bool IsControlled = false;
  };

  Slot SlotOf(const RectTransform& child, Axis axis) const;
  void Calculate(Axis axis);
  void Place(Axis axis);
  void PlaceInLine(Axis axis);
  void PlaceAcross(Axis axis);
  void PlaceChild(size_t index, Axis axis, float start, float room);

  Axis _direction;
  float _spacing = 0;
  bool _controlsWidth = true;
  bool _controlsHeight = true;
  // Whether the children share all of the room, even those that don't want more.
  bool _expandsWidth = false;
  bool _expandsHeight = false;
  std::vector<Slot> _slots;  // of the children, on the axis at work
};

class HorizontalLayoutGroup final : public LinearLayoutGroup {
 public:
  HorizontalLayoutGroup() : LinearLayoutGroup(Axis::Horizontal) {}
};

class VerticalLayoutGroup final : public LinearLayoutGroup {
 public:
  VerticalLayoutGroup() : LinearLayoutGroup(Axis::Vertical) {}
};

}  // namespace Platform
