#pragma once

#include "platform/math/vector.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"

namespace Platform {

// An action of a finger or the mouse. Points are in pixels from the screen's lower left corner. All
// handlers of one press get the same event object, which is updated.
class PointerEvent {
 public:
  Vector2 Position;
  Vector2 Delta;  // since the last frame
  Vector2 PressPosition;
  Handle<GameObject> Target;   // the topmost object under the pointer
  Handle<GameObject> Pressed;  // got the press
  Handle<GameObject> Clicked;  // gets the click, if there is one
  Handle<GameObject> Dragged;  // gets the drag, if there is one
  bool IsDragging = false;
};

// The following interfaces are implemented by components that react to the pointer. An event goes
// to the target or its nearest ancestor that handles this kind of event. All components of this
// object that handle it are called.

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

// Called when the pointer was pressed and released on the same object, unless another object was
// dragged.
class IPointerClickHandler {
 public:
  virtual ~IPointerClickHandler() = default;
  virtual void OnPointerClick(PointerEvent& event) = 0;
};

// Called for a press that may become a drag.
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

// Only objects that handle this event can be dragged.
class IDragHandler {
 public:
  virtual ~IDragHandler() = default;
  virtual void OnDrag(PointerEvent& event) = 0;
};

// Called when the mouse wheel turns above the object. Delta is how far a finger would have moved.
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
