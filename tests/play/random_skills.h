#pragma once

#include "battle/combat/skills/damage_behaviours.h"
#include "tests/play/dice.h"
#include "tests/support/battle/whole_battle.h"

namespace Brannick::Core::Battle {

// Makes skills with random targets, behaviours and conditions.
class RandomSkills {
 public:
  RandomSkills(Dice& dice, WholeBattle& battle);

  // Makes a skill. If it is for a consumable, the player picks some of its targets.
  Ref<ISkill> Make(bool isConsumable = false);
  Ref<Conditions> MakeConditions(const Ref<Conditions>& previous);
  // Adds a passive skill, which reacts to events.
  void AddPassive(IBattleHero& hero);
  const IResists<ISkillBehaviour>& MakeResists();

 private:
  Ref<SkillTargetsBase> MakeTargets(bool isConsumable, bool isForGrid);
  Ref<ISkillBehaviour> MakeBehaviour(bool isForGrid);

  Dice& _dice;
  WholeBattle& _battle;
  SkillAttackConfig _attack;
};

}  // namespace Brannick::Core::Battle
