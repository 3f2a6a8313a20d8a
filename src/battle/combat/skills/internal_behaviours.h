#pragma once

#include "battle/combat/skills/skill_behaviour.h"

// Behaviours of the skills that statuses install: they work on the health change that set them off.
namespace Brannick::Core::Battle {

// Gives a part of the damage back.
class DamageInternalSkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"DamageInternalSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  explicit DamageInternalSkillBehaviour(double percentOfReflectedDamage)
      : _percentOfReflectedDamage(percentOfReflectedDamage) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  double _percentOfReflectedDamage;
};

// Shows a hit that did nothing.
class ImmuneInternalSkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"ImmuneInternalSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Spreads the damage over the heroes that share it.
class ShareDamageInternalSkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"ShareDamageInternalSkillBehaviour",
                                           &SkillBehaviourBase::kClass};

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

}  // namespace Brannick::Core::Battle
