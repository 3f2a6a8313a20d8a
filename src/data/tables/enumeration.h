#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Brannick::Tables {

// The choices of the tables, each of which lists its values with their names.
template <class T>
concept Enumeration = requires(T value) {
  Enumerators(value);
};

// A value that the client doesn't know yet is named by its number.
template <Enumeration T>
std::string NameOf(T value) {
  for (const auto& [known, name] : Enumerators(value)) {
    if (known == value) return std::string(name);
  }
  return std::to_string(static_cast<std::underlying_type_t<T>>(value));
}

template <Enumeration T>
std::optional<T> ValueOf(std::string_view name) {
  for (const auto& [value, known] : Enumerators(T{})) {
    if (known == name) return value;
  }
  return std::nullopt;
}

}  // namespace Brannick::Tables
