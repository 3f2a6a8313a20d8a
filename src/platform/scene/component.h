#pragma once

#include "platform/frame/routine.h"
#include "platform/scene/engine_object.h"

namespace Platform {

class ClassInfo;
class Description;
class Fields;
class GameObject;
class Transform;

// A part of an object, and the base of everything that makes one do something. The runtime calls
// its hooks, each of which a class overrides when it needs it. An exception that escapes a hook is
// logged and ends that call only.
class Component : public EngineObject {
 public:
  Component();
  ~Component() override;

  GameObject& Object() const { return *_object; }
  Platform::Transform& Transform() const;
  const ClassInfo& Class() const { return *_class; }
  // What its class tells about itself in `Describe`.
  const Platform::Description& Description() const;

  // Its own switch; to be at work it also needs an active object.
  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool isEnabled);
  bool IsActiveAndEnabled() const;

  // Runs the routine up to its first wait. It ends silently with this component, or when the
  // object is deactivated. On an inactive object, and when the component leaves, nothing starts and
  // the handle is empty.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutines() { _routines.StopRoutines(); }

  // Lists, once for each class, the fields that a scene sets, the operations that it may call by
  // name and the values that clips animate. Must begin with the same call of the base class.
  virtual void Describe(Fields& fields);

  // Once, when the object first becomes active in the hierarchy, inside the call that makes it so.
  virtual void OnAwake() {}
  virtual void OnEnabled() {}
  // Once, before the first update.
  virtual void OnFirstFrame() {}
  virtual void OnUpdate() {}
  // After the frame's layout.
  virtual void OnLateUpdate() {}
  virtual void OnDisabled() {}
  // When it leaves for good, if it ever woke.
  virtual void OnDestroyed() {}

  // While the object is active.
  virtual void OnApplicationPause(bool /*isPaused*/) {}
  virtual void OnApplicationFocus(bool /*hasFocus*/) {}
  virtual void OnApplicationQuit() {}

  // While it is at work.
  virtual void OnAnimationApplied() {}
  virtual void OnRectangleChanged() {}
  // Children of its object came, went, changed places or were switched on or off.
  virtual void OnChildrenChanged() {}
  // An ancestor was exchanged for another one.
  virtual void OnParentChanged() {}

 private:
  friend class LifeCycle;
  friend class TreeCopy;
  friend class GameObject;
  friend class UpdateList;

  GameObject* _object = nullptr;
  const ClassInfo* _class = nullptr;
  RoutineOwner _routines;
  int32_t _updatePlace = -1;
  int32_t _lateUpdatePlace = -1;
  bool _enabled = true;
  bool _isAwake = false;
  bool _isAtWork = false;  // between its enabled and its disabled hook
  bool _awaitsFirstFrame = false;
  bool _hadFirstFrame = false;
};

}  // namespace Platform
