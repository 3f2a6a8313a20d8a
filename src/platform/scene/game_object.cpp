/*
 * Keeps the tree of game objects, in which each parent or scene owns its children through unique
 * pointers, and the components on each object. Changes to the tree follow one path: Link puts an
 * object into a list, then Settle lets the life cycle bring its state up to date and tells the
 * parent. Hooks run inside these calls and may change the tree again, so loops that call them
 * avoid iterators. Removal goes through the life cycle, which buries doomed objects later.
 */
#include "platform/scene/game_object.h"

#include <algorithm>

#include "platform/device/log.h"
#include "platform/frame/runtime.h"
#include "platform/scene/life_cycle.h"
#include "platform/scene/transform.h"

namespace Platform {

int32_t EngineObject::InstanceId() const {
  static uint32_t last = 0;
  if (_instanceId == 0) {
    // Skips 0 when the counter wraps, because 0 means that no id was given yet. Being unsigned, it
    // wraps without undefined behaviour.
    if (++last == 0) ++last;
    _instanceId = static_cast<int32_t>(last);
  }
  return _instanceId;
}

void Destroy(EngineObject* object) {
  if (!object || object->IsDestroyed() || !Runtime::Exists()) return;
  // Only objects and components are destroyed here. Other engine objects, such as assets, are freed
  // with their last user.
  const bool isInTree = dynamic_cast<GameObject*>(object) || dynamic_cast<Component*>(object);
  if (isInTree) Runtime::Current()._lifeCycle->Doom(*object);
}

GameObject::GameObject(std::string name) : _name(std::move(name)) {}

GameObject::~GameObject() = default;

GameObject& GameObject::Create(std::string name, GameObject* parent, bool isActive) {
  return Create(std::move(name), parent, Runtime::Current().ActiveScene(), isActive);
}

GameObject& GameObject::Create(std::string name, Platform::Scene& scene, bool isActive) {
  return Create(std::move(name), nullptr, scene, isActive);
}

// The transform must be attached before the object is linked and settled, as Transform expects it
// in front. A child gets the same class of transform as its parent.
GameObject& GameObject::Create(std::string name, GameObject* parent, Platform::Scene& scene,
                               bool isActive) {
  std::unique_ptr<GameObject> object(new GameObject(std::move(name)));
  GameObject& created = *object;
  created._isActive = isActive;
  created._components.reserve(4);  // few objects have more
  created.Attach(parent ? parent->Transform().Class() : ClassInfo::Of<Platform::Transform>());
  created.Link(std::move(object), parent, scene);
  created.Settle();
  return created;
}

std::string GameObject::Path() const {
  // Gives, for example, "Menu/Panel/Button" for a button two levels below the root.
  return _parent ? _parent->Path() + "/" + _name : _name;
}

void GameObject::SetActive(bool isActive) {
  if (_isActive == isActive) return;
  _isActive = isActive;
  Runtime::Current()._lifeCycle->Refresh(*this);
  NotifySiblingsChanged();
}

// An object counts as below itself, so SetParent also refuses to make it its own parent.
bool GameObject::IsBelow(const GameObject& ancestor) const {
  const GameObject* object = this;
  while (object && object != &ancestor)
    object = object->_parent;
  return object != nullptr;
}

// Only roots store their scene; for all others the pointer is null.
Platform::Scene& GameObject::Scene() const {
  const GameObject* object = this;
  while (object->_parent)
    object = object->_parent;
  return *object->_scene;
}

void GameObject::SetParent(GameObject* parent, bool keepsWorldPosition) {
  if (parent == _parent) return;
  if (parent && parent->IsBelow(*this)) {
    Log::Error(_name + " can't be moved below its own descendant " + parent->_name, this);
    return;
  }
  Move(parent, Scene(), keepsWorldPosition);
}

void GameObject::MakeRoot(Platform::Scene& scene, bool keepsWorldPosition) {
  // A child has no scene of its own, so it is moved even if its root is already in this scene.
  if (_scene != &scene) Move(nullptr, scene, keepsWorldPosition);
}

// Does nothing if the object is already being removed.
void GameObject::Move(GameObject* parent, Platform::Scene& scene, bool keepsWorldPosition) {
  if (_stage > Stage::Doomed) return;
  Platform::Transform& transform = Transform();
  // Read before the object leaves its old parent, for the new parent may give it another place in
  // the world.
  const Vector3 position = transform.Position();
  const Vector3 scale = transform.Scale();
  const float rotation = transform.Rotation();
  GameObject* const oldParent = _parent;
  // Detach must finish while _parent and _scene still name the old list; Link then overwrites
  // them.
  Link(Detach(), parent, scene);
  if (keepsWorldPosition) {
    transform.SetPosition(position);
    transform.SetRotation(rotation);
    transform.KeepScale(scale);
  }
  // The new parent is told in Settle.
  if (oldParent) oldParent->NotifyChildrenChanged();
  if (parent != oldParent) NotifyParentChanged();
  Settle();
}

GameObject* GameObject::FindChild(std::string_view name) const {
  const auto found = std::ranges::find(
      _children, name, [](const auto& child) -> std::string_view { return child->_name; });
  return found == _children.end() ? nullptr : found->get();
}

GameObject::List& GameObject::Siblings() const {
  return _parent ? _parent->_children : _scene->_roots;
}

size_t GameObject::SiblingIndex() const {
  const List& siblings = Siblings();
  // The stored index is only a guess, since moves and removals don't update it. If this object
  // isn't at that place, all siblings are numbered anew.
  if (_siblingIndex >= siblings.size() || siblings[_siblingIndex].get() != this) {
    for (uint32_t i = 0; i < siblings.size(); ++i)
      siblings[i]->_siblingIndex = i;
  }
  return _siblingIndex;
}

void GameObject::SetSiblingIndex(size_t index) {
  List& siblings = Siblings();
  const auto from = siblings.begin() + SiblingIndex();
  // Too large an index means the last place.
  const auto to = siblings.begin() + std::min(index, siblings.size() - 1);
  if (from == to) return;
  // Moves one object and keeps the order of the rest: from A B C D, moving A to 2 gives B C A D,
  // and moving D to 1 gives A D B C.
  if (from < to) std::rotate(from, from + 1, to + 1);
  if (to < from) std::rotate(to, from, from + 1);
  NotifySiblingsChanged();
}

Platform::Transform& GameObject::Transform() const {
  // The first component is the transform: Create attaches it first, and Add swaps any replacement
  // into its place.
  return static_cast<Platform::Transform&>(*_components.front());
}

// Calls no hooks; Add and Create refresh the life cycle once the component is in place.
Component& GameObject::Attach(const ClassInfo& type) {
  std::unique_ptr<Component> component = type.Create();
  component->_object = this;
  component->_class = &type;
  _components.push_back(std::move(component));
  return *_components.back();
}

Component& GameObject::Add(const ClassInfo& type) {
  LifeCycle& lifeCycle = *Runtime::Current()._lifeCycle;
  Component& added = Attach(type);
  if (type.IsTransform()) {
    // Has to come before the swap, while Transform still returns the old one.
    static_cast<Platform::Transform&>(added).TakeOver(Transform());
    std::swap(_components.front(), _components.back());
    auto old = std::move(_components.back());
    _components.pop_back();
    // The life cycle receives the old transform instead of it being freed here.
    lifeCycle.BuryReplaced(std::move(old));
  }
  lifeCycle.Refresh(added);
  return added;
}

// Prefers a component that isn't doomed, so a replacement is found even while its predecessor
// awaits burial. If all matches are doomed, the first of them is returned.
void* GameObject::Find(const ClassInfo& type) const {
  void* doomed = nullptr;
  for (const auto& component : _components) {
    void* const found = type.Cast(*component);
    if (found && component->_stage != Stage::Doomed) return found;
    if (!doomed) doomed = found;
  }
  return doomed;
}

void* GameObject::FindInChildren(const ClassInfo& type, bool includesInactive) const {
  if (!includesInactive && !_isActiveInHierarchy) return nullptr;
  // The object itself comes first, then each child's whole subtree in order.
  if (void* const found = Find(type)) return found;
  for (const auto& child : _children) {
    if (void* const found = child->FindInChildren(type, includesInactive)) return found;
  }
  return nullptr;
}

void* GameObject::FindInParents(const ClassInfo& type) const {
  for (const GameObject* object = this; object; object = object->_parent) {
    if (void* const found = object->Find(type)) return found;
  }
  return nullptr;
}

void GameObject::Visit(const ClassInfo& type, const Visitor& visitor) const {
  for (const auto& component : _components) {
    if (void* const found = type.Cast(*component)) visitor(found);
  }
}

void GameObject::VisitInChildren(const ClassInfo& type, bool includesInactive,
                                 const Visitor& visitor) const {
  if (!includesInactive && !_isActiveInHierarchy) return;
  Visit(type, visitor);
  for (const auto& child : _children)
    child->VisitInChildren(type, includesInactive, visitor);
}

void GameObject::Link(std::unique_ptr<GameObject> self, GameObject* parent,
                      Platform::Scene& scene) {
  // Both fields must be set first, because Siblings uses them to choose the list.
  _parent = parent;
  _scene = parent ? nullptr : &scene;
  Siblings().push_back(std::move(self));
}

void GameObject::Settle() {
  LifeCycle& lifeCycle = *Runtime::Current()._lifeCycle;
  // An object put below a parent that is already being removed shares its fate, and no one is
  // notified.
  if (_parent && _parent->_stage > Stage::Doomed) return lifeCycle.Follow(*this);
  lifeCycle.Refresh(*this);
  NotifySiblingsChanged();
}

std::unique_ptr<GameObject> GameObject::Detach() {
  List& siblings = Siblings();
  const auto place = std::ranges::find(siblings, this, &std::unique_ptr<GameObject>::get);
  // The caller must take over the pointer, for it now holds the whole subtree.
  std::unique_ptr<GameObject> self = std::move(*place);
  siblings.erase(place);
  return self;
}

void GameObject::NotifySiblingsChanged() const {
  if (_parent) _parent->NotifyChildrenChanged();
}

void GameObject::NotifyChildrenChanged() const {
  Tell(&HookSet::ChildrenChanged, &Component::OnChildrenChanged);
}

void GameObject::Tell(bool HookSet::*isOverridden, void (Component::*hook)()) const {
  // A hook may add components and so move the vector. The index survives that, and components
  // added meanwhile get their turn.
  for (size_t i = 0; i < _components.size(); ++i) {
    Component& component = *_components[i];
    if (!component._isWorking || !(component.Class().Hooks().*isOverridden)) continue;
    Log::Guard([&] { (component.*hook)(); }, &component);
  }
}

void GameObject::NotifyParentChanged() {
  // Collected before any hook runs, because hooks can change the tree that is being visited.
  std::vector<Component*> concerned;
  VisitInChildren(ClassInfo::Of<Component>(), false, [&](void* each) {
    auto* const component = static_cast<Component*>(each);
    if (component->_isWorking && component->Class().Hooks().ParentChanged) {
      concerned.push_back(component);
    }
  });
  for (Component* const component : concerned) {
    // Checked again, since an earlier hook may have disabled this component.
    if (component->_isWorking) Log::Guard([&] { component->OnParentChanged(); }, component);
  }
}

}  // namespace Platform
