#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The parts of one battle. They find each other through this interface.
class IGameConfig {
 public:
  virtual Battle::CommandsGatherer& CommandsGatherer() const = 0;
  virtual Battle::GridController& GridController() const = 0;
  virtual Battle::BattlePlayerHeroes& BattlePlayerHeroes() const = 0;
  virtual IEnemiesWaves& EnemiesWaves() const = 0;
  virtual GridCommandsProcessorBase& GridCommandsProcessor() const = 0;
  virtual Battle::EnemiesStatusesProcessor& EnemiesStatusesProcessor() const = 0;
  virtual Battle::PlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor() const = 0;
  virtual Battle::EnemiesAbilityProcessor& EnemiesAbilityProcessor() const = 0;
  virtual Battle::EnemiesAttackProcessor& EnemiesAttackProcessor() const = 0;
  virtual MarkedTarget& EnemyMarkedTarget() const = 0;
  virtual Battle::BattleConsumablesInfo& BattleConsumablesInfo() const = 0;
  virtual Battle::AutoBattleManager& AutoBattleManager() const = 0;
  virtual Battle::BattleMovesRecorder& BattleMovesRecorder() const = 0;
  virtual Battle::TriggersManager& TriggersManager() const = 0;
  // Null if the battle has no sudden death.
  virtual const Battle::SuddenDeathData* SuddenDeathData() const = 0;
  // Returns this configuration if the battle has goals, else null.
  virtual const IGameConfigGoals* AsGoals() const { return nullptr; }

 protected:
  ~IGameConfig() = default;
};

// The additional parts of a battle with goals. The same object also implements IGameConfig.
class IGameConfigGoals {
 public:
  virtual std::int64_t LeftMoves() const = 0;
  virtual Battle::Goals& Goals() const = 0;
  virtual void SetLeftMoves(std::int64_t leftMoves) = 0;

 protected:
  ~IGameConfigGoals() = default;
};

}  // namespace Brannick::Core::Battle
