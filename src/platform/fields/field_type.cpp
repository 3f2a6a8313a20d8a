#include "platform/fields/field_type.h"

#include <charconv>
#include <cstring>
#include <typeinfo>

#include "base/text.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

template <class Number>
bool ParseNumber(std::string_view text, Number& to) {
  Number number;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  to = number;
  return true;
}

// Calls the function with a 0 of the integer type that has the size and sign of `type`.
template <class Call>
auto WithInteger(const FieldType& type, Call&& call) {
  switch (type.Size) {
    case 1:
      return type.IsSigned ? call(int8_t()) : call(uint8_t());
    case 2:
      return type.IsSigned ? call(int16_t()) : call(uint16_t());
    case 4:
      return type.IsSigned ? call(int32_t()) : call(uint32_t());
    default:
      return type.IsSigned ? call(int64_t()) : call(uint64_t());
  }
}

template <class Number>
bool ParseInto(std::string_view text, void* to) {
  return ParseNumber(text, *static_cast<Number*>(to));
}

bool ParseInteger(const FieldType& type, std::string_view text, void* to) {
  return WithInteger(type, [&](auto kind) { return ParseInto<decltype(kind)>(text, to); });
}

bool ParseEnum(const FieldType& type, std::string_view text, void* to) {
  for (const Base::EnumEntry& entry : type.Enumerators) {
    if (entry.name != text) continue;
    WithInteger(type, [&](auto kind) {
      *static_cast<decltype(kind)*>(to) = static_cast<decltype(kind)>(entry.number);
      return true;
    });
    return true;
  }
  return ParseInteger(type, text, to);
}

bool ParseFloats(std::string_view text, size_t count, void* to) {
  float values[4];
  for (size_t i = 0; i < count; ++i) {
    const size_t comma = i + 1 < count ? text.find(',') : text.size();
    if (comma == std::string_view::npos) return false;
    if (!ParseNumber(Base::Trim(text.substr(0, comma)), values[i])) return false;
    text.remove_prefix(std::min(comma + 1, text.size()));
  }
  std::memcpy(to, values, count * sizeof(float));
  return true;
}

size_t FloatsIn(const FieldType& type) {
  return type.Size / sizeof(float);
}

}  // namespace

bool FieldType::Accepts(EngineObject& target) const {
  // This runs for each component of an object, so the names are computed at compile time.
  static constexpr std::string_view anything = TypeName<EngineObject>();
  static constexpr std::string_view anyObject = TypeName<GameObject>();
  static constexpr std::string_view anyComponent = TypeName<Component>();
  if (Name == anything) return true;
  const bool isObject = typeid(target) == typeid(GameObject);  // GameObject is final
  if (isObject || Name == anyObject) return isObject && Name == anyObject;
  auto* const component = dynamic_cast<Component*>(&target);
  if (!component || Name == anyComponent) return component != nullptr;
  const ClassInfo* const wanted = ClassInfo::Find(Name);
  return wanted && wanted->IsInstance(*component);
}

bool ParseValue(const FieldType& type, std::string_view text, void* to) {
  switch (type.Kind) {
    case FieldKind::Text:
      *static_cast<std::string*>(to) = text;
      return true;
    case FieldKind::Custom:
      return type.Parse(text, to);
    default:
      break;
  }
  text = Base::Trim(text);
  switch (type.Kind) {
    case FieldKind::Bool:
      if (text != "true" && text != "false") return false;
      *static_cast<bool*>(to) = text == "true";
      return true;
    case FieldKind::Integer:
      return ParseInteger(type, text, to);
    case FieldKind::Enum:
      return ParseEnum(type, text, to);
    case FieldKind::Float:
      return type.Size == sizeof(float) ? ParseInto<float>(text, to) : ParseInto<double>(text, to);
    case FieldKind::Vector2:
    case FieldKind::Vector3:
    case FieldKind::Color:
    case FieldKind::Rect:
      return ParseFloats(text, FloatsIn(type), to);
    default:
      return false;
  }
}

int64_t IntegerIn(const FieldType& type, const void* value) {
  return WithInteger(type, [&](auto kind) {
    return static_cast<int64_t>(*static_cast<const decltype(kind)*>(value));
  });
}

}  // namespace Platform
