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

// How types of C++ look as JSON, for reading and writing alike:
//
//   bool, numbers, Decimal     themselves
//   enumerations               their number, or their name when the format asks for it
//   std::string                a text
//   bytes                      a text in Base64
//   optional, smart pointers   the value, or null
//   lists and sets             an array
//   maps                       an object; numbers and enumerators as keys become texts
//   std::pair                  an object with "Item1" and "Item2"
//   std::tuple                 an array
//   records                    an object, a member for each field of the record's RECORD list
//   std::variant of records    the same with the record's class as "$type"
//
// `record.Fields()` is a tuple, so it gives a record's values without their names. Where the
// members are called otherwise than the fields, the record says so:
//
//   static constexpr auto JsonNames() { return std::to_array<std::string_view>({"id", "name"}); }
//
// Any other type has two functions beside it: WriteJson(Base::JsonWriter&, const T&) and
// ReadJson(const Base::JsonValue&, T&).
namespace Base {

// What is wrong with a JSON text, and where. Neither ever quotes a value: it may be a secret.
class JsonError : public std::runtime_error {
 public:
  JsonError(std::string path, std::string_view reason)
      : std::runtime_error((path.empty() ? "JSON: " : "JSON at " + path + ": ") +
                           std::string(reason)),
        _path(std::move(path)) {}

  // Such as "Heroes[2].Level"; empty for the whole text.
  const std::string& Path() const { return _path; }

 private:
  std::string _path;
};

// Arrays and objects inside each other.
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
