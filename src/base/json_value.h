#pragma once

#include <charconv>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <variant>
#include <vector>

#include "base/base64.h"
#include "base/decimal.h"
#include "base/enum_names.h"
#include "base/json_types.h"
#include "base/type_name.h"

namespace Base {

class JsonDocument;
class JsonWriter;

enum class JsonKind : std::uint8_t { Null, Flag, Number, Text, Array, Object };

// A value in a JsonDocument. The document must outlive it. A loop over the value visits the items
// of an array, or the members of an object in the order of the text.
class JsonValue {
 public:
  class Iterator;

  JsonKind Kind() const;
  bool IsNull() const { return Kind() == JsonKind::Null; }

  // A string, or a number or boolean as it is written in the JSON text: "12.50", "true". Otherwise
  // empty.
  std::string_view Text() const;

  // The value's name if it is a member of an object, otherwise empty.
  std::string_view Name() const;

  Iterator begin() const;
  Iterator end() const;

  // Returns the last member with this name.
  std::optional<JsonValue> Find(std::string_view name) const;

  // Reads any type that json_types.h describes. Members may come in any order, and unknown ones are
  // ignored. A field keeps its value if its member is missing or null, but null clears optionals
  // and pointers. Throws a JsonError if a value doesn't fit its type.
  template <typename T>
  void ReadTo(T& value) const;
  template <typename T>
  T As() const {
    T value{};
    ReadTo(value);
    return value;
  }

  // Throws a JsonError with the path of this value.
  [[noreturn]] void Refuse(std::string_view reason) const;

 private:
  friend class JsonDocument;

  template <typename Record>
  using FieldReader = void (*)(const JsonValue&, Record&);

  JsonValue(const JsonDocument* document, std::uint32_t index)
      : _document(document), _place(index) {}

  void Expect(JsonKind kind) const;
  template <typename T>
  T ReadNumber() const;
  template <typename T>
  T ReadEnum() const;
  template <typename T>
  void ReadRecord(T& record) const;
  template <typename... Records>
  void ReadVariant(std::variant<Records...>& value) const;
  template <typename Key>
  Key ReadName() const;

  const JsonDocument* _document;
  std::uint32_t _place;
};

// A parsed JSON text.
class JsonDocument {
 public:
  // Throws a JsonError if the text isn't valid JSON or is nested too deeply.
  explicit JsonDocument(std::string_view text);
  JsonDocument(const JsonDocument&) = delete;
  JsonDocument& operator=(const JsonDocument&) = delete;

  JsonValue Root() const { return {this, 0}; }

 private:
  friend class JsonValue;
  class Parser;

  struct Slice {
    std::uint32_t begin = 0;
    std::uint32_t size = 0;
  };
  // The nodes are in the order of the text, so the content of an array or object follows it.
  struct Node {
    Slice name;
    Slice text;
    std::uint32_t next = 0;  // index of the next value behind this one and its content
    JsonKind kind = JsonKind::Null;
  };

  std::string_view At(Slice slice) const {
    return std::string_view(_texts).substr(slice.begin, slice.size);
  }
  std::string PathTo(std::uint32_t node) const;

  std::vector<Node> _nodes;
  std::string _texts;
};

class JsonValue::Iterator {
 public:
  using difference_type = std::ptrdiff_t;
  using value_type = JsonValue;

  Iterator() : _value(nullptr, 0) {}
  explicit Iterator(JsonValue value) : _value(value) {}

  JsonValue operator*() const { return _value; }
  const JsonValue* operator->() const { return &_value; }
  Iterator& operator++() {
    _value._place = _value._document->_nodes[_value._place].next;
    return *this;
  }
  Iterator operator++(int) {
    Iterator old = *this;
    ++*this;
    return old;
  }
  bool operator==(const Iterator& other) const { return _value._place == other._value._place; }

 private:
  JsonValue _value;
};

inline JsonKind JsonValue::Kind() const {
  return _document->_nodes[_place].kind;
}
inline std::string_view JsonValue::Text() const {
  return _document->At(_document->_nodes[_place].text);
}
inline std::string_view JsonValue::Name() const {
  return _document->At(_document->_nodes[_place].name);
}
inline JsonValue::Iterator JsonValue::begin() const {
  return Iterator({_document, _place + 1});
}
inline JsonValue::Iterator JsonValue::end() const {
  return Iterator({_document, _document->_nodes[_place].next});
}

// Writes the value as it was read.
void WriteJson(JsonWriter& writer, const JsonValue& value);

namespace Detail {

// Returns the index of the name, or the number of names if it is missing. Tries `likely` first,
// since members mostly come in the order of the fields.
std::size_t FindJsonName(std::span<const std::string_view> names, std::string_view name,
                         std::size_t likely);

}  // namespace Detail

template <typename T>
void JsonValue::ReadTo(T& value) const {
  if constexpr (requires { ReadJson(*this, value); }) {
    ReadJson(*this, value);
  } else if constexpr (Detail::JsonNullable<T>) {
    if (IsNull()) {
      value = T();
    } else if constexpr (Detail::kIsA<T, std::optional>) {
      ReadTo(value.emplace());
    } else {
      using Target = std::remove_cv_t<typename T::element_type>;
      auto target = std::make_unique<Target>();
      ReadTo(*target);
      value = std::move(target);
    }
  } else if (IsNull()) {
    return;
  } else if constexpr (std::same_as<T, bool>) {
    Expect(JsonKind::Flag);
    value = Text() == "true";
  } else if constexpr (std::is_arithmetic_v<T> || std::same_as<T, Decimal>) {
    value = ReadNumber<T>();
  } else if constexpr (Enumeration<T>) {
    value = ReadEnum<T>();
  } else if constexpr (std::same_as<T, std::string>) {
    if (Kind() >= JsonKind::Array) Refuse("a string is expected");
    value = Text();
  } else if constexpr (HasFields<T>) {
    ReadRecord(value);
  } else if constexpr (Detail::kIsA<T, std::pair>) {
    Expect(JsonKind::Object);
    if (const auto first = Find("Item1")) first->ReadTo(value.first);
    if (const auto second = Find("Item2")) second->ReadTo(value.second);
  } else if constexpr (Detail::kIsA<T, std::tuple>) {
    Expect(JsonKind::Array);
    if (std::ranges::distance(begin(), end()) != std::tuple_size_v<T>)
      Refuse("the array has the wrong size");
    std::apply([item = begin()](auto&... items) mutable { ((*item++).ReadTo(items), ...); }, value);
  } else if constexpr (Detail::kIsA<T, std::variant>) {
    ReadVariant(value);
  } else if constexpr (std::same_as<T, std::vector<std::uint8_t>>) {
    Expect(JsonKind::Text);
    auto bytes = FromBase64(Text());
    if (!bytes) Refuse("bytes in Base64 are expected");
    value = *std::move(bytes);
  } else if constexpr (Detail::JsonMap<T>) {
    Expect(JsonKind::Object);
    value = T();
    for (const JsonValue member : *this)
      member.ReadTo(value[member.ReadName<typename T::key_type>()]);
  } else {
    static_assert(std::ranges::range<T>, "the type needs a RECORD list or a ReadJson");
    Expect(JsonKind::Array);
    value = T();
    for (const JsonValue item : *this)
      value.insert(value.end(), item.As<typename T::value_type>());
  }
}

template <typename T>
T JsonValue::ReadNumber() const {
  Expect(JsonKind::Number);
  const std::string_view text = Text();
  if constexpr (std::same_as<T, Decimal>) {
    if (const auto value = Decimal::Parse(text)) return *value;
    if (const auto value = Decimal::From(ReadNumber<double>())) return *value;
    Refuse("the number is too large");
  } else {
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc()) Refuse("the number is out of range");
    if (end != text.data() + text.size()) Refuse("a whole number is expected");
    return value;
  }
}

template <typename T>
T JsonValue::ReadEnum() const {
  if constexpr (NamedEnum<T>) {
    if (Kind() == JsonKind::Text) {
      if (const std::optional<T> value = ParseEnum<T>(Text())) return *value;
      Refuse("the name is unknown");
    }
  }
  return static_cast<T>(ReadNumber<std::underlying_type_t<T>>());
}

template <typename T>
void JsonValue::ReadRecord(T& record) const {
  static constexpr auto readers = []<std::size_t... places>(std::index_sequence<places...>) {
    return std::array<FieldReader<T>, sizeof...(places)>{[](const JsonValue& value, T& target) {
      value.ReadTo(std::get<places>(target.Fields()));
    }...};
  }
  (std::make_index_sequence<kFieldCount<T>>());

  Expect(JsonKind::Object);
  std::size_t likely = 0;
  for (const JsonValue member : *this) {
    const std::size_t index = Detail::FindJsonName(Detail::kJsonNames<T>, member.Name(), likely);
    if (index == readers.size()) continue;
    readers[index](member, record);
    likely = index + 1;
  }
}

template <typename... Records>
void JsonValue::ReadVariant(std::variant<Records...>& value) const {
  static_assert((HasFields<Records> && ...), "all types of the variant must be records");
  Expect(JsonKind::Object);
  const std::optional<JsonValue> type = Find(kJsonTypeName);
  if (!type) Refuse("the type is missing");
  const auto read = [&]<typename Record>(std::type_identity<Record>) {
    if (type->Text() != ShortTypeName<Record>()) return false;
    ReadRecord(value.template emplace<Record>());
    return true;
  };
  if (!(read(std::type_identity<Records>()) || ...)) type->Refuse("the type is unknown");
}

template <typename Key>
Key JsonValue::ReadName() const {
  if constexpr (std::constructible_from<Key, std::string_view>) {
    return Key(Name());
  } else if constexpr (NamedEnum<Key>) {
    if (const std::optional<Key> key = ParseEnum<Key>(Name())) return *key;
    Refuse("the name is unknown");
  } else if constexpr (Enumeration<Key>) {
    return static_cast<Key>(ReadName<std::underlying_type_t<Key>>());
  } else {
    Key key = 0;
    const std::string_view name = Name();
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), key);
    if (error != std::errc() || end != name.data() + name.size()) Refuse("the name isn't a number");
    return key;
  }
}

}  // namespace Base
