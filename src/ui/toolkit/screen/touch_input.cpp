/*
 * Reads the held pointer position and the touch count from the current input on each call, and
 * registers a component whose `Invoke` operation, offered by name in `Describe`, raises the event
 * that a layout has filled in.
 */
#include "ui/toolkit/screen/touch_input.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/input.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MethodInvoker> registered;

}  // namespace

std::optional<Platform::Vector2> TouchInput::GetTouchPoint() {
  const auto& input = Platform::Input::Current();
  return input.IsHeld() ? std::optional(input.PointerPosition()) : std::nullopt;
}

int TouchInput::GetTouchCount() {
  return Platform::Input::Current().TouchCount();
}

void MethodInvoker::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_method));
  fields.Call("Invoke", &MethodInvoker::Invoke);
}

}  // namespace Brannick::Ui
