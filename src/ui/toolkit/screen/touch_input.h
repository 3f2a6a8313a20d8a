#pragma once

#include <optional>

#include "app/contract/scene_object.h"
#include "platform/math/vector.h"
#include "platform/scene/scene_event.h"

namespace Brannick::Ui {

struct TouchInput {
  // In pixels; nothing while nobody touches the screen.
  static std::optional<Platform::Vector2> GetTouchPoint();
  static int GetTouchCount();
};

// Passes a call on to whatever a layout binds to it.
class MethodInvoker : public SceneObject {
 public:
  void Invoke() { _method(); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<> _method;
};

}  // namespace Brannick::Ui
