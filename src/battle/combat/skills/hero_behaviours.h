#pragma once

#include <cmath>
#include <cstdint>
#include <optional>

#include "base/arithmetic.h"
#include "battle/combat/heroes/status.h"
#include "battle/combat/skills/skill_behaviour.h"
#include "battle/engine/core/element_color.h"

// Skill behaviours that act on one hero without the damage formula. Percentages are given in
// percent; a colour that is not given means all of them.
namespace Brannick::Core::Battle {

// Whether the target is a hero that lives.
bool IsAliveHero(ISkillTarget* target);

// Gives a living hero a status for some turns.
class StatusSkillBehaviour : public SkillBehaviourBase {
 public:
  std::int64_t Turns() const { return _turns; }
  // Whether removal skills leave the status alone, unless they are allowed to remove it.
  bool CantBeDispelled() const { return _cantBeDispelled; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 protected:
  StatusSkillBehaviour(std::int64_t turns, bool cantBeDispelled)
      : _turns(turns), _cantBeDispelled(cantBeDispelled) {}

  virtual Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) = 0;
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

 private:
  std::int64_t _turns;
  bool _cantBeDispelled;
};

class AttackChangeSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"AttackChangeSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  AttackChangeSkillBehaviour(std::int64_t turns, bool cantBeDispelled, double attackChangePercent,
                             std::optional<ElementColor> color)
      : StatusSkillBehaviour(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _attackChangePercent(attackChangePercent),
        _color(color) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _attackChangePercent;
  std::optional<ElementColor> _color;
};

class DefenseChangeSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"DefenseChangeSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  DefenseChangeSkillBehaviour(std::int64_t turns, bool cantBeDispelled, double defenseChangePercent,
                              std::optional<ElementColor> color)
      : StatusSkillBehaviour(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _defenseChangePercent(defenseChangePercent),
        _color(color) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _defenseChangePercent;
  std::optional<ElementColor> _color;
};

// Changes the defence against skills.
class ChangeSkillDefenseSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ChangeSkillDefenseSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  ChangeSkillDefenseSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                   double defenseChangePercent, std::optional<ElementColor> color)
      : StatusSkillBehaviour(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _defenseChangePercent(defenseChangePercent),
        _color(color) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _defenseChangePercent;
  std::optional<ElementColor> _color;
};

class ChangeAccuracySkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ChangeAccuracySkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  ChangeAccuracySkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                               double changeAccuracyPercent)
      : StatusSkillBehaviour(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _changeAccuracyPercent(changeAccuracyPercent) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _changeAccuracyPercent;
};

class ChangeCriticalChanceSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ChangeCriticalChanceSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  ChangeCriticalChanceSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                     double changeCriticalChancePercent)
      : StatusSkillBehaviour(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _changeCriticalChancePercent(changeCriticalChancePercent) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _changeCriticalChancePercent;
};

// Changes how much heals give.
class ChangeHealAmountSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ChangeHealAmountSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  ChangeHealAmountSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                 double healChangeValuePercent)
      : StatusSkillBehaviour(turns, cantBeDispelled),
        _healChangeValuePercent(healChangeValuePercent) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _healChangeValuePercent;
};

// Changes how much mana gains give.
class ChangeManaMultiplierSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ChangeManaMultiplierSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  ChangeManaMultiplierSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                     double changeManaMultiplierPercent)
      : StatusSkillBehaviour(turns, cantBeDispelled),
        _changeManaMultiplierPercent(changeManaMultiplierPercent) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _changeManaMultiplierPercent;
};

class BlockSkillUsageBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"BlockSkillUsageBehaviour", &SkillBehaviourBase::kClass};

  BlockSkillUsageBehaviour(std::int64_t turns, bool cantBeDispelled)
      : StatusSkillBehaviour(turns, cantBeDispelled) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;
};

// Gives the hero the next colour of its cycle.
class ColorElementChangeSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ColorElementChangeSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  ColorElementChangeSkillBehaviour(std::int64_t turns, bool cantBeDispelled)
      : StatusSkillBehaviour(turns, cantBeDispelled) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Keeps debuffs off, all of them or those of one kind.
class DebuffImmunitySkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"DebuffImmunitySkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  DebuffImmunitySkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                               std::optional<StatusChangeHeroPropertyType> propertyType)
      : StatusSkillBehaviour(turns, cantBeDispelled), _propertyType(propertyType) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  std::optional<StatusChangeHeroPropertyType> _propertyType;
};

// Keeps off what comes from one colour: red, when none is given.
class ElementalBarrierSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ElementalBarrierSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  ElementalBarrierSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                 std::optional<ElementColor> color)
      : StatusSkillBehaviour(turns, cantBeDispelled), _color(color.value_or(ElementColor::Red)) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  ElementColor _color;
};

class HealPerTurnSkillBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"HealPerTurnSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  HealPerTurnSkillBehaviour(std::int64_t turns, double healOfMaxHealthPerTurnPercent,
                            bool cantBeDispelled)
      : StatusSkillBehaviour(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _healOfMaxHealthPerTurnPercent(std::fabs(healOfMaxHealthPerTurnPercent)) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _healOfMaxHealthPerTurnPercent;
};

// Gives a part of received damage back.
class ReflectDamageBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"ReflectDamageBehaviour", &SkillBehaviourBase::kClass};

  ReflectDamageBehaviour(std::int64_t turns, bool cantBeDispelled, double percentOfReflectedDamage)
      : StatusSkillBehaviour(turns, cantBeDispelled),
        _percentOfReflectedDamage(percentOfReflectedDamage) {}

  const ClassDescription& Class() const override { return kClass; }
  double PercentOfReflectedDamage() const { return _percentOfReflectedDamage; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;

  double _percentOfReflectedDamage;
};

// Spreads received damage over all heroes with this status.
class SharedDamageBehaviour final : public StatusSkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"SharedDamageBehaviour", &SkillBehaviourBase::kClass};

  SharedDamageBehaviour(std::int64_t turns, bool cantBeDispelled)
      : StatusSkillBehaviour(turns, cantBeDispelled) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  Ref<IStatus> CreateStatus(const BattleContextTarget& context, IBattleHero& target) override;
};

// Heals or hurts by a fixed amount.
class ChangeHealthConstSkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"ChangeHealthConstSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  explicit ChangeHealthConstSkillBehaviour(std::int64_t changeHealthConst)
      : _changeHealthConst(changeHealthConst) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  std::int64_t _changeHealthConst;
};

class InstantHealSkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"InstantHealSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  explicit InstantHealSkillBehaviour(double healInstantOfMaxHealthPercent)
      : _healInstantOfMaxHealthPercent(std::fabs(healInstantOfMaxHealthPercent)) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  double _healInstantOfMaxHealthPercent;
};

// Brings a dead hero back.
class ReviveConst final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"ReviveConst", &SkillBehaviourBase::kClass};

  explicit ReviveConst(std::int64_t healthConst)
      : _healthConst(Base::SaturatingAbsolute(healthConst)) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  std::int64_t _healthConst;
};

class ChangeManaSkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"ChangeManaSkillBehaviour", &SkillBehaviourBase::kClass};

  explicit ChangeManaSkillBehaviour(double changeManaPercent)
      : _changeManaPercent(changeManaPercent) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  double _changeManaPercent;
};

// Puts off the next attack of an enemy.
class DelayAttackConstSkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"DelayAttackConstSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  explicit DelayAttackConstSkillBehaviour(std::int64_t delayAttackByTurns)
      : _delayAttackByTurns(Base::SaturatingAbsolute(delayAttackByTurns)) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  std::int64_t _delayAttackByTurns;
};

// Takes statuses off a living hero; those of the whole battle stay.
class RemoveStatusesSkillBehaviourBase : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"RemoveStatusesSkillBehaviourBase",
                                           &SkillBehaviourBase::kClass};

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 protected:
  explicit RemoveStatusesSkillBehaviourBase(bool canDispelEffectsWithCantBeDispelledTag)
      : _canDispelEffectsWithCantBeDispelledTag(canDispelEffectsWithCantBeDispelledTag) {}

  virtual void RemoveStatus(IBattleHero& target, IStatus& status);

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) final;

  bool _canDispelEffectsWithCantBeDispelledTag;
};

class RemoveAllBuffsSkillBehaviour final : public RemoveStatusesSkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"RemoveAllBuffsSkillBehaviour",
                                           &RemoveStatusesSkillBehaviourBase::kClass};

  explicit RemoveAllBuffsSkillBehaviour(bool canDispelEffectsWithCantBeDispelledTag)
      : RemoveStatusesSkillBehaviourBase(canDispelEffectsWithCantBeDispelledTag) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  void RemoveStatus(IBattleHero& target, IStatus& status) override;
};

class RemoveAllDebuffsSkillBehaviour final : public RemoveStatusesSkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"RemoveAllDebuffsSkillBehaviour",
                                           &RemoveStatusesSkillBehaviourBase::kClass};

  explicit RemoveAllDebuffsSkillBehaviour(bool canDispelEffectsWithCantBeDispelledTag)
      : RemoveStatusesSkillBehaviourBase(canDispelEffectsWithCantBeDispelledTag) {}

  const ClassDescription& Class() const override { return kClass; }

 private:
  void RemoveStatus(IBattleHero& target, IStatus& status) override;
};

class RemoveAllStatusesSkillBehaviour final : public RemoveStatusesSkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"RemoveAllStatusesSkillBehaviour",
                                           &RemoveStatusesSkillBehaviourBase::kClass};

  explicit RemoveAllStatusesSkillBehaviour(bool canDispelEffectsWithCantBeDispelledTag)
      : RemoveStatusesSkillBehaviourBase(canDispelEffectsWithCantBeDispelledTag) {}

  const ClassDescription& Class() const override { return kClass; }
};

}  // namespace Brannick::Core::Battle
