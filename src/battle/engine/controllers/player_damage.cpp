#include "battle/engine/controllers/player_damage.h"

#include <cmath>

#include "base/arithmetic.h"
#include "base/rounding.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/element_color_damage_modifiers.h"
#include "battle/engine/core/combo_multiplier.h"
#include "battle/engine/core/math_extension.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

PlayerDamage::PlayerDamage(const GridAttackParts& parts)
    : _random(parts.Grid.Random()),
      _elementColorDamageModifiers(parts.ElementColorDamageModifiers),
      _comboMultiplier(parts.ComboMultiplier),
      _parameters(parts.Parameters) {
  _parameters.MissingColorHeroDamage = Base::SaturatingAbsolute(_parameters.MissingColorHeroDamage);
  _parameters.MissingAttackMultiplier = std::fabs(_parameters.MissingAttackMultiplier);
}

List<PlayerBlow> PlayerDamage::CalculateDamages(const PlayerAttack& attack,
                                                IBattleEnemyHero& defender) {
  if (attack.Attackers.empty()) return {CalculateDamagesForMissingHero(attack, defender)};
  List<PlayerBlow> blows;
  for (const Share& share : ShareAttack(attack.Attackers, defender.HeroColor()))
    blows.push_back(CalculateDamageFromOneAttacker(share, attack, defender));
  return blows;
}

PlayerBlow PlayerDamage::CalculateDamageFromOneAttacker(const Share& share,
                                                        const PlayerAttack& attack,
                                                        IBattleEnemyHero& defender) {
  IBattleHero& attacker = *share.Attacker;
  const bool isMiss = attacker.Accuracy().IsMiss();
  const bool isCritical = attacker.CriticalChance().IsCritical();
  if (isMiss) return {ChangeHealthType::Miss, 0, &attacker};
  const auto [type, modificator] =
      _elementColorDamageModifiers.GetElementColorModificator(attack.Color, defender.HeroColor());
  const std::int64_t change = GetHealthChange(
      {.AttackPower = share.AttackPower,
       .DefensePower = defender.DefensePower().GetDefensePower(attacker.HeroColor(), false),
       .ColorModificator = modificator,
       .AmountBlocks = attack.AmountBlocks,
       .IsCritical = isCritical});
  return {isCritical ? ChangeHealthType::CriticalAttack : type, change, &attacker};
}

PlayerBlow PlayerDamage::CalculateDamagesForMissingHero(const PlayerAttack& attack,
                                                        IBattleEnemyHero& defender) {
  if (!IsNewMissingMechanics()) {
    return {ChangeHealthType::HeroMissing, -attack.AmountBlocks, nullptr};
  }
  const auto [type, modificator] =
      _elementColorDamageModifiers.GetElementColorModificator(attack.Color, defender.HeroColor());
  const std::int64_t change =
      GetHealthChange({.AttackPower = _parameters.MissingColorHeroDamage,
                       .DefensePower = defender.DefensePower().GetDefensePower(attack.Color, false),
                       .ColorModificator = modificator,
                       .AmountBlocks = attack.AmountBlocks,
                       .IsCritical = false});
  return {
      type,
      Base::Floor<std::int64_t>(_parameters.MissingAttackMultiplier * static_cast<double>(change)),
      nullptr};
}

bool PlayerDamage::IsNewMissingMechanics() const {
  return _parameters.MissingColorHeroDamage != 0 &&
         !MathExtension::Approximately(_parameters.MissingAttackMultiplier, 0.0);
}

std::int64_t PlayerDamage::GetHealthChange(const Strike& strike) {
  const double base = DrawBaseDamage(strike);
  const double damage = base * strike.ColorModificator + GetCriticalBonus(strike, base);
  return Base::Floor<std::int64_t>(
      -(damage * _comboMultiplier.GetComboMultiplier() * GetSizeFactor(strike)));
}

double PlayerDamage::DrawBaseDamage(const Strike& strike) {
  const double factor =
      _random.RangeDouble(_parameters.AttackRandomMin, _parameters.AttackRandomMax);
  return _parameters.AttackLinearCoefficient *
         MathExtension::GetStrength(factor, strike.AttackPower, strike.DefensePower,
                                    _parameters.AttackPowerCoefficient);
}

double PlayerDamage::GetCriticalBonus(const Strike& strike, double baseDamage) const {
  return strike.IsCritical ? _parameters.AttackCriticalValueCoefficient * baseDamage : 0;
}

double PlayerDamage::GetSizeFactor(const Strike& strike) const {
  return std::pow(static_cast<double>(strike.AmountBlocks) / _parameters.AttackBaseAmountBlocks,
                  _parameters.AttackPowerAmountBlocks);
}

List<PlayerDamage::Share> PlayerDamage::ShareEvenly(HeroSpan attackers, std::int64_t attackPower) {
  const auto count = static_cast<std::int64_t>(attackers.size());
  List<Share> shares;
  for (IBattleHero* const attacker : attackers)
    shares.push_back({attacker, attackPower / count});
  shares.front().AttackPower += attackPower % count;
  return shares;
}

}  // namespace Brannick::Core::Battle
