/*
 * Copies texts out of a table's buffer, where a field's offset leads to a 32-bit length, followed
 * by that many bytes.
 */
#include "data/tables/row.h"

namespace Brannick::Tables {

std::string TextAt(const std::uint8_t* data) {
  const auto length = Load<std::uint32_t>(data);
  return {reinterpret_cast<const char*>(data + sizeof(length)), length};
}

std::optional<std::string> Row::ReadText(std::uint16_t slot) const {
  const std::uint16_t field = Field(slot);
  if (field == 0) return std::nullopt;
  return TextAt(_table.Data() + Target(_table, field));
}

}  // namespace Brannick::Tables
