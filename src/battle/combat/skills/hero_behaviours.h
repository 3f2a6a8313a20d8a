/*
 * Holds the parameters of the skill effects on a hero and declares the two steps that use them:
 * IsValidTarget, which selects targets, and ApplySkillInternal, which acts on one. The status
 * behaviours inherit both steps from StatusSkillBehaviour and supply a CreateStatus, while the
 * removing behaviours share a loop and differ in RemoveStatus. The remaining classes implement
 * both steps themselves. The parameters are set in the constructors and don't change afterwards,
 * so one behaviour can be applied to many targets. Some constructors drop the sign of a parameter,
 * and others keep it because it decides between gain and loss.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <optional>

#include "base/arithmetic.h"
#include "battle/combat/heroes/status.h"
#include "battle/combat/skills/skill_behaviour.h"
#include "battle/engine/core/element_color.h"

// Skill behaviours that act on one hero without the damage formula. A percentage of 50 means half.
// An empty colour means all colours.
namespace Brannick::Core::Battle {

// Whether the target is a living hero.
bool IsAliveHero(ISkillTarget* target);

// Gives a living hero a status for some turns.
class StatusSkillBehaviour : public Described<StatusSkillBehaviour, SkillBehaviourBase> {
 public:
  // Not negative for subclasses that pass an absolute value to the constructor. The others pass
  // the number on unchanged, so a negative one would show up here.
  std::int64_t Turns() const { return _turns; }
  // Whether only skills with a special permission can remove the status.
  bool CantBeDispelled() const { return _cantBeDispelled; }
  // Rejects null, targets that aren't heroes and dead heroes.
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 protected:
  // The subclass decides whether to normalise the number of turns before it is passed here.
  StatusSkillBehaviour(std::int64_t turns, bool cantBeDispelled)
      : _turns(turns), _cantBeDispelled(cantBeDispelled) {}

  // Called once for each target to which the skill is applied. The terms contain the caster, the
  // target, the turns and the dispel flag, so amounts that depend on the target have to be
  // calculated here and not in the constructor.
  virtual Ref<IStatus> CreateStatus(const StatusTerms& terms) = 0;
  // Creates the status and adds it to the target. An override that needs a further step should
  // call this version first, as the colour change does.
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

 private:
  // Copied into the terms of each new status; this class itself doesn't count the turns down.
  std::int64_t _turns;
  bool _cantBeDispelled;
};

// Changes a hero's attack by a percentage. The status gets the percentage itself and not an
// amount, unlike the change of defence.
class AttackChangeSkillBehaviour final
    : public Described<AttackChangeSkillBehaviour, StatusSkillBehaviour> {
 public:
  // Negative turns lose their sign, so -3 becomes 3. The saturating function matters for the
  // smallest std::int64_t, whose positive counterpart doesn't fit into the type. The percentage
  // keeps its sign.
  AttackChangeSkillBehaviour(std::int64_t turns, bool cantBeDispelled, double attackChangePercent,
                             std::optional<ElementColor> color)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _attackChangePercent(attackChangePercent),
        _color(color) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // A negative percentage stands for a reduction.
  double _attackChangePercent;
  std::optional<ElementColor> _color;
};

// Changes a hero's defence by a share of its original value. The amount differs from target to
// target, so CreateStatus calculates it.
class DefenseChangeSkillBehaviour final
    : public Described<DefenseChangeSkillBehaviour, StatusSkillBehaviour> {
 public:
  // Only the turns are made positive. A percentage of -25 stays negative and leads to a negative
  // amount.
  DefenseChangeSkillBehaviour(std::int64_t turns, bool cantBeDispelled, double defenseChangePercent,
                              std::optional<ElementColor> color)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _defenseChangePercent(defenseChangePercent),
        _color(color) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // Relates to the original defence of the target and not to its current one.
  double _defenseChangePercent;
  std::optional<ElementColor> _color;
};

// Changes the defence against skills.
class ChangeSkillDefenseSkillBehaviour final
    : public Described<ChangeSkillDefenseSkillBehaviour, StatusSkillBehaviour> {
 public:
  // Takes the same parameters as DefenseChangeSkillBehaviour and treats their signs in the same
  // way.
  ChangeSkillDefenseSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                   double defenseChangePercent, std::optional<ElementColor> color)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _defenseChangePercent(defenseChangePercent),
        _color(color) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // Despite the separate kind of defence, this is a share of the original raw defence that
  // DefenseChangeSkillBehaviour uses too.
  double _defenseChangePercent;
  std::optional<ElementColor> _color;
};

// Changes a hero's accuracy by a share of its original value, rounded up to a whole number.
class ChangeAccuracySkillBehaviour final
    : public Described<ChangeAccuracySkillBehaviour, StatusSkillBehaviour> {
 public:
  ChangeAccuracySkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                               double changeAccuracyPercent)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _changeAccuracyPercent(changeAccuracyPercent) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // A relative share and not a number of points: 10 with an original accuracy of 90 adds 9.
  double _changeAccuracyPercent;
};

// Changes a hero's critical chance in the same way as ChangeAccuracySkillBehaviour changes the
// accuracy.
class ChangeCriticalChanceSkillBehaviour final
    : public Described<ChangeCriticalChanceSkillBehaviour, StatusSkillBehaviour> {
 public:
  ChangeCriticalChanceSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                     double changeCriticalChancePercent)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _changeCriticalChancePercent(changeCriticalChancePercent) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // Also a relative share: 50 with an original chance of 20 adds 10.
  double _changeCriticalChancePercent;
};

// Changes how much health the hero gains from heals.
class ChangeHealAmountSkillBehaviour final
    : public Described<ChangeHealAmountSkillBehaviour, StatusSkillBehaviour> {
 public:
  // Here the turns are passed on with their sign, unlike in the classes above, so the caller has
  // to supply a sensible number.
  ChangeHealAmountSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                 double healChangeValuePercent)
      : Described(turns, cantBeDispelled), _healChangeValuePercent(healChangeValuePercent) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // Reaches the status unchanged, without rounding or a look at the target.
  double _healChangeValuePercent;
};

// Changes how much mana the hero gains.
class ChangeManaMultiplierSkillBehaviour final
    : public Described<ChangeManaMultiplierSkillBehaviour, StatusSkillBehaviour> {
 public:
  // Neither the turns nor the percentage are normalised.
  ChangeManaMultiplierSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                     double changeManaMultiplierPercent)
      : Described(turns, cantBeDispelled),
        _changeManaMultiplierPercent(changeManaMultiplierPercent) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  double _changeManaMultiplierPercent;
};

// Stops a hero from using his skill for some turns. The status has no strength of its own, so the
// terms are all that it needs.
class BlockSkillUsageBehaviour final
    : public Described<BlockSkillUsageBehaviour, StatusSkillBehaviour> {
 public:
  BlockSkillUsageBehaviour(std::int64_t turns, bool cantBeDispelled)
      : Described(turns, cantBeDispelled) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;
};

// Changes the hero's colour to the next one of its cycle.
class ColorElementChangeSkillBehaviour final
    : public Described<ColorElementChangeSkillBehaviour, StatusSkillBehaviour> {
 public:
  // The new colour isn't a parameter, because it depends on the colour that the target has when
  // the skill is applied.
  ColorElementChangeSkillBehaviour(std::int64_t turns, bool cantBeDispelled)
      : Described(turns, cantBeDispelled) {}

 private:
  // Also removes an earlier colour change from the target. It should therefore only be called when
  // the new status is added right afterwards, as the base class does.
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;
  // Adds a command for the new colour after the work of the base class.
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Prevents all debuffs, or those of one kind.
class DebuffImmunitySkillBehaviour final
    : public Described<DebuffImmunitySkillBehaviour, StatusSkillBehaviour> {
 public:
  DebuffImmunitySkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                               std::optional<StatusChangeHeroPropertyType> propertyType)
      : Described(turns, cantBeDispelled), _propertyType(propertyType) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // Passed to the status as it is, so an empty value has to be handled there.
  std::optional<StatusChangeHeroPropertyType> _propertyType;
};

// Prevents attacks and debuffs by heroes of one colour. An empty colour means red.
class ElementalBarrierSkillBehaviour final
    : public Described<ElementalBarrierSkillBehaviour, StatusSkillBehaviour> {
 public:
  // The default is filled in here, so the field always holds a colour. In the classes for attack
  // and defence an empty colour is kept instead, because it has a meaning there.
  ElementalBarrierSkillBehaviour(std::int64_t turns, bool cantBeDispelled,
                                 std::optional<ElementColor> color)
      : Described(turns, cantBeDispelled), _color(color.value_or(ElementColor::Red)) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  ElementColor _color;
};

// Heals a hero by a share of his maximum health each turn.
class HealPerTurnSkillBehaviour final
    : public Described<HealPerTurnSkillBehaviour, StatusSkillBehaviour> {
 public:
  // The percentage comes before the dispel flag here, while the other status behaviours take the
  // flag second. Numbers and bool convert into each other implicitly, so swapped arguments can
  // compile without an error.
  HealPerTurnSkillBehaviour(std::int64_t turns, double healOfMaxHealthPerTurnPercent,
                            bool cantBeDispelled)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _healOfMaxHealthPerTurnPercent(std::fabs(healOfMaxHealthPerTurnPercent)) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  // Not negative, so that the heal can't turn into damage.
  double _healOfMaxHealthPerTurnPercent;
};

// Reflects a part of the received damage to the attacker.
class ReflectDamageBehaviour final
    : public Described<ReflectDamageBehaviour, StatusSkillBehaviour> {
 public:
  ReflectDamageBehaviour(std::int64_t turns, bool cantBeDispelled, double percentOfReflectedDamage)
      : Described(turns, cantBeDispelled), _percentOfReflectedDamage(percentOfReflectedDamage) {}

  // Public, so that other code can read the strength without creating the status.
  double PercentOfReflectedDamage() const { return _percentOfReflectedDamage; }

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  double _percentOfReflectedDamage;
};

// Shares received damage among all heroes with this status.
class SharedDamageBehaviour final : public Described<SharedDamageBehaviour, StatusSkillBehaviour> {
 public:
  // The part of each hero isn't a parameter, because it depends on how many living heroes have the
  // status when damage arrives.
  SharedDamageBehaviour(std::int64_t turns, bool cantBeDispelled)
      : Described(turns, cantBeDispelled) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;
};

// Heals or damages a hero by a fixed amount.
class ChangeHealthConstSkillBehaviour final
    : public Described<ChangeHealthConstSkillBehaviour, SkillBehaviourBase> {
 public:
  // The sign is kept, because it chooses between a heal and damage.
  explicit ChangeHealthConstSkillBehaviour(std::int64_t changeHealthConst)
      : _changeHealthConst(changeHealthConst) {}

  // If the amount is positive, the hero must also be below his maximum health.
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  // Above 0 it heals; 0 and negative amounts are applied as a normal attack.
  std::int64_t _changeHealthConst;
};

// Heals a living hero at once by a share of his maximum health.
class InstantHealSkillBehaviour final
    : public Described<InstantHealSkillBehaviour, SkillBehaviourBase> {
 public:
  // The sign is dropped, so -30 also heals by 30 percent.
  explicit InstantHealSkillBehaviour(double healInstantOfMaxHealthPercent)
      : _healInstantOfMaxHealthPercent(std::fabs(healInstantOfMaxHealthPercent)) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  // The share is rounded up, so even a tiny positive percentage heals by at least 1.
  double _healInstantOfMaxHealthPercent;
};

// Revives a dead hero.
class ReviveConst final : public Described<ReviveConst, SkillBehaviourBase> {
 public:
  // A negative amount becomes positive, since it is applied as a heal: -200 revives with 200.
  explicit ReviveConst(std::int64_t healthConst)
      : _healthConst(Base::SaturatingAbsolute(healthConst)) {}

  // Accepts dead heroes only, in contrast to the other behaviours here.
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  std::int64_t _healthConst;
};

// Gives or takes a share of the hero's maximum mana.
class ChangeManaSkillBehaviour final
    : public Described<ChangeManaSkillBehaviour, SkillBehaviourBase> {
 public:
  // The sign is kept: a positive percentage gives mana and a negative one takes it.
  explicit ChangeManaSkillBehaviour(double changeManaPercent)
      : _changeManaPercent(changeManaPercent) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  // Relates to the maximum and not to the current mana: -50 with a maximum of 90 takes 45.
  double _changeManaPercent;
};

// Delays the next attack of an enemy.
class DelayAttackConstSkillBehaviour final
    : public Described<DelayAttackConstSkillBehaviour, SkillBehaviourBase> {
 public:
  // The sign is dropped, so a negative number can't bring the attack forward.
  explicit DelayAttackConstSkillBehaviour(std::int64_t delayAttackByTurns)
      : _delayAttackByTurns(Base::SaturatingAbsolute(delayAttackByTurns)) {}

  // Besides being alive, the hero must be an enemy, because the attack rate is reached through
  // AsEnemy().
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  std::int64_t _delayAttackByTurns;
};

// Removes statuses from a living hero, except for those of the battle itself.
class RemoveStatusesSkillBehaviourBase
    : public Described<RemoveStatusesSkillBehaviourBase, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 protected:
  // The flag lifts the protection of statuses that are marked as not dispellable. It doesn't
  // affect global statuses.
  explicit RemoveStatusesSkillBehaviourBase(bool canDispelEffectsWithCantBeDispelledTag)
      : _canDispelEffectsWithCantBeDispelledTag(canDispelEffectsWithCantBeDispelledTag) {}

  // Decides about a single status and removes it if allowed. An override should narrow the choice
  // and then call this version, because the checks for global and protected statuses are made
  // here.
  virtual void RemoveStatus(IBattleHero& target, IStatus& status);

 private:
  // Final, so that subclasses can change which statuses are removed but not how the target's
  // statuses are visited.
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) final;

  bool _canDispelEffectsWithCantBeDispelledTag;
};

// Removes the buffs of a hero and leaves statuses of other types alone.
class RemoveAllBuffsSkillBehaviour final
    : public Described<RemoveAllBuffsSkillBehaviour, RemoveStatusesSkillBehaviourBase> {
 public:
  explicit RemoveAllBuffsSkillBehaviour(bool canDispelEffectsWithCantBeDispelledTag)
      : Described(canDispelEffectsWithCantBeDispelledTag) {}

 private:
  void RemoveStatus(IBattleHero& target, IStatus& status) override;
};

// Removes the debuffs of a hero and leaves statuses of other types alone.
class RemoveAllDebuffsSkillBehaviour final
    : public Described<RemoveAllDebuffsSkillBehaviour, RemoveStatusesSkillBehaviourBase> {
 public:
  explicit RemoveAllDebuffsSkillBehaviour(bool canDispelEffectsWithCantBeDispelledTag)
      : Described(canDispelEffectsWithCantBeDispelledTag) {}

 private:
  void RemoveStatus(IBattleHero& target, IStatus& status) override;
};

// Removes statuses of any type. It doesn't override RemoveStatus, so the checks of the base class
// are the only limits.
class RemoveAllStatusesSkillBehaviour final
    : public Described<RemoveAllStatusesSkillBehaviour, RemoveStatusesSkillBehaviourBase> {
 public:
  explicit RemoveAllStatusesSkillBehaviour(bool canDispelEffectsWithCantBeDispelledTag)
      : Described(canDispelEffectsWithCantBeDispelledTag) {}
};

}  // namespace Brannick::Core::Battle
