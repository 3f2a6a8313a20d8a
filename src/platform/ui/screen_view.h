#pragma once

#include "platform/frame/runtime.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {

class Camera;

// Maps the world to the screen. Root canvases have the size CanvasSize(), and the camera shows them
// on the device's screen. If the screen changes its size, the canvases are updated at the beginning
// of the next frame.
class ScreenView : public RuntimeSystem {
 public:
  explicit ScreenView(Runtime& runtime);
  static ScreenView& Current() { return Runtime::Current().System<ScreenView>(); }

  // In pixels.
  Vector2 ScreenSize() const;
  // In units. By default, only the width is fixed, and the height follows from the screen's shape.
  // If the screen is wider than a phone, the canvas keeps the shape of a phone and is centred.
  // After SetCanvasSize, the canvas always covers the screen.
  Vector2 CanvasSize() const;
  Vector2 PixelsPerUnit() const;
  void SetCanvasSize(Vector2 size);  // if the height is 0, it follows from the screen's shape

  // Returns the main camera, and creates one if no scene has any.
  Camera& MainCamera();

 private:
  void Follow();

  Runtime& _runtime;
  Vector2 _size{640, 0};
  bool _keepsShape = true;
  Vector2 _shownSize;
  Handle<Camera> _camera;
  Subscription _input;
};

}  // namespace Platform
