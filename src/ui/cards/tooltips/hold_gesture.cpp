#include "ui/cards/tooltips/hold_gesture.h"

#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/pointer_event.h"

namespace Brannick::Ui {

Platform::Vector3 HoldGesture::PlaceOnScreen() const {
  const Platform::Vector3 place = _owner.Transform().Position();
  return Platform::Camera::Main().WorldToScreenPoint(place);
}

void HoldGesture::Begin(const Settings& settings, Base::Callback<void()> onHeld) {
  _waiting.Stop();
  _wasHeld = false;
  _waiting = _owner.StartRoutine(Wait(settings, std::move(onHeld)));
}

Platform::Routine HoldGesture::Wait(Settings settings, Base::Callback<void()> onHeld) {
  const Platform::Vector3 start = PlaceOnScreen();
  co_await Platform::WaitSeconds(settings.Seconds);
  const Platform::Vector3 way = PlaceOnScreen() - start;
  if (Platform::Vector2{way.X, way.Y}.Length() >= settings.MostMovement) co_return;
  _wasHeld = true;
  onHeld();
}

bool HoldGesture::End(Platform::PointerEvent& event) {
  const bool isTap = _waiting.IsRunning() && !event.IsDragging;
  Stop();
  if (_wasHeld) event.Clicked = nullptr;
  return isTap;
}

}  // namespace Brannick::Ui
