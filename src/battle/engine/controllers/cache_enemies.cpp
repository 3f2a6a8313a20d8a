/*
 * Keeps the choice of the enemy that is hit through each column. An enemy is cached once and found
 * again through every column in its HitSlotXPositions. The caller has to set CommandsList for each
 * cached enemy before AddDieCommands, which dereferences it.
 */
#include "battle/engine/controllers/cache_enemies.h"

#include <algorithm>
#include <span>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"

namespace Brannick::Core::Battle {

List<CacheEnemies::CacheEnemy*> CacheEnemies::GetDefenders(const EnemiesWave& wave,
                                                           std::int32_t positionX) {
  List<CacheEnemy*> defenders = FindByPositionX(positionX);
  if (!defenders.empty()) return defenders;
  const EnemyList enemies = wave.GetHeroes(positionX);
  const auto target = std::ranges::find_if_not(enemies, &IBattleEnemyHero::IsGhost);
  // With nobody to hit, nothing is cached, so the next call for this column searches the wave
  // again.
  if (target == enemies.end()) return defenders;
  _enemies.push_back({*target, nullptr});
  // The pointer is taken after push_back, which can move the entries.
  defenders.push_back(&_enemies.back());
  return defenders;
}

List<CacheEnemies::CacheEnemy*> CacheEnemies::FindByPositionX(std::int32_t positionX) {
  List<CacheEnemy*> found;
  for (CacheEnemy& enemy : _enemies) {
    const std::span<const std::int32_t> columns = enemy.Hero->HitSlotXPositions();
    if (std::ranges::find(columns, positionX) != columns.end()) found.push_back(&enemy);
  }
  return found;
}

void CacheEnemies::AddDieCommands() {
  for (const CacheEnemy& enemy : _enemies)
    enemy.Hero->Health().FinishDeath(*enemy.CommandsList);
}

}  // namespace Brannick::Core::Battle
