#pragma once

#include "platform/frame/routine.h"
#include "platform/scene/engine_object.h"

namespace Platform {

class ClassInfo;
class Description;
class Fields;
class GameObject;
class Transform;

// The base class of all components, the parts that give an object its behaviour. The runtime calls
// its hooks, and a class overrides the ones that it needs. An exception that escapes a hook is
// logged and ends only that call.
class Component : public EngineObject {
 public:
  Component();
  ~Component() override;

  GameObject& Object() const { return *_object; }
  Platform::Transform& Transform() const;
  const ClassInfo& Class() const { return *_class; }
  // The fields, operations and animated values that the class lists in `Describe`.
  const Platform::Description& Description() const;

  // Whether the component itself is enabled. It is only active if its object is active in the
  // hierarchy, too.
  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool isEnabled);
  bool IsActiveAndEnabled() const;

  // Runs the routine up to its first wait. The routine ends silently when this component is
  // destroyed or its object becomes inactive. If the object is inactive or the component is being
  // removed, nothing starts and the handle is empty.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutines() { _routines.StopRoutines(); }

  // Lists, once for each class, the fields that a scene sets, the operations that a scene may call
  // by name, and the values that animation clips change. Overrides must first call the base class.
  virtual void Describe(Fields& fields);

  // Called once, as soon as the component's object is active in the hierarchy, inside the call that
  // activates the object or adds the component.
  virtual void OnAwake() {}
  virtual void OnEnabled() {}
  // Called once, before the first update.
  virtual void OnFirstFrame() {}
  virtual void OnUpdate() {}
  // Called after the frame's layout.
  virtual void OnLateUpdate() {}
  virtual void OnDisabled() {}
  // Called when the component is removed for good, if OnAwake was called. The last hooks of a
  // component are this one and the OnDisabled before it.
  virtual void OnDestroyed() {}

  // The next three hooks are only called while the object is active.
  virtual void OnApplicationPause(bool /*isPaused*/) {}
  virtual void OnApplicationFocus(bool /*hasFocus*/) {}
  virtual void OnApplicationQuit() {}

  // The remaining hooks are called while the component is active and enabled.
  virtual void OnAnimationApplied() {}
  virtual void OnRectangleChanged() {}
  // Called when children of the object were added, removed, reordered, activated or deactivated.
  virtual void OnChildrenChanged() {}
  // Called when the object or one of its ancestors got another parent.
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
  bool _isWorking = false;  // true from OnEnabled to OnDisabled
  bool _awaitsFirstFrame = false;
  bool _hadFirstFrame = false;
};

}  // namespace Platform
