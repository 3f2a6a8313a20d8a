/*
 * Holds what layout groups share: it collects the children, keeps the sizes that the group asks
 * for, and works out where aligned children start. CalculateLayoutInputHorizontal() fills the list
 * of children that both axes then use, so it comes first in each layout.
 */
#include "platform/ui/layout_group.h"

#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Platform {

void Padding::Describe(Fields& fields) {
  fields(FIELDS(Left, Right, Top, Bottom));
}

bool LayoutComponent::IsValid(Vector2 value, std::string_view name) {
  if (IsNumber(value)) return true;
  Rectangle().Complain(std::string(Class().ShortName()) + "." + std::string(name) +
                       " must be a finite number");
  return false;
}

void LayoutGroup::CalculateLayoutInputHorizontal() {
  _children.clear();
  const GameObject& object = Object();
  for (size_t i = 0; i < object.ChildCount(); ++i) {
    const GameObject& child = object.Child(i);
    if (Layout::TakesPart(child)) _children.emplace_back(child.Transform().AsRectangle());
  }
}

// Without this group, each child has its own layout, which must be updated.
void LayoutGroup::OnDisabled() {
  LayoutComponent::OnDisabled();
  // If the whole object went inactive, its children did too and have no layout to update.
  if (!Object().IsActiveInHierarchy()) return;
  for (const auto& child : Object().Children()) {
    if (RectTransform* const rectangle = child->Transform().AsRectangle()) {
      Layout::Current().MarkDirty(*rectangle);
    }
  }
}

void LayoutGroup::SetLayoutInput(Axis axis, float min, float preferred, float flexible) {
  On(axis, _min) = min;
  On(axis, _preferred) = preferred;
  On(axis, _flexible) = flexible;
}

float LayoutGroup::StartOffset(Axis axis, float requiredSpace) const {
  const float padding = static_cast<float>(_padding.Along(axis));
  // Example: width 200, padding 10 on each side and children of 100 leave 80 free. With a fraction
  // of 0.5, they start at 10 + 40 = 50.
  const float free = On(axis, Rectangle().Size()) - padding - requiredSpace;
  return static_cast<float>(_padding.Before(axis)) + free * FractionOn(axis, _childAlignment);
}

void LayoutGroup::Describe(Fields& fields) {
  LayoutComponent::Describe(fields);
  fields(FIELDS(_padding, _childAlignment));
}

}  // namespace Platform
