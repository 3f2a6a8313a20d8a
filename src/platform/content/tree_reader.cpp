#include "platform/content/tree_reader.h"

#include <cmath>
#include <span>

#include "platform/content/content_error.h"
#include "platform/content/drawn_parts.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/ui_component.h"

namespace Platform {
namespace {

// Limits that no real screen reaches, but that keep the time for reading short.
constexpr size_t kMaxParts = 50'000;  // objects and components
constexpr size_t kMaxComponents = 200;

constexpr std::string_view kLike = "like";  // names the part whose content an object gets

bool IsNone(const ContentValue& value) {
  return value.Is == ContentValue::Form::Word && value.Text == "none";
}

bool IsScalar(const ContentValue& value) {
  return value.Is <= ContentValue::Form::Numbers;
}

bool IsGeometry(const FieldType& type) {
  return type.Kind >= FieldKind::Vector2 && type.Kind <= FieldKind::Rect;
}

// Returns false for values that no program would write, since texts can't be trusted: positions
// that aren't finite, numbers that are NaN, and enumerators that don't exist.
bool IsValid(const FieldType& type, const void* value) {
  if (IsGeometry(type)) {
    const float* const numbers = static_cast<const float*>(value);
    return std::all_of(numbers, numbers + type.Size / sizeof(float),
                       [](float number) { return std::isfinite(number); });
  }
  if (type.Kind == FieldKind::Float) {
    return type.Size == sizeof(float) ? !std::isnan(*static_cast<const float*>(value))
                                      : !std::isnan(*static_cast<const double*>(value));
  }
  if (type.Kind == FieldKind::Enum && !type.Enumerators.empty()) {
    return std::ranges::find(type.Enumerators, IntegerIn(type, value), &Base::EnumEntry::number) !=
           type.Enumerators.end();
  }
  return true;
}

bool IsBare(const GameObject& object) {
  return object.Components().size() == 1 && object.ChildCount() == 0;
}

template <class T>
std::vector<T*> PointersTo(std::span<const std::unique_ptr<T>> owned) {
  std::vector<T*> pointers;
  for (const auto& each : owned)
    pointers.push_back(each.get());
  return pointers;
}

// Takes the first element with that class or name out of the list. Elements with the same name are
// used in their order.
template <class T, class Key, class KeyOf>
T* Take(std::vector<T*>& drawn, const Key& key, const KeyOf& keyOf) {
  const auto found = std::ranges::find(drawn, key, keyOf);
  if (found == drawn.end()) return nullptr;
  T* const taken = *found;
  drawn.erase(found);
  return taken;
}

bool IsTransform(const ContentComponent& component) {
  const ClassInfo* const type = ClassInfo::Find(component.Class);
  return type && type->IsTransform();
}

std::string_view KindName(const FieldType& type) {
  switch (type.Kind) {
    case FieldKind::Bool:
      return "true or false";
    case FieldKind::Integer:
      return "a whole number in its range";
    case FieldKind::Float:
      return "a number";
    case FieldKind::Vector2:
      return "two numbers";
    case FieldKind::Vector3:
      return "three numbers";
    case FieldKind::Color:
    case FieldKind::Rect:
      return "four numbers";
    case FieldKind::Text:
      return "a text";
    default:
      return type.Name;
  }
}

// Numbers are parsed into a buffer first, since a value may turn out to be invalid.
bool ReadScalar(const FieldType& type, std::string_view text, void* to) {
  if (type.Kind == FieldKind::Text || type.Kind == FieldKind::Custom) {
    return ParseValue(type, text, to);
  }
  alignas(std::max_align_t) std::byte buffer[sizeof(Rect)];
  if (type.Size > sizeof(buffer)) return false;
  if (!ParseValue(type, text, buffer) || !IsValid(type, buffer)) return false;
  if (to) type.Copy(buffer, to);
  return true;
}

// Whether an operation can be called with that text as its argument. Arguments of custom types are
// only parsed when the operation is called.
bool IsArgument(const FieldType& type, std::string_view text) {
  const bool isOpen = type.Kind == FieldKind::Text || type.Kind == FieldKind::Custom;
  return isOpen || ReadScalar(type, text, nullptr);
}

}  // namespace

OpenParts TreeReader::Read(const std::vector<ContentObject>& objects) {
  for (const ContentObject& object : objects)
    MakeObject(object, nullptr);
  std::vector<GameObject*> roots;
  for (const auto& root : _scene.Roots())
    roots.push_back(root.get());
  return SetAllFields(std::move(roots));
}

// Paths in a layout begin with the name of the layout's object. So `place` has this name while the
// fields are set, and then gets its own name back.
OpenParts TreeReader::ReadInto(GameObject& place, const std::vector<ContentObject>& objects,
                               bool keepsTransform) {
  if (objects.size() != 1) throw ContentError(_file, 1, "expected exactly one object");
  if (keepsTransform) {
    _withTransform = &place;
  } else {
    _open.Unplaced.insert(&place);
  }
  Furnish(place, objects.front());
  std::string name = place.Name();
  place.SetName(objects.front().Name);
  OpenParts open = SetAllFields({&place});
  place.SetName(std::move(name));
  return open;
}

OpenParts TreeReader::SetAllFields(std::vector<GameObject*> roots) {
  TreePaths paths(std::move(roots));
  _paths = &paths;
  for (const auto& [object, component, source] : _components) {
    _current = object;
    Component& target = component ? *component : object->Transform();
    SetFields(target.Description(), &target, source->Fields, source->Class);
  }
  return std::move(_open);
}

void TreeReader::ReadRecord(const std::vector<ContentField>& fields, const Description& description,
                            void* record) {
  TreePaths nowhere({});
  _paths = &nowhere;
  SetFields(description, record, fields, "the record");
}

bool TreeReader::IsReading(std::string_view file) const {
  return _file == file || (_asking && _asking->IsReading(file));
}

void TreeReader::CountPart(int line) {
  if (++_partCount > kMaxParts) throw ContentError(_file, line, "there are too many objects");
}

// Objects are rectangles, unless the layout says something else.
void TreeReader::MakeObject(const ContentObject& source, GameObject* parent) {
  CountPart(source.Line);
  GameObject& object =
      parent ? GameObject::Create(source.Name, parent) : GameObject::Create(source.Name, _scene);
  if (!parent) object.Add<RectTransform>();
  _open.Unplaced.insert(&object);
  Furnish(object, source);
}

// If the object comes from a part, the layout only says how it differs from that part.
void TreeReader::Furnish(GameObject& object, const ContentObject& source, bool isDrawn) {
  const auto part = std::ranges::find(source.Properties, kLike, &ContentField::Name);
  if (part != source.Properties.end()) {
    DrawLike(object, part->Value);
    isDrawn = true;
  }
  for (const ContentField& property : source.Properties) {
    SetProperty(object, property);
    RefuseSecond(source.Properties, property);
  }
  FurnishComponents(object, source, isDrawn);
  FurnishChildren(object, source, isDrawn);
}

void TreeReader::FurnishComponents(GameObject& object, const ContentObject& source, bool isDrawn) {
  std::vector<Component*> drawn;
  if (isDrawn) drawn = PointersTo(object.Components());
  for (const ContentComponent& component : source.Components) {
    const ClassInfo* const type = ClassInfo::Find(component.Class);
    if (&object == _withTransform && type && type->IsTransform()) continue;
    Component* const known =
        Take(drawn, type, [](const Component* each) { return &each->Class(); });
    if (known) {
      if (type->IsTransform()) _open.Unplaced.erase(&object);
      _components.push_back({&object, known, &component});
    } else if (!DrawIfPlain(object, source, component, type)) {
      MakeComponent(object, component, type);
    }
  }
}

void TreeReader::FurnishChildren(GameObject& object, const ContentObject& source, bool isDrawn) {
  std::vector<GameObject*> drawn;
  if (isDrawn) drawn = PointersTo(object.Children());
  for (const ContentObject& child : source.Children) {
    if (GameObject* const known = Take(drawn, child.Name, &GameObject::Name)) {
      Furnish(*known, child, true);
    } else {
      MakeObject(child, &object);
    }
  }
}

void TreeReader::DrawLike(GameObject& object, const ContentValue& part) {
  const auto fail = [&](std::string_view reason) {
    throw ContentError(_file, part.Line, "the part " + part.Text + std::string(reason));
  };
  if (!IsBare(object)) fail(" can only be used by an empty object");
  if (IsReading(DrawnParts::FileOf(part.Text))) fail(" uses itself");
  if (!DrawnParts::AddTo(object, part.Text, _open, this)) fail(" has no file");
}

// If a component is alone on its object, the packed file of its class says how it looks.
bool TreeReader::DrawIfPlain(GameObject& object, const ContentObject& source,
                             const ContentComponent& component, const ClassInfo* type) {
  if (!type || type->IsTransform() || !source.Children.empty() || !IsBare(object)) return false;
  const bool isAlone = std::ranges::none_of(source.Components, [&](const ContentComponent& other) {
    return &other != &component && !IsTransform(other);
  });
  if (!isAlone) return false;
  Component* const drawn = DrawnParts::AddTo(object, *type, _open, this);
  if (!drawn) return false;
  _components.push_back({&object, drawn, &component});
  return true;
}

void TreeReader::SetProperty(GameObject& object, const ContentField& property) {
  const ContentValue& value = property.Value;
  bool isActive = true;
  int layer = 0;
  if (property.Name == kLike) return;  // already handled
  if (property.Name == "active" && ParseValue(kFieldType<bool>, value.Text, &isActive)) {
    object.SetActive(isActive);
  } else if (property.Name == "layer" && ParseValue(kFieldType<int>, value.Text, &layer)) {
    object.SetLayer(layer);
  } else {
    throw ContentError(_file, value.Line,
                       "an object can only have 'like:' with a part, 'active: true' or 'false', "
                       "and 'layer:' with a whole number, not " +
                           property.Name + ": " + value.Text);
  }
}

void TreeReader::MakeComponent(GameObject& object, const ContentComponent& source,
                               const ClassInfo* type) {
  CountPart(source.Line);
  if (!type) {
    throw ContentError(_file, source.Line, "there is no component class " + source.Class);
  }
  if (type->IsAbstract()) {
    throw ContentError(_file, source.Line, source.Class + " is an abstract class");
  }
  if (object.Components().size() > kMaxComponents) {
    throw ContentError(_file, source.Line, "the object has too many components");
  }
  Component* component = nullptr;
  if (type->IsTransform()) {
    if (!_open.Unplaced.erase(&object)) {
      throw ContentError(_file, source.Line, "an object can have only one transform");
    }
    if (&object.Transform().Class() != type) object.Add(*type);
  } else {
    component = &object.Add(*type);
  }
  void* const control = component ? ClassInfo::Of<UiComponent>().Cast(*component) : nullptr;
  if (control && _open.Unplaced.contains(&object)) static_cast<UiComponent*>(control)->Rectangle();
  _components.push_back({&object, component, &source});
}

void TreeReader::SetFields(const Description& description, void* owner,
                           const std::vector<ContentField>& fields, std::string_view ownerName) {
  for (const ContentField& source : fields) {
    const Field* const field = description.FindField(source.Name);
    const Operation* const operation = field ? nullptr : description.FindOperation(source.Name);
    if (operation && operation->By != Operation::Caller::Nobody && IsNone(source.Value)) {
      _open.Bound.emplace(static_cast<const Component*>(owner), source.Name);
      continue;
    }
    if (!field) {
      throw ContentError(_file, source.Value.Line,
                         std::string(ownerName) + " has no field " + source.Name);
    }
    RefuseSecond(fields, source);
    SetValue(*field->Type, field->In(owner), source.Value);
  }
}

// Throws if the field is set twice. Unknown fields are refused before, so the list to search is
// short.
void TreeReader::RefuseSecond(const std::vector<ContentField>& fields, const ContentField& field) {
  if (&*std::ranges::find(fields, field.Name, &ContentField::Name) == &field) return;
  throw ContentError(_file, field.Value.Line, field.Name + " is set twice");
}

void TreeReader::SetValue(const FieldType& type, void* to, const ContentValue& value) {
  switch (type.Kind) {
    case FieldKind::Reference:
      return SetReference(type, to, value);
    case FieldKind::List:
      return SetList(type, to, value);
    case FieldKind::Event:
      return SetEvent(type, to, value);
    case FieldKind::Record:
      if (value.Is != ContentValue::Form::Record) {
        throw ContentError(_file, value.Line, "expected fields in braces");
      }
      return SetFields(type.Record(), to, value.Fields, type.Name);
    default:
      if (IsScalar(value) && ReadScalar(type, value.Text, to)) return;
      throw ContentError(_file, value.Line,
                         "'" + value.Text + "' is not " + std::string(KindName(type)));
  }
}

void TreeReader::SetReference(const FieldType& type, void* to, const ContentValue& value) {
  auto& reference = *static_cast<HandleBase*>(to);
  if (IsNone(value)) {
    reference.Point(nullptr);
    _open.Emptied.insert(to);
    return;
  }
  if (value.Is != ContentValue::Form::Text) {
    throw ContentError(_file, value.Line, "expected a path in quotes or 'none'");
  }
  const auto fits = [&](EngineObject& target) { return type.Accepts(target); };
  EngineObject* target = _paths->Find(value.Text, *_current, fits);
  if (!target) target = MakeWhereBare(type, value.Text);
  reference.Point(target ? target : &FindTarget(value, fits, type.Name));
}

// If the path leads to an object that has only a transform, creates the wanted component there.
Component* TreeReader::MakeWhereBare(const FieldType& type, const std::string& path) {
  const ClassInfo* const asked = ClassInfo::Find(type.Name);
  const ClassInfo* const wanted = asked ? asked->Default() : nullptr;
  if (!wanted || wanted->IsTransform()) return nullptr;
  auto* const place =
      dynamic_cast<GameObject*>(_paths->Find(path, *_current, [](EngineObject& each) {
        const auto* const object = dynamic_cast<const GameObject*>(&each);
        return object && IsBare(*object);
      }));
  if (!place || &place->Scene() != &_scene) return nullptr;
  Component* const drawn = DrawnParts::AddTo(*place, *wanted, _open, this);
  _paths->Forget();
  return drawn ? drawn : &place->Add(*wanted);
}

void TreeReader::SetList(const FieldType& type, void* to, const ContentValue& value) {
  if (value.Is != ContentValue::Form::List) {
    throw ContentError(_file, value.Line, "expected a list in brackets");
  }
  type.List->Resize(to, 0);  // so that all entries start with their default values
  type.List->Resize(to, value.Items.size());
  for (size_t i = 0; i < value.Items.size(); ++i)
    SetValue(*type.Element, type.List->At(to, i), value.Items[i]);
  if (value.Items.empty()) _open.Emptied.insert(to);
}

void TreeReader::SetEvent(const FieldType& type, void* to, const ContentValue& value) {
  if (value.Is != ContentValue::Form::List) {
    throw ContentError(_file, value.Line, "expected a list of calls in brackets");
  }
  auto& bindings = static_cast<SceneEventBase*>(to)->Bindings;
  bindings.assign(value.Items.size(), {});
  for (size_t i = 0; i < bindings.size(); ++i)
    SetBinding(type.Element, bindings[i], value.Items[i]);
}

// "path".Open() passes nothing, "path".Open(value) passes the event's value, and "path".Open(3)
// always passes 3.
void TreeReader::SetBinding(const FieldType* passed, EventBinding& binding,
                            const ContentValue& value) {
  const auto fail = [&](const std::string& reason) {
    throw ContentError(_file, value.Line, reason);
  };
  if (value.Is != ContentValue::Form::Call) {
    fail("expected a call such as \"Panel\".Close()");
  }
  const auto find = [&](EngineObject& target) -> const Operation* {
    auto* const component = dynamic_cast<Component*>(&target);
    return component ? component->Description().FindOperation(value.Operation) : nullptr;
  };
  EngineObject& target = FindTarget(
      value, [&](EngineObject& each) { return find(each) != nullptr; },
      "component with the operation " + value.Operation);
  binding.Target.Point(&target);
  binding.Operation = value.Operation;
  _open.Bound.emplace(binding.Target.Get(), value.Operation);

  const FieldType* const parameter = find(target)->Parameter;
  if (value.Items.empty()) {
    binding.Passes = EventBinding::Passing::None;
    if (parameter) fail(value.Operation + " needs an argument");
    return;
  }
  if (!parameter) fail(value.Operation + " takes no argument");
  const ContentValue& argument = value.Items.front();
  if (argument.Is == ContentValue::Form::Word && argument.Text == "value") {
    binding.Passes = EventBinding::Passing::Value;
    if (!SceneEventBase::CanPass(passed, parameter)) {
      fail("the event's value doesn't fit the parameter of " + value.Operation);
    }
    return;
  }
  binding.Passes = EventBinding::Passing::Fixed;
  if (parameter->Kind == FieldKind::Reference) {
    if (IsNone(argument)) return;
    binding.FixedObject.Point(&FindTarget(
        argument, [&](EngineObject& each) { return parameter->Accepts(each); }, parameter->Name));
  } else {
    if (!IsScalar(argument) || !IsArgument(*parameter, argument.Text)) {
      fail(value.Operation + " can't take '" + argument.Text + "'");
    }
    binding.FixedValue = argument.Text;
  }
}

EngineObject& TreeReader::FindTarget(const ContentValue& value, const TreePaths::Fits& fits,
                                     std::string_view wanted) {
  if (EngineObject* const target = _paths->Find(value.Text, *_current, fits)) return *target;
  throw ContentError(_file, value.Line,
                     "there is no " + std::string(wanted) + " at \"" + value.Text + "\"");
}

}  // namespace Platform
