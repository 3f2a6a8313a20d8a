/*
 * Takes components from waking through the hooks of each frame to their removal. A change of an
 * object's active state first collects the affected part of its tree on a shared stack, then
 * refreshes the components there, which wakes them and moves them on or off the update lists.
 * Destruction has two steps: Doom marks and queues, while Bury calls the last hooks, detaches the
 * objects, ends their lives and then frees the memory. The comparisons with Doomed need Leaving
 * and Gone to rank above it.
 */
#include "platform/scene/life_cycle.h"

#include <algorithm>

#include "platform/device/log.h"
#include "platform/fields/fields.h"
#include "platform/scene/scene.h"

namespace Platform {
namespace {

void CallHook(Component& component, void (Component::*hook)()) {
  Log::Guard([&] { (component.*hook)(); }, &component);
}

}  // namespace

void UpdateList::Add(Component& component) {
  // The stored index lets Remove find the entry without a search.
  component.*_place = static_cast<int32_t>(_components.size());
  _components.push_back(&component);
}

void UpdateList::Remove(Component& component) {
  // EndWork calls this for both lists, even if the component is in neither, so -1 has to mean "not
  // listed".
  const int32_t index = std::exchange(component.*_place, -1);
  if (index < 0) return;
  // Erasing the entry here would shift the later ones while CallEach may be iterating, and one of
  // them would miss its hook.
  _components[index] = nullptr;
  _hasGaps = true;
}

void UpdateList::Close() {
  if (!std::exchange(_hasGaps, false)) return;
  std::erase(_components, nullptr);
  // If the list was A, null, C, then C moves from index 2 to 1 and its stored place must follow.
  for (size_t i = 0; i < _components.size(); ++i)
    _components[i]->*_place = static_cast<int32_t>(i);
}

void UpdateList::CallEach(void (Component::*hook)()) {
  Close();
  const size_t count = _components.size();
  for (size_t i = 0; i < count; ++i) {
    Component* const component = _components[i];
    // A component that an update hook enables may already be in the list of late updates, but it
    // is skipped while its first-frame hook is pending.
    if (component && !component->_awaitsFirstFrame) CallHook(*component, hook);
  }
}

bool LifeCycle::ShouldBeActive(const GameObject& object) {
  if (!object._isActive || object._stage > EngineObject::Stage::Doomed) return false;
  // This reads the parent's stored state, so a parent must be updated before its children, as
  // Collect does.
  return object._parent ? object._parent->_isActiveInHierarchy : object._scene->IsAwake();
}

void LifeCycle::Refresh(GameObject& object) {
  const bool isActive = ShouldBeActive(object);
  if (isActive == object._isActiveInHierarchy) return;
  // A hook may cause another Refresh while this one is running, so each call handles only the
  // entries above its own start.
  const size_t begin = _concerned.size();
  Collect(object, isActive);
  CallConcerned(begin);
}

void LifeCycle::Refresh(GameObject::List& roots) {
  const size_t begin = _concerned.size();
  for (const auto& root : roots) {
    const bool isActive = ShouldBeActive(*root);
    if (isActive != root->_isActiveInHierarchy) Collect(*root, isActive);
  }
  CallConcerned(begin);
}

void LifeCycle::Collect(GameObject& object, bool isActive) {
  object._isActiveInHierarchy = isActive;
  _concerned.push_back(&object);
  for (const auto& child : object._children) {
    // A child that is itself switched off doesn't change when its parent is activated, so its
    // whole subtree is skipped.
    if (child->_isActiveInHierarchy != ShouldBeActive(*child)) Collect(*child, isActive);
  }
}

void LifeCycle::CallConcerned(size_t begin) {
  const size_t end = _concerned.size();
  for (size_t i = begin; i < end; ++i) {
    GameObject& object = *_concerned[i];
    // The count is read again in each round because a hook may add components.
    for (size_t c = 0; c < object._components.size(); ++c)
      Refresh(*object._components[c]);
  }
  // Entries of outer calls stay, so MayRunHooks remains true until the outermost call is done.
  _concerned.resize(begin);
}

void LifeCycle::Refresh(Component& component) {
  const GameObject& object = component.Object();
  const bool isStaying = component._stage <= EngineObject::Stage::Doomed;
  if (object._isActiveInHierarchy && isStaying && !component._isAwake) {
    // Set before the hook, since OnAwake may lead to another Refresh of this component, which must
    // not wake it twice.
    component._isAwake = true;
    component.Description().NameTriggers(component);
    CallHook(component, &Component::OnAwake);
  }
  // Determined only after OnAwake, which may have disabled the component or deactivated its
  // object.
  const bool shouldWork = object._isActiveInHierarchy && component._enabled && isStaying;
  if (shouldWork && !component._isWorking) BeginWork(component);
  if (!shouldWork && component._isWorking) EndWork(component);
  // Disabling just the component doesn't stop its routines; deactivating its object does.
  if (!object._isActiveInHierarchy) component.StopRoutines();
}

void LifeCycle::BeginWork(Component& component) {
  component._isWorking = true;
  const HookSet& hooks = component.Class().Hooks();
  // A component that is disabled and enabled again before its first frame is still queued and must
  // not be queued twice.
  if (hooks.FirstFrame && !component._hadFirstFrame && !component._awaitsFirstFrame) {
    component._awaitsFirstFrame = true;
    _awaitFirstFrame.push_back(&component);
  }
  // The lists are joined before OnEnabled, so that EndWork can take the component out again if
  // this hook disables it.
  if (hooks.Update) _updates.Add(component);
  if (hooks.LateUpdate) _lateUpdates.Add(component);
  CallHook(component, &Component::OnEnabled);
}

void LifeCycle::EndWork(Component& component) {
  component._isWorking = false;
  _updates.Remove(component);
  _lateUpdates.Remove(component);
  CallHook(component, &Component::OnDisabled);
}

// If a first-frame hook activates another component, that component's own first-frame hook is
// called in the same frame. Inactive components are dropped from the list, and added again when
// they become active.
void LifeCycle::CallFirstFrames() {
  for (size_t i = 0; i < _awaitFirstFrame.size(); ++i) {
    Component& component = *_awaitFirstFrame[i];
    // Cleared even if the component is dropped, or BeginWork would not queue it again later.
    component._awaitsFirstFrame = false;
    if (!component._isWorking) continue;
    component._hadFirstFrame = true;
    CallHook(component, &Component::OnFirstFrame);
  }
  _awaitFirstFrame.clear();
}

void LifeCycle::CallUpdates() {
  _updates.CallEach(&Component::OnUpdate);
}

void LifeCycle::CallLateUpdates() {
  _lateUpdates.CallEach(&Component::OnLateUpdate);
}

void LifeCycle::Doom(EngineObject& object) {
  // Repeated calls have no effect, so an object is queued at most once.
  if (object._stage != EngineObject::Stage::Alive) return;
  auto* const whole = dynamic_cast<GameObject*>(&object);
  if (!whole && static_cast<Component&>(object).Class().IsTransform()) {
    return Log::Error("An object's transform can't be destroyed", &object);
  }
  object._stage = EngineObject::Stage::Doomed;
  _doomed.push_back(&object);
  if (whole) whole->NotifySiblingsChanged();  // layouts ignore the object from now on
}

// Frees memory only after everything has been removed, since hooks may still access removed
// objects.
void LifeCycle::Bury() {
  // Abandon and BuryReplaced fill the other two lists without dooming anything, so these are
  // checked as well.
  if (_doomed.empty() && _buriedComponents.empty() && _buriedObjects.empty()) return;
  _isBurying = true;
  // Hooks may doom further objects during the loop, which are then removed in the same pass.
  for (size_t i = 0; i < _doomed.size(); ++i) {
    EngineObject& object = *_doomed[i];
    // The object may have been removed already, together with an ancestor that was queued before
    // it.
    if (object._stage == EngineObject::Stage::Gone) continue;
    if (auto* const whole = dynamic_cast<GameObject*>(&object)) {
      BuryObject(*whole);
    } else {
      BuryComponent(static_cast<Component&>(object));
    }
  }
  _doomed.clear();
  // Pointers to removed components must leave this queue before their memory is freed.
  std::erase_if(_awaitFirstFrame, [](const Component* component) {
    return component->_stage == EngineObject::Stage::Gone;
  });
  // The local lists free the memory when the function returns, after the members have been reset.
  const auto objects = std::move(_buriedObjects);
  const auto components = std::move(_buriedComponents);
  _buriedObjects.clear();
  _buriedComponents.clear();
  _isBurying = false;
}

void LifeCycle::BuryObject(GameObject& object) {
  // The hooks run before Detach, while the object still has its place in the tree.
  CallLastHooks(object);
  _buriedObjects.push_back(object.Detach());
  MarkGone(object);
  object.NotifySiblingsChanged();
}

void LifeCycle::BuryComponent(Component& component) {
  auto& components = component.Object()._components;
  const auto place = std::ranges::find(components, &component, &std::unique_ptr<Component>::get);
  auto removed = std::move(*place);
  // The entry is erased before the hooks run, as they may change the list and invalidate the
  // iterator.
  components.erase(place);
  BuryReplaced(std::move(removed));
}

void LifeCycle::BuryReplaced(std::unique_ptr<Component> component) {
  CallLastHooks(*component);
  component->StopRoutines();
  MarkGone(static_cast<EngineObject&>(*component));
  _buriedComponents.push_back(std::move(component));
}

void LifeCycle::Abandon(GameObject::List objects) {
  for (auto& object : objects) {
    MarkGone(*object);
    _buriedObjects.push_back(std::move(object));
  }
}

void LifeCycle::Follow(GameObject& object) {
  CallLastHooks(object);
  // A parent that is still leaving will mark this object along with its own subtree. One that is
  // already gone won't be marked again, so it is done here.
  if (object._parent->_stage == EngineObject::Stage::Gone) MarkGone(object);
}

// Hooks may reorder the children, or save some of them by moving them to another parent. So the
// search is repeated until the hooks of all remaining children have been called.
void LifeCycle::CallLastHooks(GameObject& object) {
  object._stage = EngineObject::Stage::Leaving;
  // The new stage makes ShouldBeActive false, so active components in the whole subtree get
  // OnDisabled before the first OnDestroyed below.
  Refresh(object);
  for (size_t i = 0; i < object._components.size(); ++i)
    CallLastHooks(*object._components[i]);
  for (bool areAllLeaving = false; !areAllLeaving;) {
    areAllLeaving = true;
    for (size_t i = 0; i < object._children.size(); ++i) {
      GameObject& child = *object._children[i];
      // With two children, the first pass usually handles both, and the second finds both leaving
      // and ends the search.
      if (child._stage > EngineObject::Stage::Doomed) continue;
      areAllLeaving = false;
      CallLastHooks(child);
    }
  }
}

void LifeCycle::CallLastHooks(Component& component) {
  component._stage = EngineObject::Stage::Leaving;
  Refresh(component);
  // A component that never woke gets no OnDestroyed, and clearing the flag prevents a second call.
  if (std::exchange(component._isAwake, false)) CallHook(component, &Component::OnDestroyed);
}

void LifeCycle::MarkGone(GameObject& object) {
  for (const auto& component : object._components)
    MarkGone(static_cast<EngineObject&>(*component));
  for (const auto& child : object._children)
    MarkGone(*child);
  MarkGone(static_cast<EngineObject&>(object));
}

void LifeCycle::MarkGone(EngineObject& object) {
  object._stage = EngineObject::Stage::Gone;
  object.EndLife();
}

}  // namespace Platform
