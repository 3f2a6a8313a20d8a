/*
 * Tests how goals are counted down, either by deaths found in the recorded commands or by removed
 * items. DecreaseGoals searches the gatherer, including lists nested in other commands, and adds a
 * CommandChangeGoal there for progress. A death goes to the first goal in the list that matches,
 * so the order of the goals matters.
 */
#include "battle/engine/controllers/goals.h"

#include <gmock/gmock.h>

#include "battle/combat/skills/skill_interface.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

struct GoalsTest : testing::Test {
  TestBattle battle;
  CommandsGatherer& gatherer = battle.board.gatherer;
  Goal kills{List<const ClassDescription*>{&IBattleEnemyHero::kClass}, 3};
  // Enemies match this goal as well, being heroes, but `kills` comes first in the list and takes
  // them.
  Goal moreKills{List<const ClassDescription*>{&IBattleHero::kClass}, 3};
  Goal tiles{ItemList{New<Shield>(2), New<ColorItem>(ElementColor::Red)}, 1};
  // Holds pointers to the goals above, so it is declared after them.
  Goals goals{{&tiles, &kills, &moreKills}};

  // Records an enemy's attack with a skill that killed a hero.
  void RecordNestedDeath(IBattleHero& killed) {
    // The death lies two levels deep: in the list of a skill, which lies in the list of an attack.
    const Ref<CommandList> skill = CommandList::New();
    gatherer.RecordInto<CommandHeroDie>(*skill, &killed);
    const Ref<CommandList> attack = CommandList::New();
    gatherer.RecordInto<CommandUseSkill>(*attack, nullptr, nullptr, false,
                                         List<CommandUseSkill::SkillData>{{nullptr, {}, skill}});
    gatherer.Record<CommandEnemyAttack>(&killed, true, &killed, attack);
  }
};

TEST_F(GoalsTest, EachDeathCountsOnceForTheFirstGoalThatMatches) {
  gatherer.Record<CommandHeroDie>(&battle.rat);
  RecordNestedDeath(battle.rat);
  goals.DecreaseGoals(gatherer);
  // One death at the top level and one nested, 3 - 2 = 1.
  EXPECT_EQ(kills.Current(), 1);
  EXPECT_EQ(moreKills.Current(), 3);
  EXPECT_THAT(RecordNames(gatherer.Commands()),
              ElementsAre("CommandHeroDie", "CommandEnemyAttack", "CommandChangeGoal",
                          "CommandChangeGoal"));

  // The same commands are still in the gatherer, but their deaths have been counted and don't
  // count again.
  goals.DecreaseGoals(gatherer);
  EXPECT_EQ(kills.Current(), 1);
  // Two more enemies die, but the goal `kills` only needs one. The other death doesn't count for
  // the next goal, `moreKills`.
  for (int deaths = 0; deaths < 2; ++deaths)
    RecordNestedDeath(battle.rat);
  goals.DecreaseGoals(gatherer);
  EXPECT_EQ(kills.Current(), 0);
  // HowMany keeps the number the goal started with, while Current counts down.
  EXPECT_EQ(kills.HowMany(), 3);
  EXPECT_TRUE(kills.IsGoalReached());
  EXPECT_EQ(moreKills.Current(), 3);

  gatherer.Clear();
  // A hero of the player is no IBattleEnemyHero, so his death passes `kills` by and reaches
  // `moreKills`.
  gatherer.Record<CommandHeroDie>(&battle.ann);
  goals.DecreaseGoals(gatherer);
  EXPECT_EQ(moreKills.Current(), 2);
  EXPECT_FALSE(goals.AreGoalsReached());
}

TEST_F(GoalsTest, ItemsMatchByTheirCurrentState) {
  // A shield has to be in the same state as the one in the goal, 2 and not 1.
  goals.DecreaseGoalsWithItemRemoved(gatherer, *New<Shield>(1));
  goals.DecreaseGoalsWithItemRemoved(gatherer, *New<ColorItem>(ElementColor::Blue));
  EXPECT_EQ(tiles.Current(), 1);
  EXPECT_TRUE(gatherer.Commands().IsEmpty());
  goals.DecreaseGoalsWithItemRemoved(gatherer, *New<Shield>(2));
  // Either item of the goal counts. The shield has already brought it to 0, where it stays, but
  // this match still records a command.
  goals.DecreaseGoalsWithItemRemoved(gatherer, battle.board.Top<ColorItem>(0, 0));
  EXPECT_EQ(tiles.Current(), 0);
  EXPECT_EQ(gatherer.Commands().Size(), 2u);

  // More than the 3 that are left, so the goal stops at 0.
  kills.DecreaseGoal(5);
  moreKills.DecreaseGoal(3);
  EXPECT_EQ(kills.Current(), 0);
  EXPECT_TRUE(goals.AreGoalsReached());
}

}  // namespace
}  // namespace Brannick::Core::Battle
