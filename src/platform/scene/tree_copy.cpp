#include <algorithm>
#include <vector>

#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene_event.h"
#include "platform/scene/transform.h"

namespace Platform {

// First makes all objects and components, each original noting its copy; then the fields, so that
// references find the copies.
class TreeCopy {
 public:
  ~TreeCopy() {
    for (const EngineObject* const original : _originals)
      original->_copy = nullptr;
  }

  GameObject& Make(const GameObject& original, GameObject* parent, bool keepsWorldPosition) {
    std::unique_ptr<GameObject> tree = MakeObjects(original);
    for (const Component* const component : _components) {
      CopyFields(component->Description(), component, static_cast<Component*>(component->_copy));
    }
    GameObject& copy = *tree;
    copy.Link(std::move(tree), parent, Runtime::Current().ActiveScene());
    if (keepsWorldPosition) {
      Transform& transform = copy.Transform();
      transform.SetPosition(original.Transform().Position());
      transform.SetRotation(original.Transform().Rotation());
      transform.KeepScale(original.Transform().Scale());
    }
    return copy;
  }

  static void Wake(GameObject& copy) { copy.Settle(); }

  static EngineObject* CopyOf(const EngineObject& original) { return original._copy; }

  // What was destroyed by itself but hasn't left yet is left out. An object whose last hooks run
  // can still be copied as a whole.
  static bool IsDoomed(const EngineObject& original) {
    return original._stage == EngineObject::Stage::Doomed;
  }

  // Not when it was destroyed by itself and its last hook runs.
  static bool IsPartOfItsObject(const Component& original) {
    return std::ranges::any_of(original.Object().Components(),
                               [&](const auto& each) { return each.get() == &original; });
  }

 private:
  std::unique_ptr<GameObject> MakeObjects(const GameObject& original) {
    std::unique_ptr<GameObject> copy(new GameObject(original._name));
    copy->_isActive = original._isActive;
    copy->_layer = original._layer;
    Note(original, *copy);
    copy->_components.reserve(original._components.size());
    for (const auto& component : original._components) {
      if (IsDoomed(*component)) continue;
      Note(*component, copy->Attach(component->Class()));
      _components.push_back(component.get());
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

  void Note(const EngineObject& original, EngineObject& copy) {
    original._copy = &copy;
    _originals.push_back(&original);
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

  std::vector<const EngineObject*> _originals;
  std::vector<const Component*> _components;
};

GameObject& Copy(const GameObject& original, GameObject* parent, bool keepsWorldPosition) {
  GameObject& copy = TreeCopy().Make(original, parent, keepsWorldPosition);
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
    TreeCopy copying;
    object = &copying.Make(original.Object(), parent, keepsWorldPosition);
    component = TreeCopy::CopyOf(original);
  }
  TreeCopy::Wake(*object);
  return static_cast<Component&>(*component);
}

}  // namespace Platform
