#pragma once

#include <cstdint>
#include <utility>

#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/forward.h"

// The skills and attacks of the enemies in their turn.
namespace Brannick::Core::Battle {

class ITargetSelector;

class EnemiesAbilityProcessor final {
 public:
  EnemiesAbilityProcessor(BattlePlayerHeroes& playerHeroes, IEnemiesWaves& enemiesWaves,
                          BattleGrid& grid, double manaEnemyGainPerTurn)
      : _playerHeroes(playerHeroes),
        _enemiesWaves(enemiesWaves),
        _grid(grid),
        _manaEnemyGainPerTurn(manaEnemyGainPerTurn) {}

  // Lets the enemies with full mana use their skills, and returns these enemies.
  EnemyList TryUseEnemiesAbility();
  void AddMana(EnemySpan enemiesThatUsedSkill);

 private:
  BattlePlayerHeroes& _playerHeroes;
  IEnemiesWaves& _enemiesWaves;
  BattleGrid& _grid;
  double _manaEnemyGainPerTurn;
};

// An attack deals linear * (factor * attack / defence) ^ power damage.
struct EnemiesAttackParameters {
  std::int64_t AttackRateRemovePerTurn = 0;  // must be negative, or else enemies never attack
  double AttackRandomMin = 0;                // range of the random factor
  double AttackRandomMax = 0;
  double LinearCoefficient = 0;
  double AttackPowerCoefficient = 0;
  double AttackCriticalValueCoefficient = 0;
};

class EnemiesAttackProcessor final {
 public:
  EnemiesAttackProcessor(BattlePlayerHeroes& playerHeroes, IEnemiesWaves& enemiesWaves,
                         ITargetSelector& targetSelector, const EnemiesAttackParameters& parameters)
      : _playerHeroes(playerHeroes),
        _enemiesWaves(enemiesWaves),
        _targetSelector(targetSelector),
        _parameters(parameters) {}

  void TryEnemiesAttack(EnemySpan enemiesThatUsedSkill);

 private:
  void CountDown(EnemySpan enemiesThatUsedSkill);
  void Attack(IBattleEnemyHero& attacker, bool isLastAttacker);
  std::pair<ChangeHealthType, std::int64_t> GetDamage(IBattleEnemyHero& attacker,
                                                      IBattleHero& defender) const;

  BattlePlayerHeroes& _playerHeroes;
  IEnemiesWaves& _enemiesWaves;
  ITargetSelector& _targetSelector;
  EnemiesAttackParameters _parameters;
};

}  // namespace Brannick::Core::Battle
