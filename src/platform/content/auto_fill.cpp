#include "platform/content/auto_fill.h"

#include "platform/device/log.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/grid_layout_group.h"

namespace Platform {
namespace {

Component* FindOn(const GameObject& object, const ClassInfo& type,
                  const Component* except = nullptr) {
  for (const auto& component : object.Components()) {
    if (component.get() != except && type.IsInstance(*component)) return component.get();
  }
  return nullptr;
}

bool IsBare(const GameObject& object) {
  return object.Components().size() == 1;  // the only component is the transform
}

// "_nextLevelLabel" refers to an object named "NextLevelLabel".
std::string ObjectNameFor(std::string_view field) {
  std::string name(field.substr(std::min(field.find_first_not_of('_'), field.size())));
  if (!name.empty() && name[0] >= 'a' && name[0] <= 'z') name[0] += 'A' - 'a';
  return name;
}

bool IsPlainObject(const FieldType& type) {
  static constexpr std::string_view name = TypeName<GameObject>();
  return type.Name == name;
}

// Whether references of this type may point to any object or any component. Such a reference
// doesn't say which class to create.
bool IsAnything(const FieldType& type) {
  static constexpr std::string_view object = TypeName<EngineObject>();
  static constexpr std::string_view component = TypeName<Component>();
  return type.Name == object || type.Name == component;
}

}  // namespace

void AutoFill::Fill(const Scene& scene) {
  for (const auto& root : scene.Roots())
    AddOwners(*root, kNobody);
  for (; _current < _owners.size(); ++_current) {
    _template = nullptr;
    FillFields(Self().Description(), &Self());
    BindOperations();
  }
}

// Adds all components of the tree to `_owners`. `maker` is the index of the component that caused
// their creation, or kNobody if they come from the layout itself.
void AutoFill::AddOwners(const GameObject& root, size_t maker) {
  std::vector<const GameObject*> objects{&root};
  for (size_t i = 0; i < objects.size(); ++i) {
    for (const auto& component : objects[i]->Components()) {
      const bool isNew = _places.emplace(component.get(), _owners.size()).second;
      if (isNew) _owners.push_back({component.get(), maker});
    }
    for (const auto& child : objects[i]->Children())
      objects.push_back(child.get());
  }
}

void AutoFill::FillFields(const Description& description, void* owner) {
  for (const Field& field : description.Fields)
    FillValue(*field.Type, field.In(owner), field);
}

void AutoFill::FillValue(const FieldType& type, void* value, const Field& field) {
  if (type.Kind == FieldKind::Reference) {
    FillReference(type, *static_cast<HandleBase*>(value), field);
  } else if (type.Kind == FieldKind::Record) {
    FillFields(type.Record(), value);
  } else if (type.Kind == FieldKind::List) {
    FillList(type, value, field);
  }
}

// A list within another list of the same type isn't filled, because recursive records would never
// end.
void AutoFill::FillList(const FieldType& type, void* value, const Field& field) {
  const ListAccess& list = *type.List;
  const bool isOpen = list.Count(value) == 0 && !_open.Emptied.contains(value) &&
                      std::ranges::find(_lists, &type) == _lists.end() &&
                      IsFilledWhenLeftOut(type, field.Unset);
  if (isOpen) {
    const size_t drawnCount = CountInText(ObjectNameFor(field.Name));
    list.Resize(value, std::max<size_t>(field.Unset == Unset::State ? 2 : 1, drawnCount));
  }
  _lists.push_back(&type);
  const size_t outerEntry = _entry;
  for (size_t i = 0; i < list.Count(value); ++i) {
    _entry = i;
    FillValue(*type.Element, list.At(value, i), field);
  }
  _entry = outerEntry;
  _lists.pop_back();
}

void AutoFill::FillReference(const FieldType& type, HandleBase& reference, const Field& field) {
  if (!reference && field.Unset != Unset::None && !_open.Emptied.contains(&reference)) {
    reference.Point(FindOrMake(type, field));
  }
  if (!reference) return;
  Adopt(*reference.Target());
  if (!field.Item.empty()) _items[reference.Target()] = field.Item;
}

// The current component refers to `part`, and becomes its maker (see Owner) if it has none yet.
// Components that were handled earlier are skipped, since two components must not be each other's
// makers.
void AutoFill::Adopt(const EngineObject& part) {
  const auto place = _places.find(&part);
  if (place != _places.end()) {
    Owner& owner = _owners[place->second];
    if (place->second > _current && owner.Maker == kNobody) owner.Maker = _current;
  } else if (const auto* const object = dynamic_cast<const GameObject*>(&part)) {
    for (const auto& each : object->Components())
      Adopt(*each);
  }
}

EngineObject* AutoFill::FindOrMake(const FieldType& type, const Field& field) {
  if (IsPlainObject(type)) return MakeChild(nullptr, field);
  if (IsAnything(type)) return nullptr;
  const ClassInfo* const asked = ClassInfo::Find(type.Name);
  if (!asked) {
    WarnOnce(type.Name, "is not registered");
    return nullptr;
  }
  GameObject& object = Self().Object();
  switch (field.Unset) {
    case Unset::SameObject: {
      Component* const present = FindOn(object, *asked, &Self());
      const ClassInfo* const made = present ? nullptr : ClassToMake(type.Name);
      return made && !made->IsTransform() ? &Add(object, *made) : present;
    }
    case Unset::Above:
      return FindInParents(*asked);
    default:
      return MakeChild(asked, field);
  }
}

// Finds the child with the field's name in the layout, or creates it. If the layout's child has
// only a transform, the component is added to that child.
EngineObject* AutoFill::MakeChild(const ClassInfo* type, const Field& field) {
  const std::string name = ObjectNameFor(field.Name);
  GameObject* child = FindInText(name);
  if (child && !IsBare(*child)) {
    if (!type) return child;
    if (Component* const component = FindOn(*child, *type)) return component;
    child = nullptr;
  }
  const bool isTemplate = field.Unset == Unset::Template;
  const ClassInfo* const made = type && !isTemplate ? ClassToMake(type->Name()) : nullptr;
  if (type && !isTemplate && !made) return nullptr;
  if (made) {
    if (Component* const maker = FindMaker(*made)) return maker;
  }
  if (!child) child = CreateObject(name, Self().Object());
  if (!child) return nullptr;
  if (isTemplate) return MakeTemplate(*child, type);
  Component* const component = made ? &Add(*child, *made) : nullptr;
  if (field.Unset == Unset::Row) {
    child->Add<GridLayoutGroup>().Rectangle();
    _open.Rows[child] = _template;
  }
  if (component) return component;
  return child;
}

// Turns the object into a template, with the components that its copies need. Returns the
// template's component of the class `type`, or the object itself if `type` is null.
EngineObject* AutoFill::MakeTemplate(GameObject& object, const ClassInfo* type) {
  _template = &object;
  object.SetActive(false);
  AddItem(object);
  if (!type) return &object;
  if (Component* const component = FindOn(object, *type)) return component;
  const ClassInfo* const made = ClassToMake(type->Name());
  return made ? &Add(object, *made) : nullptr;
}

// Returns the layout's child with that name. If several children have the name, the first entry of
// a list gets the first child, the second entry gets the second child, and so on.
GameObject* AutoFill::FindInText(std::string_view name) const {
  size_t toSkip = _entry;
  for (const auto& child : Self().Object().Children()) {
    if (child->Name() != name || _made.contains(child.get())) continue;
    if (toSkip-- == 0) return child.get();
  }
  return nullptr;
}

size_t AutoFill::CountInText(std::string_view name) const {
  return static_cast<size_t>(std::ranges::count_if(
      Self().Object().Children(),
      [&](const auto& child) { return child->Name() == name && !_made.contains(child.get()); }));
}

Component* AutoFill::FindInParents(const ClassInfo& type) const {
  const GameObject* object = &Self().Object();
  if (Component* const present = FindOn(*object, type, &Self())) return present;
  for (bool isOutside = false;;) {
    object = object->Parent();
    if (!object && !std::exchange(isOutside, true)) object = _outer;
    if (!object) return nullptr;
    if (Component* const found = FindOn(*object, type)) return found;
  }
}

// Returns the component of that class among the current component, its maker, the maker's maker and
// so on.
Component* AutoFill::FindMaker(const ClassInfo& type) const {
  if (type.IsTransform()) return nullptr;
  for (size_t i = _current; i != kNobody; i = _owners[i].Maker) {
    if (&_owners[i].Self->Class() == &type) return _owners[i].Self;
  }
  return nullptr;
}

const ClassInfo* AutoFill::ClassToMake(std::string_view name) {
  const ClassInfo* const type = ClassInfo::Find(name);
  const ClassInfo* const made = type ? type->Default() : nullptr;
  if (!made) WarnOnce(name, type ? "is abstract and has no default class" : "is not registered");
  return made;
}

// Binds operations to their events or to new buttons, unless the layout binds them.
void AutoFill::BindOperations() {
  for (const Operation& operation : Self().Description().Operations) {
    if (operation.By == Operation::Caller::Nobody) continue;
    const std::string name(operation.Name);
    if (_open.Bound.contains({&Self(), name})) continue;
    if (operation.PartOffset != 0 && BindToPart(operation)) continue;
    if (operation.By != Operation::Caller::Button) continue;
    AddButton(name, {&Self(), name, EventBinding::Passing::None, {}, {}});
  }
}

// Binds the operation to the event that it belongs to. Returns false if there is no such event, or
// for a button that already calls something else.
bool AutoFill::BindToPart(const Operation& operation) {
  const auto* const reference = reinterpret_cast<const HandleBase*>(
      reinterpret_cast<const std::byte*>(&Self()) + operation.PartOffset);
  auto* const part = dynamic_cast<Component*>(reference->Target());
  if (!part) return false;
  const Field* const field = part->Description().FindField(operation.Event);
  const bool fits = field && field->Type->Kind == FieldKind::Event &&
                    SceneEventBase::CanPass(field->Type->Element, operation.Parameter);
  if (!fits) {
    Log::Warning(std::string(part->Class().Name()) + " has no event " +
                     std::string(operation.Event) + " that could call " +
                     std::string(Self().Class().ShortName()) + '.' + std::string(operation.Name),
                 &Self());
    return false;
  }
  auto& bindings = static_cast<SceneEventBase*>(field->In(part))->Bindings;
  if (operation.By == Operation::Caller::Button && !bindings.empty()) return false;
  const auto passes =
      operation.Parameter ? EventBinding::Passing::Value : EventBinding::Passing::None;
  bindings.push_back({&Self(), std::string(operation.Name), passes, {}, {}});
  return true;
}

void AutoFill::AddButton(std::string_view name, EventBinding binding) {
  EngineObject* const made = MakeChild(&ClassInfo::Of<Button>(), {.Name = name});
  if (made) static_cast<Button*>(made)->OnClick().Bindings.push_back(std::move(binding));
}

GameObject* AutoFill::CreateObject(std::string name, GameObject& parent) {
  if (_madeCount == kMaxObjects) {
    WarnOnce("", "More than 10000 objects would be needed");
    return nullptr;
  }
  ++_madeCount;
  GameObject& object = GameObject::Create(std::move(name), &parent);
  _made.insert(&object);
  _open.Unplaced.insert(&object);
  return &object;
}

Component& AutoFill::Add(GameObject& object, const ClassInfo& type) {
  if (type.IsTransform()) {
    const bool fits = type.IsInstance(object.Transform());
    return fits ? object.Transform() : object.Add(type);
  }
  if (IsBare(object)) {
    if (Component* const drawn = DrawnParts::AddTo(object, type, _open)) {
      _places[drawn] = _owners.size();
      _owners.push_back({drawn, _current});
      AddOwners(object, _owners.size() - 1);
      return *drawn;
    }
  }
  Component& added = object.Add(type);
  if (const auto* const control = dynamic_cast<UiComponent*>(&added)) control->Rectangle();
  const auto* const graphic = dynamic_cast<const Graphic*>(&added);
  if (graphic && graphic->IsVisible()) _open.Plain.insert(&object);
  _owners.push_back({&added, _current});
  return added;
}

void AutoFill::AddItem(GameObject& templateObject) {
  const std::string_view item = ItemOfOwner();
  const ClassInfo* const type = item.empty() ? nullptr : ClassToMake(item);
  if (!type || FindOn(templateObject, *type) || FindMaker(*type)) return;
  Add(templateObject, *type);
  if (_made.contains(&templateObject)) templateObject.SetName(std::string(type->ShortName()));
}

// Returns the class of the items that the current object creates, if it is a spawner.
std::string_view AutoFill::ItemOfOwner() const {
  for (const auto& component : Self().Object().Components()) {
    const auto item = _items.find(component.get());
    if (item != _items.end()) return item->second;
  }
  return Self().Description().Item;
}

void AutoFill::WarnOnce(std::string_view type, std::string_view reason) {
  if (!_warned.insert(type).second) return;
  const std::string cause =
      type.empty() ? std::string(reason) : std::string(type) + ' ' + std::string(reason);
  Log::Warning(Self().Object().Path() + ": " + cause + ", so references stay empty", &Self());
}

}  // namespace Platform
