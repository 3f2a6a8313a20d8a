#pragma once

#include <optional>

#include "app/contract/scene_object.h"
#include "platform/math/vector.h"
#include "platform/scene/scene_event.h"

namespace Brannick::Ui {

struct TouchInput {
  // Returns the position in pixels, or no value if nobody touches the screen.
  static std::optional<Platform::Vector2> GetTouchPoint();
  static int GetTouchCount();
};

// Passes a call to the operations that a layout has bound to `_method`.
class MethodInvoker : public SceneObject {
 public:
  void Invoke() { _method(); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<> _method;
};

}  // namespace Brannick::Ui
