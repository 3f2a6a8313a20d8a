#pragma once

#include "battle/engine/core/forward.h"

namespace Brannick::Setup {

// The rules of a battle, which know nothing of the game's tables.
namespace Battle = Core::Battle;

class BattleDataDefault;
using IBattleData = BattleDataDefault;
struct VanticBattleGameConfig;

}  // namespace Brannick::Setup
