#pragma once

#include <string>

namespace Brannick {
class ServiceLocator;
}

namespace Client {

// Returns all that the game's model knows about the current player, as text.
std::string ReportPlayer(Brannick::ServiceLocator& services);

}  // namespace Client
