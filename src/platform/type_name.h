#pragma once

#include <string_view>

namespace Platform {

// The full name of a type, such as "Brannick::UI::HeroCard". It need only be declared.
template <class T>
constexpr std::string_view TypeName() {
  const std::string_view text = __PRETTY_FUNCTION__;
  const size_t begin = text.find("T = ") + 4;
  return text.substr(begin, text.find_first_of(";]", begin) - begin);
}

}  // namespace Platform
