#pragma once

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/frame/routine.h"
#include "platform/math/vector.h"

namespace Platform {
class PointerEvent;
}

namespace Brannick::Ui {

// Tells a tap from a finger that stays, and from one that scrolls. A member of what is touched.
class HoldGesture {
 public:
  struct Settings {
    float Seconds = 0.5F;
    float MostMovement = 10;  // in pixels: a list may scroll under the finger
  };

  explicit HoldGesture(SceneObject& owner) : _owner(owner) {}

  void Begin(const Settings& settings, Base::Callback<void()> onHeld);
  void Stop() { _waiting.Stop(); }
  // The finger has left: true for a short tap where it began. What was held doesn't count as
  // clicked.
  bool End(Platform::PointerEvent& event);

 private:
  Platform::Vector3 PlaceOnScreen() const;
  Platform::Routine Wait(Settings settings, Base::Callback<void()> onHeld);

  SceneObject& _owner;
  Platform::RoutineHandle _waiting;
  bool _wasHeld = false;
};

}  // namespace Brannick::Ui
