#pragma once

#include <memory>
#include <vector>

#include "platform/scene/game_object.h"

namespace Platform {

// The components with a hook that is called in every frame, in the order in which they became
// active. A component that is added while the hooks are being called has to wait until the next
// frame.
class UpdateList {
 public:
  using Place = int32_t Component::*;
  explicit UpdateList(Place place) : _place(place) {}

  void Add(Component& component);
  void Remove(Component& component);
  void CallEach(void (Component::*hook)());

 private:
  void Close();

  Place _place;  // which member of Component stores the component's index in this list
  std::vector<Component*> _components;
  bool _hasGaps = false;
};

// Wakes components, calls their hooks and removes them. Hooks may change the tree at any time, so
// all objects that a change affects are collected before the first hook is called. If a hook then
// deactivates an object that is still waiting to be woken, this object isn't woken.
class LifeCycle {
 public:
  // Must be called after every change that may activate or deactivate the object in the hierarchy.
  void Refresh(GameObject& object);
  void Refresh(Component& component);
  void Refresh(GameObject::List& roots);

  void CallFirstFrames();
  void CallUpdates();
  void CallLateUpdates();

  void Doom(EngineObject& object);
  // Removes everything that was destroyed.
  void Bury();
  // Removes an object that was put below one that is already being removed.
  void Follow(GameObject& object);
  void BuryReplaced(std::unique_ptr<Component> component);
  // Removes the objects of a deleted scene, without hooks because they never woke.
  void Abandon(GameObject::List objects);

  // Whether objects are being activated, deactivated or removed, so that their hooks may be
  // running.
  bool MayRunHooks() const { return !_concerned.empty() || _isBurying; }

 private:
  static bool ShouldBeActive(const GameObject& object);
  void Collect(GameObject& object, bool isActive);
  void CallConcerned(size_t begin);
  void BeginWork(Component& component);
  void EndWork(Component& component);

  void BuryObject(GameObject& object);
  void BuryComponent(Component& component);
  void CallLastHooks(GameObject& object);
  void CallLastHooks(Component& component);
  static void MarkGone(GameObject& object);
  static void MarkGone(EngineObject& object);

  std::vector<GameObject*> _concerned;  // a stack, since hooks may cause further changes
  std::vector<Component*> _awaitFirstFrame;
  UpdateList _updates{&Component::_updatePlace};
  UpdateList _lateUpdates{&Component::_lateUpdatePlace};
  std::vector<EngineObject*> _doomed;
  GameObject::List _buriedObjects;
  std::vector<std::unique_ptr<Component>> _buriedComponents;
  bool _isBurying = false;
};

}  // namespace Platform
