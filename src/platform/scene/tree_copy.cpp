#include <algorithm>
#include <vector>

#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene_event.h"
#include "platform/scene/transform.h"

namespace Platform {

// Copies a tree in two steps. First it creates all objects and components, and each original
// remembers its copy. Then it copies the fields, so that references can point to the copies.
class TreeCopy {
 public:
  explicit TreeCopy(const GameObject& original) : _original(original) {}
  ~TreeCopy() { Forget(_original); }

  GameObject& Make(GameObject* parent, bool keepsWorldPosition) {
    std::unique_ptr<GameObject> tree = MakeObjects(_original);
    CopyFields(_original);
    GameObject& copy = *tree;
    copy.Link(std::move(tree), parent, Runtime::Current().ActiveScene());
    if (keepsWorldPosition) {
      Transform& transform = copy.Transform();
      transform.SetPosition(_original.Transform().Position());
      transform.SetRotation(_original.Transform().Rotation());
      transform.KeepScale(_original.Transform().Scale());
    }
    return copy;
  }

  static void Wake(GameObject& copy) { copy.Settle(); }

  static EngineObject* CopyOf(const EngineObject& original) { return original._copy; }

  // Whether the object or component was destroyed, but its removal hasn't begun. A copy of the tree
  // leaves out such parts. Returns false during the removal, so that the last hooks of an object
  // can still copy all of it.
  static bool IsDoomed(const EngineObject& original) {
    return original._stage == EngineObject::Stage::Doomed;
  }

  // Returns false if the component was destroyed alone and is being removed, since its object
  // doesn't contain it any more.
  static bool IsPartOfItsObject(const Component& original) {
    return std::ranges::any_of(original.Object().Components(),
                               [&](const auto& each) { return each.get() == &original; });
  }

 private:
  static std::unique_ptr<GameObject> MakeObjects(const GameObject& original) {
    std::unique_ptr<GameObject> copy(new GameObject(original._name));
    copy->_isActive = original._isActive;
    copy->_layer = original._layer;
    original._copy = copy.get();
    copy->_components.reserve(original._components.size());
    for (const auto& component : original._components) {
      if (IsDoomed(*component)) continue;
      component->_copy = &copy->Attach(component->Class());
    }
    copy->_children.reserve(original._children.size());
    for (const auto& child : original._children) {
      if (IsDoomed(*child)) continue;
      std::unique_ptr<GameObject> copied = MakeObjects(*child);
      copied->_parent = copy.get();
      copy->_children.push_back(std::move(copied));
    }
    return copy;
  }

  static void CopyFields(const GameObject& original) {
    for (const auto& component : original._components) {
      if (!component->_copy) continue;
      CopyFields(component->Description(), component.get(),
                 static_cast<Component*>(component->_copy));
    }
    for (const auto& child : original._children) {
      if (child->_copy) CopyFields(*child);
    }
  }

  static void Forget(const GameObject& original) {
    original._copy = nullptr;
    for (const auto& component : original._components)
      component->_copy = nullptr;
    for (const auto& child : original._children) {
      if (child->_copy) Forget(*child);
    }
  }

  static void CopyFields(const Description& description, const void* from, void* to) {
    for (const Field& field : description.Fields)
      CopyValue(*field.Type, field.In(from), field.In(to));
  }

  static void CopyValue(const FieldType& type, const void* from, void* to) {
    switch (type.Kind) {
      case FieldKind::Reference:
        return CopyReference(*static_cast<const HandleBase*>(from), *static_cast<HandleBase*>(to));
      case FieldKind::Record:
        return CopyFields(type.Record(), from, to);
      case FieldKind::List:
        return CopyList(type, from, to);
      case FieldKind::Event:
        return CopyList(kFieldType<std::vector<EventBinding>>,
                        &static_cast<const SceneEventBase*>(from)->Bindings,
                        &static_cast<SceneEventBase*>(to)->Bindings);
      default:
        type.Copy(from, to);
    }
  }

  static void CopyReference(const HandleBase& from, HandleBase& to) {
    EngineObject* const target = from.Target();
    if (target && target->_copy) {
      to.Point(target->_copy);
    } else {
      to = from;
    }
  }

  static void CopyList(const FieldType& type, const void* from, void* to) {
    const ListAccess& list = *type.List;
    const size_t count = list.Count(from);
    list.Resize(to, count);
    for (size_t i = 0; i < count; ++i)
      CopyValue(*type.Element, list.At(const_cast<void*>(from), i), list.At(to, i));
  }

  const GameObject& _original;
};

GameObject& Copy(const GameObject& original, GameObject* parent, bool keepsWorldPosition) {
  GameObject& copy = TreeCopy(original).Make(parent, keepsWorldPosition);
  TreeCopy::Wake(copy);
  return copy;
}

Component& Copy(const Component& original, GameObject* parent, bool keepsWorldPosition) {
  if (TreeCopy::IsDoomed(original) || !TreeCopy::IsPartOfItsObject(original)) {
    throw MissingReference(original.Class().Name());
  }
  EngineObject* component = nullptr;
  GameObject* object = nullptr;
  {
    TreeCopy copying(original.Object());
    object = &copying.Make(parent, keepsWorldPosition);
    component = TreeCopy::CopyOf(original);
  }
  TreeCopy::Wake(*object);
  return static_cast<Component&>(*component);
}

}  // namespace Platform
