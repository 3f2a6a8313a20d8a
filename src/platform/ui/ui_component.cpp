#include "platform/ui/ui_component.h"

#include "platform/scene/game_object.h"

namespace Platform {

RectTransform& UiComponent::Rectangle() const {
  RectTransform* const present = Transform().AsRectangle();
  return present ? *present : Object().Add<RectTransform>();
}

}  // namespace Platform
