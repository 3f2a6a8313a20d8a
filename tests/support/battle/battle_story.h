#pragma once

#include <string>

#include "battle/engine/core/command.h"

namespace Brannick::Core::Battle {

// Describes in short what happens to heroes in a battle, and the battle's course. Heroes are named
// by their colours. Most events on the grid are left out. The effects of an event follow it in
// braces:
//
//   Match 4, Attack Green {Green NormalAttack -128 left 872, Red mana 4}
std::string BattleStory(const CommandList& commands);

}  // namespace Brannick::Core::Battle
