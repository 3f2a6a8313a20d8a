/*
 * Carries out the actions of the current wave: skills, mana and attacks. TryUseEnemiesAbility
 * returns the enemies that used a skill, and that list is passed to AddMana and TryEnemiesAttack,
 * so it has to run first. Those enemies get no mana and their attack countdown stands still. The
 * results of mana changes and attacks are collected in command lists and handed to the gatherer of
 * the enemy.
 */
#include "battle/engine/controllers/enemies_turn.h"

#include <algorithm>

#include "base/rounding.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/target_selectors.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/core/math_extension.h"

namespace Brannick::Core::Battle {

namespace {

bool Contains(EnemySpan enemies, const IBattleEnemyHero* enemy) {
  return std::ranges::find(enemies, enemy) != enemies.end();
}

}  // namespace

EnemyList EnemiesAbilityProcessor::TryUseEnemiesAbility() {
  EnemiesWave& wave = _enemiesWaves.CurrentWave();
  EnemyList enemies = wave.GetAliveHeroes();
  // The users are chosen before the first skill runs, so a skill that changes the mana of another
  // enemy doesn't change who acts in this call.
  std::erase_if(enemies, [](IBattleEnemyHero* enemy) {
    return !enemy->Mana().CanUseSkill() || !enemy->Mana().HasMana();
  });
  for (IBattleEnemyHero* const enemy : enemies)
    enemy->UseSkill(_playerHeroes.Heroes(), wave.Heroes(), _grid);
  return enemies;
}

void EnemiesAbilityProcessor::AddMana(EnemySpan enemiesThatUsedSkill) {
  for (IBattleEnemyHero* const enemy : _enemiesWaves.CurrentWave().GetAliveHeroes()) {
    if (enemy->Mana().IsManaFull() || Contains(enemiesThatUsedSkill, enemy)) continue;
    const Ref<CommandList> commands = CommandList::New();
    enemy->Mana().ChangeManaValue(_manaEnemyGainPerTurn, *commands, enemy, false);
    enemy->CommandsGatherer().AddCommands(*commands);
  }
}

void EnemiesAttackProcessor::TryEnemiesAttack(EnemySpan enemiesThatUsedSkill) {
  // Counting down comes first, so an enemy whose rate reaches 0 here attacks in the same call.
  CountDown(enemiesThatUsedSkill);
  const EnemyList attackers = _enemiesWaves.CurrentWave().GetHeroesWith0AttackRate();
  for (IBattleEnemyHero* const attacker : attackers) {
    if (!attacker->IsGhost()) Attack(*attacker, attacker == attackers.back());
  }
}

void EnemiesAttackProcessor::CountDown(EnemySpan enemiesThatUsedSkill) {
  for (IBattleEnemyHero* const enemy : _enemiesWaves.CurrentWave().GetAliveHeroes()) {
    if (enemy->IsGhost() || Contains(enemiesThatUsedSkill, enemy)) continue;
    enemy->AttackRate().Change(_parameters.AttackRateRemovePerTurn);
  }
}

void EnemiesAttackProcessor::Attack(IBattleEnemyHero& attacker, bool isLastAttacker) {
  // The living heroes are fetched again for each attacker, because an earlier attack may have
  // killed one.
  IBattleHero* const defender = _targetSelector.SelectTarget(_playerHeroes.GetAliveHeroes());
  CommandsGatherer& gatherer = attacker.CommandsGatherer();
  const Ref<CommandList> commands = CommandList::New();
  // With no target the attack is still used up: the rate is reset, but no CommandEnemyAttack is
  // recorded.
  if (!defender) {
    attacker.AttackRate().ResetAttackRate(*commands);
    gatherer.AddCommands(*commands);
    return;
  }
  const auto [type, damage] = GetDamage(attacker, *defender);
  // Health changes by a signed amount, so damage of 120 is passed as -120. This change and the
  // reset of the rate go into the same list, which becomes part of the attack command.
  defender->Health().Change(-damage, type, *commands, &attacker);
  attacker.AttackRate().ResetAttackRate(*commands);
  gatherer.Record<CommandEnemyAttack>(&attacker, isLastAttacker, defender, commands);
}

std::pair<ChangeHealthType, std::int64_t> EnemiesAttackProcessor::GetDamage(
    IBattleEnemyHero& attacker, IBattleHero& defender) const {
  // A miss returns before the random factor is drawn. Moving this check would change the sequence
  // of random numbers, and with it the results of later draws.
  if (attacker.Accuracy().IsMiss()) return {ChangeHealthType::Miss, 0};
  const double factor =
      attacker.Random().RangeDouble(_parameters.AttackRandomMin, _parameters.AttackRandomMax);
  // Each power depends on the colour of the opponent, so attack takes the defender's colour and
  // defense the attacker's.
  const std::int64_t attack = attacker.AttackPower().GetAttackPower(defender.HeroColor());
  const std::int64_t defense = defender.DefensePower().GetDefensePower(attacker.HeroColor(), false);
  const double strength =
      MathExtension::GetStrength(factor, attack, defense, _parameters.AttackPowerCoefficient);
  const auto damage = Base::TowardZero<std::int64_t>(_parameters.LinearCoefficient * strength);
  if (!attacker.CriticalChance().IsCritical()) return {ChangeHealthType::NormalAttack, damage};
  // The fraction is dropped before and after the critical factor. With a coefficient of 1.5, a
  // strength that gives 10.9 becomes 10 and then 15, not 16.
  return {ChangeHealthType::CriticalAttack,
          Base::TowardZero<std::int64_t>(_parameters.AttackCriticalValueCoefficient *
                                         static_cast<double>(damage))};
}

}  // namespace Brannick::Core::Battle
