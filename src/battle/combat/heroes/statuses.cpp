#include "battle/combat/heroes/statuses.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

#include "base/arithmetic.h"
#include "base/format.h"
#include "base/rounding.h"
#include "base/text.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

namespace {

StatusType BuffIf(bool isBuff) {
  return isBuff ? StatusType::Buff : StatusType::Debuff;
}

// The property of one colour follows that of no colour.
StatusChangeHeroPropertyType OfColor(StatusChangeHeroPropertyType raw,
                                     std::optional<ElementColor> color) {
  if (!color) return raw;
  return static_cast<StatusChangeHeroPropertyType>(static_cast<std::int32_t>(raw) + 1 +
                                                   static_cast<std::int32_t>(*color));
}

StatusChangeHeroPropertyType OfDamage(DamagePerTurnType type) {
  using enum StatusChangeHeroPropertyType;
  switch (type) {
    case DamagePerTurnType::Frost:
      return Frost;
    case DamagePerTurnType::Burn:
      return Burn;
    case DamagePerTurnType::Bleed:
      return Bleed;
    case DamagePerTurnType::Delirium:
      return Delirium;
    default:
      return Poison;
  }
}

}  // namespace

StatusBase::StatusBase(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                       bool cantBeDispelled, Battle::StatusType type,
                       Battle::StatusChangeHeroPropertyType propertyType, bool isGlobalStatus)
    : _caster(caster),
      _targetHero(targetHero),
      _turns(std::max<std::int64_t>(duration, 1)),
      _type(type),
      _propertyType(propertyType),
      _cantBeDispelled(cantBeDispelled),
      _isGlobalStatus(isGlobalStatus) {}

void StatusBase::DecreaseTurns() {
  if (_turns > 0) --_turns;
}

std::string StatusBase::FormatDescription(std::string_view rawText) const {
  std::vector<Base::FormatArgument> values;
  if (std::optional<std::string> value = ValueText()) values.emplace_back(*std::move(value));
  Base::FormatResult result =
      Base::TryFormat(Base::ReplaceAll(rawText, "{t}", TurnsText()), values);
  return result ? std::move(result.text) : std::string(rawText);
}

std::string StatusBase::FormatValue(double value) {
  return std::to_string(Base::Floor<std::int64_t>(value));
}

std::string StatusBase::TurnsText() const {
  return std::to_string(_turns);
}

AttackChangeStatus::AttackChangeStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                       std::int64_t duration, bool cantBeDispelled,
                                       double attackChangePercent,
                                       std::optional<ElementColor> color, bool isGlobalStatus)
    : StatusBase(caster, targetHero, duration, cantBeDispelled, Battle::StatusType::Buff,
                 OfColor(Battle::StatusChangeHeroPropertyType::RawAttack, color), isGlobalStatus),
      _percent(attackChangePercent),
      _color(color) {}

StatusType AttackChangeStatus::StatusType() const {
  return BuffIf(ChangeValue() >= 1);
}

void AttackChangeStatus::OnBeginStatus(CommandList&) {
  _modificator = New<StatModifier<std::int64_t>>(ChangeValue());
  TargetHero().AttackPower().AddModificator(_color, _modificator);
}

void AttackChangeStatus::OnEndStatus() {
  TargetHero().AttackPower().RemoveModificator(_color, *_modificator);
}

void AttackChangeStatus::RaisePercent(double addedPercent) {
  _percent += addedPercent;
  IAttackPower& attackPower = TargetHero().AttackPower();
  attackPower.RemoveModificator(_color, *_modificator);
  _modificator = New<StatModifier<std::int64_t>>(ChangeValue());
  attackPower.AddModificator(_color, _modificator);
}

std::int64_t AttackChangeStatus::ChangeValue() const {
  const auto attack = static_cast<double>(TargetHero().AttackPower().GetOriginalRawAttackPower());
  return Base::Ceiling<std::int64_t>(_percent / 100 * attack);
}

SuddenDeathStatus::SuddenDeathStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                     double attackChangePercentBase,
                                     double attackChangePercentPerTurn)
    : AttackChangeStatus(caster, targetHero, std::numeric_limits<std::int64_t>::max(), true,
                         attackChangePercentBase, std::nullopt, true),
      _percentPerTurn(attackChangePercentPerTurn) {}

void SuddenDeathStatus::OnTurnStatus() {
  RaisePercent(_percentPerTurn);
}

BlockSkillUsageStatus::BlockSkillUsageStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                             std::int64_t duration, bool cantBeDispelled)
    : StatusBase(caster, targetHero, duration, cantBeDispelled, Battle::StatusType::Debuff,
                 Battle::StatusChangeHeroPropertyType::BlockSkillUsage) {}

void BlockSkillUsageStatus::OnBeginStatus(CommandList& commands) {
  IBattleHero& hero = TargetHero();
  hero.Mana().SetIsSkillUsageBlocked(true);
  hero.CommandsGatherer().RecordInto<CommandCanUseSkill>(commands, hero, hero.Mana().CanUseSkill());
}

void BlockSkillUsageStatus::OnEndStatus() {
  IBattleHero& hero = TargetHero();
  hero.Mana().SetIsSkillUsageBlocked(false);
  hero.CommandsGatherer().Record<CommandCanUseSkill>(hero, hero.Mana().CanUseSkill());
}

PercentChangeStatusBase::PercentChangeStatusBase(ISkillCaster* caster, IBattleHero& targetHero,
                                                 std::int64_t duration, bool cantBeDispelled,
                                                 Battle::StatusChangeHeroPropertyType propertyType,
                                                 double changePercent, double changeValue)
    : StatusBase(caster, targetHero, duration, cantBeDispelled, BuffIf(changeValue > 0),
                 propertyType),
      _percent(changePercent),
      _modifier(New<StatModifier<double>>(changeValue)) {}

ChangeAccuracyStatus::ChangeAccuracyStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                           std::int64_t duration, bool cantBeDispelled,
                                           double changeValue, double changePercent)
    : PercentChangeStatusBase(caster, targetHero, duration, cantBeDispelled,
                              Battle::StatusChangeHeroPropertyType::Accuracy, changePercent,
                              changeValue) {}

void ChangeAccuracyStatus::OnBeginStatus(CommandList&) {
  TargetHero().Accuracy().AddModificator(Modifier());
}

void ChangeAccuracyStatus::OnEndStatus() {
  TargetHero().Accuracy().RemoveModificator(*Modifier());
}

ChangeCriticalChanceStatus::ChangeCriticalChanceStatus(ISkillCaster* caster,
                                                       IBattleHero& targetHero,
                                                       std::int64_t duration, bool cantBeDispelled,
                                                       double changePercent, double changeValue)
    : PercentChangeStatusBase(caster, targetHero, duration, cantBeDispelled,
                              Battle::StatusChangeHeroPropertyType::CriticalChance, changePercent,
                              changeValue) {}

void ChangeCriticalChanceStatus::OnBeginStatus(CommandList&) {
  TargetHero().CriticalChance().AddModificator(Modifier());
}

void ChangeCriticalChanceStatus::OnEndStatus() {
  TargetHero().CriticalChance().RemoveModificator(*Modifier());
}

ChangeHealAmountStatus::ChangeHealAmountStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                               std::int64_t duration, bool cantBeDispelled,
                                               double multiplierChangePercent)
    : PercentChangeStatusBase(caster, targetHero, duration, cantBeDispelled,
                              Battle::StatusChangeHeroPropertyType::ChangeHealAmount,
                              multiplierChangePercent, multiplierChangePercent / 100) {}

void ChangeHealAmountStatus::OnBeginStatus(CommandList&) {
  TargetHero().Health().HealMultiplier().AddModifier(Modifier());
}

void ChangeHealAmountStatus::OnEndStatus() {
  TargetHero().Health().HealMultiplier().RemoveModifier(*Modifier());
}

ChangeManaMultiplierStatus::ChangeManaMultiplierStatus(ISkillCaster* caster,
                                                       IBattleHero& targetHero,
                                                       std::int64_t duration, bool cantBeDispelled,
                                                       double multiplierChangePercent)
    : PercentChangeStatusBase(caster, targetHero, duration, cantBeDispelled,
                              Battle::StatusChangeHeroPropertyType::ManaMultiplier,
                              multiplierChangePercent, multiplierChangePercent / 100) {}

void ChangeManaMultiplierStatus::OnBeginStatus(CommandList&) {
  TargetHero().Mana().ManaMultiplier().AddModifier(Modifier());
}

void ChangeManaMultiplierStatus::OnEndStatus() {
  TargetHero().Mana().ManaMultiplier().RemoveModifier(*Modifier());
}

ColorElementChangeStatus::ColorElementChangeStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                                   std::int64_t duration, bool cantBeDispelled,
                                                   ElementColor changedToColor)
    : StatusBase(caster, targetHero, duration, cantBeDispelled, Battle::StatusType::Debuff,
                 Battle::StatusChangeHeroPropertyType::ColorElementChange),
      _originalColor(targetHero.HeroColor()),
      _changedToColor(changedToColor) {}

void ColorElementChangeStatus::OnBeginStatus(CommandList&) {
  TargetHero().SetHeroColor(_changedToColor);
}

void ColorElementChangeStatus::OnEndStatus() {
  IBattleHero& hero = TargetHero();
  hero.SetHeroColor(_originalColor);
  hero.CommandsGatherer().Record<CommandUpdateElementColor>(hero);
}

DamagePerTurnStatus::DamagePerTurnStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                         std::int64_t duration, bool cantBeDispelled,
                                         std::int64_t totalDamage,
                                         Battle::DamagePerTurnType damagePerTurnType)
    : StatusBase(caster, targetHero, duration, cantBeDispelled, Battle::StatusType::Debuff,
                 OfDamage(damagePerTurnType)),
      _totalDamage(Base::SaturatingAbsolute(totalDamage)),
      _originalTurns(Turns()),
      _damagePerTurnType(damagePerTurnType) {}

void DamagePerTurnStatus::OnTurnStatus() {
  TargetHero().Health().Change(-Share(), HealthChange(), this);
}

std::int64_t DamagePerTurnStatus::Share() const {
  const std::int64_t share = _totalDamage / _originalTurns;
  return Turns() == 1 ? share + _totalDamage % _originalTurns : share;
}

ChangeHealthType DamagePerTurnStatus::HealthChange() const {
  switch (_damagePerTurnType) {
    case DamagePerTurnType::Poison:
      return ChangeHealthType::Poison;
    case DamagePerTurnType::Frost:
      return ChangeHealthType::Frost;
    case DamagePerTurnType::Burn:
      return ChangeHealthType::Burn;
    case DamagePerTurnType::Bleed:
      return ChangeHealthType::Bleed;
    case DamagePerTurnType::Delirium:
      return ChangeHealthType::Delirium;
  }
  return ChangeHealthType::NormalAttack;
}

DefenseChangeStatusBase::DefenseChangeStatusBase(ISkillCaster* caster, IBattleHero& targetHero,
                                                 std::int64_t duration, bool cantBeDispelled,
                                                 std::int64_t changeValue, double changePercent,
                                                 std::optional<ElementColor> color,
                                                 bool skillDefense)
    : StatusBase(caster, targetHero, duration, cantBeDispelled, BuffIf(changeValue >= 1),
                 OfColor(skillDefense ? Battle::StatusChangeHeroPropertyType::SkillDefense
                                      : Battle::StatusChangeHeroPropertyType::RawDefense,
                         color)),
      _percent(changePercent),
      _color(color),
      _skillDefense(skillDefense),
      _modificator(New<StatModifier<std::int64_t>>(changeValue)) {}

void DefenseChangeStatusBase::OnBeginStatus(CommandList&) {
  TargetHero().DefensePower().AddModificator(_color, _skillDefense, _modificator);
}

void DefenseChangeStatusBase::OnEndStatus() {
  TargetHero().DefensePower().RemoveModificator(_color, _skillDefense, *_modificator);
}

HealPerTurnStatus::HealPerTurnStatus(ISkillCaster* caster, IBattleHero& targetHero,
                                     std::int64_t duration, bool cantBeDispelled,
                                     std::int64_t healPerTurn)
    : StatusBase(caster, targetHero, duration, cantBeDispelled, Battle::StatusType::Buff,
                 Battle::StatusChangeHeroPropertyType::HealPerTurn),
      _healPerTurn(healPerTurn) {}

void HealPerTurnStatus::OnTurnStatus() {
  TargetHero().Health().Change(_healPerTurn, ChangeHealthType::Heal, this);
}

}  // namespace Brannick::Core::Battle
