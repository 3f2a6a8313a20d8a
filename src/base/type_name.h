#pragma once

#include <cstddef>
#include <string_view>

// The compiler leaves out what a type shares with the namespace of this function, hence its own.
namespace TypeNames {

template <class T>
constexpr std::string_view Read() {
  const std::string_view text = __PRETTY_FUNCTION__;
  const std::size_t begin = text.find("T = ") + 4;
  return text.substr(begin, text.find_first_of(";]", begin) - begin);
}

}  // namespace TypeNames

namespace Base {

// The full name of a type, such as "Brannick::UI::HeroCard". It need only be declared.
template <class T>
constexpr std::string_view TypeName() {
  return TypeNames::Read<T>();
}

// The name alone: "HeroCard".
template <class T>
constexpr std::string_view ShortTypeName() {
  const std::string_view name = TypeName<T>();
  const std::size_t colon = name.rfind(':', name.find('<'));
  return colon == name.npos ? name : name.substr(colon + 1);
}

}  // namespace Base
