#pragma once

#include <optional>
#include <string>

#include "server/world.h"

namespace Brannick::Server {

// The one that the player wants, without blanks at its ends.
std::string NameIn(const Request& request);
// Why the player with that token can't be called so; nothing when it is possible.
std::optional<Refusal> FaultOfName(World& world, const std::string& name, const std::string& token);

}  // namespace Brannick::Server
