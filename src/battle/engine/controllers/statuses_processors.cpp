#include "battle/engine/controllers/statuses_processors.h"

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"

namespace Brannick::Core::Battle {

void EnemiesStatusesProcessor::ProcessEnemiesStatuesOnTurnBegin() {
  for (IBattleEnemyHero* const hero : _enemiesWaves.CurrentWave().GetAliveHeroes())
    hero->StatusesManager().OnTurnBegin();
}

void EnemiesStatusesProcessor::ProcessEnemiesStatuesOnTurnEnd() {
  for (IBattleEnemyHero* const hero : _enemiesWaves.CurrentWave().GetAliveHeroes())
    hero->StatusesManager().OnTurnEnd();
}

void PlayerHeroesStatusesProcessor::ProcessPlayerHeroesStatusesOnTurnBegin() {
  for (IBattleHero* const hero : _playerHeroes.GetAliveHeroes())
    hero->StatusesManager().OnTurnBegin();
}

void PlayerHeroesStatusesProcessor::ProcessPlayerHeroesStatusesOnTurnEnd() {
  for (IBattleHero* const hero : _playerHeroes.GetAliveHeroes())
    hero->StatusesManager().OnTurnEnd();
}

}  // namespace Brannick::Core::Battle
