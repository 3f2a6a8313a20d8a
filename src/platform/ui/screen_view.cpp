#include "platform/ui/screen_view.h"

#include <algorithm>
#include <stdexcept>

#include "platform/device/host.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"

namespace Platform {
namespace {

constexpr float kFlattest = 16.0F / 9;  // smallest ratio of height to width of a phone

}  // namespace

ScreenView::ScreenView(Runtime& runtime)
    : _runtime(runtime), _input(runtime.On(FramePhase::Input).Subscribe([this] { Follow(); })) {
  _shownSize = CanvasSize();
}

Vector2 ScreenView::ScreenSize() const {
  const Screen& screen = _runtime.System<Host>().Device().Screen;
  return {static_cast<float>(std::max(screen.Width, 1)),
          static_cast<float>(std::max(screen.Height, 1))};
}

Vector2 ScreenView::CanvasSize() const {
  if (_size.Y > 0) return _size;
  const Vector2 screen = ScreenSize();
  return {_size.X, _size.X * std::max(screen.Y / screen.X, _keepsShape ? kFlattest : 0)};
}

Vector2 ScreenView::PixelsPerUnit() const {
  const Vector2 screen = ScreenSize();
  const Vector2 size = CanvasSize();
  if (_size.Y > 0) return {screen.X / size.X, screen.Y / size.Y};
  return {screen.Y / size.Y, screen.Y / size.Y};
}

void ScreenView::SetCanvasSize(Vector2 size) {
  if (!(size.X > 0) || !(size.Y >= 0))
    throw std::invalid_argument(
        "The canvas width must be greater than 0, and the height not negative");
  _size = size;
  _keepsShape = false;
  Follow();
}

void ScreenView::Follow() {
  const Vector2 size = CanvasSize();
  if (size == _shownSize) return;
  _shownSize = size;
  for (Canvas* const canvas : _runtime.FindAll<Canvas>())
    canvas->SpanScreen();
  for (RectTransform* const rectangle : _runtime.FindAll<RectTransform>()) {
    const Transform* const parent = rectangle->Parent();
    if (!parent || !parent->AsRectangle()) rectangle->TellSize();
  }
}

Camera& ScreenView::MainCamera() {
  if (Camera* const camera = _camera.Get()) return *camera;
  Camera* camera = _runtime.Find<Camera>();
  if (!camera) {
    camera = &GameObject::Create("Main Camera", _runtime.PersistentScene()).Add<Camera>();
  }
  _camera = camera;
  return *camera;
}

}  // namespace Platform
