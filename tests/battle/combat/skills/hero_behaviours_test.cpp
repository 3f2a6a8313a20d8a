/*
 * Checks the behaviours that act on heroes, with Ann as the caster. Most of them give a status,
 * which the fixture fetches back from the target to compare its turns and its effect on the stats.
 * Others change health, mana or attack rate at once and are checked through the recorded story.
 * The last test turns this round and checks which statuses the removing behaviours leave. The
 * stats in the fixture are chosen so that percentages give fractions, which makes the rounding
 * visible.
 */
#include "battle/combat/skills/hero_behaviours.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "battle/combat/heroes/statuses.h"
#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

// The battle is a base class, so a test can name its heroes directly. Percentages are taken from
// the stats set here: 10 percent of 55 accuracy is 5.5, and 10 percent of 95 health is 9.5.
struct HeroBehavioursTest : testing::Test, TestBattle {
  HeroBehavioursTest()
      : TestBattle({.Health = 95,
                    .AttackPower = 100,
                    .DefensePower = 100,
                    .MaxMana = 25,
                    .CriticalChance = 11,
                    .Accuracy = 55}) {}

  // Commands pile up here over a whole test, so a test that compares the story sees the results of
  // its earlier calls too.
  Ref<CommandList> commands = CommandList::New();

  using TestBattle::Apply;
  void Apply(Ref<ISkillBehaviour> behaviour, IBattleHero& target) {
    behaviour->ApplySkill(BattleContextTarget(Context(&ann), &target), *commands);
  }
  // Returns the status that the behaviour gives the target.
  Ref<IStatus> Give(Ref<ISkillBehaviour> behaviour, IBattleHero& target) {
    // Earlier statuses would add to the next value and could be found in place of the new one.
    target.StatusesManager().Reset();
    Apply(behaviour, target);
    // Asking for the base class finds a status whatever its own type is. The result is null if the
    // behaviour gave none.
    return target.StatusesManager().FindStatus(IStatus::kClass);
  }
  // Writes the status given to Bob as its class name and turns, with "lasting" if it cannot be
  // dispelled, and checks on the way that Ann is its caster and Bob its target.
  std::string Describe(Ref<ISkillBehaviour> behaviour) {
    const Ref<IStatus> status = Give(behaviour, bob);
    if (!status) return "none";
    EXPECT_EQ(status->Caster(), &ann);
    EXPECT_EQ(&status->TargetHero(), &bob);
    return std::string(status->Class().name) + " " + std::to_string(status->Turns()) +
           (status->CantBeDispelled() ? " lasting" : "");
  }
};

TEST_F(HeroBehavioursTest, StatusesGetTheirTurns) {
  const std::optional<ElementColor> any;
  // Turns given as a negative number count by their size, so -3 becomes 3, and the flag after them
  // makes the status lasting.
  EXPECT_EQ(Describe(New<AttackChangeSkillBehaviour>(-3, true, 10, any)),
            "AttackChangeStatus 3 lasting");
  EXPECT_EQ(Describe(New<DefenseChangeSkillBehaviour>(-3, false, 10, any)),
            "DefenseChangeStatus 3");
  EXPECT_EQ(Describe(New<ChangeSkillDefenseSkillBehaviour>(-3, false, 10, any)),
            "SkillDefenseChangeStatus 3");
  EXPECT_EQ(Describe(New<ChangeAccuracySkillBehaviour>(-3, false, 10)), "ChangeAccuracyStatus 3");
  EXPECT_EQ(Describe(New<ChangeCriticalChanceSkillBehaviour>(-3, false, 10)),
            "ChangeCriticalChanceStatus 3");
  // This one differs: -3 turns become 1 instead of 3.
  EXPECT_EQ(Describe(New<ChangeHealAmountSkillBehaviour>(-3, false, 10)),
            "ChangeHealAmountStatus 1");
  EXPECT_EQ(Describe(New<ChangeManaMultiplierSkillBehaviour>(2, false, 10)),
            "ChangeManaMultiplierStatus 2");
  EXPECT_EQ(Describe(New<BlockSkillUsageBehaviour>(2, true)), "BlockSkillUsageStatus 2 lasting");
  EXPECT_EQ(Describe(New<DebuffImmunitySkillBehaviour>(2, false, std::nullopt)),
            "DebuffImmunityStatus 2");
  EXPECT_EQ(Describe(New<HealPerTurnSkillBehaviour>(-3, -10, true)), "HealPerTurnStatus 3 lasting");
  EXPECT_EQ(Describe(New<ReflectDamageBehaviour>(2, false, 10)), "ReflectDamageStatus 2");
  EXPECT_EQ(Describe(New<SharedDamageBehaviour>(2, false)), "SharedDamageStatus 2");
  // Without a colour the barrier falls back to the red one.
  const Ref<IStatus> barrier = Give(New<ElementalBarrierSkillBehaviour>(2, false, any), bob);
  EXPECT_EQ(barrier->StatusChangeHeroPropertyType(),
            StatusChangeHeroPropertyType::RedElementalBarrier);
}

TEST_F(HeroBehavioursTest, StatusesTakeTheirValueFromTheOriginalStat) {
  const std::optional<ElementColor> any;
  // 7 / 100 * 100 is a little more than 7, so it is rounded up to 8.
  Give(New<DefenseChangeSkillBehaviour>(1, false, 7, any), bob);
  EXPECT_EQ(bob.DefensePower().GetCurrentRawDefense(), 108);
  // Rounding goes up for negative values too: a little less than -7 becomes -7 and leaves 93.
  // Rounding away from zero would leave 92.
  Give(New<ChangeSkillDefenseSkillBehaviour>(1, false, -7, any), bob);
  EXPECT_EQ(bob.DefensePower().GetDefensePower(any, true), 93);
  // 10 percent of 55 is 5.5. Rounded up, this adds 6 and gives 61, while -5.5 becomes -5 and gives
  // 50. Both start from 55 because Give clears the earlier status.
  Give(New<ChangeAccuracySkillBehaviour>(1, false, 10), bob);
  EXPECT_EQ(bob.Accuracy().CurrentValue(), 61);
  Give(New<ChangeAccuracySkillBehaviour>(1, false, -10), bob);
  EXPECT_EQ(bob.Accuracy().CurrentValue(), 50);
  // 100 percent means the stat once more, so 11 becomes 22 and not 111.
  Give(New<ChangeCriticalChanceSkillBehaviour>(1, false, 100), bob);
  EXPECT_EQ(bob.CriticalChance().CurrentValue(), 22);
  const Ref<IStatus> heal = Give(New<HealPerTurnSkillBehaviour>(1, 10, false), bob);
  // Empties the story, so that the heal of the turn stands alone in the check below.
  TakeStory();
  heal->OnTurnStatus();
  // 10 percent of 95 is 9.5, rounded up to 10. Bob has full health, so the heal is recorded but
  // his health stays at 95.
  EXPECT_THAT(Story(), ElementsAre("ChangeHealth Bob Heal 10 95 HealPerTurnStatus"));
}

TEST_F(HeroBehavioursTest, ColorsChangeInACycle) {
  using enum ElementColor;
  // Red, green and blue form one ring, and yellow and purple change into each other.
  const std::pair<ElementColor, ElementColor> steps[] = {
      {Red, Green}, {Green, Blue}, {Blue, Red}, {Yellow, Purple}, {Purple, Yellow}};
  const auto change = New<ColorElementChangeSkillBehaviour>(2, false);
  const auto changedTo = [&] {
    // A new change replaces the old one, so Bob holds a single status even after the second change
    // at the end.
    EXPECT_EQ(bob.StatusesManager().GetAllStatuses().size(), 1u);
    return bob.StatusesManager().FindStatusType<ColorElementChangeStatus>()->ChangedToColor();
  };
  for (const auto& [from, to] : steps) {
    // Without this, the change would start from the colour left by the previous step instead of
    // the one set here.
    bob.StatusesManager().Reset();
    bob.SetHeroColor(from);
    Apply(change, bob);
    EXPECT_EQ(changedTo(), to);
  }
  // Bob's own colour is purple and the status has made him yellow. Starting from his own colour
  // would give yellow again, so purple proves that the changed colour counts.
  Apply(change, bob);
  EXPECT_EQ(changedTo(), Purple) << "a second change starts from the colour of the first one";
  // Five changes in the loop and the one after it.
  EXPECT_EQ(std::ranges::count(RecordNames(*commands), "CommandUpdateElementColor"), 6);
}

TEST_F(HeroBehavioursTest, HealthManaAndAttacksChangeAtOnce) {
  // Bob is wounded, so that he can be healed, and the rat is dead, so that it can be revived.
  SetHealth(bob, 50);
  SetHealth(rat, 0);

  Apply(New<ChangeHealthConstSkillBehaviour>(5), bob);
  Apply(New<ChangeHealthConstSkillBehaviour>(5), ann);  // no effect, since Ann has full health
  Apply(New<ChangeHealthConstSkillBehaviour>(-5), ann);
  // The sign is ignored for heals and revivals, so -10 heals Bob by 10, and -20 brings the rat
  // back with 20 health.
  Apply(New<InstantHealSkillBehaviour>(-10), bob);
  // A heal does not raise the dead, and a revival does nothing to the living, so this call and the
  // last revival leave no record.
  Apply(New<InstantHealSkillBehaviour>(10), rat);
  Apply(New<ReviveConst>(-20), rat);
  Apply(New<ReviveConst>(20), bob);
  // The amount is a percentage of the mana limit: 10 percent of 25 is 2.5.
  Apply(New<ChangeManaSkillBehaviour>(10), bob);
  Apply(New<ChangeManaSkillBehaviour>(-10), bob);
  SetMana(bob, 25);
  // Mana is full at this point, so the change leaves no record.
  Apply(New<ChangeManaSkillBehaviour>(10), bob);
  EXPECT_THAT(
      Story(*commands),
      ElementsAre("ChangeHealth Bob Heal 5 55 Ann", "ChangeHealth Ann NormalAttack -5 90 Ann",
                  "ChangeHealth Bob Heal 10 65 Ann", "ChangeHealth Rat Heal 20 20 Ann",
                  "HeroResurrect Rat", "ChangeMana Bob 2.500000 2.500000 false",
                  "CanUseSkill Bob false", "ChangeMana Bob -2.500000 0 false",
                  "CanUseSkill Bob false"));

  const auto delay = New<DelayAttackConstSkillBehaviour>(-2);
  Apply(delay, owl);
  EXPECT_EQ(owl.AttackRate().CurrentValue(), 3);
  // Bob, who is on Ann's side, and a grid slot both have no attack to delay.
  EXPECT_FALSE(delay->IsValidTarget(&ann, &bob));
  EXPECT_FALSE(delay->IsValidTarget(&ann, &board.At(0, 0)));
}

TEST_F(HeroBehavioursTest, RemovalSparesProtectedStatuses) {
  using Property = StatusChangeHeroPropertyType;
  const auto buff = New<FakeStatus>(bob, StatusType::Buff, Property::RawAttack);
  const auto debuff = New<FakeStatus>(bob, StatusType::Debuff, Property::Poison);
  const auto lasting = New<FakeStatus>(bob, StatusType::Debuff, Property::Burn);
  lasting->cantBeDispelled = true;
  const auto global = New<FakeStatus>(bob, StatusType::Buff, Property::Accuracy);
  global->isGlobal = true;
  // Puts the same four statuses back on Bob before each removal, so the cases do not depend on one
  // another, and returns what is left.
  const auto leaves = [&](Ref<ISkillBehaviour> behaviour) {
    bob.StatusesManager().Reset();
    for (const Ref<FakeStatus>& status : {buff, debuff, lasting, global})
      Apply(status);
    Apply(behaviour, bob);
    return bob.StatusesManager().GetAllStatuses();
  };
  // The global status is a buff as well, yet it stays even though the flag is true.
  EXPECT_THAT(leaves(New<RemoveAllBuffsSkillBehaviour>(true)),
              ElementsAre(debuff, lasting, global));
  EXPECT_THAT(leaves(New<RemoveAllDebuffsSkillBehaviour>(false)),
              ElementsAre(buff, lasting, global));
  EXPECT_THAT(leaves(New<RemoveAllStatusesSkillBehaviour>(false)), ElementsAre(lasting, global));
  // The flag decides about the lasting status, which is gone this time. The global one stays in
  // both cases.
  EXPECT_THAT(leaves(New<RemoveAllStatusesSkillBehaviour>(true)), ElementsAre(global));
}

}  // namespace
}  // namespace Brannick::Core::Battle
