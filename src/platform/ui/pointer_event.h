#pragma once

#include "platform/math/vector.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"

namespace Platform {

// What a finger or the mouse does. Points are in pixels from the screen's lower left corner. All
// handlers of one press see the same event as it goes on.
class PointerEvent {
 public:
  Vector2 Position;
  Vector2 Delta;  // since the last frame
  Vector2 PressPosition;
  Handle<GameObject> Target;   // the topmost one under the pointer
  Handle<GameObject> Pressed;  // got the press
  Handle<GameObject> Clicked;  // gets the click, if there is one
  Handle<GameObject> Dragged;  // gets the drag, if there is one
  bool IsDragging = false;
};

// Implemented by components that the pointer acts on. Each kind of event goes to the nearest object
// that handles it, from the target upwards, and there to all components that do.

class IPointerDownHandler {
 public:
  virtual ~IPointerDownHandler() = default;
  virtual void OnPointerDown(PointerEvent& event) = 0;
};

class IPointerUpHandler {
 public:
  virtual ~IPointerUpHandler() = default;
  virtual void OnPointerUp(PointerEvent& event) = 0;
};

// Pressed and released on the same object, without a drag that another one took.
class IPointerClickHandler {
 public:
  virtual ~IPointerClickHandler() = default;
  virtual void OnPointerClick(PointerEvent& event) = 0;
};

// A press that may become a drag.
class IPotentialDragHandler {
 public:
  virtual ~IPotentialDragHandler() = default;
  virtual void OnPotentialDrag(PointerEvent& event) = 0;
};

class IBeginDragHandler {
 public:
  virtual ~IBeginDragHandler() = default;
  virtual void OnBeginDrag(PointerEvent& event) = 0;
};

// Only who handles this one is dragged at all.
class IDragHandler {
 public:
  virtual ~IDragHandler() = default;
  virtual void OnDrag(PointerEvent& event) = 0;
};

// The mouse's wheel turns above it; the delta says how far a finger would have moved.
class IScrollHandler {
 public:
  virtual ~IScrollHandler() = default;
  virtual void OnScroll(PointerEvent& event) = 0;
};

class IEndDragHandler {
 public:
  virtual ~IEndDragHandler() = default;
  virtual void OnEndDrag(PointerEvent& event) = 0;
};

}  // namespace Platform
