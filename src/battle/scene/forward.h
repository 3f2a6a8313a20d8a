#pragma once

#include "battle/engine/core/forward.h"

namespace Brannick::BattleScene {

// The rules, whose records the scene plays back.
namespace Battle = Core::Battle;

class VanticCommandsManager;
using IVanticCommandsManager = VanticCommandsManager;
class VanticCommandsProcessor;
using IVanticCommandsProcessor = VanticCommandsProcessor;
class VanticGameController;
using IVanticGameController = VanticGameController;
class VanticGrid;
using IVanticGrid = VanticGrid;
class VanticGridProjectiles;
class VanticItemBase;
using IVanticItem = VanticItemBase;
class VanticBattleHero;
using IVanticBattleHero = VanticBattleHero;
class VanticEnemyHero;
using IVanticBattleEnemyHero = VanticEnemyHero;
class VanticPlayerHeroes;
using IVanticPlayerHeroes = VanticPlayerHeroes;
class VanticEnemiesHeroes;
using IVanticEnemiesHeroes = VanticEnemiesHeroes;

}  // namespace Brannick::BattleScene
