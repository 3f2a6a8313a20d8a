#pragma once

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/frame/routine.h"
#include "platform/math/vector.h"

namespace Platform {
class PointerEvent;
}

namespace Brannick::Ui {

// Distinguishes a tap from a long press and from scrolling. A member of the component that is
// touched.
class HoldGesture {
 public:
  struct Settings {
    float Seconds = 0.5F;
    float MostMovement = 10;  // in pixels; more means that a list is scrolled
  };

  explicit HoldGesture(SceneObject& owner) : _owner(owner) {}

  void Begin(const Settings& settings, Base::Callback<void()> onHeld);
  void Stop() { _waiting.Stop(); }
  // To be called when the finger is lifted. Returns true for a short tap without dragging. After a
  // long press, the event no longer counts as a click.
  bool End(Platform::PointerEvent& event);

 private:
  Platform::Vector3 PlaceOnScreen() const;
  Platform::Routine Wait(Settings settings, Base::Callback<void()> onHeld);

  SceneObject& _owner;
  Platform::RoutineHandle _waiting;
  bool _wasHeld = false;
};

}  // namespace Brannick::Ui
