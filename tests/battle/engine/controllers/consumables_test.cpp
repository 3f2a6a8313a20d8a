/*
 * Checks that a consumable accepts chosen targets just when they fit what it offered before.
 * GetTargets stores the candidates in the item, and UseConsumable compares the player's choice
 * with them, applies the skill and records how many uses are left. A refused choice costs no use
 * and records no command.
 */
#include "battle/engine/controllers/consumables.h"

#include <gmock/gmock.h>

#include "battle/engine/core/battle_commands.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

// A skill with a single effect, for which the player picks some of his heroes.
class PickingSkill final : public ISkill {
 public:
  std::int32_t maxTargets = 1;
  std::vector<ISkillTarget*> applied;

  // Offers the whole team in one chain with one effect, and ignores the caster.
  SkillTargetsList GetTargets(ISkillCaster*, HeroSpan heroes, EnemySpan, BattleGrid&) override {
    return {{{List<ISkillTarget*>(heroes.begin(), heroes.end()), maxTargets}}};
  }
  // Reads the first effect without a check, so lists of another shape have to be refused before
  // they get here. The returned false doesn't matter to UseConsumable, which still reports
  // success.
  bool ApplySkill(const BattleContext&, SkillTargetsList& targets, bool, CommandList*) override {
    const auto& chosen = targets[0][0].Targets;
    applied.insert(applied.end(), chosen.begin(), chosen.end());
    return false;
  }
};

struct ConsumablesTest : testing::Test, TestBattle {
  const HeroSpan heroes = team.Heroes();
  Ref<PickingSkill> skill = New<PickingSkill>();
  BattleConsumableItem item{skill};
  BattleConsumableInfo info{board.gatherer, 2, item};

  // Takes the list by value, so that tests can pass braces where UseConsumable needs a variable.
  bool Use(SkillTargetsList targets) { return info.UseConsumable(targets, heroes, {}, board.grid); }
};

TEST_F(ConsumablesTest, OnlyCandidatesAreAccepted) {
  EXPECT_FALSE(Use({})) << "GetTargets has not been called yet";
  item.GetTargets(heroes, {}, board.grid);
  EXPECT_EQ(item.GetValidTargetsCount(), 1);

  EXPECT_FALSE(Use({}));
  EXPECT_FALSE(Use({{}}));
  EXPECT_FALSE(Use({{{{&rat}, 1}}}));
  EXPECT_EQ(info.Count(), 2u);
  EXPECT_TRUE(board.gatherer.Commands().IsEmpty());

  // One call of GetTargets serves both uses. The count goes from 2 to 1 and then 0, and each
  // command holds the number after its use.
  EXPECT_TRUE(Use({{{{&bob}, 1}}}));
  EXPECT_TRUE(Use({{{{&ann}, 1}}}));
  EXPECT_FALSE(Use({{{{&ann}, 1}}})) << "none is left";
  EXPECT_THAT(skill->applied, ElementsAre(&bob, &ann));
  const auto used = board.gatherer.GetCommands<CommandUsedBattleConsumable>();
  ASSERT_EQ(used.size(), 2u);
  EXPECT_EQ(used[0]->UsageLeft, 1u);
  EXPECT_EQ(used[1]->UsageLeft, 0u);
}

TEST_F(ConsumablesTest, WithoutAChoiceAllTargetsCount) {
  // With two heroes and a maximum of two there is nothing to choose, so the offered list is passed
  // back as it is.
  skill->maxTargets = 2;
  const SkillTargetsList targets = item.GetTargets(heroes, {}, board.grid);
  EXPECT_EQ(item.GetValidTargetsCount(), 2);
  EXPECT_TRUE(Use(targets));
  EXPECT_THAT(skill->applied, ElementsAre(&ann, &bob));

  // Shares the skill with the first item, yet has no info: items are looked up by identity.
  BattleConsumableItem other(skill);
  const Battle::BattleConsumablesInfo consumables({&info});
  EXPECT_EQ(consumables.GetInfo(&item), &info);
  EXPECT_EQ(consumables.GetInfo(&other), nullptr);
}

}  // namespace
}  // namespace Brannick::Core::Battle
