#include "battle/combat/skills/damage_behaviours.h"

#include "base/arithmetic.h"
#include "base/rounding.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/engine/controllers/element_color_damage_modifiers.h"
#include "battle/engine/core/math_extension.h"

namespace Brannick::Core::Battle {

namespace {

bool AreCasterAndTargetAlive(ISkillCaster* caster, ISkillTarget* target) {
  IBattleHero* const hero = caster ? caster->AsHero() : nullptr;
  return IsAliveHero(hero) && IsAliveHero(target);
}

void ChangeHealth(IBattleHero& hero, std::int64_t value, ChangeHealthType type,
                  IBattleHero& invoker, CommandList& commands) {
  hero.Health().Change(value, type, commands, &invoker);
}

std::int64_t RoundedUp(double value) {
  return Base::Ceiling<std::int64_t>(value);
}

}  // namespace

bool DamageSkillBehaviourBase::IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const {
  return AreCasterAndTargetAlive(caster, target);
}

void DamageSkillBehaviourBase::ApplySkillInternal(const BattleContextTarget& context,
                                                  CommandList& commands) {
  ApplySkillInternal(*context.Caster()->AsHero(), *context.Target()->AsHero(), commands);
}

DamageSkillBehaviourBase::Damage DamageSkillBehaviourBase::GetDamage(IBattleHero& caster,
                                                                     IBattleHero& target,
                                                                     double percent) const {
  const std::int64_t attack = caster.AttackPower().GetAttackPower(target.HeroColor());
  return GetDamageOfAttack(caster, target,
                           RoundedUp(percent / 100.0 * static_cast<double>(attack)));
}

DamageSkillBehaviourBase::Damage DamageSkillBehaviourBase::GetDamageOfAttack(
    IBattleHero& caster, IBattleHero& target, std::int64_t casterAttack) const {
  const std::int64_t defense = target.DefensePower().GetDefensePower(caster.HeroColor(), true);
  return GetDamage(caster.Random(), casterAttack, caster.HeroColor(), defense, target.HeroColor());
}

DamageSkillBehaviourBase::Damage DamageSkillBehaviourBase::GetDamage(
    IRandom& random, std::int64_t casterAttack, ElementColor casterColor,
    std::int64_t targetDefense, ElementColor targetColor) const {
  const auto [type, modificator] =
      _config.ElementColorDamageModifiers.GetElementColorModificator(casterColor, targetColor);
  const double factor = random.RangeDouble(_config.AttackRandomMin, _config.AttackRandomMax);
  const double strength = MathExtension::GetStrength(factor, casterAttack, targetDefense,
                                                     _config.AttackPowerCoefficient);
  const double damage = (_config.AttackLinearCoefficient * modificator) * strength;
  return {type, -RoundedUp(damage)};
}

void InstantDamageSkillBehaviour::ApplySkillInternal(IBattleHero& caster, IBattleHero& target,
                                                     CommandList& commands) {
  const auto [type, damage] = GetDamage(caster, target, _damagePercentOfCasterAttack);
  ChangeHealth(target, damage, type, caster, commands);
}

void VampirismSkillBehaviour::ApplySkillInternal(IBattleHero& caster, IBattleHero& target,
                                                 CommandList& commands) {
  const auto [type, damage] = GetDamage(caster, target, _damagePercentOfCasterAttack);
  ChangeHealth(target, damage, type, caster, commands);
  if (caster.IsDied()) return;
  // `damage` is negative, so RoundedUp makes the heal smaller: -2.5 becomes -2.
  const std::int64_t heal =
      Base::SaturatingAbsolute(RoundedUp(_lifeStealPercent / 100.0 * static_cast<double>(damage)));
  ChangeHealth(caster, heal, ChangeHealthType::Heal, caster, commands);
}

void FullManaDamageSkillBehaviour::ApplySkillInternal(IBattleHero& caster, IBattleHero& target,
                                                      CommandList& commands) {
  const auto attack = static_cast<double>(caster.AttackPower().GetAttackPower(target.HeroColor()));
  const std::int64_t minAttack = RoundedUp(_minDamagePercentOfCasterAttack / 100.0 * attack);
  const std::int64_t maxAttack = RoundedUp(_maxDamagePercentOfCasterAttack / 100.0 * attack);

  const Mana& mana = target.Mana();
  const std::int64_t casterAttack =
      mana.HasMana()
          ? MathExtension::Normalize(minAttack, maxAttack, RoundedUp(mana.CurrentValue()),
                                     RoundedUp(mana.MinValue()), RoundedUp(mana.MaxValue()))
          : minAttack;
  const auto [type, damage] = GetDamageOfAttack(caster, target, casterAttack);
  ChangeHealth(target, damage, type, caster, commands);
}

Ref<IStatus> DamagePerTurnConstSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<DamagePerTurnStatus>(terms, _totalDamage, _damagePerTurnType);
}

bool DamagePerTurnSkillBehaviour::IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const {
  return AreCasterAndTargetAlive(caster, target);
}

Ref<IStatus> DamagePerTurnSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  const std::int64_t attack = terms.Caster->AsHero()->AttackPower().GetOriginalRawAttackPower();
  const auto totalDamage =
      Base::Floor<std::int64_t>(_damagePercentOfCasterAttack / 100.0 * static_cast<double>(attack));
  return New<DamagePerTurnStatus>(terms, totalDamage, _damagePerTurnType);
}

bool StealHealthSkillBehaviour::IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const {
  return AreCasterAndTargetAlive(caster, target);
}

void StealHealthSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                   CommandList& commands) {
  IBattleHero& caster = *context.Caster()->AsHero();
  IBattleHero& target = *context.Target()->AsHero();
  const auto health = static_cast<double>(target.Health().CurrentValue());
  const auto amount = Base::TowardZero<std::int64_t>(health * _stealHealthPercent / 100.0);
  ChangeHealth(target, -amount, ChangeHealthType::NormalAttack, caster, commands);
  ChangeHealth(caster, amount, ChangeHealthType::Heal, caster, commands);
}

bool StealManaSkillBehaviour::IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const {
  return AreCasterAndTargetAlive(caster, target);
}

void StealManaSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                 CommandList& commands) {
  IBattleHero& caster = *context.Caster()->AsHero();
  Mana& mana = context.Target()->AsHero()->Mana();
  const double amount = mana.CurrentValue() * _stealManaPercent / 100.0;
  mana.ChangeManaValue(-amount, commands, &caster, false);
  caster.Mana().ChangeManaValue(amount, commands, &caster, false);
}

}  // namespace Brannick::Core::Battle
