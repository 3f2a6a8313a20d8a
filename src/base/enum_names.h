#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// Converts enumerators to names and back. An enumeration lists its names once, in a function beside
// it:
//
//   enum class Side { None, Left, Right };
//   constexpr auto EnumNames(Side) {
//     using enum Side;
//     return std::to_array<Base::EnumEntry>({{None, "NULL"}, {Left, "Left"}, {Right, "Right"}});
//   }
namespace Base {

template <typename T>
concept Enumeration = std::is_enum_v<T>;

struct EnumEntry {
  template <Enumeration Enum>
  constexpr EnumEntry(Enum value, std::string_view name)
      : number(static_cast<std::int64_t>(value)), name(name) {}

  std::int64_t number;
  std::string_view name;
};

template <typename Enum>
concept NamedEnum = Enumeration<Enum> && requires {
  {std::span<const EnumEntry>(EnumNames(Enum{}))};
};

// All enumerators in the order of their list.
template <NamedEnum Enum>
inline constexpr auto kEnumEntries = EnumNames(Enum{});

namespace Detail {

std::string_view FindEnumName(std::span<const EnumEntry> entries, std::int64_t number);
std::string EnumText(std::span<const EnumEntry> entries, std::int64_t number);
std::optional<std::int64_t> ParseEnum(std::span<const EnumEntry> entries, std::string_view text);

}  // namespace Detail

// Returns the enumerator's name, or an empty string if the number has none.
template <NamedEnum Enum>
std::string_view EnumName(Enum value) {
  return Detail::FindEnumName(kEnumEntries<Enum>, static_cast<std::int64_t>(value));
}

// Returns the enumerator's name, or its number if it has none.
template <NamedEnum Enum>
std::string EnumText(Enum value) {
  return Detail::EnumText(kEnumEntries<Enum>, static_cast<std::int64_t>(value));
}

// Reads a name in its exact case, or any decimal number that the enumeration can hold.
template <NamedEnum Enum>
std::optional<Enum> ParseEnum(std::string_view text) {
  const std::optional<std::int64_t> number = Detail::ParseEnum(kEnumEntries<Enum>, text);
  if (!number || static_cast<std::int64_t>(static_cast<Enum>(*number)) != *number) {
    return std::nullopt;
  }
  return static_cast<Enum>(*number);
}

// The enumerator with this number, if the enumeration lists one.
template <NamedEnum Enum, std::integral Number>
std::optional<Enum> EnumFromNumber(Number number) {
  for (const EnumEntry& entry : kEnumEntries<Enum>) {
    if (std::cmp_equal(entry.number, number)) return static_cast<Enum>(entry.number);
  }
  return std::nullopt;
}

}  // namespace Base
