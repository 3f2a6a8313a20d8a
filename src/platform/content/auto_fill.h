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

// Makes what components refer to and a text leaves out, so that any screen can be opened before
// anybody has drawn it. The components' descriptions say what each reference becomes. It goes level
// by level and never makes a class again below an object that was made for one of the same class:
// the reference then leads up to that one.
class AutoFill {
 public:
  // The tree will be put below `outer`, if there is one.
  AutoFill(OpenParts& open, const GameObject* outer) : _open(open), _outer(outer) {}

  void Fill(const Scene& scene);

 private:
  static constexpr size_t kNobody = SIZE_MAX;
  static constexpr size_t kMaxObjects = 10'000;

  // One that has parts, and for whom it is there: who made it, or was the first to refer to it.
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
  EngineObject* Share(const ClassInfo& type, const Field& field);
  Component* FindInParents(const ClassInfo& type) const;
  Component* FindMaker(const ClassInfo& type) const;
  const ClassInfo* EntryToMake(const ClassInfo& type, const Field& field);
  const ClassInfo* ClassToMake(std::string_view name);

  void BindOperations();
  bool BindToPart(const Operation& operation);
  void AddButton(std::string_view name, EventBinding binding);
  GameObject* CreateObject(std::string name, GameObject& parent);
  Component& Add(GameObject& object, const ClassInfo& type);
  void AddItem(GameObject& templateObject);
  template <class Test>
  const Field* FindUse(const Test& says) const;
  std::string_view ItemOfOwner() const;
  StateList StatesOfOwner() const;
  void WarnOnce(std::string_view type, std::string_view reason);

  Component& Self() const { return *_owners[_current].Self; }

  OpenParts& _open;
  const GameObject* _outer;
  std::vector<Owner> _owners;
  size_t _current = 0;
  size_t _madeCount = 0;
  std::unordered_map<const EngineObject*, size_t> _places;  // of the owners that the text has
  std::unordered_set<const GameObject*> _made;
  // Spawners and switches, with the fields that say what they are there for.
  std::unordered_map<const EngineObject*, Field> _uses;
  std::vector<const FieldType*> _lists;   // that are being filled, outermost first
  size_t _entry = 0;                      // of the innermost one
  const GameObject* _template = nullptr;  // of the current owner
  std::unordered_set<std::string_view> _warned;
};

}  // namespace Platform
