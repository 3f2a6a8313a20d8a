#include "platform/theme/auto_part.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/layout.h"
#include "platform/ui/scroll_view.h"

namespace Platform {
namespace {

const Registered<AutoPart> registered;

}  // namespace

void AutoPart::Set(AutoKind kind, std::string name, AutoPlace place) {
  _kind = kind;
  _name = std::move(name);
  _placedBy = place;
}

void AutoPart::Place(Axis axis, float start, float size) {
  if (On(axis, _start) == start && On(axis, _size) == size) return;
  On(axis, _start) = start;
  On(axis, _size) = size;
  Rectangle().PlaceFromCorner(axis, start, size);
}

bool AutoPart::IsLeftAlone() const {
  if (_placedBy != AutoPlace::Copied) return false;
  return _start.X >= 0 || Rectangle().AnchoredPosition() == Vector2{};
}

// When the contents of a list change their size, updates the rows around the list, since a short
// list is as high as its contents.
void AutoPart::OnRectangleChanged() {
  if (_kind != AutoKind::List || _placedBy != AutoPlace::Given) return;
  const GameObject* const view = Object().Parent();
  if (!view || !view->Get<ScrollView>()) return;
  Layout::Current().MarkDirty(*view->Transform().AsRectangle(), "the length of a list");
}

void AutoPart::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_kind, _name, _placedBy));
}

}  // namespace Platform
