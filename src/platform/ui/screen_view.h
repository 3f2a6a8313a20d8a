#pragma once

#include "platform/frame/runtime.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {

class Camera;

// How the world meets the screen: root canvases span so many units of the world, and the camera
// shows them on the pixels of the device's screen. The screen may change its size at any time; the
// canvases follow when the next frame begins.
class ScreenView : public RuntimeSystem {
 public:
  explicit ScreenView(Runtime& runtime);
  static ScreenView& Current() { return Runtime::Current().System<ScreenView>(); }

  // In pixels.
  Vector2 ScreenSize() const;
  // In units. Normally only the width is given, and the height comes from the screen's ratio. On
  // one that is wider than a phone the game's canvas keeps a phone's shape and stands in the
  // middle; one whose size was set spans the screen.
  Vector2 CanvasSize() const;
  Vector2 PixelsPerUnit() const;
  void SetCanvasWidth(float width) { SetCanvasSize({width, 0}); }
  void SetCanvasSize(Vector2 size);

  // There always is one: if no scene has any, it is made.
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
