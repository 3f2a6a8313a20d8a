#pragma once

#include <cstdint>
#include <optional>

#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/sudden_death.h"

namespace Brannick::Core::Battle {

// The parts of one battle. If SuddenDeathData is empty, there is no sudden death.
struct GameConfigParts {
  Battle::CommandsGatherer& CommandsGatherer;
  Battle::GridController& GridController;
  GridCommandsProcessorBase& GridCommandsProcessor;
  Battle::BattlePlayerHeroes& BattlePlayerHeroes;
  IEnemiesWaves& EnemiesWaves;
  Battle::EnemiesStatusesProcessor& EnemiesStatusesProcessor;
  Battle::PlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor;
  Battle::EnemiesAbilityProcessor& EnemiesAbilityProcessor;
  Battle::EnemiesAttackProcessor& EnemiesAttackProcessor;
  MarkedTarget& EnemyMarkedTarget;
  Battle::BattleConsumablesInfo& BattleConsumablesInfo;
  Battle::AutoBattleManager& AutoBattleManager;
  Battle::BattleMovesRecorder& BattleMovesRecorder;
  Battle::TriggersManager& TriggersManager;
  std::optional<Battle::SuddenDeathData> SuddenDeathData = {};
};

class GameConfig : public IGameConfig {
 public:
  // Also gives the grid and all heroes access to this configuration.
  explicit GameConfig(const GameConfigParts& parts);
  GameConfig(const GameConfig&) = delete;
  GameConfig& operator=(const GameConfig&) = delete;
  virtual ~GameConfig() = default;

  Battle::CommandsGatherer& CommandsGatherer() const final { return _parts.CommandsGatherer; }
  Battle::GridController& GridController() const final { return _parts.GridController; }
  Battle::BattlePlayerHeroes& BattlePlayerHeroes() const final { return _parts.BattlePlayerHeroes; }
  IEnemiesWaves& EnemiesWaves() const final { return _parts.EnemiesWaves; }
  GridCommandsProcessorBase& GridCommandsProcessor() const final {
    return _parts.GridCommandsProcessor;
  }
  Battle::EnemiesStatusesProcessor& EnemiesStatusesProcessor() const final {
    return _parts.EnemiesStatusesProcessor;
  }
  Battle::PlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor() const final {
    return _parts.PlayerHeroesStatusesProcessor;
  }
  Battle::EnemiesAbilityProcessor& EnemiesAbilityProcessor() const final {
    return _parts.EnemiesAbilityProcessor;
  }
  Battle::EnemiesAttackProcessor& EnemiesAttackProcessor() const final {
    return _parts.EnemiesAttackProcessor;
  }
  MarkedTarget& EnemyMarkedTarget() const final { return _parts.EnemyMarkedTarget; }
  Battle::BattleConsumablesInfo& BattleConsumablesInfo() const final {
    return _parts.BattleConsumablesInfo;
  }
  Battle::AutoBattleManager& AutoBattleManager() const final { return _parts.AutoBattleManager; }
  Battle::BattleMovesRecorder& BattleMovesRecorder() const final {
    return _parts.BattleMovesRecorder;
  }
  Battle::TriggersManager& TriggersManager() const final { return _parts.TriggersManager; }
  const Battle::SuddenDeathData* SuddenDeathData() const final {
    return _parts.SuddenDeathData ? &*_parts.SuddenDeathData : nullptr;
  }

 private:
  GameConfigParts _parts;
};

class GameConfigGoals final : public GameConfig, public IGameConfigGoals {
 public:
  GameConfigGoals(const GameConfigParts& parts, std::int64_t moves, Battle::Goals& goals)
      : GameConfig(parts), _leftMoves(moves), _goals(goals) {}

  const IGameConfigGoals* AsGoals() const override { return this; }
  std::int64_t LeftMoves() const override { return _leftMoves; }
  Battle::Goals& Goals() const override { return _goals; }
  void SetLeftMoves(std::int64_t leftMoves) override { _leftMoves = leftMoves; }

 private:
  std::int64_t _leftMoves;
  Battle::Goals& _goals;
};

}  // namespace Brannick::Core::Battle
