#include "platform/fields/fields.h"

#include <algorithm>
#include <stdexcept>

#include "platform/fields/class_info.h"

namespace Platform {
namespace {

// The entries of derived classes come last and take precedence.
template <class Entry>
const Entry* FindLast(const std::vector<Entry>& entries, std::string_view name) {
  const auto found = std::find_if(entries.rbegin(), entries.rend(),
                                  [&](const Entry& entry) { return entry.Name == name; });
  return found == entries.rend() ? nullptr : &*found;
}

// Whether the type contains references that are filled if a scene leaves them unset. `outer` has
// the enclosing records, since records may have lists of their own type.
bool NeedsParts(const FieldType& type, Unset unset, std::vector<const FieldType*>& outer) {
  if (unset == Unset::None) return false;
  if (type.Kind == FieldKind::List) return NeedsParts(*type.Element, unset, outer);
  if (type.Kind != FieldKind::Record) return type.Kind == FieldKind::Reference;
  if (std::ranges::find(outer, &type) != outer.end()) return false;
  outer.push_back(&type);
  const bool needs = std::ranges::any_of(type.Record().Fields, [&](const Field& field) {
    return NeedsParts(*field.Type, field.Unset, outer);
  });
  outer.pop_back();
  return needs;
}

std::string_view CutName(std::string_view& names) {
  const size_t comma = names.find(',');
  const std::string_view name = names.substr(0, comma);
  names =
      comma == std::string_view::npos ? "" : names.substr(names.find_first_not_of(' ', comma + 1));
  return name;
}

}  // namespace

bool IsFilledWhenLeftOut(const FieldType& list, Unset unset) {
  std::vector<const FieldType*> outer;
  return unset == Unset::State || NeedsParts(list, unset, outer);
}

float AnimatedField::Get(const Component& component) const {
  return Read(reinterpret_cast<const std::byte*>(&component) + Offset);
}

void AnimatedField::Set(Component& component, float value) const {
  Write(reinterpret_cast<std::byte*>(&component) + Offset, value);
}

bool Argument::Read(const FieldType& wanted, void* to) const {
  if (!Type) return ParseValue(wanted, Text, to);
  if (Type->Kind == FieldKind::Reference && wanted.Kind == FieldKind::Reference) {
    EngineObject* const target = static_cast<const HandleBase*>(Value)->Target();
    static_cast<HandleBase*>(to)->Point(target);
    return !target || wanted.Accepts(*target);
  }
  if (Type != &wanted) return false;
  wanted.Copy(Value, to);
  return true;
}

void Operation::operator()(Component& target, const Argument& argument) const {
  if (Invoke(target, Bytes, argument)) return;
  throw std::invalid_argument(std::string(target.Class().Name()) + "::" + std::string(Name) +
                              " got an argument of the wrong type");
}

const Field* Description::FindField(std::string_view name) const {
  return FindLast(Fields, name);
}

const AnimatedField* Description::FindAnimated(std::string_view name) const {
  return FindLast(Animated, name);
}

const Operation* Description::FindOperation(std::string_view name) const {
  return FindLast(Operations, name);
}

void Description::NameTriggers(Component& component) const {
  for (const AnimationCue& cue : Cues) {
    const Field* const field = FindField(cue.Trigger);
    if (!field || field->Type->Kind != FieldKind::Text) continue;
    std::string& name = *static_cast<std::string*>(field->In(&component));
    if (!name.empty()) continue;
    name = std::string(component.Class().ShortName()) + '.' + std::string(field->Name);
  }
}

void Fields::Cue(AnimationCue cue) {
  std::erase_if(_into.Cues, [&](const AnimationCue& old) {
    return old.On == cue.On && old.Trigger == cue.Trigger;
  });
  _into.Cues.push_back(std::move(cue));
}

int32_t Fields::OffsetOf(const void* member) const {
  return static_cast<int32_t>(static_cast<const std::byte*>(member) -
                              static_cast<const std::byte*>(_owner));
}

// Replaces the field's old entry, since a derived class may describe a field of its base class
// differently.
void Fields::Add(std::string_view names, Members members, Unset unset, std::string_view item) {
  for (const Member& member : members) {
    const Field field{CutName(names), OffsetOf(member.Address), member.Type, unset, item};
    std::erase_if(_into.Fields, [&](const Field& old) {
      return old.Offset == field.Offset && old.Type == field.Type;
    });
    _into.Fields.push_back(field);
  }
}

// Replaces the base class's operation of the same name.
void Fields::Add(const Operation& operation) {
  std::erase_if(_into.Operations, [&](const Operation& old) { return old.Name == operation.Name; });
  _into.Operations.push_back(operation);
}

void Fields::Animate(std::string_view name, const void* member, float (*read)(const void*),
                     void (*write)(void*, float)) {
  _into.Animated.push_back({std::string(name), OffsetOf(member), read, write});
}

void Fields::AnimateParts(std::string_view name, std::string_view parts, const float* first) {
  for (size_t i = 0; i < parts.size(); ++i) {
    Animate(
        std::string(name) + '.' + parts[i], first + i,
        [](const void* value) { return *static_cast<const float*>(value); },
        [](void* value, float to) { *static_cast<float*>(value) = to; });
  }
}

}  // namespace Platform
