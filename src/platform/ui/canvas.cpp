#include "platform/ui/canvas.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

const Registered<Canvas, RayCaster> registered;

}  // namespace

GameObject& Canvas::Create(std::string name) {
  GameObject& object = GameObject::Create(std::move(name));
  object.Add<Canvas>();
  object.Add<RayCaster>();
  return object;
}

Canvas* Canvas::Of(const GameObject& object) {
  for (const GameObject* each = &object; each; each = each->Parent()) {
    Canvas* const canvas = each->Get<Canvas>();
    if (canvas && canvas->IsEnabled() && !canvas->IsDestroyed()) return canvas;
  }
  return nullptr;
}

Canvas& Canvas::RootCanvas() const {
  const Canvas* root = this;
  for (const GameObject* each = Object().Parent(); each; each = each->Parent()) {
    const Canvas* const canvas = each->Get<Canvas>();
    if (canvas && canvas->IsEnabled() && !canvas->IsDestroyed()) root = canvas;
  }
  return const_cast<Canvas&>(*root);
}

SortingPlace Canvas::DrawnPlace() const {
  const GameObject* const parent = Object().Parent();
  const Canvas* const outer = parent && !_overridesSorting ? Of(*parent) : nullptr;
  return outer ? outer->DrawnPlace() : OwnPlace();
}

void Canvas::SpanScreen() {
  if (IsRoot()) Rectangle().SetSize(ScreenView::Current().CanvasSize());
}

void Canvas::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_overridesSorting, _sortingLayerId, _sortingOrder));
}

}  // namespace Platform
