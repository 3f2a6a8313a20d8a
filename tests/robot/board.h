#pragma once

#include <string>
#include <vector>

namespace Brannick {
class ServiceLocator;
}

namespace Robot {

// Returns what the battle screen shows differently from the rules engine, and what is wrong with
// the board itself, such as an item that hangs in the air. Empty while the screen still plays the
// effects of a move.
std::vector<std::string> FindWrongBattle(const Brannick::ServiceLocator& services);

// Returns the slot that the battle highlights as a hint if the player waits for long. Empty if
// there is none.
std::string FindHint();

}  // namespace Robot
