#include "data/tables/row.h"

namespace Brannick::Tables {

std::string TextAt(const Buffer& buffer, std::uint32_t position) {
  const auto length = Load<std::uint32_t>(buffer.At(position));
  const auto* text = buffer.At(position) + sizeof(length);
  return {reinterpret_cast<const char*>(text), length};
}

std::optional<std::string> Row::ReadText(std::uint16_t slot) const {
  const std::uint32_t target = Target(slot);
  if (target == 0) return std::nullopt;
  return TextAt(_buffer, target);
}

}  // namespace Brannick::Tables
