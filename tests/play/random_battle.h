#pragma once

#include <cstdint>
#include <vector>

#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "tests/play/dice.h"
#include "tests/play/random_skills.h"
#include "tests/support/battle/whole_battle.h"

namespace Brannick::Core::Battle {

// A random battle. The seed decides everything: board, teams, waves, skills and rules.
class RandomBattle {
 public:
  explicit RandomBattle(std::int32_t seed);

  // Plays any action that the player may choose.
  Ref<CommandList> PlayAnything();
  // Plays a recorded move.
  Ref<CommandList> Repeat(const IBattleMove& move);

  const std::vector<IBattleMove>& Moves();
  bool IsEnded() { return battle.Controller().IsGameEnded(); }
  bool HasKillGoal() { return _hasKillGoal && battle.Config().AsGoals(); }
  // The heroes and the enemies of all waves.
  const std::vector<IBattleHero*>& Everybody() const { return _everybody; }

 private:
  Ref<CommandList> Tap();
  Ref<CommandList> UseSkill();
  Ref<CommandList> UseConsumable();
  Ref<CommandList> Repeat(const GridClick& move);
  Ref<CommandList> Repeat(const SkillUse& move);
  Ref<CommandList> Repeat(const ConsumableUse& move);
  Ref<CommandList> Repeat(const Battle::ReviveAll& move);

  // Gives the grid its first items.
  BattleGrid& Furnish();
  void AddTeams();
  void AddGoals();
  BattleHeroData MakeHero(std::int32_t strength);

  Random _random;
  Dice _dice;
  CommandsGatherer _gatherer;

 public:
  BattleGrid grid;
  WholeBattle battle;

 private:
  RandomSkills _skills;
  bool _isAutomatic;
  bool _hasKillGoal = false;
  std::vector<IBattleHero*> _everybody;
};

}  // namespace Brannick::Core::Battle
