#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Brannick::Tables {

// A received table as indented JSON, for the log. The player's token is never in it. Empty when no
// table has that name or its bytes are not sound.
std::string PrintTable(std::string_view name, std::span<const std::uint8_t> bytes);

}  // namespace Brannick::Tables
