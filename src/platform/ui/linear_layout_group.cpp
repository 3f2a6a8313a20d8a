/*
 * Lays out children in a row or a column. Calculate() measures the children on one axis into
 * _slots and reports the totals, then Place() reads the same slots to position them. Both axes
 * share _slots, so SetLayoutHorizontal() must run before CalculateLayoutInputVertical() replaces
 * its contents. The index of a slot is also the index of its child in Children(), so that list
 * must not change in between.
 */
#include "platform/ui/linear_layout_group.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<HorizontalLayoutGroup, VerticalLayoutGroup> registered;

}  // namespace

LinearLayoutGroup::Slot LinearLayoutGroup::SlotOf(const RectTransform& child, Axis axis) const {
  const bool isHorizontal = axis == Axis::Horizontal;
  Slot slot{.Sizes = Layout::SizesOf(child, axis)};
  slot.IsControlled = slot.Sizes.IsKnown && (isHorizontal ? _controlsWidth : _controlsHeight);
  if (!slot.IsControlled) {
    const float size = On(axis, child.Size());
    // Equal minimum and preferred sizes keep an uncontrolled child out of the shrinking in
    // PlaceInLine().
    slot.Sizes = {.Min = size, .Preferred = size};
  }
  if (isHorizontal ? _expandsWidth : _expandsHeight) {
    // A child that asks for more than 1 keeps its larger share.
    slot.Sizes.Flexible = std::max(slot.Sizes.Flexible, 1.0F);
  }
  return slot;
}

void LinearLayoutGroup::Calculate(Axis axis) {
  _slots.clear();
  LayoutSizes total;
  for (const Handle<RectTransform>& child : Children()) {
    const LayoutSizes& sizes = _slots.emplace_back(SlotOf(*child, axis)).Sizes;
    if (axis == _direction) {
      total.Min += sizes.Min + _spacing;
      total.Preferred += sizes.Preferred + _spacing;
      total.Flexible += sizes.Flexible;
    } else {
      total.Min = std::max(total.Min, sizes.Min);
      total.Preferred = std::max(total.Preferred, sizes.Preferred);
      total.Flexible = std::max(total.Flexible, sizes.Flexible);
    }
  }
  // The loop adds a spacing after every child, one too many. Three children of 50 with a spacing
  // of 10 sum up to 180, so the total becomes 170.
  const float gap = axis == _direction && !_slots.empty() ? _spacing : 0;
  const float padding = static_cast<float>(Padding().Along(axis));
  SetLayoutInput(axis, total.Min - gap + padding, total.Preferred - gap + padding, total.Flexible);
}

void LinearLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  Calculate(Axis::Horizontal);
}

void LinearLayoutGroup::CalculateLayoutInputVertical() {
  Calculate(Axis::Vertical);
}

void LinearLayoutGroup::SetLayoutHorizontal() {
  Place(Axis::Horizontal);
}

void LinearLayoutGroup::SetLayoutVertical() {
  Place(Axis::Vertical);
}

void LinearLayoutGroup::Place(Axis axis) {
  if (axis == _direction) {
    PlaceInLine(axis);
  } else {
    PlaceAcross(axis);
  }
}

// If there is less room than preferred, all children shrink evenly towards their minimum size. If
// there is more, the flexible ones share the rest.
void LinearLayoutGroup::PlaceInLine(Axis axis) {
  const bool isHorizontal = axis == Axis::Horizontal;
  const float min = isHorizontal ? MinWidth() : MinHeight();
  const float preferred = isHorizontal ? PreferredWidth() : PreferredHeight();
  const float flexible = isHorizontal ? FlexibleWidth() : FlexibleHeight();
  const float size = On(axis, Rectangle().Size());
  const float padding = static_cast<float>(Padding().Along(axis));

  // Min, preferred and size all include the padding, so it cancels out. With 100, 200 and 150, the
  // fullness is 0.5 and each child gets the middle of its two sizes. Equal totals would divide by
  // zero, hence the 1.
  const float fullness =
      preferred > min ? std::clamp((size - min) / (preferred - min), 0.0F, 1.0F) : 1.0F;
  // With 60 left over and a flexible total of 3, the share is 20, and a child with a flexible size
  // of 2 gets 40 more.
  const float share = flexible > 0 ? std::max(size - preferred, 0.0F) / flexible : 0;
  float position = static_cast<float>(Padding().Before(axis));
  if (flexible == 0 && size > preferred) position = StartOffset(axis, preferred - padding);

  for (size_t i = 0; i < _slots.size(); ++i) {
    const LayoutSizes& sizes = _slots[i].Sizes;
    const float room = Lerp(sizes.Min, sizes.Preferred, fullness) + sizes.Flexible * share;
    PlaceChild(i, axis, position, room);
    position += room + _spacing;
  }
}

void LinearLayoutGroup::PlaceAcross(Axis axis) {
  const float inner = On(axis, Rectangle().Size()) - static_cast<float>(Padding().Along(axis));
  for (size_t i = 0; i < _slots.size(); ++i) {
    const LayoutSizes& sizes = _slots[i].Sizes;
    // A flexible child fills the inner space. Its upper limit is never below its minimum, as
    // std::clamp requires, so it sticks out if the space is too small.
    const float most = sizes.Flexible > 0 ? std::max(inner, sizes.Min) : sizes.Preferred;
    const float room = std::clamp(inner, sizes.Min, most);
    PlaceChild(i, axis, StartOffset(axis, room), room);
  }
}

void LinearLayoutGroup::PlaceChild(size_t index, Axis axis, float start, float room) {
  RectTransform& child = *Children()[index];
  if (_slots[index].IsControlled) return child.PlaceFromCorner(axis, start, room);
  // For an uncontrolled child, Min is its current size. In a room of 100, a child of 40 with a
  // fraction of 0.5 is moved by 30.
  const float free = room - _slots[index].Sizes.Min;
  child.PlaceFromCorner(axis, start + free * FractionOn(axis, ChildAlignment()));
}

void LinearLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields(FIELDS(_spacing, _controlsWidth, _controlsHeight, _expandsWidth, _expandsHeight));
}

}  // namespace Platform
