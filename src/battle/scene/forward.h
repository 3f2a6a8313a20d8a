#pragma once

#include "battle/engine/core/forward.h"

namespace Brannick::BattleScene {

// The rules engine. It computes the battle and describes each step in a record, which the scene
// plays back.
namespace Battle = Core::Battle;

class VanticCommandsManager;
class VanticCommandsProcessor;
class VanticGameController;
class VanticGrid;
class VanticGridProjectiles;
class VanticItemBase;
class VanticBattleHero;
class VanticEnemyHero;
class VanticPlayerHeroes;
class VanticEnemiesHeroes;

// Other names of these classes. Our code doesn't use them.
using IVanticBattleEnemyHero = VanticEnemyHero;
using IVanticBattleHero = VanticBattleHero;
using IVanticCommandsManager = VanticCommandsManager;
using IVanticCommandsProcessor = VanticCommandsProcessor;
using IVanticEnemiesHeroes = VanticEnemiesHeroes;
using IVanticGameController = VanticGameController;
using IVanticGrid = VanticGrid;
using IVanticItem = VanticItemBase;
using IVanticPlayerHeroes = VanticPlayerHeroes;

}  // namespace Brannick::BattleScene
