#pragma once

#include "platform/scene/component.h"
#include "platform/ui/rect_transform.h"

namespace Platform {

// A component that needs a rectangle. An object that has none gets one.
class UiComponent : public Component {
 public:
  RectTransform& Rectangle() const;

  void OnAwake() override { Rectangle(); }
};

}  // namespace Platform
