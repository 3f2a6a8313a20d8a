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

// A node of a scene's tree, with a name, components and children. It is owned by its parent, or by
// the scene if it is a root.
class GameObject final : public EngineObject {
 public:
  using List = std::vector<std::unique_ptr<GameObject>>;

  // Creates an object whose transform has the same class as that of the parent. Without a parent,
  // the object becomes a root of the active scene.
  static GameObject& Create(std::string name, GameObject* parent = nullptr, bool isActive = true);
  static GameObject& Create(std::string name, Platform::Scene& scene, bool isActive = true);
  ~GameObject() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  // Returns the names from the root down to this object, such as "Canvas/List/Row".
  std::string Path() const;
  int Layer() const { return _layer; }
  void SetLayer(int layer) { _layer = layer; }

  // IsActive is the object's own setting. The object is active in the hierarchy if all its
  // ancestors are active, too.
  bool IsActive() const { return _isActive; }
  bool IsActiveInHierarchy() const { return _isActiveInHierarchy; }
  void SetActive(bool isActive);

  GameObject* Parent() const { return _parent; }
  // Makes this object the last child of another parent, or a root of its scene if `parent` is null.
  // By default, the object keeps its position, rotation and scale in the world.
  void SetParent(GameObject* parent, bool keepsWorldPosition = true);
  bool IsBelow(const GameObject& ancestor) const;  // true at any depth, and for the object itself
  Platform::Scene& Scene() const;
  void MakeRoot(Platform::Scene& scene, bool keepsWorldPosition = true);

  // Don't iterate over the children while hooks run that may add or remove some. Use indices
  // instead.
  std::span<const std::unique_ptr<GameObject>> Children() const { return _children; }
  size_t ChildCount() const { return _children.size(); }
  GameObject& Child(size_t index) const { return *_children.at(index); }
  GameObject* FindChild(std::string_view name) const;
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);  // an index beyond the end means the last position
  void MakeFirst() { SetSiblingIndex(0); }
  void MakeLast() { SetSiblingIndex(SIZE_MAX); }

  Platform::Transform& Transform() const;
  // In the order in which they were added; the transform comes first.
  std::span<const std::unique_ptr<Component>> Components() const { return _components; }

  // Adds a component. If the object is active, OnAwake is called before this function returns.
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(ClassInfo::Of<T>()));
  }
  Component& Add(const ClassInfo& type);

  // Returns the object's first component of a class or interface, or null. Until the frame ends, a
  // destroyed component is still found, but only if there is no other one.
  template <class T>
  T* Get() const {
    return static_cast<T*>(Find(ClassInfo::Of<T>()));
  }
  template <class T>
  T& GetOrAdd() {
    T* const present = Get<T>();
    return present && present->_stage != Stage::Doomed ? *present : Add<T>();
  }
  // Searches the object, then its descendants, depth first.
  template <class T>
  T* GetInChildren(bool includesInactive = false) const {
    return static_cast<T*>(FindInChildren(ClassInfo::Of<T>(), includesInactive));
  }
  // Searches the object, then its parent, and so on.
  template <class T>
  T* GetInParents() const {
    return static_cast<T*>(FindInParents(ClassInfo::Of<T>()));
  }
  // Return all components of a class or interface: those of the object, or also those of its
  // descendants, depth first.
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

  // Calls a hook of all active and enabled components of this object that override it.
  void Tell(bool HookSet::*isOverridden, void (Component::*hook)()) const;

  // The next functions search like the templates above, but take the class as an argument. Their
  // void pointers must be cast to this class, not to Component.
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
  // Only inserts the object into the tree. Call Settle afterwards, which updates its active state
  // and informs the parent.
  void Link(std::unique_ptr<GameObject> self, GameObject* parent, Platform::Scene& scene);
  void Settle();
  void Move(GameObject* parent, Platform::Scene& scene, bool keepsWorldPosition);
  std::unique_ptr<GameObject> Detach();
  void NotifyChildrenChanged() const;
  void NotifySiblingsChanged() const;
  void NotifyParentChanged();

  std::string _name;
  GameObject* _parent = nullptr;
  Platform::Scene* _scene = nullptr;  // null unless the object is a root
  List _children;
  std::vector<std::unique_ptr<Component>> _components;
  int _layer = 0;
  mutable uint32_t _siblingIndex = 0;  // a guess, which is checked before use
  bool _isActive = true;
  bool _isActiveInHierarchy = false;
};

// Copies an object with all its descendants. The copy gets the values of all fields that scenes can
// set; its other members have their initial values. References to objects inside the tree point to
// their copies. If the copy is active, its OnAwake hooks are called before this function returns.
// The copy keeps the original's position relative to the parent, or with `keepsWorldPosition` its
// position in the world.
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
