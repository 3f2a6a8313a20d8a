#pragma once

#include <cstdint>
#include <optional>

#include "battle/combat/heroes/stats.h"
#include "battle/combat/heroes/status.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"

namespace Brannick::Core::Battle {

class ITrigger;

// What the kinds of status have in common.
class StatusBase : public IStatus {
 public:
  static constexpr ClassDescription kClass{"StatusBase", &IStatus::kClass};

  Battle::StatusType StatusType() const override { return _type; }
  Battle::StatusResolveMode StatusResolveMode() const override {
    return Battle::StatusResolveMode::OnTurnBegin;
  }
  Battle::StatusChangeHeroPropertyType StatusChangeHeroPropertyType() const override {
    return _propertyType;
  }
  bool CantBeDispelled() const final { return _cantBeDispelled; }
  bool IsGlobalStatus() const final { return _isGlobalStatus; }
  std::int64_t Turns() const final { return _turns; }
  ISkillCaster* Caster() const final { return _caster; }
  IBattleHero& TargetHero() const final { return _targetHero; }
  std::uint64_t Priority() const override { return 1; }
  void OnBeginStatus(CommandList&) override {}
  void OnTurnStatus() override {}
  void OnEndStatus() override {}
  void DecreaseTurns() final;
  std::string FormatDescription(std::string_view rawText) const final;

  // Without its fraction, rounded down.
  static std::string FormatValue(double value);

 protected:
  StatusBase(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
             bool cantBeDispelled, Battle::StatusType type,
             Battle::StatusChangeHeroPropertyType propertyType, bool isGlobalStatus = false);

  // What the description shows for {t} and for {0}.
  virtual std::string TurnsText() const;
  virtual std::optional<std::string> ValueText() const { return std::nullopt; }

 private:
  ISkillCaster* _caster;
  IBattleHero& _targetHero;
  std::int64_t _turns;
  Battle::StatusType _type;
  Battle::StatusChangeHeroPropertyType _propertyType;
  bool _cantBeDispelled;
  bool _isGlobalStatus;
};

enum class DamagePerTurnType : std::int32_t {
  Poison = 0,
  Frost = 1,
  Burn = 2,
  Bleed = 3,
  Delirium = 4
};

// Changes attack by a percentage.
class AttackChangeStatus : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"AttackChangeStatus", &StatusBase::kClass};

  AttackChangeStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                     bool cantBeDispelled, double attackChangePercent,
                     std::optional<ElementColor> color, bool isGlobalStatus = false);

  const ClassDescription& Class() const override { return kClass; }
  // Follows the percentage, which may grow.
  Battle::StatusType StatusType() const override;
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 protected:
  // Grows the change while it is in force.
  void RaisePercent(double addedPercent);
  std::optional<std::string> ValueText() const override { return FormatValue(_percent); }

 private:
  std::int64_t ChangeValue() const;

  double _percent;
  std::optional<ElementColor> _color;
  Ref<StatModifier<std::int64_t>> _modificator;
};

// Raises attack more and more until the battle ends.
class SuddenDeathStatus final : public AttackChangeStatus {
 public:
  static constexpr ClassDescription kClass{"SuddenDeathStatus", &AttackChangeStatus::kClass};

  SuddenDeathStatus(ISkillCaster* caster, IBattleHero& targetHero, double attackChangePercentBase,
                    double attackChangePercentPerTurn);

  const ClassDescription& Class() const override { return kClass; }
  void OnTurnStatus() override;

 private:
  std::string TurnsText() const override { return "∞"; }

  double _percentPerTurn;
};

// Keeps the hero from using its skill.
class BlockSkillUsageStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"BlockSkillUsageStatus", &StatusBase::kClass};

  BlockSkillUsageStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                        bool cantBeDispelled);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// What changes of chances and multipliers have in common.
class PercentChangeStatusBase : public StatusBase {
 protected:
  PercentChangeStatusBase(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                          bool cantBeDispelled, Battle::StatusChangeHeroPropertyType propertyType,
                          double changePercent, double changeValue);

  const Ref<StatModifier<double>>& Modifier() const { return _modifier; }

 private:
  std::optional<std::string> ValueText() const final { return FormatValue(_percent); }

  double _percent;
  Ref<StatModifier<double>> _modifier;
};

class ChangeAccuracyStatus final : public PercentChangeStatusBase {
 public:
  static constexpr ClassDescription kClass{"ChangeAccuracyStatus", &StatusBase::kClass};

  ChangeAccuracyStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                       bool cantBeDispelled, double changeValue, double changePercent);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

class ChangeCriticalChanceStatus final : public PercentChangeStatusBase {
 public:
  static constexpr ClassDescription kClass{"ChangeCriticalChanceStatus", &StatusBase::kClass};

  ChangeCriticalChanceStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                             bool cantBeDispelled, double changePercent, double changeValue);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// Changes how much heals give.
class ChangeHealAmountStatus final : public PercentChangeStatusBase {
 public:
  static constexpr ClassDescription kClass{"ChangeHealAmountStatus", &StatusBase::kClass};

  ChangeHealAmountStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                         bool cantBeDispelled, double multiplierChangePercent);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// Changes how much mana gains give.
class ChangeManaMultiplierStatus final : public PercentChangeStatusBase {
 public:
  static constexpr ClassDescription kClass{"ChangeManaMultiplierStatus", &StatusBase::kClass};

  ChangeManaMultiplierStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                             bool cantBeDispelled, double multiplierChangePercent);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// Gives the hero another colour.
class ColorElementChangeStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"ColorElementChangeStatus", &StatusBase::kClass};

  ColorElementChangeStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                           bool cantBeDispelled, ElementColor changedToColor);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
  ElementColor OriginalColor() const { return _originalColor; }
  ElementColor ChangedToColor() const { return _changedToColor; }

 private:
  ElementColor _originalColor;
  ElementColor _changedToColor;
};

// Deals its total damage in shares over its turns.
class DamagePerTurnStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"DamagePerTurnStatus", &StatusBase::kClass};

  DamagePerTurnStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                      bool cantBeDispelled, std::int64_t totalDamage,
                      Battle::DamagePerTurnType damagePerTurnType);

  const ClassDescription& Class() const override { return kClass; }
  Battle::StatusResolveMode StatusResolveMode() const override {
    return Battle::StatusResolveMode::OnTurnEnd;
  }
  void OnTurnStatus() override;
  std::int64_t TotalDamage() const { return _totalDamage; }
  std::int64_t OriginalTurns() const { return _originalTurns; }

 private:
  std::optional<std::string> ValueText() const override { return std::to_string(Share()); }
  // What the turn deals; the last but one also gets the rest of the division.
  std::int64_t Share() const;
  ChangeHealthType HealthChange() const;

  std::int64_t _totalDamage;
  std::int64_t _originalTurns;
  Battle::DamagePerTurnType _damagePerTurnType;
};

// Keeps debuffs off, all of them or those of one kind.
class DebuffImmunityStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"DebuffImmunityStatus", &StatusBase::kClass};

  DebuffImmunityStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                       bool cantBeDispelled,
                       std::optional<Battle::StatusChangeHeroPropertyType> propertyType);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 private:
  std::optional<Battle::StatusChangeHeroPropertyType> _immuneTo;  // none for all debuffs
  Ref<ITrigger> _trigger;
};

// What changes of the defence against attacks and against skills have in common.
class DefenseChangeStatusBase : public StatusBase {
 public:
  void OnBeginStatus(CommandList& commands) final;
  void OnEndStatus() final;

 protected:
  DefenseChangeStatusBase(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                          bool cantBeDispelled, std::int64_t changeValue, double changePercent,
                          std::optional<ElementColor> color, bool skillDefense);

 private:
  std::optional<std::string> ValueText() const final { return FormatValue(_percent); }

  double _percent;
  std::optional<ElementColor> _color;
  bool _skillDefense;
  Ref<StatModifier<std::int64_t>> _modificator;
};

class DefenseChangeStatus final : public DefenseChangeStatusBase {
 public:
  static constexpr ClassDescription kClass{"DefenseChangeStatus", &StatusBase::kClass};

  DefenseChangeStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                      bool cantBeDispelled, std::int64_t changeValue, double changePercent,
                      std::optional<ElementColor> color)
      : DefenseChangeStatusBase(caster, targetHero, duration, cantBeDispelled, changeValue,
                                changePercent, color, false) {}

  const ClassDescription& Class() const override { return kClass; }
};

class SkillDefenseChangeStatus final : public DefenseChangeStatusBase {
 public:
  static constexpr ClassDescription kClass{"SkillDefenseChangeStatus", &StatusBase::kClass};

  SkillDefenseChangeStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                           bool cantBeDispelled, std::int64_t changeValue, double changePercent,
                           std::optional<ElementColor> color)
      : DefenseChangeStatusBase(caster, targetHero, duration, cantBeDispelled, changeValue,
                                changePercent, color, true) {}

  const ClassDescription& Class() const override { return kClass; }
};

// Keeps off the attacks and debuffs of one colour.
class ElementalBarrierStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"ElementalBarrierStatus", &StatusBase::kClass};

  ElementalBarrierStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                         bool cantBeDispelled, std::optional<ElementColor> color, IGrid& grid);

  const ClassDescription& Class() const override { return kClass; }
  Battle::StatusChangeHeroPropertyType StatusChangeHeroPropertyType() const override;
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
  ElementColor Color() const { return _color; }

 private:
  ElementColor _color;
  IGrid& _grid;
  Ref<ITrigger> _statusTrigger;
  Ref<ITrigger> _damageTrigger;
};

class HealPerTurnStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"HealPerTurnStatus", &StatusBase::kClass};

  HealPerTurnStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                    bool cantBeDispelled, std::int64_t healPerTurn);

  const ClassDescription& Class() const override { return kClass; }
  Battle::StatusResolveMode StatusResolveMode() const override {
    return Battle::StatusResolveMode::OnTurnEnd;
  }
  std::uint64_t Priority() const override { return 1000; }
  void OnTurnStatus() override;

 private:
  std::optional<std::string> ValueText() const override { return std::to_string(_healPerTurn); }

  std::int64_t _healPerTurn;
};

// Gives a part of received damage back to the attacker.
class ReflectDamageStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"ReflectDamageStatus", &StatusBase::kClass};

  ReflectDamageStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                      bool cantBeDispelled, double percentOfReflectedDamage, IGrid& grid);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 private:
  std::optional<std::string> ValueText() const override { return FormatValue(_percent); }

  double _percent;
  IGrid& _grid;
  Ref<ITrigger> _trigger;
};

// Spreads received damage over all heroes of the side that have this status.
class SharedDamageStatus final : public StatusBase {
 public:
  static constexpr ClassDescription kClass{"SharedDamageStatus", &StatusBase::kClass};

  SharedDamageStatus(ISkillCaster* caster, IBattleHero& targetHero, std::int64_t duration,
                     bool cantBeDispelled, IGrid& grid);

  const ClassDescription& Class() const override { return kClass; }
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 private:
  IGrid& _grid;
  Ref<ITrigger> _trigger;
};

}  // namespace Brannick::Core::Battle
