#pragma once

#include <string>
#include <vector>

namespace Brannick {
class ServiceLocator;
}

namespace Robot {

// Returns the differences between the battle on the screen and the state of the rules engine, and
// the faults of the board. Empty while the screen still plays the effects of a move.
std::vector<std::string> FindWrongBattle(const Brannick::ServiceLocator& services);

// Returns the slot that the battle highlights as a hint if the player waits for long. Empty if
// there is none.
std::string FindHint();

}  // namespace Robot
