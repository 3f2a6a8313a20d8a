#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/fields/class_info.h"
#include "platform/scene/component.h"
#include "platform/scene/engine_object.h"

namespace Platform {

class Scene;
class Transform;

// A node of a scene's tree: a name, components and children. Its parent owns it, a scene its roots.
class GameObject final : public EngineObject {
 public:
  using List = std::vector<std::unique_ptr<GameObject>>;

  // Without a parent it becomes a root of the active scene. Below a rectangle it is one itself.
  static GameObject& Create(std::string name, GameObject* parent = nullptr, bool isActive = true);
  static GameObject& Create(std::string name, Platform::Scene& scene, bool isActive = true);
  ~GameObject() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  // The names from its root down to its own: "Canvas/List/Row".
  std::string Path() const;
  int Layer() const { return _layer; }
  void SetLayer(int layer) { _layer = layer; }

  // Its own switch. It is active in the hierarchy when all its ancestors are active too.
  bool IsActive() const { return _isActive; }
  bool IsActiveInHierarchy() const { return _isActiveInHierarchy; }
  void SetActive(bool isActive);

  GameObject* Parent() const { return _parent; }
  // Becomes the last child of another parent, or with none a root of its scene. It stays where it
  // is in the world unless told otherwise.
  void SetParent(GameObject* parent, bool keepsWorldPosition = true);
  bool IsBelow(const GameObject& ancestor) const;  // at any depth, or the same
  Platform::Scene& Scene() const;
  void MakeRoot(Platform::Scene& scene, bool keepsWorldPosition = true);

  // May not be walked while hooks run that add or remove some; go by index there.
  std::span<const std::unique_ptr<GameObject>> Children() const { return _children; }
  size_t ChildCount() const { return _children.size(); }
  GameObject& Child(size_t index) const { return *_children.at(index); }
  GameObject* FindChild(std::string_view name) const;
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);  // beyond the end: the last
  void MakeFirst() { SetSiblingIndex(0); }
  void MakeLast() { SetSiblingIndex(SIZE_MAX); }

  Platform::Transform& Transform() const;
  // In the order in which they were added; the transform comes first.
  std::span<const std::unique_ptr<Component>> Components() const { return _components; }

  // A new component. On an active object it wakes inside the call.
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(ClassInfo::Of<T>()));
  }
  Component& Add(const ClassInfo& type);

  // Components by class or interface: the first one on the object, or null. One that was destroyed
  // is found until the frame ends, but only if there is no other one.
  template <class T>
  T* Get() const {
    return static_cast<T*>(Find(ClassInfo::Of<T>()));
  }
  template <class T>
  T& GetOrAdd() {
    T* const present = Get<T>();
    return present && present->_stage != Stage::Doomed ? *present : Add<T>();
  }
  // On the object, then depth first below it.
  template <class T>
  T* GetInChildren(bool includesInactive = false) const {
    return static_cast<T*>(FindInChildren(ClassInfo::Of<T>(), includesInactive));
  }
  // On the object, then on its parent and so on.
  template <class T>
  T* GetInParents() const {
    return static_cast<T*>(FindInParents(ClassInfo::Of<T>()));
  }
  // All of them, in the same order.
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    Visit(ClassInfo::Of<T>(), [&](void* each) { found.push_back(static_cast<T*>(each)); });
    return found;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool includesInactive = false) const {
    std::vector<T*> found;
    VisitInChildren(ClassInfo::Of<T>(), includesInactive,
                    [&](void* each) { found.push_back(static_cast<T*>(each)); });
    return found;
  }

  // Calls a hook of all components that are at work and override it.
  void Tell(bool HookSet::*isOverridden, void (Component::*hook)()) const;

  // The same for classes known by their description only. What is found is the class's own pointer.
  using Visitor = std::function<void(void* found)>;
  void* Find(const ClassInfo& type) const;
  void* FindInChildren(const ClassInfo& type, bool includesInactive) const;
  void* FindInParents(const ClassInfo& type) const;
  void Visit(const ClassInfo& type, const Visitor& visitor) const;
  void VisitInChildren(const ClassInfo& type, bool includesInactive, const Visitor& visitor) const;

 private:
  friend class LifeCycle;
  friend class TreeCopy;
  friend class Platform::Scene;
  friend class Runtime;

  explicit GameObject(std::string name);
  static GameObject& Create(std::string name, GameObject* parent, Platform::Scene& scene,
                            bool isActive);
  Component& Attach(const ClassInfo& type);
  List& Siblings() const;
  // Takes its place in the tree; what follows from that comes with Settle.
  void Link(std::unique_ptr<GameObject> self, GameObject* parent, Platform::Scene& scene);
  void Settle();
  void Move(GameObject* parent, Platform::Scene& scene, bool keepsWorldPosition);
  std::unique_ptr<GameObject> Detach();
  void TellChildrenChanged() const;
  void TellSiblingsChanged() const;
  void TellParentChanged();

  std::string _name;
  GameObject* _parent = nullptr;
  Platform::Scene* _scene = nullptr;  // of a root
  List _children;
  std::vector<std::unique_ptr<Component>> _components;
  int _layer = 0;
  mutable uint32_t _siblingIndex = 0;  // true as long as its sibling there is itself
  bool _isActive = true;
  bool _isActiveInHierarchy = false;
};

// Copies an object with all below it: the fields that scenes set are copied, references to what is
// inside the tree lead to the copies, everything else starts fresh. An active copy wakes inside the
// call. It takes the original's place relative to the parent, or in the world.
GameObject& Copy(const GameObject& original, GameObject* parent = nullptr,
                 bool keepsWorldPosition = false);
Component& Copy(const Component& original, GameObject* parent, bool keepsWorldPosition);
// Copies the component's whole object and returns the copied component.
template <std::derived_from<Component> T>
T& Copy(const T& original, GameObject* parent = nullptr, bool keepsWorldPosition = false) {
  const Component& component = original;
  return static_cast<T&>(Copy(component, parent, keepsWorldPosition));
}

}  // namespace Platform
