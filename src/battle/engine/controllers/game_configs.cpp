#include "battle/engine/controllers/game_configs.h"

#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_interfaces.h"

namespace Brannick::Core::Battle {

GameConfig::GameConfig(ICommandsGatherer& commandsGatherer, IGridController& gridController,
                       IGridCommandsProcessor& gridCommandsProcessor,
                       IBattlePlayerHeroes& battlePlayerHeroes, IEnemiesWaves& enemiesWaves,
                       IEnemiesStatusesProcessor& enemiesStatusesProcessor,
                       IPlayerHeroesStatusesProcessor& playerHeroesStatusesProcessor,
                       IEnemiesAbilityProcessor& enemiesAbilityProcessor,
                       IEnemiesAttackProcessor& enemiesAttackProcessor,
                       IMarkedTarget& enemyMarkedTarget,
                       IBattleConsumablesInfo& battleConsumablesInfo,
                       IAutoBattleManager& autoBattleManager,
                       IBattleMovesRecorder& battleMovesRecorder, ITriggersManager& triggersManager,
                       std::optional<Battle::SuddenDeathData> suddenDeathData)
    : _commandsGatherer(commandsGatherer),
      _gridController(gridController),
      _gridCommandsProcessor(gridCommandsProcessor),
      _battlePlayerHeroes(battlePlayerHeroes),
      _enemiesWaves(enemiesWaves),
      _enemiesStatusesProcessor(enemiesStatusesProcessor),
      _playerHeroesStatusesProcessor(playerHeroesStatusesProcessor),
      _enemiesAbilityProcessor(enemiesAbilityProcessor),
      _enemiesAttackProcessor(enemiesAttackProcessor),
      _enemyMarkedTarget(enemyMarkedTarget),
      _battleConsumablesInfo(battleConsumablesInfo),
      _autoBattleManager(autoBattleManager),
      _battleMovesRecorder(battleMovesRecorder),
      _triggersManager(triggersManager),
      _suddenDeathData(suddenDeathData) {
  gridController.Grid().SetGameConfig(this);
  for (IBattleHero* const hero : battlePlayerHeroes.Heroes())
    hero->AddAdditionalData(*this);
  for (const IEnemiesWave* const wave : enemiesWaves.Waves()) {
    for (IBattleEnemyHero* const enemy : wave->Heroes())
      enemy->AddAdditionalData(*this);
  }
}

}  // namespace Brannick::Core::Battle
