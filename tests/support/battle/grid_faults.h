#pragma once

#include <string>

#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

// What is wrong with a board that rests after a move; nothing when it is whole.
std::string FindFault(const BattleGrid& grid, Direction gravity);

}  // namespace Brannick::Core::Battle
