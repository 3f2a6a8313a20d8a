/*
 * Turns a colour into its one-letter id, and throws std::out_of_range for enum values that have no
 * entry.
 */
#include <stdexcept>

#include "battle/engine/core/direction.h"
#include "battle/engine/core/element_color.h"

namespace Brannick::Core::Battle {

void DirectionExtensions::ThrowUnknown(Direction direction) {
  throw std::out_of_range("unknown enum value: " + Base::EnumText(direction));
}

std::string_view ElementColorExtensions::ColorToStringId(ElementColor color) {
  static constexpr std::array<std::string_view, 5> letters = {"R", "G", "Y", "B", "P"};
  // A negative value becomes a huge unsigned number here, so one comparison catches both ends.
  const auto index = static_cast<std::uint32_t>(color);
  if (index >= letters.size()) throw std::out_of_range("UNKNOWN COLOR: " + Base::EnumText(color));
  return letters[index];
}

}  // namespace Brannick::Core::Battle
