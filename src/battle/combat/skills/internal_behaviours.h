#pragma once

#include "battle/combat/skills/skill_behaviour.h"

// Behaviours of the skills that statuses install: they work on the health change that set them off.
namespace Brannick::Core::Battle {

// Gives a part of the damage back.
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

// Shows a hit that did nothing.
class ImmuneInternalSkillBehaviour final
    : public Described<ImmuneInternalSkillBehaviour, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Spreads the damage over the heroes that share it.
class ShareDamageInternalSkillBehaviour final
    : public Described<ShareDamageInternalSkillBehaviour, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

}  // namespace Brannick::Core::Battle
