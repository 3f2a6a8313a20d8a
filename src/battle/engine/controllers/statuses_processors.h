#pragma once

#include "battle/engine/controllers/turn_processors.h"

// Each hero that lives when a turn begins or ends lets its statuses act, also if it dies meanwhile.
namespace Brannick::Core::Battle {

class EnemiesStatusesProcessor final : public IEnemiesStatusesProcessor {
 public:
  explicit EnemiesStatusesProcessor(IEnemiesWaves& enemiesWaves) : _enemiesWaves(enemiesWaves) {}

  void ProcessEnemiesStatuesOnTurnBegin() override;
  void ProcessEnemiesStatuesOnTurnEnd() override;

 private:
  IEnemiesWaves& _enemiesWaves;
};

class PlayerHeroesStatusesProcessor final : public IPlayerHeroesStatusesProcessor {
 public:
  explicit PlayerHeroesStatusesProcessor(IBattlePlayerHeroes& playerHeroes)
      : _playerHeroes(playerHeroes) {}

  void ProcessPlayerHeroesStatusesOnTurnBegin() override;
  void ProcessPlayerHeroesStatusesOnTurnEnd() override;

 private:
  IBattlePlayerHeroes& _playerHeroes;
};

}  // namespace Brannick::Core::Battle
