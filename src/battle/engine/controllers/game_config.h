#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The services of one battle. Every part that needs another one reaches it through here.
class IGameConfig {
 public:
  virtual ICommandsGatherer& CommandsGatherer() const = 0;
  virtual IGridController& GridController() const = 0;
  virtual IBattlePlayerHeroes& BattlePlayerHeroes() const = 0;
  virtual IEnemiesWaves& EnemiesWaves() const = 0;
  virtual IGridCommandsProcessor& GridCommandsProcessor() const = 0;
  virtual IEnemiesStatusesProcessor& EnemiesStatusesProcessor() const = 0;
  virtual IPlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor() const = 0;
  virtual IEnemiesAbilityProcessor& EnemiesAbilityProcessor() const = 0;
  virtual IEnemiesAttackProcessor& EnemiesAttackProcessor() const = 0;
  virtual IMarkedTarget& EnemyMarkedTarget() const = 0;
  virtual IBattleConsumablesInfo& BattleConsumablesInfo() const = 0;
  virtual IAutoBattleManager& AutoBattleManager() const = 0;
  virtual IBattleMovesRecorder& BattleMovesRecorder() const = 0;
  virtual ITriggersManager& TriggersManager() const = 0;
  // None when the battle has no sudden death.
  virtual const Battle::SuddenDeathData* SuddenDeathData() const = 0;
  // The same configuration, when it is that of a goal battle.
  virtual const IGameConfigGoals* AsGoals() const { return nullptr; }

 protected:
  ~IGameConfig() = default;
};

// What a goal battle has besides. It is a part of the configuration object.
class IGameConfigGoals {
 public:
  virtual std::int64_t LeftMoves() const = 0;
  virtual IGoals& Goals() const = 0;
  virtual void SetLeftMoves(std::int64_t leftMoves) = 0;

 protected:
  ~IGameConfigGoals() = default;
};

}  // namespace Brannick::Core::Battle
