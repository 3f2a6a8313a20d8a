#pragma once

#include <cmath>
#include <cstdint>
#include <utility>

#include "base/arithmetic.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/combat/skills/skill_behaviour.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"

// Skill behaviours that take health or mana from a hero. Percentages are of the caster's attack,
// unless the name says otherwise.
namespace Brannick::Core::Battle {

// The parameters of the damage formula for the skills of one side.
struct SkillAttackConfig {
  double AttackRandomMin;
  double AttackRandomMax;
  double AttackLinearCoefficient;
  double AttackPowerCoefficient;
  const IElementColorDamageModifiers& ElementColorDamageModifiers;
};

// The base of all behaviours that use the damage formula.
class DamageSkillBehaviourBase : public Described<DamageSkillBehaviourBase, SkillBehaviourBase> {
 public:
  // The kind of the hit and the health change, which is negative.
  using Damage = std::pair<ChangeHealthType, std::int64_t>;

  const SkillAttackConfig& Config() const { return _config; }

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

  Damage GetDamage(IBattleHero& caster, IBattleHero& target, double percent) const;
  // Draws one random number.
  Damage GetDamage(IRandom& random, std::int64_t casterAttack, ElementColor casterColor,
                   std::int64_t targetDefense, ElementColor targetColor) const;

 protected:
  explicit DamageSkillBehaviourBase(const SkillAttackConfig& config) : _config(config) {}

  Damage GetDamageOfAttack(IBattleHero& caster, IBattleHero& target,
                           std::int64_t casterAttack) const;
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) final;
  virtual void ApplySkillInternal(IBattleHero& caster, IBattleHero& target,
                                  CommandList& commands) = 0;

 private:
  SkillAttackConfig _config;
};

class InstantDamageSkillBehaviour final
    : public Described<InstantDamageSkillBehaviour, DamageSkillBehaviourBase> {
 public:
  InstantDamageSkillBehaviour(double damagePercentOfCasterAttack, const SkillAttackConfig& config)
      : Described(config), _damagePercentOfCasterAttack(std::fabs(damagePercentOfCasterAttack)) {}

 private:
  void ApplySkillInternal(IBattleHero& caster, IBattleHero& target, CommandList& commands) override;

  double _damagePercentOfCasterAttack;
};

// Deals damage and heals the caster by a part of it.
class VampirismSkillBehaviour final
    : public Described<VampirismSkillBehaviour, DamageSkillBehaviourBase> {
 public:
  VampirismSkillBehaviour(double damagePercentOfCasterAttack, double lifeStealPercent,
                          const SkillAttackConfig& config)
      : Described(config),
        _damagePercentOfCasterAttack(damagePercentOfCasterAttack),
        _lifeStealPercent(lifeStealPercent) {}

 private:
  void ApplySkillInternal(IBattleHero& caster, IBattleHero& target, CommandList& commands) override;

  double _damagePercentOfCasterAttack;
  double _lifeStealPercent;
};

// Deals more damage the more mana the target has.
class FullManaDamageSkillBehaviour final
    : public Described<FullManaDamageSkillBehaviour, DamageSkillBehaviourBase> {
 public:
  FullManaDamageSkillBehaviour(double minDamagePercentOfCasterAttack,
                               double maxDamagePercentOfCasterAttack,
                               const SkillAttackConfig& config)
      : Described(config),
        _minDamagePercentOfCasterAttack(minDamagePercentOfCasterAttack),
        _maxDamagePercentOfCasterAttack(maxDamagePercentOfCasterAttack) {}

 private:
  void ApplySkillInternal(IBattleHero& caster, IBattleHero& target, CommandList& commands) override;

  double _minDamagePercentOfCasterAttack;
  double _maxDamagePercentOfCasterAttack;
};

// Deals a fixed amount of damage, spread over several turns.
class DamagePerTurnConstSkillBehaviour final
    : public Described<DamagePerTurnConstSkillBehaviour, StatusSkillBehaviour> {
 public:
  DamagePerTurnConstSkillBehaviour(std::int64_t turns, std::int64_t totalDamage,
                                   bool cantBeDispelled, DamagePerTurnType damagePerTurnType)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _totalDamage(Base::SaturatingAbsolute(totalDamage)),
        _damagePerTurnType(damagePerTurnType) {}

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  std::int64_t _totalDamage;
  DamagePerTurnType _damagePerTurnType;
};

class DamagePerTurnSkillBehaviour final
    : public Described<DamagePerTurnSkillBehaviour, StatusSkillBehaviour> {
 public:
  DamagePerTurnSkillBehaviour(std::int64_t turns, double damagePercentOfCasterAttack,
                              bool cantBeDispelled, DamagePerTurnType damagePerTurnType)
      : Described(Base::SaturatingAbsolute(turns), cantBeDispelled),
        _damagePercentOfCasterAttack(std::fabs(damagePercentOfCasterAttack)),
        _damagePerTurnType(damagePerTurnType) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  Ref<IStatus> CreateStatus(const StatusTerms& terms) override;

  double _damagePercentOfCasterAttack;
  DamagePerTurnType _damagePerTurnType;
};

// Gives a part of the target's health to the caster.
class StealHealthSkillBehaviour final
    : public Described<StealHealthSkillBehaviour, SkillBehaviourBase> {
 public:
  explicit StealHealthSkillBehaviour(double stealHealthPercent)
      : _stealHealthPercent(std::fabs(stealHealthPercent)) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  double _stealHealthPercent;
};

// Gives a part of the target's mana to the caster.
class StealManaSkillBehaviour final
    : public Described<StealManaSkillBehaviour, SkillBehaviourBase> {
 public:
  explicit StealManaSkillBehaviour(double stealManaPercent)
      : _stealManaPercent(std::fabs(stealManaPercent)) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  double _stealManaPercent;
};

}  // namespace Brannick::Core::Battle
