#pragma once

#include "platform/ui/layout_group.h"

namespace Platform {

// Places the children one after the other. Children with layout sizes get these sizes as far as
// there is room. All other children keep their current size.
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
  // Whether all children share the space that is left over, even if they don't ask for more.
  bool _expandsWidth = false;
  bool _expandsHeight = false;
  std::vector<Slot> _slots;  // layout sizes of the children on the current axis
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
