#pragma once

#include <cstdint>
#include <optional>

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/combat/heroes/status.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"

namespace Brannick::Core::Battle {

class ITrigger;

// What a status adds to a stat, and the percentage that its description shows.
template <typename T>
struct StatChange {
  double Percent;
  T Value;
};

// The common base of all statuses.
class StatusBase : public Described<StatusBase, IStatus> {
 public:
  Battle::StatusType StatusType() const override { return _type; }
  Battle::StatusResolveMode StatusResolveMode() const override {
    return Battle::StatusResolveMode::OnTurnBegin;
  }
  Battle::StatusChangeHeroPropertyType StatusChangeHeroPropertyType() const override {
    return _propertyType;
  }
  bool CantBeDispelled() const final { return _terms.CantBeDispelled; }
  bool IsGlobalStatus() const final { return _isGlobalStatus; }
  std::int64_t Turns() const final { return _terms.Turns; }
  ISkillCaster* Caster() const final { return _terms.Caster; }
  IBattleHero& TargetHero() const final { return _terms.Target; }
  std::uint64_t Priority() const override { return 1; }
  void OnBeginStatus(CommandList&) override {}
  void OnTurnStatus() override {}
  void OnEndStatus() override {}
  void DecreaseTurns() final;
  std::string FormatDescription(std::string_view rawText) const final;

  // Rounds the value down and returns it as text.
  static std::string FormatValue(double value);

 protected:
  StatusBase(const StatusTerms& terms, Battle::StatusType type,
             Battle::StatusChangeHeroPropertyType propertyType, bool isGlobalStatus = false);

  // TurnsText returns the text that replaces {t} in the description, and ValueText the one for {0}.
  virtual std::string TurnsText() const;
  virtual std::optional<std::string> ValueText() const { return std::nullopt; }

 private:
  StatusTerms _terms;
  Battle::StatusType _type;
  Battle::StatusChangeHeroPropertyType _propertyType;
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
class AttackChangeStatus : public Described<AttackChangeStatus, StatusBase> {
 public:
  AttackChangeStatus(const StatusTerms& terms, double attackChangePercent,
                     std::optional<ElementColor> color, bool isGlobalStatus = false);

  // Returns buff or debuff, depending on the percentage, which RaisePercent may have raised.
  Battle::StatusType StatusType() const override;
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 protected:
  // Raises the percentage while the status is active.
  void RaisePercent(double addedPercent);
  std::optional<std::string> ValueText() const override { return FormatValue(_percent); }

 private:
  std::int64_t ChangeValue() const;

  double _percent;
  std::optional<ElementColor> _color;
  Ref<StatModifier<std::int64_t>> _modificator;
};

// Raises attack more and more until the battle ends.
class SuddenDeathStatus final : public Described<SuddenDeathStatus, AttackChangeStatus> {
 public:
  SuddenDeathStatus(ISkillCaster* caster, IBattleHero& targetHero, double attackChangePercentBase,
                    double attackChangePercentPerTurn);

  void OnTurnStatus() override;

 private:
  std::string TurnsText() const override { return "∞"; }

  double _percentPerTurn;
};

// Keeps the hero from using its skill.
class BlockSkillUsageStatus final : public Described<BlockSkillUsageStatus, StatusBase> {
 public:
  explicit BlockSkillUsageStatus(const StatusTerms& terms);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// The common base of statuses that change chances and multipliers.
class PercentChangeStatusBase : public Described<PercentChangeStatusBase, StatusBase> {
 protected:
  PercentChangeStatusBase(const StatusTerms& terms,
                          Battle::StatusChangeHeroPropertyType propertyType,
                          const StatChange<double>& change);

  const Ref<StatModifier<double>>& Modifier() const { return _modifier; }

 private:
  std::optional<std::string> ValueText() const final { return FormatValue(_percent); }

  double _percent;
  Ref<StatModifier<double>> _modifier;
};

class ChangeAccuracyStatus final : public Described<ChangeAccuracyStatus, PercentChangeStatusBase> {
 public:
  ChangeAccuracyStatus(const StatusTerms& terms, const StatChange<double>& change);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

class ChangeCriticalChanceStatus final
    : public Described<ChangeCriticalChanceStatus, PercentChangeStatusBase> {
 public:
  ChangeCriticalChanceStatus(const StatusTerms& terms, const StatChange<double>& change);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// Changes how much health the hero gains from heals.
class ChangeHealAmountStatus final
    : public Described<ChangeHealAmountStatus, PercentChangeStatusBase> {
 public:
  ChangeHealAmountStatus(const StatusTerms& terms, double multiplierChangePercent);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// Changes how much mana the hero gains.
class ChangeManaMultiplierStatus final
    : public Described<ChangeManaMultiplierStatus, PercentChangeStatusBase> {
 public:
  ChangeManaMultiplierStatus(const StatusTerms& terms, double multiplierChangePercent);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
};

// Gives the hero another colour.
class ColorElementChangeStatus final : public Described<ColorElementChangeStatus, StatusBase> {
 public:
  ColorElementChangeStatus(const StatusTerms& terms, ElementColor changedToColor);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
  ElementColor OriginalColor() const { return _originalColor; }
  ElementColor ChangedToColor() const { return _changedToColor; }

 private:
  ElementColor _originalColor;
  ElementColor _changedToColor;
};

// Spreads its total damage over its turns.
class DamagePerTurnStatus final : public Described<DamagePerTurnStatus, StatusBase> {
 public:
  DamagePerTurnStatus(const StatusTerms& terms, std::int64_t totalDamage,
                      Battle::DamagePerTurnType damagePerTurnType);

  Battle::StatusResolveMode StatusResolveMode() const override {
    return Battle::StatusResolveMode::OnTurnEnd;
  }
  void OnTurnStatus() override;
  std::int64_t TotalDamage() const { return _totalDamage; }
  std::int64_t OriginalTurns() const { return _originalTurns; }

 private:
  std::optional<std::string> ValueText() const override { return std::to_string(Share()); }
  // Returns the damage of this turn, which is an equal share of the total. If the total can't be
  // divided evenly, the second-to-last turn also gets the remainder.
  std::int64_t Share() const;
  ChangeHealthType HealthChange() const;

  std::int64_t _totalDamage;
  std::int64_t _originalTurns;
  Battle::DamagePerTurnType _damagePerTurnType;
};

// Prevents all debuffs, or those of one kind.
class DebuffImmunityStatus final : public Described<DebuffImmunityStatus, StatusBase> {
 public:
  DebuffImmunityStatus(const StatusTerms& terms,
                       std::optional<Battle::StatusChangeHeroPropertyType> propertyType);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 private:
  std::optional<Battle::StatusChangeHeroPropertyType> _immuneTo;  // empty for all debuffs
  Ref<ITrigger> _trigger;
};

// The common base of statuses that change the defence against attacks or against skills.
class DefenseChangeStatusBase : public Described<DefenseChangeStatusBase, StatusBase> {
 public:
  void OnBeginStatus(CommandList& commands) final;
  void OnEndStatus() final;

 protected:
  DefenseChangeStatusBase(const StatusTerms& terms, const StatChange<std::int64_t>& change,
                          std::optional<ElementColor> color, bool skillDefense);

 private:
  std::optional<std::string> ValueText() const final { return FormatValue(_percent); }

  double _percent;
  std::optional<ElementColor> _color;
  bool _skillDefense;
  Ref<StatModifier<std::int64_t>> _modificator;
};

class DefenseChangeStatus final : public Described<DefenseChangeStatus, DefenseChangeStatusBase> {
 public:
  DefenseChangeStatus(const StatusTerms& terms, const StatChange<std::int64_t>& change,
                      std::optional<ElementColor> color)
      : Described(terms, change, color, false) {}
};

class SkillDefenseChangeStatus final
    : public Described<SkillDefenseChangeStatus, DefenseChangeStatusBase> {
 public:
  SkillDefenseChangeStatus(const StatusTerms& terms, const StatChange<std::int64_t>& change,
                           std::optional<ElementColor> color)
      : Described(terms, change, color, true) {}
};

// Prevents attacks and debuffs by heroes of one colour.
class ElementalBarrierStatus final : public Described<ElementalBarrierStatus, StatusBase> {
 public:
  ElementalBarrierStatus(const StatusTerms& terms, std::optional<ElementColor> color);

  Battle::StatusChangeHeroPropertyType StatusChangeHeroPropertyType() const override;
  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;
  ElementColor Color() const { return _color; }

 private:
  ElementColor _color;
  Ref<ITrigger> _statusTrigger;
  Ref<ITrigger> _damageTrigger;
};

class HealPerTurnStatus final : public Described<HealPerTurnStatus, StatusBase> {
 public:
  HealPerTurnStatus(const StatusTerms& terms, std::int64_t healPerTurn);

  Battle::StatusResolveMode StatusResolveMode() const override {
    return Battle::StatusResolveMode::OnTurnEnd;
  }
  std::uint64_t Priority() const override { return 1000; }
  void OnTurnStatus() override;

 private:
  std::optional<std::string> ValueText() const override { return std::to_string(_healPerTurn); }

  std::int64_t _healPerTurn;
};

// Reflects a part of the received damage to the attacker.
class ReflectDamageStatus final : public Described<ReflectDamageStatus, StatusBase> {
 public:
  ReflectDamageStatus(const StatusTerms& terms, double percentOfReflectedDamage);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 private:
  std::optional<std::string> ValueText() const override { return FormatValue(_percent); }

  double _percent;
  Ref<ITrigger> _trigger;
};

// Shares received damage among all heroes of the side that have this status.
class SharedDamageStatus final : public Described<SharedDamageStatus, StatusBase> {
 public:
  explicit SharedDamageStatus(const StatusTerms& terms);

  void OnBeginStatus(CommandList& commands) override;
  void OnEndStatus() override;

 private:
  Ref<ITrigger> _trigger;
};

}  // namespace Brannick::Core::Battle
