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

// Returns the variant of `raw` for one colour. The enum lists these variants directly after `raw`,
// which is for all colours.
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

StatusBase::StatusBase(const StatusTerms& terms, Battle::StatusType type,
                       Battle::StatusChangeHeroPropertyType propertyType, bool isGlobalStatus)
    : _terms(terms), _type(type), _propertyType(propertyType), _isGlobalStatus(isGlobalStatus) {
  _terms.Turns = std::max<std::int64_t>(terms.Turns, 1);
}

void StatusBase::DecreaseTurns() {
  if (_terms.Turns > 0) --_terms.Turns;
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
  return std::to_string(_terms.Turns);
}

AttackChangeStatus::AttackChangeStatus(const StatusTerms& terms, double attackChangePercent,
                                       std::optional<ElementColor> color, bool isGlobalStatus)
    : Described(terms, Battle::StatusType::Buff,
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
  AttackPower& attackPower = TargetHero().AttackPower();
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
    : Described({caster, targetHero, std::numeric_limits<std::int64_t>::max(), true},
                attackChangePercentBase, std::nullopt, true),
      _percentPerTurn(attackChangePercentPerTurn) {}

void SuddenDeathStatus::OnTurnStatus() {
  RaisePercent(_percentPerTurn);
}

BlockSkillUsageStatus::BlockSkillUsageStatus(const StatusTerms& terms)
    : Described(terms, Battle::StatusType::Debuff,
                Battle::StatusChangeHeroPropertyType::BlockSkillUsage) {}

void BlockSkillUsageStatus::OnBeginStatus(CommandList& commands) {
  IBattleHero& hero = TargetHero();
  hero.Mana().SetIsSkillUsageBlocked(true);
  hero.CommandsGatherer().RecordInto<CommandCanUseSkill>(commands, &hero,
                                                         hero.Mana().CanUseSkill());
}

void BlockSkillUsageStatus::OnEndStatus() {
  IBattleHero& hero = TargetHero();
  hero.Mana().SetIsSkillUsageBlocked(false);
  hero.CommandsGatherer().Record<CommandCanUseSkill>(&hero, hero.Mana().CanUseSkill());
}

PercentChangeStatusBase::PercentChangeStatusBase(const StatusTerms& terms,
                                                 Battle::StatusChangeHeroPropertyType propertyType,
                                                 const StatChange<double>& change)
    : Described(terms, BuffIf(change.Value > 0), propertyType),
      _percent(change.Percent),
      _modifier(New<StatModifier<double>>(change.Value)) {}

ChangeAccuracyStatus::ChangeAccuracyStatus(const StatusTerms& terms,
                                           const StatChange<double>& change)
    : Described(terms, Battle::StatusChangeHeroPropertyType::Accuracy, change) {}

void ChangeAccuracyStatus::OnBeginStatus(CommandList&) {
  TargetHero().Accuracy().AddModificator(Modifier());
}

void ChangeAccuracyStatus::OnEndStatus() {
  TargetHero().Accuracy().RemoveModificator(*Modifier());
}

ChangeCriticalChanceStatus::ChangeCriticalChanceStatus(const StatusTerms& terms,
                                                       const StatChange<double>& change)
    : Described(terms, Battle::StatusChangeHeroPropertyType::CriticalChance, change) {}

void ChangeCriticalChanceStatus::OnBeginStatus(CommandList&) {
  TargetHero().CriticalChance().AddModificator(Modifier());
}

void ChangeCriticalChanceStatus::OnEndStatus() {
  TargetHero().CriticalChance().RemoveModificator(*Modifier());
}

ChangeHealAmountStatus::ChangeHealAmountStatus(const StatusTerms& terms,
                                               double multiplierChangePercent)
    : Described(terms, Battle::StatusChangeHeroPropertyType::ChangeHealAmount,
                {multiplierChangePercent, multiplierChangePercent / 100}) {}

void ChangeHealAmountStatus::OnBeginStatus(CommandList&) {
  TargetHero().Health().HealMultiplier().AddModifier(Modifier());
}

void ChangeHealAmountStatus::OnEndStatus() {
  TargetHero().Health().HealMultiplier().RemoveModifier(*Modifier());
}

ChangeManaMultiplierStatus::ChangeManaMultiplierStatus(const StatusTerms& terms,
                                                       double multiplierChangePercent)
    : Described(terms, Battle::StatusChangeHeroPropertyType::ManaMultiplier,
                {multiplierChangePercent, multiplierChangePercent / 100}) {}

void ChangeManaMultiplierStatus::OnBeginStatus(CommandList&) {
  TargetHero().Mana().ManaMultiplier().AddModifier(Modifier());
}

void ChangeManaMultiplierStatus::OnEndStatus() {
  TargetHero().Mana().ManaMultiplier().RemoveModifier(*Modifier());
}

ColorElementChangeStatus::ColorElementChangeStatus(const StatusTerms& terms,
                                                   ElementColor changedToColor)
    : Described(terms, Battle::StatusType::Debuff,
                Battle::StatusChangeHeroPropertyType::ColorElementChange),
      _originalColor(terms.Target.HeroColor()),
      _changedToColor(changedToColor) {}

void ColorElementChangeStatus::OnBeginStatus(CommandList&) {
  TargetHero().SetHeroColor(_changedToColor);
}

void ColorElementChangeStatus::OnEndStatus() {
  IBattleHero& hero = TargetHero();
  hero.SetHeroColor(_originalColor);
  hero.CommandsGatherer().Record<CommandUpdateElementColor>(&hero);
}

DamagePerTurnStatus::DamagePerTurnStatus(const StatusTerms& terms, std::int64_t totalDamage,
                                         Battle::DamagePerTurnType damagePerTurnType)
    : Described(terms, Battle::StatusType::Debuff, OfDamage(damagePerTurnType)),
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

DefenseChangeStatusBase::DefenseChangeStatusBase(const StatusTerms& terms,
                                                 const StatChange<std::int64_t>& change,
                                                 std::optional<ElementColor> color,
                                                 bool skillDefense)
    : Described(terms, BuffIf(change.Value >= 1),
                OfColor(skillDefense ? Battle::StatusChangeHeroPropertyType::SkillDefense
                                     : Battle::StatusChangeHeroPropertyType::RawDefense,
                        color)),
      _percent(change.Percent),
      _color(color),
      _skillDefense(skillDefense),
      _modificator(New<StatModifier<std::int64_t>>(change.Value)) {}

void DefenseChangeStatusBase::OnBeginStatus(CommandList&) {
  TargetHero().DefensePower().AddModificator(_color, _skillDefense, _modificator);
}

void DefenseChangeStatusBase::OnEndStatus() {
  TargetHero().DefensePower().RemoveModificator(_color, _skillDefense, *_modificator);
}

HealPerTurnStatus::HealPerTurnStatus(const StatusTerms& terms, std::int64_t healPerTurn)
    : Described(terms, Battle::StatusType::Buff, Battle::StatusChangeHeroPropertyType::HealPerTurn),
      _healPerTurn(healPerTurn) {}

void HealPerTurnStatus::OnTurnStatus() {
  TargetHero().Health().Change(_healPerTurn, ChangeHealthType::Heal, this);
}

}  // namespace Brannick::Core::Battle
