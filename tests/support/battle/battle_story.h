#pragma once

#include <string>

#include "battle/engine/core/command.h"

namespace Brannick::Core::Battle {

// What the records tell about heroes and the course of the battle, in short and with what hangs on
// a record in braces: "Match 4, Attack Green {Green NormalAttack -128 left 872, Red mana 4}".
// Heroes go by their colours; the grid's own records are left out.
std::string BattleStory(const CommandList& commands);

}  // namespace Brannick::Core::Battle
