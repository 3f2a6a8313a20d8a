#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <cstddef>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

// Lists the fields of a record once, for all code that works on any record: JSON, texts,
// comparisons.
//
//   struct Reward {
//     int Amount = 0;
//     std::string Kind;
//     RECORD(Amount, Kind);
//   };
//   reward.Fields();                                      // a tuple of references
//   Base::kFieldNames<Reward>;                            // {"Amount", "Kind"}
//   Base::ForEachField(reward, [](std::string_view name, auto& field) { ... });
//
// The list may contain inherited fields. A class without a list of its own uses its parent's.
#define RECORD(...)                               \
  auto Fields() {                                 \
    return std::tie(__VA_ARGS__);                 \
  }                                               \
  auto Fields() const {                           \
    return std::tie(__VA_ARGS__);                 \
  }                                               \
  static constexpr std::string_view FieldList() { \
    return #__VA_ARGS__;                          \
  }

namespace Base {

template <typename T>
concept HasFields = requires(T& record) {
  record.Fields();
  { std::remove_cvref_t<T>::FieldList() } -> std::same_as<std::string_view>;
};

template <HasFields T>
inline constexpr std::size_t kFieldCount =
    std::tuple_size_v<decltype(std::declval<const T&>().Fields())>;

namespace Detail {

template <typename T>
consteval std::array<std::string_view, kFieldCount<T>> FieldNamesOf() {
  std::array<std::string_view, kFieldCount<T>> names;
  std::string_view rest = T::FieldList();
  for (std::string_view& name : names) {
    name = rest.substr(0, rest.find(','));
    rest.remove_prefix(std::min(rest.size(), name.size() + 2));  // 2 for the comma and one space
    name = name.substr(0, name.find(' '));
  }
  return names;
}

}  // namespace Detail

template <HasFields T>
inline constexpr auto kFieldNames = Detail::FieldNamesOf<T>();

// Calls the function with the name and a reference of each field, in the order of the list.
template <typename Record, typename Function>
requires HasFields<Record>
constexpr void ForEachField(Record& record, Function&& function) {
  std::apply(
      [&](auto&... fields) {
        std::size_t index = 0;
        (function(kFieldNames<std::remove_const_t<Record>>[index++], fields), ...);
      },
      record.Fields());
}

}  // namespace Base
