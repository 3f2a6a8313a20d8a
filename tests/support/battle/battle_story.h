#pragma once

#include <string>

#include "battle/engine/core/command.h"

namespace Brannick::Core::Battle {

// Describes in short what a battle's records say about heroes and the course of the battle. Chained
// records are in braces: "Match 4, Attack Green {Green NormalAttack -128 left 872, Red mana 4}".
// Heroes are named by their colours. Most records of the grid are left out.
std::string BattleStory(const CommandList& commands);

}  // namespace Brannick::Core::Battle
