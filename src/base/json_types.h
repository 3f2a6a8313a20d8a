#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <ranges>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "base/record.h"

// How C++ types are represented in JSON, for both reading and writing:
//
//   bool, numbers, Decimal     a boolean or a number
//   enumerations               the number, or the name if the format asks for it
//   std::string                a string
//   bytes                      a Base64 string
//   optional, smart pointers   the value, or null
//   lists and sets             an array
//   maps                       an object; keys that are numbers or enumerators become strings
//   std::pair                  an object with "Item1" and "Item2"
//   std::tuple                 an array
//   records                    an object with a member for each field in the RECORD list
//   std::variant of records    the same, with the record's class as "$type"
//
// To get a record's values as an array without names, use the tuple `record.Fields()`. If the JSON
// names differ from the names of the fields, the record lists them:
//
//   static constexpr auto JsonNames() { return std::to_array<std::string_view>({"id", "name"}); }
//
// Any other type needs two functions in its namespace: WriteJson(Base::JsonWriter&, const T&) and
// ReadJson(const Base::JsonValue&, T&).
namespace Base {

// Says what is wrong with a JSON text, and where. It never quotes a value, which may be secret.
class JsonError : public std::runtime_error {
 public:
  JsonError(std::string path, std::string_view reason)
      : std::runtime_error((path.empty() ? "JSON: " : "JSON at " + path + ": ") +
                           std::string(reason)),
        _path(std::move(path)) {}

  // For example "Heroes[2].Level". Empty if the error concerns the whole text.
  const std::string& Path() const { return _path; }

 private:
  std::string _path;
};

// Reading and writing fail if arrays and objects are nested deeper.
inline constexpr int kMaxJsonDepth = 64;

inline constexpr std::string_view kJsonTypeName = "$type";

namespace Detail {

template <typename T>
concept JsonBytes =
    std::ranges::contiguous_range<T> && std::same_as<std::ranges::range_value_t<T>, std::uint8_t>;

template <typename T>
concept JsonMap = std::ranges::range<T> && requires {
  typename T::key_type;
  typename T::mapped_type;
};

template <typename T>
concept JsonNullable = requires(const T& value) {
  *value;
  static_cast<bool>(value);
}
&&!std::is_pointer_v<T>;

template <typename T, template <typename...> typename Template>
inline constexpr bool kIsA = false;
template <template <typename...> typename Template, typename... Arguments>
inline constexpr bool kIsA<Template<Arguments...>, Template> = true;

template <HasFields T>
constexpr auto JsonNamesOf() {
  if constexpr (requires { T::JsonNames(); }) {
    static_assert(std::tuple_size_v<decltype(T::JsonNames())> == kFieldCount<T>,
                  "one name for each field");
    return T::JsonNames();
  } else {
    return kFieldNames<T>;
  }
}

template <HasFields T>
inline constexpr auto kJsonNames = JsonNamesOf<T>();

}  // namespace Detail

}  // namespace Base
