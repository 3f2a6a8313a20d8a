/*
 * Drives heroes through a small test battle. The first test follows a skill from empty mana
 * through blocking and use to the death of its owner. The second changes nearly every stat of an
 * enemy and expects `Reset` to restore them, and the third looks up team members by life and
 * color.
 */
#include "battle/combat/heroes/battle_hero.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/targets_dto.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CountedSkill final : public ISkill {
 public:
  int uses = 0;

  SkillTargetsList GetTargets(ISkillCaster*, HeroSpan, EnemySpan, BattleGrid&) override {
    return {};
  }
  bool ApplySkill(const BattleContext&, SkillTargetsList&, bool isSilent,
                  CommandList* chainedCommands) override {
    // Counts only uses that are not silent and come without a list of chained commands, so the
    // test also checks how the hero calls the skill.
    uses += !isSilent && !chainedCommands;
    return true;
  }
};

TEST(BattleHeroTest, ASkillCostsAllMana) {
  const auto skill = New<CountedSkill>();
  BattleHeroData data = TestBattle::Hero();
  data.Skill = skill;
  TestBattle battle(data);
  BattleHero& ann = battle.ann;
  const auto useSkill = [&] {
    // The story is cleared before each attempt, so it afterwards holds only what that attempt
    // recorded.
    battle.board.gatherer.Clear();
    return ann.UseSkill(battle.team.Heroes(), battle.wave.Heroes(), battle.board.grid);
  };
  // Fills the mana with 5 points. The commands go to a temporary list and so stay out of the
  // story.
  const auto fillMana = [&] { ann.Mana().ChangeManaValue(5, *CommandList::New(), &ann, false); };

  EXPECT_FALSE(useSkill());
  fillMana();
  // Full mana is not enough while the skill is blocked. The refused attempt costs nothing, because
  // the skill works after unblocking without another refill.
  ann.Mana().SetIsSkillUsageBlocked(true);
  EXPECT_FALSE(useSkill());
  ann.Mana().SetIsSkillUsageBlocked(false);
  EXPECT_TRUE(useSkill());
  EXPECT_THAT(battle.Story(), ElementsAre("ChangeMana Ann -5 0 true", "CanUseSkill Ann false"));
  EXPECT_EQ(skill->uses, 1);

  // The hit kills Ann, and filling her mana no longer helps. The record of her death is cleared at
  // the start of `useSkill`, so an empty story means that the refused attempt recorded nothing.
  ann.Health().Change(-100, ChangeHealthType::NormalAttack, &battle.rat);
  fillMana();
  EXPECT_FALSE(useSkill());
  EXPECT_THAT(battle.Story(), IsEmpty());
  EXPECT_EQ(skill->uses, 1);
}

TEST(BattleHeroTest, AResetUndoesEverything) {
  TestBattle battle;
  BattleEnemyHero& rat = battle.rat;
  battle.Apply(New<AttackChangeStatus>(StatusTerms{&battle.ann, rat, 3, true}, 50, std::nullopt));
  // One modifier object serves several stats at once, so `Reset` must detach it from each of them.
  const auto ten = New<StatModifier<std::int64_t>>(10);
  const auto half = New<StatModifier<double>>(-0.5);
  rat.AttackPower().AddModificator(std::nullopt, ten);
  rat.DefensePower().AddModificator(std::nullopt, false, ten);
  // The same modifier is added once with each flag, and both ways of reading the defense are
  // checked after the reset.
  rat.DefensePower().AddModificator(std::nullopt, true, ten);
  rat.Accuracy().AddModificator(half);
  rat.CriticalChance().AddModificator(New<StatModifier<double>>(50));
  rat.Health().HealMultiplier().AddModifier(half);
  rat.Mana().ChangeManaValue(5, *CommandList::New(), &rat, false);
  rat.AttackRate().Change(5);
  // `Hit` kills the rat, but `FinishDeath` is not called. `Reset` therefore has to undo a death
  // that was never completed.
  rat.Health().Hit(-100, ChangeHealthType::NormalAttack, *CommandList::New(), &battle.ann);
  EXPECT_TRUE(rat.IsDied());
  rat.Reset();
  EXPECT_FALSE(rat.IsDied());
  EXPECT_THAT(rat.StatusesManager().GetAllStatuses(), IsEmpty());
  EXPECT_EQ(rat.AttackPower().GetCurrentRawAttackPower(), 100);
  EXPECT_EQ(rat.DefensePower().GetCurrentRawDefense(), 100);
  EXPECT_EQ(rat.DefensePower().GetDefensePower(std::nullopt, true), 100);
  EXPECT_EQ(rat.Accuracy().CurrentValue(), 100);
  EXPECT_EQ(rat.CriticalChance().CurrentValue(), 0);
  EXPECT_EQ(rat.Health().HealMultiplier().CurrentValue(), 1);
  EXPECT_EQ(rat.Mana().CurrentValue(), 0);
  EXPECT_EQ(rat.AttackRate().CurrentValue(), 1);
  EXPECT_EQ(rat.ToString(), "BattleEnemyHero HeroClass:Tank HeroColor:Green");
}

TEST(BattlePlayerHeroesTest, FindsHeroesByLifeAndCurrentColor) {
  TestBattle battle;
  // The status turns Bob red. The lookup must use this current color, which puts him beside Ann
  // and leaves nobody under blue.
  battle.Apply(New<ColorElementChangeStatus>(StatusTerms{&battle.rat, battle.bob, 2, false},
                                             ElementColor::Red));
  EXPECT_THAT(battle.team.GetHeroes(ElementColor::Red), ElementsAre(&battle.ann, &battle.bob));
  EXPECT_THAT(battle.team.GetHeroes(ElementColor::Blue), IsEmpty());
  battle.ann.Health().Change(-100, ChangeHealthType::NormalAttack, &battle.rat);
  EXPECT_THAT(battle.team.GetAliveHeroes(), ElementsAre(&battle.bob));
  EXPECT_FALSE(battle.team.IsAllDied());
  battle.bob.Health().Change(-100, ChangeHealthType::NormalAttack, &battle.rat);
  EXPECT_TRUE(battle.team.IsAllDied());
  // A team without heroes counts as defeated.
  EXPECT_TRUE(BattlePlayerHeroes({}).IsAllDied());
}

}  // namespace
}  // namespace Brannick::Core::Battle
