#pragma once

#include <cstdint>
#include <optional>

#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/sudden_death.h"

namespace Brannick::Core::Battle {

class GameConfig : public IGameConfig {
 public:
  // The grid and all heroes get to know the configuration. Without its data there is no sudden
  // death.
  GameConfig(ICommandsGatherer& commandsGatherer, IGridController& gridController,
             IGridCommandsProcessor& gridCommandsProcessor, IBattlePlayerHeroes& battlePlayerHeroes,
             IEnemiesWaves& enemiesWaves, IEnemiesStatusesProcessor& enemiesStatusesProcessor,
             IPlayerHeroesStatusesProcessor& playerHeroesStatusesProcessor,
             IEnemiesAbilityProcessor& enemiesAbilityProcessor,
             IEnemiesAttackProcessor& enemiesAttackProcessor, IMarkedTarget& enemyMarkedTarget,
             IBattleConsumablesInfo& battleConsumablesInfo, IAutoBattleManager& autoBattleManager,
             IBattleMovesRecorder& battleMovesRecorder, ITriggersManager& triggersManager,
             std::optional<Battle::SuddenDeathData> suddenDeathData);
  GameConfig(const GameConfig&) = delete;
  GameConfig& operator=(const GameConfig&) = delete;
  virtual ~GameConfig() = default;

  ICommandsGatherer& CommandsGatherer() const final { return _commandsGatherer; }
  IGridController& GridController() const final { return _gridController; }
  IBattlePlayerHeroes& BattlePlayerHeroes() const final { return _battlePlayerHeroes; }
  IEnemiesWaves& EnemiesWaves() const final { return _enemiesWaves; }
  IGridCommandsProcessor& GridCommandsProcessor() const final { return _gridCommandsProcessor; }
  IEnemiesStatusesProcessor& EnemiesStatusesProcessor() const final {
    return _enemiesStatusesProcessor;
  }
  IPlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor() const final {
    return _playerHeroesStatusesProcessor;
  }
  IEnemiesAbilityProcessor& EnemiesAbilityProcessor() const final {
    return _enemiesAbilityProcessor;
  }
  IEnemiesAttackProcessor& EnemiesAttackProcessor() const final { return _enemiesAttackProcessor; }
  IMarkedTarget& EnemyMarkedTarget() const final { return _enemyMarkedTarget; }
  IBattleConsumablesInfo& BattleConsumablesInfo() const final { return _battleConsumablesInfo; }
  IAutoBattleManager& AutoBattleManager() const final { return _autoBattleManager; }
  IBattleMovesRecorder& BattleMovesRecorder() const final { return _battleMovesRecorder; }
  ITriggersManager& TriggersManager() const final { return _triggersManager; }
  const Battle::SuddenDeathData* SuddenDeathData() const final {
    return _suddenDeathData ? &*_suddenDeathData : nullptr;
  }

 private:
  ICommandsGatherer& _commandsGatherer;
  IGridController& _gridController;
  IGridCommandsProcessor& _gridCommandsProcessor;
  IBattlePlayerHeroes& _battlePlayerHeroes;
  IEnemiesWaves& _enemiesWaves;
  IEnemiesStatusesProcessor& _enemiesStatusesProcessor;
  IPlayerHeroesStatusesProcessor& _playerHeroesStatusesProcessor;
  IEnemiesAbilityProcessor& _enemiesAbilityProcessor;
  IEnemiesAttackProcessor& _enemiesAttackProcessor;
  IMarkedTarget& _enemyMarkedTarget;
  IBattleConsumablesInfo& _battleConsumablesInfo;
  IAutoBattleManager& _autoBattleManager;
  IBattleMovesRecorder& _battleMovesRecorder;
  ITriggersManager& _triggersManager;
  std::optional<Battle::SuddenDeathData> _suddenDeathData;
};

class GameConfigGoals final : public GameConfig, public IGameConfigGoals {
 public:
  GameConfigGoals(ICommandsGatherer& commandsGatherer, IGridController& gridController,
                  IGridCommandsProcessor& gridCommandsProcessor,
                  IBattlePlayerHeroes& battlePlayerHeroes, IEnemiesWaves& enemiesWaves,
                  IEnemiesStatusesProcessor& enemiesStatusesProcessor,
                  IPlayerHeroesStatusesProcessor& playerHeroesStatusesProcessor,
                  IEnemiesAbilityProcessor& enemiesAbilityProcessor,
                  IEnemiesAttackProcessor& enemiesAttackProcessor, IMarkedTarget& enemyMarkedTarget,
                  IBattleConsumablesInfo& battleConsumablesInfo,
                  IAutoBattleManager& autoBattleManager, IBattleMovesRecorder& battleMovesRecorder,
                  ITriggersManager& triggersManager,
                  std::optional<Battle::SuddenDeathData> suddenDeathData, std::int32_t moves,
                  IGoals& goals)
      : GameConfig(commandsGatherer, gridController, gridCommandsProcessor, battlePlayerHeroes,
                   enemiesWaves, enemiesStatusesProcessor, playerHeroesStatusesProcessor,
                   enemiesAbilityProcessor, enemiesAttackProcessor, enemyMarkedTarget,
                   battleConsumablesInfo, autoBattleManager, battleMovesRecorder, triggersManager,
                   suddenDeathData),
        _leftMoves(moves),
        _goals(goals) {}

  const IGameConfigGoals* AsGoals() const override { return this; }
  std::int64_t LeftMoves() const override { return _leftMoves; }
  IGoals& Goals() const override { return _goals; }
  void SetLeftMoves(std::int64_t leftMoves) override { _leftMoves = leftMoves; }

 private:
  std::int64_t _leftMoves;
  IGoals& _goals;
};

}  // namespace Brannick::Core::Battle
