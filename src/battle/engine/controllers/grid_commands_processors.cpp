#include "battle/engine/controllers/grid_commands_processors.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "base/arithmetic.h"
#include "base/rounding.h"
#include "base/sort.h"
#include "battle/combat/heroes/hero.h"

namespace Brannick::Core::Battle {

List<PlayerDamage::Share> SumDamage::ShareAttack(HeroSpan attackers,
                                                 ElementColor defenderColor) const {
  List<Share> shares;
  for (IBattleHero* const attacker : attackers)
    shares.push_back({attacker, attacker->AttackPower().GetAttackPower(defenderColor)});
  return shares;
}

List<PlayerDamage::Share> HighestDamage::ShareAttack(HeroSpan attackers,
                                                     ElementColor defenderColor) const {
  std::int64_t highest = 0;
  for (IBattleHero* const attacker : attackers)
    highest = std::max(highest, attacker->AttackPower().GetAttackPower(defenderColor));
  return ShareEvenly(attackers, highest);
}

List<PlayerDamage::Share> AverageDamage::ShareAttack(HeroSpan attackers,
                                                     ElementColor defenderColor) const {
  std::int64_t sum = 0;
  for (IBattleHero* const attacker : attackers)
    sum = Base::SaturatingAdd(sum, attacker->AttackPower().GetAttackPower(defenderColor));
  return ShareEvenly(attackers, std::max<std::int64_t>(sum, 0) / std::ssize(attackers));
}

List<PlayerDamage::Share> DamageWithWeights::ShareAttack(HeroSpan attackers,
                                                         ElementColor defenderColor) const {
  List<Share> shares;
  for (IBattleHero* const attacker : attackers)
    shares.push_back({attacker, attacker->AttackPower().GetAttackPower(defenderColor)});
  Base::StableSort(shares,
                   [](const Share& a, const Share& b) { return a.AttackPower > b.AttackPower; });
  for (std::size_t i = 0; i < shares.size(); ++i) {
    std::int64_t& power = shares[i].AttackPower;
    power = Base::Floor<std::int64_t>(std::fabs(GetWeight(i)) * static_cast<double>(power));
  }
  return shares;
}

double DamageWithWeights::GetWeight(std::size_t index) const {
  return index < _damageWeights.size() ? _damageWeights[index] : 1;
}

}  // namespace Brannick::Core::Battle
