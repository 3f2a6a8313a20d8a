#pragma once

#include "battle/engine/core/class_description.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// What a skill does to one target.
class ISkillBehaviour : public Shared {
 public:
  static constexpr ClassDescription kClass{"ISkillBehaviour"};

  virtual const ClassDescription& Class() const = 0;
  template <typename T>
  bool Is() const {
    return Class().Is(T::kClass);
  }

  virtual bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const = 0;
  virtual void ApplySkill(const BattleContextTarget& context, CommandList& commands) = 0;
};

// The base of most behaviours. It does nothing if the target is no longer valid or resists.
class SkillBehaviourBase : public Described<SkillBehaviourBase, ISkillBehaviour> {
 public:
  void ApplySkill(const BattleContextTarget& context, CommandList& commands) override;

 protected:
  virtual void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) = 0;
};

}  // namespace Brannick::Core::Battle
