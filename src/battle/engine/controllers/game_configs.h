#pragma once

#include <cstdint>
#include <optional>

#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/sudden_death.h"

namespace Brannick::Core::Battle {

// What one battle is made of. Without its data there is no sudden death.
struct GameConfigParts {
  ICommandsGatherer& CommandsGatherer;
  IGridController& GridController;
  IGridCommandsProcessor& GridCommandsProcessor;
  IBattlePlayerHeroes& BattlePlayerHeroes;
  IEnemiesWaves& EnemiesWaves;
  IEnemiesStatusesProcessor& EnemiesStatusesProcessor;
  IPlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor;
  IEnemiesAbilityProcessor& EnemiesAbilityProcessor;
  IEnemiesAttackProcessor& EnemiesAttackProcessor;
  IMarkedTarget& EnemyMarkedTarget;
  IBattleConsumablesInfo& BattleConsumablesInfo;
  IAutoBattleManager& AutoBattleManager;
  IBattleMovesRecorder& BattleMovesRecorder;
  ITriggersManager& TriggersManager;
  std::optional<Battle::SuddenDeathData> SuddenDeathData = {};
};

class GameConfig : public IGameConfig {
 public:
  // The grid and all heroes get to know the configuration.
  explicit GameConfig(const GameConfigParts& parts);
  GameConfig(const GameConfig&) = delete;
  GameConfig& operator=(const GameConfig&) = delete;
  virtual ~GameConfig() = default;

  ICommandsGatherer& CommandsGatherer() const final { return _parts.CommandsGatherer; }
  IGridController& GridController() const final { return _parts.GridController; }
  IBattlePlayerHeroes& BattlePlayerHeroes() const final { return _parts.BattlePlayerHeroes; }
  IEnemiesWaves& EnemiesWaves() const final { return _parts.EnemiesWaves; }
  IGridCommandsProcessor& GridCommandsProcessor() const final {
    return _parts.GridCommandsProcessor;
  }
  IEnemiesStatusesProcessor& EnemiesStatusesProcessor() const final {
    return _parts.EnemiesStatusesProcessor;
  }
  IPlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor() const final {
    return _parts.PlayerHeroesStatusesProcessor;
  }
  IEnemiesAbilityProcessor& EnemiesAbilityProcessor() const final {
    return _parts.EnemiesAbilityProcessor;
  }
  IEnemiesAttackProcessor& EnemiesAttackProcessor() const final {
    return _parts.EnemiesAttackProcessor;
  }
  IMarkedTarget& EnemyMarkedTarget() const final { return _parts.EnemyMarkedTarget; }
  IBattleConsumablesInfo& BattleConsumablesInfo() const final {
    return _parts.BattleConsumablesInfo;
  }
  IAutoBattleManager& AutoBattleManager() const final { return _parts.AutoBattleManager; }
  IBattleMovesRecorder& BattleMovesRecorder() const final { return _parts.BattleMovesRecorder; }
  ITriggersManager& TriggersManager() const final { return _parts.TriggersManager; }
  const Battle::SuddenDeathData* SuddenDeathData() const final {
    return _parts.SuddenDeathData ? &*_parts.SuddenDeathData : nullptr;
  }

 private:
  GameConfigParts _parts;
};

class GameConfigGoals final : public GameConfig, public IGameConfigGoals {
 public:
  GameConfigGoals(const GameConfigParts& parts, std::int64_t moves, IGoals& goals)
      : GameConfig(parts), _leftMoves(moves), _goals(goals) {}

  const IGameConfigGoals* AsGoals() const override { return this; }
  std::int64_t LeftMoves() const override { return _leftMoves; }
  IGoals& Goals() const override { return _goals; }
  void SetLeftMoves(std::int64_t leftMoves) override { _leftMoves = leftMoves; }

 private:
  std::int64_t _leftMoves;
  IGoals& _goals;
};

}  // namespace Brannick::Core::Battle
