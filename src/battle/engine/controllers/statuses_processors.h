#pragma once

#include "battle/engine/core/forward.h"

// At the beginning and end of a turn, these classes let the statuses of all living heroes act.
// Heroes that die while this happens aren't skipped.
namespace Brannick::Core::Battle {

class EnemiesStatusesProcessor final {
 public:
  explicit EnemiesStatusesProcessor(IEnemiesWaves& enemiesWaves) : _enemiesWaves(enemiesWaves) {}

  void ProcessEnemiesStatuesOnTurnBegin();
  void ProcessEnemiesStatuesOnTurnEnd();

 private:
  IEnemiesWaves& _enemiesWaves;
};

class PlayerHeroesStatusesProcessor final {
 public:
  explicit PlayerHeroesStatusesProcessor(BattlePlayerHeroes& playerHeroes)
      : _playerHeroes(playerHeroes) {}

  void ProcessPlayerHeroesStatusesOnTurnBegin();
  void ProcessPlayerHeroesStatusesOnTurnEnd();

 private:
  BattlePlayerHeroes& _playerHeroes;
};

}  // namespace Brannick::Core::Battle
