/*
 * Applies skill effects to one hero by turning a percentage or a fixed amount into a new status, a
 * change of health, mana or attack rate, or the removal of statuses. IsValidTarget filters the
 * targets beforehand, and ApplySkillInternal relies on that, because it uses the result of
 * AsHero() without a check. The status behaviours share one path:
 * StatusSkillBehaviour::ApplySkillInternal gets the status from the subclass's CreateStatus and
 * passes it to the target's status manager. Health changes go through one helper, which names the
 * caster as the cause.
 */
#include "battle/combat/skills/hero_behaviours.h"

#include <cmath>

#include "base/rounding.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

namespace {

// Rounds up and not to the nearest number, so a positive share is at least 1. For example, 15
// percent of 250 is 37.5 and gives 38, while -15 percent gives -37.
std::int64_t RoundedUpShare(double percent, std::int64_t whole) {
  return Base::Ceiling<std::int64_t>(percent / 100.0 * static_cast<double>(whole));
}

// The sign of the value decides the direction: a negative value takes health away. The target must
// be a hero, which IsValidTarget has to ensure before.
void ChangeHealth(const BattleContextTarget& context, std::int64_t value, ChangeHealthType type,
                  CommandList& commands) {
  context.Target()->AsHero()->Health().Change(value, type, commands, context.Caster());
}

// The colours form two separate cycles: Red, Green, Blue and back to Red, and a swap of Yellow and
// Purple. A hero therefore stays within the group of his own colour.
ElementColor NextColor(ElementColor color) {
  switch (color) {
    case ElementColor::Red:
      return ElementColor::Green;
    case ElementColor::Green:
      return ElementColor::Blue;
    case ElementColor::Blue:
      return ElementColor::Red;
    case ElementColor::Yellow:
      return ElementColor::Purple;
    case ElementColor::Purple:
      return ElementColor::Yellow;
  }
  // A value without a case in the switch is returned unchanged.
  return color;
}

}  // namespace

// Accepts null and targets that aren't heroes. After a true result, callers may use
// target->AsHero() without a check of their own.
bool IsAliveHero(ISkillTarget* target) {
  const IBattleHero* const hero = target ? target->AsHero() : nullptr;
  return hero && !hero->IsDied();
}

bool StatusSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

void StatusSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                              CommandList& commands) {
  IBattleHero& target = *context.Target()->AsHero();
  // CreateStatus may also change the target, as the colour change does when it removes an earlier
  // status. It therefore has to run before AddStatus.
  const Ref<IStatus> status = CreateStatus({context.Caster(), target, _turns, _cantBeDispelled});
  // The new context carries the status itself, so that code which AddStatus calls with it can find
  // out which status is being added.
  const BattleContext statusContext(context, StatusData{status});
  target.StatusesManager().AddStatus(statusContext, commands);
}

Ref<IStatus> AttackChangeSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<AttackChangeStatus>(terms, _attackChangePercent, _color);
}

Ref<IStatus> DefenseChangeSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  // The share is taken from the original defence, so that changes by several statuses don't build
  // on each other. With an original defence of 210, 25 percent is 52.5 and gives 53.
  const std::int64_t change =
      RoundedUpShare(_defenseChangePercent, terms.Target.DefensePower().GetOriginalRawDefense());
  // The status gets both the percentage and the amount calculated from it.
  return New<DefenseChangeStatus>(terms, StatChange<std::int64_t>{_defenseChangePercent, change},
                                  _color);
}

Ref<IStatus> ChangeSkillDefenseSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  // The base is the same original defence as for DefenseChangeSkillBehaviour. Only the type of the
  // status differs.
  const std::int64_t change =
      RoundedUpShare(_defenseChangePercent, terms.Target.DefensePower().GetOriginalRawDefense());
  return New<SkillDefenseChangeStatus>(
      terms, StatChange<std::int64_t>{_defenseChangePercent, change}, _color);
}

Ref<IStatus> ChangeAccuracySkillBehaviour::CreateStatus(const StatusTerms& terms) {
  // The amount is rounded up but stays a double. An original accuracy of 90 and 25 percent give
  // 22.5 and thus 23, while -25 percent gives -22.
  const double change =
      std::ceil(terms.Target.Accuracy().OriginalValue() * _changeAccuracyPercent / 100.0);
  return New<ChangeAccuracyStatus>(terms, StatChange<double>{_changeAccuracyPercent, change});
}

Ref<IStatus> ChangeCriticalChanceSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  // Works like the change of accuracy: an original chance of 5 and 10 percent give 0.5, which is
  // rounded up to 1.
  const double change = std::ceil(terms.Target.CriticalChance().OriginalValue() *
                                  _changeCriticalChancePercent / 100.0);
  return New<ChangeCriticalChanceStatus>(terms,
                                         StatChange<double>{_changeCriticalChancePercent, change});
}

// The percentage is passed on as it is, since no value of the target is needed to create this
// status.
Ref<IStatus> ChangeHealAmountSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<ChangeHealAmountStatus>(terms, _healChangeValuePercent);
}

Ref<IStatus> ChangeManaMultiplierSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<ChangeManaMultiplierStatus>(terms, _changeManaMultiplierPercent);
}

Ref<IStatus> BlockSkillUsageBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<BlockSkillUsageStatus>(terms);
}

// The base class adds the status first. The colour update is recorded afterwards, so that it
// follows the change that it reports.
void ColorElementChangeSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                          CommandList& commands) {
  StatusSkillBehaviour::ApplySkillInternal(context, commands);
  IBattleHero& target = *context.Target()->AsHero();
  target.CommandsGatherer().RecordInto<CommandUpdateElementColor>(commands, &target);
}

Ref<IStatus> ColorElementChangeSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  ElementColor color = terms.Target.HeroColor();
  StatusesManager& statuses = terms.Target.StatusesManager();
  // A second colour change continues from the current changed colour. A Red hero who was changed
  // to Green becomes Blue; starting from his own colour would give Green again.
  if (const auto earlier = statuses.FindStatusType<ColorElementChangeStatus>()) {
    // The colour must be read before the earlier status is removed, because the next colour is
    // derived from it.
    color = earlier->ChangedToColor();
    statuses.RemoveStatus(*earlier);  // restores the hero's own colour
  }
  return New<ColorElementChangeStatus>(terms, NextColor(color));
}

Ref<IStatus> DebuffImmunitySkillBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<DebuffImmunityStatus>(terms, _propertyType);
}

Ref<IStatus> ElementalBarrierSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<ElementalBarrierStatus>(terms, _color);
}

Ref<IStatus> HealPerTurnSkillBehaviour::CreateStatus(const StatusTerms& terms) {
  // The amount is calculated once, from the maximum health at the time when the status is created.
  // With a maximum of 1210, 5 percent is 60.5 and gives 61.
  const std::int64_t heal =
      RoundedUpShare(_healOfMaxHealthPerTurnPercent, terms.Target.Health().MaxValue());
  return New<HealPerTurnStatus>(terms, heal);
}

Ref<IStatus> ReflectDamageBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<ReflectDamageStatus>(terms, _percentOfReflectedDamage);
}

Ref<IStatus> SharedDamageBehaviour::CreateStatus(const StatusTerms& terms) {
  return New<SharedDamageStatus>(terms);
}

bool ChangeHealthConstSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  if (!IsAliveHero(target)) return false;
  Health& health = target->AsHero()->Health();
  // A heal needs a hero who has lost health. Damage and an amount of 0 are accepted at any health.
  return _changeHealthConst <= 0 || health.CurrentValue() < health.MaxValue();
}

void ChangeHealthConstSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                         CommandList& commands) {
  // An amount of 0 counts as a normal attack and not as a heal.
  const ChangeHealthType type =
      _changeHealthConst > 0 ? ChangeHealthType::Heal : ChangeHealthType::NormalAttack;
  ChangeHealth(context, _changeHealthConst, type, commands);
}

// Unlike the heal by a fixed amount, this one also accepts a hero at full health.
bool InstantHealSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

void InstantHealSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                   CommandList& commands) {
  const std::int64_t maxHealth = context.Target()->AsHero()->Health().MaxValue();
  ChangeHealth(context, RoundedUpShare(_healInstantOfMaxHealthPercent, maxHealth),
               ChangeHealthType::Heal, commands);
}

// The reverse of IsAliveHero for heroes: null and living heroes are rejected.
bool ReviveConst::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  const IBattleHero* const hero = target ? target->AsHero() : nullptr;
  return hero && hero->IsDied();
}

void ReviveConst::ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) {
  // Reviving is an ordinary heal that is applied to a dead hero.
  ChangeHealth(context, _healthConst, ChangeHealthType::Heal, commands);
}

bool ChangeManaSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  // The check for a living hero has to come first, because the second part uses the target without
  // a null check. Full mana only rules out an increase, so mana can still be taken from a full
  // hero.
  return IsAliveHero(target) && (_changeManaPercent <= 0 || !target->AsHero()->Mana().IsManaFull());
}

void ChangeManaSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                  CommandList& commands) {
  Mana& mana = context.Target()->AsHero()->Mana();
  // The amount isn't rounded here: a maximum of 90 and 25 percent give 22.5.
  mana.ChangeManaValue(mana.MaxValue() * _changeManaPercent / 100.0, commands, context.Caster(),
                       false);
}

bool DelayAttackConstSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  // AsEnemy() returns null for a hero who isn't an enemy, and ApplySkillInternal relies on this
  // check when it uses the result.
  return IsAliveHero(target) && target->AsHero()->AsEnemy();
}

void DelayAttackConstSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                        CommandList& commands) {
  context.Target()->AsHero()->AsEnemy()->AttackRate().Change(_delayAttackByTurns, commands);
}

bool RemoveStatusesSkillBehaviourBase::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

// Each status goes through the virtual RemoveStatus, with which the subclasses choose what to
// remove.
void RemoveStatusesSkillBehaviourBase::ApplySkillInternal(const BattleContextTarget& context,
                                                          CommandList&) {
  IBattleHero& target = *context.Target()->AsHero();
  for (const Ref<IStatus>& status : target.StatusesManager().GetAllStatuses())
    RemoveStatus(target, *status);
}

void RemoveStatusesSkillBehaviourBase::RemoveStatus(IBattleHero& target, IStatus& status) {
  // This check comes before the permission, so even a skill that may remove protected statuses
  // leaves the global ones in place.
  if (status.IsGlobalStatus()) return;
  if (status.CantBeDispelled() && !_canDispelEffectsWithCantBeDispelledTag) return;
  target.StatusesManager().RemoveStatus(status);
}

void RemoveAllBuffsSkillBehaviour::RemoveStatus(IBattleHero& target, IStatus& status) {
  if (status.StatusType() == StatusType::Buff) {
    // The base class still decides whether this buff may be removed, so global and protected buffs
    // can remain.
    RemoveStatusesSkillBehaviourBase::RemoveStatus(target, status);
  }
}

void RemoveAllDebuffsSkillBehaviour::RemoveStatus(IBattleHero& target, IStatus& status) {
  if (status.StatusType() == StatusType::Debuff) {
    // As with buffs, the rules of the base class apply after the choice by type.
    RemoveStatusesSkillBehaviourBase::RemoveStatus(target, status);
  }
}

}  // namespace Brannick::Core::Battle
