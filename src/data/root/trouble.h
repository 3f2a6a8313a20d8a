#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

#include "app/contract/forward.h"

namespace Brannick::Data {

// Why the game can't continue, as far as it matters to the player.
enum class Trouble : uint8_t { NoConnection, Server, DamagedData, Game };

Trouble TroubleOf(const std::exception_ptr& error);

// Returns the message for the player, which is one sentence. The details are logged, and only added
// to the message if developer tools are enabled.
std::string Explain(const ServiceLocator& services, Trouble trouble, std::string_view details);

}  // namespace Brannick::Data
