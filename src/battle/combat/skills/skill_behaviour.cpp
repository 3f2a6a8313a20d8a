#include "battle/combat/skills/skill_behaviour.h"

#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/battle_context.h"

namespace Brannick::Core::Battle {

void SkillBehaviourBase::ApplySkill(const BattleContextTarget& context, CommandList& commands) {
  ISkillTarget* const target = context.Target();
  // The target may have changed since it was chosen.
  if (!IsValidTarget(context.Caster(), target)) return;

  const IResists<ISkillBehaviour>* const resists = target->SkillsResists();
  if (!resists || !resists->CanResist(*this)) {
    ApplySkillInternal(context, commands);
  } else if (IBattleHero* const hero = target->AsHero()) {
    hero->Health().Change(0, ChangeHealthType::Resist, commands, context.Caster());
  }
}

}  // namespace Brannick::Core::Battle
