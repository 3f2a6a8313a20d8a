#pragma once

#include <string>

#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

// Describes what is wrong with a board after a move has ended. Empty if nothing is wrong.
std::string FindFault(const BattleGrid& grid, Direction gravity);

}  // namespace Brannick::Core::Battle
