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

std::int64_t RoundedUpShare(double percent, std::int64_t whole) {
  return Base::Ceiling<std::int64_t>(percent / 100.0 * static_cast<double>(whole));
}

void ChangeHealth(const BattleContextTarget& context, std::int64_t value, ChangeHealthType type,
                  CommandList& commands) {
  context.Target()->AsHero()->Health().Change(value, type, commands, context.Caster());
}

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
  return color;
}

}  // namespace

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
  const BattleContext statusContext(context, StatusData{CreateStatus(context, target)});
  target.StatusesManager().AddStatus(statusContext, commands);
}

Ref<IStatus> AttackChangeSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                      IBattleHero& target) {
  return New<AttackChangeStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                 _attackChangePercent, _color);
}

Ref<IStatus> DefenseChangeSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                       IBattleHero& target) {
  const std::int64_t change =
      RoundedUpShare(_defenseChangePercent, target.DefensePower().GetOriginalRawDefense());
  return New<DefenseChangeStatus>(context.Caster(), target, Turns(), CantBeDispelled(), change,
                                  _defenseChangePercent, _color);
}

Ref<IStatus> ChangeSkillDefenseSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                            IBattleHero& target) {
  const std::int64_t change =
      RoundedUpShare(_defenseChangePercent, target.DefensePower().GetOriginalRawDefense());
  return New<SkillDefenseChangeStatus>(context.Caster(), target, Turns(), CantBeDispelled(), change,
                                       _defenseChangePercent, _color);
}

Ref<IStatus> ChangeAccuracySkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                        IBattleHero& target) {
  const double change =
      std::ceil(target.Accuracy().OriginalValue() * _changeAccuracyPercent / 100.0);
  return New<ChangeAccuracyStatus>(context.Caster(), target, Turns(), CantBeDispelled(), change,
                                   _changeAccuracyPercent);
}

Ref<IStatus> ChangeCriticalChanceSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                              IBattleHero& target) {
  const double change =
      std::ceil(target.CriticalChance().OriginalValue() * _changeCriticalChancePercent / 100.0);
  return New<ChangeCriticalChanceStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                         _changeCriticalChancePercent, change);
}

Ref<IStatus> ChangeHealAmountSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                          IBattleHero& target) {
  return New<ChangeHealAmountStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                     _healChangeValuePercent);
}

Ref<IStatus> ChangeManaMultiplierSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                              IBattleHero& target) {
  return New<ChangeManaMultiplierStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                         _changeManaMultiplierPercent);
}

Ref<IStatus> BlockSkillUsageBehaviour::CreateStatus(const BattleContextTarget& context,
                                                    IBattleHero& target) {
  return New<BlockSkillUsageStatus>(context.Caster(), target, Turns(), CantBeDispelled());
}

void ColorElementChangeSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                          CommandList& commands) {
  StatusSkillBehaviour::ApplySkillInternal(context, commands);
  IBattleHero& target = *context.Target()->AsHero();
  target.CommandsGatherer().RecordInto<CommandUpdateElementColor>(commands, target);
}

Ref<IStatus> ColorElementChangeSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                            IBattleHero& target) {
  ElementColor color = target.HeroColor();
  IStatusesManager& statuses = target.StatusesManager();
  if (const auto earlier = statuses.FindStatusType<ColorElementChangeStatus>()) {
    color = earlier->ChangedToColor();
    statuses.RemoveStatus(*earlier);  // which gives the hero its own colour back
  }
  return New<ColorElementChangeStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                       NextColor(color));
}

Ref<IStatus> DebuffImmunitySkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                        IBattleHero& target) {
  return New<DebuffImmunityStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                   _propertyType);
}

Ref<IStatus> ElementalBarrierSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                          IBattleHero& target) {
  return New<ElementalBarrierStatus>(context.Caster(), target, Turns(), CantBeDispelled(), _color,
                                     context.Grid());
}

Ref<IStatus> HealPerTurnSkillBehaviour::CreateStatus(const BattleContextTarget& context,
                                                     IBattleHero& target) {
  const std::int64_t heal =
      RoundedUpShare(_healOfMaxHealthPerTurnPercent, target.Health().MaxValue());
  return New<HealPerTurnStatus>(context.Caster(), target, Turns(), CantBeDispelled(), heal);
}

Ref<IStatus> ReflectDamageBehaviour::CreateStatus(const BattleContextTarget& context,
                                                  IBattleHero& target) {
  return New<ReflectDamageStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                  _percentOfReflectedDamage, context.Grid());
}

Ref<IStatus> SharedDamageBehaviour::CreateStatus(const BattleContextTarget& context,
                                                 IBattleHero& target) {
  return New<SharedDamageStatus>(context.Caster(), target, Turns(), CantBeDispelled(),
                                 context.Grid());
}

bool ChangeHealthConstSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  if (!IsAliveHero(target)) return false;
  IHealth& health = target->AsHero()->Health();
  return _changeHealthConst <= 0 || health.CurrentValue() < health.MaxValue();
}

void ChangeHealthConstSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                         CommandList& commands) {
  const ChangeHealthType type =
      _changeHealthConst > 0 ? ChangeHealthType::Heal : ChangeHealthType::NormalAttack;
  ChangeHealth(context, _changeHealthConst, type, commands);
}

bool InstantHealSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

void InstantHealSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                   CommandList& commands) {
  const std::int64_t maxHealth = context.Target()->AsHero()->Health().MaxValue();
  ChangeHealth(context, RoundedUpShare(_healInstantOfMaxHealthPercent, maxHealth),
               ChangeHealthType::Heal, commands);
}

bool ReviveConst::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  const IBattleHero* const hero = target ? target->AsHero() : nullptr;
  return hero && hero->IsDied();
}

void ReviveConst::ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) {
  ChangeHealth(context, _healthConst, ChangeHealthType::Heal, commands);
}

bool ChangeManaSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target) && (_changeManaPercent <= 0 || !target->AsHero()->Mana().IsManaFull());
}

void ChangeManaSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                  CommandList& commands) {
  IMana& mana = context.Target()->AsHero()->Mana();
  mana.ChangeManaValue(mana.MaxValue() * _changeManaPercent / 100.0, commands, context.Caster(),
                       false);
}

bool DelayAttackConstSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target) && target->AsHero()->AsEnemy();
}

void DelayAttackConstSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                        CommandList& commands) {
  context.Target()->AsHero()->AsEnemy()->AttackRate().Change(_delayAttackByTurns, commands);
}

bool RemoveStatusesSkillBehaviourBase::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

void RemoveStatusesSkillBehaviourBase::ApplySkillInternal(const BattleContextTarget& context,
                                                          CommandList&) {
  IBattleHero& target = *context.Target()->AsHero();
  for (const Ref<IStatus>& status : target.StatusesManager().GetAllStatuses())
    RemoveStatus(target, *status);
}

void RemoveStatusesSkillBehaviourBase::RemoveStatus(IBattleHero& target, IStatus& status) {
  if (status.IsGlobalStatus()) return;
  if (status.CantBeDispelled() && !_canDispelEffectsWithCantBeDispelledTag) return;
  target.StatusesManager().RemoveStatus(status);
}

void RemoveAllBuffsSkillBehaviour::RemoveStatus(IBattleHero& target, IStatus& status) {
  if (status.StatusType() == StatusType::Buff) {
    RemoveStatusesSkillBehaviourBase::RemoveStatus(target, status);
  }
}

void RemoveAllDebuffsSkillBehaviour::RemoveStatus(IBattleHero& target, IStatus& status) {
  if (status.StatusType() == StatusType::Debuff) {
    RemoveStatusesSkillBehaviourBase::RemoveStatus(target, status);
  }
}

}  // namespace Brannick::Core::Battle
