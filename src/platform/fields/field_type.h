#pragma once

#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/enum_names.h"
#include "base/type_name.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {

class Description;
class Fields;
class SceneEventBase;

enum class FieldKind : uint8_t {
  Bool,
  Integer,
  Float,  // float or double, by its size
  Text,   // std::string
  Enum,   // an integer, with the names of its enumerators if they have any
  Vector2,
  Vector3,
  Color,
  Rect,
  Reference,  // HandleBase; FieldType::Name is the class of the target
  List,       // std::vector
  Record,     // a class that describes its own fields
  Event,      // SceneEventBase
  Custom,     // a value that reads and writes itself as text
  Opaque,     // any other type; can only be passed as an argument
};

// Functions to access lists of any type.
struct ListAccess {
  size_t (*Count)(const void* list);
  void (*Resize)(void* list, size_t count);
  void* (*At)(void* list, size_t index);
};

// Describes a type of fields to the code that reads and copies them. Every C++ type has
// exactly one FieldType, so types can be compared by address.
struct FieldType {
  FieldKind Kind = FieldKind::Opaque;
  bool IsSigned = false;
  uint32_t Size = 0;
  std::string_view Name = {};
  std::span<const Base::EnumEntry> Enumerators = {};
  // The type of a list's elements, or of the value that an event passes. Null if there is none.
  const FieldType* Element = nullptr;
  const ListAccess* List = nullptr;
  const Description& (*Record)() = nullptr;
  void (*Assign)(void* to, const void* from) = nullptr;  // null if copying the bytes is enough
  bool (*Parse)(std::string_view text, void* to) = nullptr;

  void Copy(const void* from, void* to) const {
    if (Assign) return Assign(to, from);
    std::memcpy(to, from, Size);
  }
  // Whether a reference of this type may refer to `target`.
  bool Accepts(EngineObject& target) const;
};

// To use a value type as a field, define a function in its namespace:
//   bool ParseField(std::string_view text, Curve& to);
template <class T>
concept CustomField = requires(std::string_view text, T& value) {
  { ParseField(text, value) } -> std::same_as<bool>;
};

template <class T>
concept RecordField = std::is_class_v<T> && requires(T& value, Fields& fields) {
  value.Describe(fields);
};

template <class T>
inline constexpr bool kIsHandle = false;
template <class T>
inline constexpr bool kIsHandle<Handle<T>> = true;
template <class T>
inline constexpr bool kIsVector = false;
template <class T>
inline constexpr bool kIsVector<std::vector<T>> = true;

template <class T>
const Description& RecordDescription();

template <class T>
consteval FieldType MakeFieldType();

template <class T>
inline constexpr FieldType kFieldType = MakeFieldType<T>();

template <class T>
inline constexpr ListAccess kListAccess = {
    [](const void* list) { return static_cast<const std::vector<T>*>(list)->size(); },
    [](void* list, size_t count) { static_cast<std::vector<T>*>(list)->resize(count); },
    [](void* list, size_t index) -> void* { return &(*static_cast<std::vector<T>*>(list))[index]; },
};

template <class T>
consteval std::string_view ClassOfHandle(const Handle<T>*) {
  return TypeName<T>();
}
template <class T>
consteval const FieldType* ElementOfList(const std::vector<T>*) {
  static_assert(!std::is_same_v<T, bool>,
                "std::vector<bool> has no elements that fields could refer to");
  return &kFieldType<T>;
}
template <class T>
consteval const ListAccess* AccessOfList(const std::vector<T>*) {
  return &kListAccess<T>;
}

template <class T>
consteval FieldType MakeFieldType() {
  constexpr T* none = nullptr;
  FieldType type{.Size = sizeof(T)};
  if constexpr (!std::is_trivially_copyable_v<T> && std::is_copy_assignable_v<T>) {
    type.Assign = [](void* to, const void* from) {
      *static_cast<T*>(to) = *static_cast<const T*>(from);
    };
  }
  if constexpr (std::is_same_v<T, bool>) {
    type.Kind = FieldKind::Bool;
  } else if constexpr (std::is_integral_v<T>) {
    type.Kind = FieldKind::Integer;
    type.IsSigned = std::is_signed_v<T>;
  } else if constexpr (std::is_floating_point_v<T>) {
    type.Kind = FieldKind::Float;
  } else if constexpr (std::is_enum_v<T>) {
    type.Kind = FieldKind::Enum;
    type.IsSigned = std::is_signed_v<std::underlying_type_t<T>>;
    type.Name = TypeName<T>();
    if constexpr (Base::NamedEnum<T>) type.Enumerators = Base::kEnumEntries<T>;
  } else if constexpr (std::is_same_v<T, std::string>) {
    type.Kind = FieldKind::Text;
  } else if constexpr (std::is_same_v<T, Vector2>) {
    type.Kind = FieldKind::Vector2;
  } else if constexpr (std::is_same_v<T, Vector3>) {
    type.Kind = FieldKind::Vector3;
  } else if constexpr (std::is_same_v<T, Color>) {
    type.Kind = FieldKind::Color;
  } else if constexpr (std::is_same_v<T, Rect>) {
    type.Kind = FieldKind::Rect;
  } else if constexpr (kIsHandle<T>) {
    type.Kind = FieldKind::Reference;
    type.Name = ClassOfHandle(none);
  } else if constexpr (kIsVector<T>) {
    type.Kind = FieldKind::List;
    type.Element = ElementOfList(none);
    type.List = AccessOfList(none);
  } else if constexpr (std::is_base_of_v<SceneEventBase, T>) {
    type.Kind = FieldKind::Event;
    type.Element = T::kPassed;
  } else if constexpr (CustomField<T>) {
    type.Kind = FieldKind::Custom;
    type.Name = TypeName<T>();
    type.Parse = [](std::string_view text, void* to) {
      return ParseField(text, *static_cast<T*>(to));
    };
  } else if constexpr (RecordField<T>) {
    type.Kind = FieldKind::Record;
    type.Name = TypeName<T>();
    type.Record = &RecordDescription<T>;
  } else {
    type.Name = TypeName<T>();
  }
  return type;
}

// Reads a single value: "true", "-12", "0.5", "Left", or "1, 2" for types with several numbers. If
// the text isn't such a value, returns false and leaves the target as it was.
bool ParseValue(const FieldType& type, std::string_view text, void* to);
// Returns the number of a value that is an integer or an enumerator.
int64_t IntegerIn(const FieldType& type, const void* value);

}  // namespace Platform
