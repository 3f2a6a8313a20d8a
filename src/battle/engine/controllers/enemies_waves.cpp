#include "battle/engine/controllers/enemies_waves.h"

#include <algorithm>
#include <iterator>

#include "base/rounding.h"
#include "battle/combat/heroes/hero.h"

namespace Brannick::Core::Battle {

namespace {

bool IsAlive(const IBattleEnemyHero* hero) {
  return !hero->IsDied();
}

EnemiesWave* WaveAfter(const List<EnemiesWave*>& waves, std::size_t current) {
  return current + 1 < waves.size() ? waves[current + 1] : nullptr;
}

void Revive(IBattleEnemyHero& hero, float ghostHealthMultiplier) {
  hero.Reset();
  if (!hero.IsGhost()) return;
  const auto health = static_cast<float>(hero.Health().MaxValue());
  hero.Health().SetNewMaxValues(Base::TowardZero<std::int64_t>(health * ghostHealthMultiplier));
}

}  // namespace

EnemyList EnemiesWave::GetHeroes(std::int32_t positionX) const {
  EnemyList hit;
  for (IBattleEnemyHero* const hero : _heroes) {
    const std::span<const std::int32_t> columns = hero->HitSlotXPositions();
    if (!IsAlive(hero) || std::ranges::find(columns, positionX) == columns.end()) continue;
    if (!hit.empty() && hero->HitPriority() > hit.front()->HitPriority()) continue;
    if (!hit.empty() && hero->HitPriority() < hit.front()->HitPriority()) hit.clear();
    hit.push_back(hero);
  }
  return hit;
}

bool EnemiesWave::IsCleared() const {
  return std::ranges::all_of(
      _heroes, [](const IBattleEnemyHero* hero) { return !IsAlive(hero) || hero->IsObstacle(); });
}

EnemyList EnemiesWave::GetAliveHeroes() const {
  EnemyList heroes;
  heroes.reserve(_heroes.size());
  std::ranges::copy_if(_heroes, std::back_inserter(heroes), IsAlive);
  return heroes;
}

EnemyList EnemiesWave::GetHeroesWith0AttackRate() const {
  EnemyList heroes;
  heroes.reserve(_heroes.size());
  std::ranges::copy_if(_heroes, std::back_inserter(heroes), [](IBattleEnemyHero* hero) {
    return IsAlive(hero) && hero->AttackRate().CurrentValue() == 0;
  });
  return heroes;
}

EnemiesWave* EnemiesWavesNoLoop::NextWave() const {
  return WaveAfter(_waves, _current);
}

EnemiesWave* EnemiesWavesNoLoop::ActivateNextWave() {
  return CanActivateNextWave() ? _waves[++_current] : nullptr;
}

EnemiesWave* EnemiesWavesLoop::NextWave() const {
  return WaveAfter(_waves, _current);
}

EnemiesWave* EnemiesWavesLoop::ActivateNextWave() {
  ++_currentWaveNumber;
  _current = (_current + 1) % _waves.size();
  EnemiesWave& wave = CurrentWave();
  for (IBattleEnemyHero* const hero : wave.Heroes())
    Revive(*hero, _loopHpMultiplier);
  return &wave;
}

}  // namespace Brannick::Core::Battle
