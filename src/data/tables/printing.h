#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Brannick::Tables {

// What the log says of a received table, with its contents as indented JSON. The player's token is
// never in it.
std::string PrintTable(std::string_view name, std::span<const std::uint8_t> bytes);

}  // namespace Brannick::Tables
