/*
 * Checks how a target is chosen from a list of heroes, first by single rules and then by a
 * selector that follows its rules with a probability and otherwise draws a hero at random. The
 * three heroes of the fixture share some of their values, so the tests also fix which of two equal
 * heroes wins.
 */
#include "battle/engine/controllers/target_selectors.h"

#include <gtest/gtest.h>

#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

class TargetSelectorsTest : public testing::Test {
 protected:
  TargetSelectorsTest() {
    cat.AddAdditionalData(battle);
    // This makes cat the hero with the most mana.
    battle.SetMana(cat, 3);
  }

  TestBattle battle;
  TestGrid& board = battle.board;
  BattleHero ann{board.gatherer, board.random, {.Health = 50}};
  BattleHero bob{board.gatherer, board.random, {.HeroColor = ElementColor::Blue, .Health = 30}};
  BattleHero cat{board.gatherer,
                 board.random,
                 {.HeroColor = ElementColor::Blue,
                  .HeroClass = HeroClass::Tank,
                  .PositionForSkills = {2, 0},
                  .Health = 30,
                  .MaxMana = 5}};
  const HeroList heroes{&ann, &bob, &cat};
};

TEST_F(TargetSelectorsTest, RulesFindTheirHero) {
  using Rule = HeroStateBasedTargetingRule;
  EXPECT_EQ(ClassBasedTargetingRule(HeroClass::Tank, 1).TryApplyRule(heroes), &cat);
  EXPECT_EQ(ClassBasedTargetingRule(HeroClass::Mage, 1).TryApplyRule(heroes), nullptr);
  // Bob and cat are both blue, and the first one in the list is taken.
  EXPECT_EQ(ColorBasedTargetingRule(ElementColor::Blue, 1).TryApplyRule(heroes), &bob);
  EXPECT_EQ(SlotBasedTargetingRule(2, 1).TryApplyRule(heroes), &cat);
  struct Case {
    Rule::HeroStatistic statistic;
    Rule::State state;
    IBattleHero* found;
  };
  // Bob and cat tie for the lowest health with 30, and no hero is given any attack power, so these
  // cases also expect the first of the equal heroes.
  for (const Case& each : {Case{Rule::HeroStatistic::Health, Rule::State::Min, &bob},
                           Case{Rule::HeroStatistic::Health, Rule::State::Max, &ann},
                           Case{Rule::HeroStatistic::Mana, Rule::State::Max, &cat},
                           Case{Rule::HeroStatistic::Attack, Rule::State::Max, &ann}}) {
    const Rule rule(each.statistic, each.state, 1);
    EXPECT_EQ(rule.TryApplyRule(heroes), each.found);
    EXPECT_FALSE(rule.CanApplyRule({}));
  }
}

TEST_F(TargetSelectorsTest, ARuleIsFollowedWithItsProbability) {
  // No hero is purple, so this rule finds nobody in spite of its probability of 1.
  const ColorBasedTargetingRule red(ElementColor::Purple, 1);
  const ClassBasedTargetingRule tank(HeroClass::Tank, 0.4f);
  const TargetingRuleSet rules({&red, &tank});
  const TargetingRuleSet useless({&red});
  RuleBasedTargetSelector selector(board.random, rules);
  RuleBasedTargetSelector lost(board.random, useless);

  // An empty list gives null without using up a random number.
  EXPECT_EQ(selector.SelectTarget({}), nullptr);
  EXPECT_TRUE(board.random.Draws().empty());
  // The gaps separate the three calls. A draw of 0.4 still meets the probability of 0.4 and yields
  // cat. With 0.4001 the tank rule is not followed, and the next answer, 1, picks bob by his
  // index. The useless rule set ends in a draw of 0, which picks ann.
  board.random.Answer({0.4, /**/ 0.4001, 1, /**/ 0, 0});
  EXPECT_EQ(selector.SelectTarget(heroes), &cat);
  EXPECT_EQ(selector.SelectTarget(heroes), &bob);
  EXPECT_EQ(lost.SelectTarget(heroes), &ann);
  EXPECT_EQ(board.random.Draws().size(), 5u);
}

}  // namespace
}  // namespace Brannick::Core::Battle
