#pragma once

#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "platform/content/drawn_parts.h"
#include "platform/content/open_parts.h"
#include "platform/fields/fields.h"

namespace Platform {

class ClassInfo;
class EngineObject;
class HandleBase;
class Scene;
struct EventBinding;

// Creates the objects that components refer to but that a layout leaves out, so that every screen
// can be opened before it has been designed. The components' descriptions say what each reference
// becomes.
//
// New components may refer to further objects, which are created, too. If a new component A needs a
// B, and the B needs an A, the B refers to the existing A. Otherwise this would never end.
class AutoFill {
 public:
  // `outer` is the object below which the tree will be put, or null.
  AutoFill(OpenParts& open, const GameObject* outer) : _open(open), _outer(outer) {}

  void Fill(const Scene& scene);

 private:
  static constexpr size_t kNobody = SIZE_MAX;
  static constexpr size_t kMaxObjects = 10'000;

  // A component and the index of its maker, which created it or was the first to refer to it.
  struct Owner {
    Component* Self;
    size_t Maker;
  };

  void AddOwners(const GameObject& root, size_t maker);
  void FillFields(const Description& description, void* owner);
  void FillValue(const FieldType& type, void* value, const Field& field);
  void FillList(const FieldType& type, void* value, const Field& field);
  void FillReference(const FieldType& type, HandleBase& reference, const Field& field);
  void Adopt(const EngineObject& part);
  EngineObject* FindOrMake(const FieldType& type, const Field& field);
  EngineObject* MakeChild(const ClassInfo* type, const Field& field);
  EngineObject* MakeTemplate(GameObject& object, const ClassInfo* type);
  GameObject* FindInText(std::string_view name) const;
  size_t CountInText(std::string_view name) const;
  Component* FindInParents(const ClassInfo& type) const;
  Component* FindMaker(const ClassInfo& type) const;
  const ClassInfo* ClassToMake(std::string_view name);

  void BindOperations();
  bool BindToPart(const Operation& operation);
  void AddButton(std::string_view name, EventBinding binding);
  GameObject* CreateObject(std::string name, GameObject& parent);
  Component& Add(GameObject& object, const ClassInfo& type);
  void AddItem(GameObject& templateObject);
  std::string_view ItemOfOwner() const;
  void WarnOnce(std::string_view type, std::string_view reason);

  Component& Self() const { return *_owners[_current].Self; }

  OpenParts& _open;
  const GameObject* _outer;
  std::vector<Owner> _owners;
  size_t _current = 0;
  size_t _madeCount = 0;
  // For each component from a layout, its index in `_owners`.
  std::unordered_map<const EngineObject*, size_t> _places;
  std::unordered_set<const GameObject*> _made;
  // For each spawner, which creates copies of a template, the class of its items.
  std::unordered_map<const EngineObject*, std::string_view> _items;
  // Types of the lists that are being filled, outermost first.
  std::vector<const FieldType*> _lists;
  size_t _entry = 0;                      // index in the innermost list
  const GameObject* _template = nullptr;  // the template that was made for the current component
  std::unordered_set<std::string_view> _warned;
};

}  // namespace Platform
