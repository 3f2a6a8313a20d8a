#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "base/enum_names.h"

namespace Brannick::Core::Battle {

// The game's tables number the colours differently.
enum class ElementColor : std::int32_t { Red = 0, Green = 1, Yellow = 2, Blue = 3, Purple = 4 };

constexpr auto EnumNames(ElementColor) {
  using enum ElementColor;
  return std::to_array<Base::EnumEntry>(
      {{Red, "Red"}, {Green, "Green"}, {Yellow, "Yellow"}, {Blue, "Blue"}, {Purple, "Purple"}});
}

namespace ElementColorExtensions {

inline constexpr std::array AllColors = {ElementColor::Red, ElementColor::Green,
                                         ElementColor::Yellow, ElementColor::Blue,
                                         ElementColor::Purple};

// Returns the letter of a colour for the texts of GetItemStateAsString.
std::string_view ColorToStringId(ElementColor color);

}  // namespace ElementColorExtensions

}  // namespace Brannick::Core::Battle
