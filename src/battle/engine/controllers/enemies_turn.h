#pragma once

#include <cstdint>
#include <utility>

#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/forward.h"

// What the enemies do in their turn.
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

  // The enemies that were given their skill.
  EnemyList TryUseEnemiesAbility();
  void AddMana(EnemySpan enemiesThatUsedSkill);

 private:
  BattlePlayerHeroes& _playerHeroes;
  IEnemiesWaves& _enemiesWaves;
  BattleGrid& _grid;
  double _manaEnemyGainPerTurn;
};

// An attack deals linear * (factor * attack / defence) ^ power.
struct EnemiesAttackParameters {
  std::int64_t AttackRateRemovePerTurn = 0;  // negative, or no enemy ever attacks
  double AttackRandomMin = 0;                // the factor is drawn between these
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
