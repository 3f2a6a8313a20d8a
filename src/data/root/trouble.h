#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

#include "app/contract/forward.h"

namespace Brannick::Data {

// Why the game can't go on, as far as a player cares.
enum class Trouble : uint8_t { NoConnection, Server, DamagedData, Game };

Trouble TroubleOf(const std::exception_ptr& error);

// What the player reads: one sentence. The details go to the log, and below the sentence only with
// developer tools.
std::string Explain(const ServiceLocator& services, Trouble trouble, std::string_view details);

}  // namespace Brannick::Data
