#include "battle/engine/controllers/grid_commands_processors.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <iterator>

#include "base/arithmetic.h"
#include "base/rounding.h"
#include "base/sort.h"
#include "battle/combat/heroes/hero.h"

namespace Brannick::Core::Battle {

List<GridCommandsProcessorBase::Damage>
GridCommandsProcessorSumDamage::CalculateDamagesForExistingHeroes(const Attack& attack,
                                                                  IBattleEnemyHero& defender,
                                                                  const ColorRule& rule) {
  List<Damage> damages;
  for (IBattleHero* const attacker : attack.Attackers) {
    const std::int64_t power = attacker->AttackPower().GetAttackPower(defender.HeroColor());
    damages.push_back(CalculateDamageFromOneAttacker(*attacker, power, attack, defender, rule));
  }
  return damages;
}

List<GridCommandsProcessorBase::Damage>
GridCommandsProcessorSharedDamage::CalculateDamagesForExistingHeroes(const Attack& attack,
                                                                     IBattleEnemyHero& defender,
                                                                     const ColorRule& rule) {
  const std::int64_t power = GetPower(attack.Attackers, defender.HeroColor());
  const auto count = static_cast<std::int64_t>(attack.Attackers.size());
  std::int64_t share = power / count + power % count;
  List<Damage> damages;
  for (IBattleHero* const attacker : attack.Attackers) {
    damages.push_back(CalculateDamageFromOneAttacker(*attacker, share, attack, defender, rule));
    share = power / count;
  }
  return damages;
}

std::int64_t GridCommandsProcessorHighestDamage::GetPower(HeroSpan attackers,
                                                          ElementColor defenderColor) const {
  std::int64_t highest = 0;
  for (IBattleHero* const attacker : attackers)
    highest = std::max(highest, attacker->AttackPower().GetAttackPower(defenderColor));
  return highest;
}

std::int64_t GridCommandsProcessorAverageDamage::GetPower(HeroSpan attackers,
                                                          ElementColor defenderColor) const {
  std::int64_t sum = 0;
  for (IBattleHero* const attacker : attackers)
    sum = Base::SaturatingAdd(sum, attacker->AttackPower().GetAttackPower(defenderColor));
  return std::max<std::int64_t>(sum, 0) / std::ssize(attackers);
}

List<GridCommandsProcessorBase::Damage>
GridCommandsProcessorDamageWithWeights::CalculateDamagesForExistingHeroes(
    const Attack& attack, IBattleEnemyHero& defender, const ColorRule& rule) {
  const auto powerOf = [&](IBattleHero* attacker) {
    return attacker->AttackPower().GetAttackPower(defender.HeroColor());
  };
  HeroList attackers(attack.Attackers.begin(), attack.Attackers.end());
  Base::StableSort(attackers,
                   [&](IBattleHero* a, IBattleHero* b) { return powerOf(a) > powerOf(b); });
  List<Damage> damages;
  for (std::size_t i = 0; i < attackers.size(); ++i) {
    const double power = std::fabs(GetWeight(i)) * static_cast<double>(powerOf(attackers[i]));
    damages.push_back(CalculateDamageFromOneAttacker(
        *attackers[i], Base::Floor<std::int64_t>(power), attack, defender, rule));
  }
  return damages;
}

double GridCommandsProcessorDamageWithWeights::GetWeight(std::size_t place) const {
  return place < _damageWeights.size() ? _damageWeights[place] : 1;
}

}  // namespace Brannick::Core::Battle
