/*
 * Tests the conditions that decide whether a skill's effect happens. A condition looks at a
 * context, which holds the caster and, where there is one, the target, the new status or the
 * change of health. Conditions are joined into chains with two stages: pre-conditions, tested once
 * for the context, and conditions tested for each target. A chain remembers its last results, and
 * a later chain can ask for them without testing again.
 */
#include "battle/combat/skills/conditions.h"

#include <gmock/gmock.h>

#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using PropertyType = StatusChangeHeroPropertyType;
// Creates a condition for a context with a target and tests it at once. Since the condition is new
// each time, nothing is remembered between calls.
template <template <typename> class Condition, typename... Arguments>
bool Holds(const BattleContextTarget& context, Arguments... arguments) {
  return New<Condition<BattleContextTarget>>(arguments...)->CanTrigger(context);
}

TEST(ConditionsTest, ConditionsAfterAFailedOneAreNotTested) {
  TestBattle battle;
  // With a chance of 50 the first draw fails, the second passes and the third passes too. The last
  // test fails all the same, because the once-per-battle condition was used up by the second. The
  // first test mustn't use it up, or the second would fail as well.
  battle.board.random.Answer({50.0, 49.9999, 0.0});
  const auto chance = New<ConditionChance<BattleContext>>(battle.board.random, 50.0);
  const auto once = New<ConditionOncePerBattle<BattleContext>>();
  const auto conditions = New<Conditions>(ConditionsList<BattleContext>{chance, once});
  const BattleContext context = battle.Context(&battle.ann);

  EXPECT_FALSE(conditions->CanTriggerPreConditions(context));
  EXPECT_TRUE(conditions->CanTriggerPreConditions(context));
  // Reads the stored result. Testing again would need another draw and would find the
  // once-per-battle condition used up.
  EXPECT_TRUE(conditions->GetLastConditionsResult(context));
  EXPECT_FALSE(conditions->CanTriggerPreConditions(context));
  EXPECT_FALSE(conditions->GetLastConditionsResult(context));
  EXPECT_THAT(battle.board.random.Draws(), testing::Each(testing::Pair(0.0, 100.0)));
}

// The draw has to lie clearly below the chance. A distance of 0.0001 is enough, but 0.00001 counts
// as equal, and equal fails. A draw of 100 therefore fails even for a chance of 100, and a chance
// of 0 fails for a draw of 0.
TEST(ConditionsTest, ChanceComparesWithATolerance) {
  TestBattle battle;
  const BattleContextTarget context(battle.Context(&battle.ann), &battle.rat);
  const auto holds = [&](double draw, double chance) {
    battle.board.random.Answer({draw});
    // The reference type is spelled out, since deduction would pass the random source by value.
    return Holds<ConditionChance, IRandom&>(context, battle.board.random, chance);
  };
  EXPECT_TRUE(holds(99.9999, 100.0));
  EXPECT_FALSE(holds(100.0, 100.0));
  EXPECT_FALSE(holds(0.0, 0.0));
  EXPECT_FALSE(holds(50.0, 50.00001));
}

TEST(ConditionsTest, ALaterChainCanUseTheResultOfAnEarlierOne) {
  TestBattle battle;
  battle.rat.SetHeroColor(ElementColor::Blue);
  const auto isBlue =
      New<ConditionHeroColor<BattleContextTarget>>(ConditionTarget::Target, ElementColor::Blue);
  // This chain has no pre-conditions. They still have to be tested before its results can be used,
  // as the steps below show.
  const auto earlier =
      New<Conditions>(ConditionsList<BattleContext>{}, ConditionsList<BattleContextTarget>{isBlue});
  const BattleContext context = battle.Context(&battle.ann);
  const BattleContextTarget rat(context, &battle.rat);
  const BattleContextTarget owl(context, &battle.owl);
  const auto previous = New<ConditionUsePreviousResult<BattleContextTarget>>(earlier);

  EXPECT_TRUE(earlier->CanTriggerForEach(rat));
  EXPECT_FALSE(earlier->CanTriggerForEach(owl));
  EXPECT_FALSE(previous->CanTrigger(rat)) << "the pre-conditions were not tested yet";
  // An empty list of pre-conditions passes. From here on the results found for the two targets
  // count, and they are kept apart: true for the rat and false for the owl.
  earlier->CanTriggerPreConditions(context);
  EXPECT_TRUE(previous->CanTrigger(rat));
  EXPECT_FALSE(previous->CanTrigger(owl));

  // The new colour has no effect on the stored result until the chain is tested for the rat again.
  battle.rat.SetHeroColor(ElementColor::Red);
  EXPECT_TRUE(previous->CanTrigger(rat)) << "the last test counts";
  earlier->CanTriggerForEach(rat);
  EXPECT_FALSE(previous->CanTrigger(rat));
}

TEST(ConditionsTest, HeroConditionsTestTheCasterOrTheTarget) {
  TestBattle battle;
  battle.SetHealth(battle.rat, 50);
  battle.SetMana(battle.rat, 3);  // 60 %, since the maximum is 5
  const BattleContextTarget context(battle.Context(&battle.ann), &battle.rat);
  constexpr auto caster = ConditionTarget::Caster;
  constexpr auto target = ConditionTarget::Target;

  EXPECT_TRUE((Holds<ConditionHeroColor>(context, caster, ElementColor::Red)));
  EXPECT_FALSE((Holds<ConditionHeroColor>(context, target, ElementColor::Red)));
  EXPECT_TRUE((Holds<ConditionHeroClass>(context, caster, HeroClass::Attacker)));

  // Tests the rat's value as a percentage of its maximum. Both comparisons are strict, so a health
  // of exactly 50 % is neither above nor below 50.
  const auto compares = [&](double percent, Comparator comparator, ParameterType parameter) {
    return Holds<ConditionHeroParameterValue>(context, target, percent, comparator, parameter);
  };
  EXPECT_FALSE(compares(50, Comparator::Above, ParameterType::Health));
  EXPECT_FALSE(compares(50, Comparator::Below, ParameterType::Health));
  EXPECT_TRUE(compares(50, Comparator::Above, ParameterType::Mana));
  EXPECT_TRUE(compares(61, Comparator::Below, ParameterType::Mana));

  // A condition on a hero is false if there is no hero to test.
  const BattleContextTarget slot(battle.Context(nullptr), &battle.board.At(0, 0));
  EXPECT_FALSE((Holds<ConditionHeroColor>(slot, caster, ElementColor::Red)));
  EXPECT_FALSE((Holds<ConditionHeroColor>(slot, target, ElementColor::Red)));
  // This kind of context has no target at all. The condition mustn't fall back to the caster, who
  // is red and would match.
  EXPECT_FALSE((New<ConditionHeroColor<BattleContext>>(target, ElementColor::Red)
                    ->CanTrigger(battle.Context(&battle.ann))));
}

TEST(ConditionsTest, StatusesMatchByTypeAndProperty) {
  TestBattle battle;
  const auto poison = New<FakeStatus>(battle.rat, StatusType::Debuff, PropertyType::Poison);
  const auto accuracy = New<FakeStatus>(battle.rat, StatusType::Buff, PropertyType::Accuracy);
  battle.Apply(accuracy);
  battle.Apply(poison);
  // The rat carries both statuses, but the context names only the poison as new. This is what
  // separates the two expected results in the table.
  const BattleContextTarget context(battle.Context(&battle.ann, StatusData{poison}), &battle.rat);

  struct Case {
    std::optional<StatusType> type;
    std::optional<PropertyType> property;
    bool isCarried;
    bool isNew;
  };
  // Type and property have to match in the same status. The rat has a debuff and an accuracy
  // status, but no accuracy debuff, so that case is false. With neither given, the condition on
  // the hero is false, whereas any new status will do for the other one.
  const Case cases[] = {
      {StatusType::Debuff, {}, true, true},
      {StatusType::Buff, {}, true, false},
      {{}, PropertyType::Poison, true, true},
      {{}, PropertyType::Accuracy, true, false},
      {{}, PropertyType::Frost, false, false},
      {StatusType::Debuff, PropertyType::Poison, true, true},
      {StatusType::Debuff, PropertyType::Accuracy, false, false},
      {{}, {}, false, true},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(&each - cases);
    EXPECT_EQ(
        (Holds<ConditionHeroStatus>(context, ConditionTarget::Target, each.type, each.property)),
        each.isCarried);
    EXPECT_EQ((Holds<ConditionNewStatus>(context, each.type, each.property)), each.isNew);
  }

  // The context is the same as before, so the condition must look at the statuses the hero has
  // now.
  battle.rat.StatusesManager().RemoveStatus(*accuracy);
  EXPECT_FALSE(
      (Holds<ConditionHeroStatus>(context, ConditionTarget::Target, std::optional(StatusType::Buff),
                                  std::optional<PropertyType>())));

  const List<ChangeHealthType> blows{ChangeHealthType::NormalAttack, ChangeHealthType::WeakAttack};
  const auto isBlow = New<ConditionHealthChange<BattleContext>>(blows);
  // This context is about a status and not about a change of health, so there is nothing to
  // compare with the list.
  EXPECT_FALSE(isBlow->CanTrigger(context));
  EXPECT_TRUE(isBlow->CanTrigger(battle.Context(nullptr, HealthData{blows[1], -5})));
  EXPECT_FALSE(isBlow->CanTrigger(battle.Context(nullptr, HealthData{ChangeHealthType::Burn, -5})));
}

}  // namespace
}  // namespace Brannick::Core::Battle
