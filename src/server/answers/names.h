#pragma once

#include <optional>
#include <string>

#include "server/world.h"

namespace Brannick::Server {

// Returns the name that the player has chosen, without spaces at its ends.
std::string NameIn(const Request& request);
// Returns why the player with this token can't have the name, or nothing if he can.
std::optional<Refusal> FindNameFault(World& world, const std::string& name,
                                     const std::string& token);

}  // namespace Brannick::Server
