#include "platform/ui/shrinking_layout_group.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<ShrinkingLayoutGroup> registered;

}  // namespace

// Anchors the rectangle to the whole parent, so that it is notified when the parent's size changes.
void ShrinkingLayoutGroup::SetLayoutVertical() {
  SizeChildren(Axis::Vertical);
  RectTransform& rectangle = Rectangle();
  rectangle.SetAnchors({0, 0}, {1, 1});
  rectangle.SetPivot({FractionOn(Axis::Horizontal, ChildAlignment()),
                      1 - FractionOn(Axis::Vertical, ChildAlignment())});
  rectangle.SetAnchoredPosition({});
  const Vector2 room = rectangle.Size() - rectangle.SizeDelta();

  const auto scaleFor = [&](size_t length) {
    const Vector2 size = SizeInLinesOf(length);
    return std::min({1.0F, room.X / size.X, room.Y / size.Y});
  };
  const size_t count = Children().size();
  size_t best = std::max<size_t>(count, 1);
  for (size_t lines = 2; lines <= count && scaleFor(best) < 1; ++lines) {
    const size_t length = (count + lines - 1) / lines;
    if (scaleFor(length) > scaleFor(best)) best = length;
  }
  const float scale = scaleFor(best);
  rectangle.SetLocalScale({scale, scale, 1});
  rectangle.SetSize(SizeInLinesOf(best));
  PlaceInLinesOf(best);
}

// Children without layout sizes keep their current size.
void ShrinkingLayoutGroup::SizeChildren(Axis axis) const {
  for (const Handle<RectTransform>& child : Children()) {
    const LayoutSizes sizes = Layout::SizesOf(*child, axis);
    if (sizes.IsKnown) child->SetSizeOn(axis, sizes.Preferred);
  }
}

Vector2 ShrinkingLayoutGroup::SizeOfLine(size_t first, size_t length) const {
  Vector2 size{-_spacing, 0};
  for (size_t i = first; i < std::min(first + length, Children().size()); ++i) {
    const Vector2 child = Children()[i]->Size();
    size = {size.X + _spacing + child.X, std::max(size.Y, child.Y)};
  }
  return size;
}

Vector2 ShrinkingLayoutGroup::SizeInLinesOf(size_t length) const {
  Vector2 size;
  for (size_t first = 0; first < Children().size(); first += length) {
    const Vector2 line = SizeOfLine(first, length);
    size = {std::max(size.X, line.X), size.Y + (first > 0 ? _spacing : 0) + line.Y};
  }
  return size + Vector2{static_cast<float>(Padding().Along(Axis::Horizontal)),
                        static_cast<float>(Padding().Along(Axis::Vertical))};
}

void ShrinkingLayoutGroup::PlaceInLinesOf(size_t length) const {
  auto top = static_cast<float>(Padding().Top);
  for (size_t first = 0; first < Children().size(); first += length) {
    const Vector2 line = SizeOfLine(first, length);
    float left = StartOffset(Axis::Horizontal, line.X);
    for (size_t i = first; i < std::min(first + length, Children().size()); ++i) {
      RectTransform& child = *Children()[i];
      const float free = line.Y - child.Height();
      child.PlaceFromCorner(Axis::Horizontal, left);
      child.PlaceFromCorner(Axis::Vertical,
                            top + free * FractionOn(Axis::Vertical, ChildAlignment()));
      left += child.Width() + _spacing;
    }
    top += line.Y + _spacing;
  }
}

void ShrinkingLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields(FIELDS(_spacing));
}

}  // namespace Platform
