#pragma once

#include "battle/combat/skills/skill_behaviour.h"

// With these skill behaviours, statuses react to a change of health, for example by reflecting
// damage. The context contains the data of that change.
namespace Brannick::Core::Battle {

// Deals a part of the damage to the attacker.
class DamageInternalSkillBehaviour final
    : public Described<DamageInternalSkillBehaviour, SkillBehaviourBase> {
 public:
  explicit DamageInternalSkillBehaviour(double percentOfReflectedDamage)
      : _percentOfReflectedDamage(percentOfReflectedDamage) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  double _percentOfReflectedDamage;
};

// Records that the hero was immune to a hit.
class ImmuneInternalSkillBehaviour final
    : public Described<ImmuneInternalSkillBehaviour, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Divides the damage among the heroes that share it.
class ShareDamageInternalSkillBehaviour final
    : public Described<ShareDamageInternalSkillBehaviour, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

}  // namespace Brannick::Core::Battle
