#pragma once

#include <string>

#include "server/world.h"

namespace Brannick::Server {

// Why the player with that token can't be called so; empty when it is possible.
std::string FaultOfName(World& world, const std::string& name, const std::string& token);

}  // namespace Brannick::Server
