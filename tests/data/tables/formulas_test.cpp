/*
 * Checks the game's formulas against small tables written as text, with numbers chosen so that
 * rounding, limits and missing rows show in the result. The formulas take all they need as
 * arguments, so the tests share no state and can run in any order.
 */
#include "data/tables/formulas.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/tables/static/offers.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick::Tables {
namespace {

using testing::ElementsAre;
using testing::MatchesRegex;

TEST(Formulas, StatsGrowWithStarsAndLevel) {
  const auto hero = Written<StaticHeroEntity>(R"({
    StarsMin: 3, Attack: 100, Defence: 50, Health: 600,
    AttackIncrement: 3.5, DefenceIncrement: 2.25, HealthIncrement: 18
  })");
  const auto settings = Written<GameSettings>(
      "{HeroStarsDifferenceBonusCoeffAtkDef: 1.5, HeroStarsDifferenceBonusCoeffHp: 2}");
  const auto stats = [&](HeroGrade grade) {
    return std::vector{HeroAttack(hero, settings, grade), HeroDefence(hero, settings, grade),
                       HeroHealth(hero, settings, grade)};
  };
  EXPECT_THAT(stats({.Stars = 3, .Level = 1}), ElementsAre(100, 50, 600));
  EXPECT_THAT(stats({.Stars = 1, .Level = 1}), ElementsAre(100, 50, 600));
  // Attack is 100 + 3 * 3.5 = 110.5, cut to 110, as level 1 has no increment yet. Fewer stars than
  // StarsMin, as in the case before, don't lower the base.
  EXPECT_THAT(stats({.Stars = 3, .Level = 4}), ElementsAre(110, 56, 654))
      << "fractions are cut off";
  // Two stars above the minimum multiply the base by the coefficient twice, but not the increment:
  // 100 * 1.5 * 1.5 + 3.5 = 228.5, and 600 * 2 * 2 + 18 = 2418.
  EXPECT_THAT(stats({.Stars = 5, .Level = 2}), ElementsAre(228, 114, 2418));
  EXPECT_THAT(stats({.Stars = 3, .Level = 0}), ElementsAre(96, 47, 582));
  EXPECT_EQ(HeroAttack(Written<StaticHeroEntity>("{AttackIncrement: 2}"), settings, {}), 0u);
}

TEST(Formulas, PowerIsRoundedHalfToEvenAndCutOffInPreviews) {
  const auto settings = Written<GameSettings>(
      "{PowerFormulaAttackCoeff: 0.5, PowerFormulaDefenceCoeff: 2, PowerFormulaHealth: 0.25}");
  // 2.5 and 3.5 both go to the even neighbour, 2 and 4. The preview cuts 3.5 to 3.
  EXPECT_EQ(HeroPower({.Attack = 5}, settings), 2u);
  EXPECT_EQ(HeroPower({.Attack = 7}, settings), 4u);
  EXPECT_EQ(PreviewedHeroPower({.Attack = 7}, settings), 3u);
  // Attack, defence and health give 5 + 6 + 2 = 13, and the skill level adds the other 10.
  EXPECT_EQ(HeroPower({.Attack = 10, .Defence = 3, .Health = 8, .SkillLevel = 2}, settings), 23u);
}

TEST(Formulas, StarsLimitTheLevel) {
  const auto levels = Written<StaticHeroExps>(R"({Collection: [
    {Level: 4, Stars: 3}, {Level: 1, Stars: 1}, {Level: 2, Stars: 2}, {Level: 3, Stars: 2},
    {Level: 5, Stars: 3}, {Level: 7, Stars: 5}
  ]})");
  std::vector<int> highest;
  for (int stars = 0; stars < 4; ++stars)
    highest.push_back(MaxHeroLevel(levels, stars));
  // The result is the level before the lowest one that needs more stars: with 2 stars that is
  // level 4, so 3. If the table lacks the level before, the level itself is returned, as for 0 and
  // 3 stars. The order of the rows doesn't matter.
  EXPECT_THAT(highest, ElementsAre(1, 1, 3, 7)) << "level 7 has no level before it";
  EXPECT_EQ(MaxHeroLevel({}, 3), 0);
}

TEST(Formulas, EachSkillIsUsedUpToItsLimit) {
  const auto hero = Written<StaticHeroEntity>(R"({
    Skills: [11, 12, 13], SkillsLevelLimits: [10, 20, 30],
    PassiveSkills: [0, 21], PassiveSkillsLevelLimits: [3, 10]
  })");
  const auto skill = [&](int level) {
    return CurrentSkill(hero.Skills(), hero.SkillsLevelLimits(), level);
  };
  // A limit still belongs to its skill: level 10 uses skill 11, and level 11 uses the next one.
  // Beyond the last limit, the last skill stays.
  EXPECT_THAT(
      (std::vector{skill(0), skill(1), skill(10), skill(11), skill(20), skill(21), skill(99)}),
      ElementsAre(0, 11, 11, 12, 12, 13, 13));
  EXPECT_EQ(CurrentSkill(hero.PassiveSkills(), hero.PassiveSkillsLevelLimits(), 3), 0u);
  EXPECT_EQ(CurrentSkill(hero.PassiveSkills(), hero.PassiveSkillsLevelLimits(), 4), 21u);
  // With three skills but only two limits there is no result, not even for level 1, which the
  // first limit would cover.
  EXPECT_EQ(CurrentSkill(hero.Skills(), hero.PassiveSkillsLevelLimits(), 1), 0u)
      << "a skill has no level limit";
}

TEST(Formulas, OfferRewardsDependOnTheLevel) {
  const auto table = Written<StaticOfferRewardsMultipliers>(R"({Collection: [
    {Item: 5, TeamLevel: 20, Multiplier: 4}, {Item: 5, TeamLevel: 10, Multiplier: 2.5},
    {Item: 5, TeamLevel: 10, Multiplier: 1.5}, {Item: 6, Multiplier: 9}
  ]})");
  const struct {
    const char* Reward;
    std::uint32_t Level;
    std::uint32_t Amount;
  } cases[] = {
      {"{Reward: {ItemId: 5, Amount: 3}, UseMulTable: true}", 9, 3},
      // The table has two rows for level 10. The later one counts.
      {"{Reward: {ItemId: 5, Amount: 3}, UseMulTable: true}", 10, 4},
      {"{Reward: {ItemId: 5, Amount: 3}, UseMulTable: true}", 19, 4},
      {"{Reward: {ItemId: 5, Amount: 3}, UseMulTable: true, AmountMul: 7}", 99, 12},
      {"{Reward: {ItemId: 5, Amount: 3}, AmountMul: 0.5}", 3, 4},
      // Item 7 isn't in the table, so AmountMul counts.
      {"{Reward: {ItemId: 7, Amount: 3}, UseMulTable: true, AmountMul: 0.5}", 3, 4},
      {"{Reward: {ItemId: 5, Amount: 3}, AmountMul: 0.5}", 0, 3},  // 0 means an unknown level
      {"{Reward: {ItemId: 5}}", 3, 0},
      {"{HeroReward: 8}", 3, 1},
      {"{HeroReward: 8, Reward: {Amount: 5}}", 3, 5},  // five copies of the hero
  };
  for (const auto& [text, level, amount] : cases) {
    const auto reward = Written<OfferReward>(text);
    // A case with only a hero has no Reward, so the lookup uses item 0, which has no row.
    const std::uint32_t item = reward.Reward() ? reward.Reward()->ItemId() : 0;
    EXPECT_EQ(OfferRewardAmount(reward, level, OfferItemMultiplier(table, item, level)), amount)
        << text << " at level " << level;
  }
}

TEST(Formulas, ReportsBelongToOneBattle) {
  // Negative numbers are accepted, and the sign changes the result. MatchesRegex() compares the
  // whole text, so the length is checked, too.
  EXPECT_THAT(GetWinSeed(-7), MatchesRegex("[0-9a-f]{8}"));
  EXPECT_NE(GetWinSeed(-7), GetWinSeed(7));
  EXPECT_THAT(HashParam(-7, ""), MatchesRegex("[0-9a-f]{16}"));
  EXPECT_NE(HashParam(-7, "12"), HashParam(-7, "13"));
  EXPECT_NE(HashParam(-7, "12"), HashParam(7, "12"));
}

}  // namespace
}  // namespace Brannick::Tables
