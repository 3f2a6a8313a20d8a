#include "battle/engine/controllers/game_configs.h"

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"

namespace Brannick::Core::Battle {

GameConfig::GameConfig(const GameConfigParts& parts) : _parts(parts) {
  parts.GridController.Grid().SetGameConfig(this);
  for (IBattleHero* const hero : parts.BattlePlayerHeroes.Heroes())
    hero->AddAdditionalData(*this);
  for (const EnemiesWave* const wave : parts.EnemiesWaves.Waves()) {
    for (IBattleEnemyHero* const enemy : wave->Heroes())
      enemy->AddAdditionalData(*this);
  }
}

}  // namespace Brannick::Core::Battle
