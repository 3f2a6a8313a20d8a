#pragma once

#include <string>

namespace Brannick {
class ServiceLocator;
}

namespace Client {

// All that the game's model tells of the player who is logged in.
std::string ReportPlayer(Brannick::ServiceLocator& services);

}  // namespace Client
