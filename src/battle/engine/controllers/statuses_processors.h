#pragma once

#include "battle/engine/core/forward.h"

// Each hero that lives when a turn begins or ends lets its statuses act, also if it dies meanwhile.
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
