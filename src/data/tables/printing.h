#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Brannick::Tables {

// Describes a received table for the log, with its contents as indented JSON. The text never
// contains the player's token.
std::string PrintTable(std::string_view name, std::span<const std::uint8_t> bytes);

}  // namespace Brannick::Tables
