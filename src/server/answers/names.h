#pragma once

#include <optional>
#include <string>

#include "server/world.h"

namespace Brannick::Server {

// Why the player with that token can't be called so; nothing when it is possible.
std::optional<Refusal> FaultOfName(World& world, const std::string& name, const std::string& token);

}  // namespace Brannick::Server
