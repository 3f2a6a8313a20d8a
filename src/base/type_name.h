#pragma once

#include <cstddef>
#include <string_view>

// The compiler shortens the names of types that are in the same namespace as this function, so the
// function has a namespace of its own.
namespace TypeNames {

template <class T>
constexpr std::string_view Read() {
  const std::string_view text = __PRETTY_FUNCTION__;
  const std::size_t begin = text.find("T = ") + 4;
  return text.substr(begin, text.find_first_of(";]", begin) - begin);
}

}  // namespace TypeNames

namespace Base {

// The full name of a type, such as "Brannick::UI::HeroCard". The type may be incomplete.
template <class T>
constexpr std::string_view TypeName() {
  return TypeNames::Read<T>();
}

// The last part of the type's name, such as "HeroCard".
template <class T>
constexpr std::string_view ShortTypeName() {
  const std::string_view name = TypeName<T>();
  const std::size_t colon = name.rfind(':', name.find('<'));
  return colon == name.npos ? name : name.substr(colon + 1);
}

}  // namespace Base
