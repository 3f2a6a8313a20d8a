#pragma once

#include <memory>
#include <vector>

#include "platform/scene/game_object.h"

namespace Platform {

// The components that have a say in every frame, in the order in which they began to. Those that
// come while the list is called wait for the next time.
class UpdateList {
 public:
  using Place = int32_t Component::*;
  explicit UpdateList(Place place) : _place(place) {}

  void Add(Component& component);
  void Remove(Component& component);
  void CallEach(void (Component::*hook)());

 private:
  void Close();

  Place _place;  // where a component keeps its index
  std::vector<Component*> _components;
  bool _hasGaps = false;
};

// Wakes, calls and buries components. Hooks may change the tree in any way while it is at work: so
// it first notes whom a change concerns, and then brings each component in line with what its
// object has become by then.
class LifeCycle {
 public:
  // To be called after every change that may make the object active in the hierarchy or inactive.
  void Refresh(GameObject& object);
  void Refresh(Component& component);
  void Refresh(GameObject::List& roots);

  void CallFirstFrames();
  void CallUpdates();
  void CallLateUpdates();

  void Doom(EngineObject& object);
  // Removes what was destroyed.
  void Bury();
  // Whoever comes below an object that is leaving goes with it.
  void Follow(GameObject& object);
  void BuryReplaced(std::unique_ptr<Component> component);
  // For what never woke and has no scene any more.
  void Abandon(GameObject::List objects);

  // Whether a hook may be running that relies on what it sees around it.
  bool IsAtWork() const { return !_concerned.empty() || _isBurying; }

 private:
  static bool ShouldBeActive(const GameObject& object);
  void Collect(GameObject& object, bool isActive);
  void CallConcerned(size_t begin);
  void BeginWork(Component& component);
  void EndWork(Component& component);

  void BuryObject(GameObject& object);
  void BuryComponent(Component& component);
  void SayFarewell(GameObject& object);
  void SayFarewell(Component& component);
  static void MarkGone(GameObject& object);
  static void MarkGone(EngineObject& object);

  std::vector<GameObject*> _concerned;  // a stack: hooks may set off further changes
  std::vector<Component*> _awaitFirstFrame;
  UpdateList _updates{&Component::_updatePlace};
  UpdateList _lateUpdates{&Component::_lateUpdatePlace};
  std::vector<EngineObject*> _doomed;
  GameObject::List _buriedObjects;
  std::vector<std::unique_ptr<Component>> _buriedComponents;
  bool _isBurying = false;
};

}  // namespace Platform
