#pragma once

#include <string>
#include <string_view>
#include <tuple>
#include <variant>

#include "base/base64.h"
#include "base/decimal.h"
#include "base/enum_names.h"
#include "base/json_types.h"
#include "base/type_name.h"

namespace Base {

struct JsonFormat {
  bool Indented = false;
  bool OnlyAscii = false;  // writes all other characters as \u escapes
  bool AllBytes = false;   // keeps bytes that aren't valid UTF-8; otherwise they are left out
  bool TypeNames = false;  // writes the class of every record as "$type"
  bool EnumNames = false;  // writes enumerators by their name if they have one
  int FloatDecimals = -1;  // for `float`, not for `double`; if negative, as many as needed
};

// Writes a JSON text piece by piece.
class JsonWriter {
 public:
  explicit JsonWriter(const JsonFormat& format = {}) : _format(format) {}

  // Writes any value. json_types.h describes how its type is represented.
  template <typename T>
  void Write(const T& value);
  // Writes a member of the current object.
  template <typename T>
  void Member(std::string_view name, const T& value) {
    Name(name);
    Write(value);
  }

  void BeginObject() { Begin('{'); }
  void EndObject() { End('}'); }
  void BeginArray() { Begin('['); }
  void EndArray() { End(']'); }
  void Name(std::string_view name);

  void Null() { Token("null"); }
  void Text(std::string_view text);
  // Writes a number or another value that is already JSON text.
  void Token(std::string_view token);

  std::string Take() { return std::move(_text); }

 private:
  enum class Place { First, Next, AfterName };

  void Begin(char bracket);
  void End(char bracket);
  void BeginValue();
  void BeginLine();
  void Quote(std::string_view text);
  void Whole(std::int64_t value);
  void Whole(std::uint64_t value);
  void Fraction(float value);
  void Fraction(double value);

  template <typename Key>
  void WriteKey(const Key& key);
  template <typename T>
  void WriteRecord(const T& record, bool withType);

  JsonFormat _format;
  std::string _text;
  Place _place = Place::First;
  int _depth = 0;
};

template <typename T>
void JsonWriter::Write(const T& value) {
  if constexpr (requires { WriteJson(*this, value); }) {
    WriteJson(*this, value);
  } else if constexpr (std::same_as<T, bool>) {
    Token(value ? "true" : "false");
  } else if constexpr (std::signed_integral<T>) {
    Whole(std::int64_t{value});
  } else if constexpr (std::unsigned_integral<T>) {
    Whole(std::uint64_t{value});
  } else if constexpr (std::floating_point<T>) {
    Fraction(value);
  } else if constexpr (std::same_as<T, Decimal>) {
    Token(value.ToText());
  } else if constexpr (Enumeration<T>) {
    if constexpr (NamedEnum<T>) {
      if (const auto name = EnumName(value); _format.EnumNames && !name.empty()) return Text(name);
    }
    Write(static_cast<std::underlying_type_t<T>>(value));
  } else if constexpr (std::convertible_to<const T&, std::string_view>) {
    Text(value);
  } else if constexpr (HasFields<T>) {
    WriteRecord(value, _format.TypeNames);
  } else if constexpr (Detail::kIsA<T, std::pair>) {
    BeginObject();
    Member("Item1", value.first);
    Member("Item2", value.second);
    EndObject();
  } else if constexpr (Detail::kIsA<T, std::tuple>) {
    BeginArray();
    std::apply([this](const auto&... items) { (Write(items), ...); }, value);
    EndArray();
  } else if constexpr (Detail::kIsA<T, std::variant>) {
    std::visit(
        [this](const auto& held) {
          if constexpr (HasFields<std::remove_cvref_t<decltype(held)>>) {
            WriteRecord(held, true);
          } else {
            Write(held);
          }
        },
        value);
  } else if constexpr (Detail::JsonBytes<T>) {
    Text(ToBase64(value));
  } else if constexpr (Detail::JsonMap<T>) {
    BeginObject();
    for (const auto& [key, mapped] : value) {
      WriteKey(key);
      Write(mapped);
    }
    EndObject();
  } else if constexpr (std::ranges::range<T>) {
    BeginArray();
    for (const auto& item : value)
      Write(item);
    EndArray();
  } else {
    static_assert(Detail::JsonNullable<T>, "the type needs a RECORD list or a WriteJson");
    value ? Write(*value) : Null();
  }
}

template <typename Key>
void JsonWriter::WriteKey(const Key& key) {
  if constexpr (std::convertible_to<const Key&, std::string_view>) {
    Name(key);
  } else if constexpr (NamedEnum<Key>) {
    Name(EnumText(key));
  } else if constexpr (Enumeration<Key>) {
    Name(std::to_string(static_cast<std::underlying_type_t<Key>>(key)));
  } else {
    Name(std::to_string(key));
  }
}

template <typename T>
void JsonWriter::WriteRecord(const T& record, bool withType) {
  BeginObject();
  if (withType) Member(kJsonTypeName, ShortTypeName<T>());
  std::apply(
      [this](const auto&... fields) {
        const std::string_view* name = Detail::kJsonNames<T>.data();
        (Member(*name++, fields), ...);
      },
      record.Fields());
  EndObject();
}

}  // namespace Base
