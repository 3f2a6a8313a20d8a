/*
 * Tests what skills do to their target and give back to their caster. A behaviour gets a context
 * with Ann as caster and the rat as target, and writes its records into a list that the tests
 * compare as text. Instant damage comes from attack, defence, a random factor and a rule for
 * colours; vampirism and the mana-dependent attack build on it. Stealing and damage over turns use
 * their own, simpler amounts.
 */
#include "battle/combat/skills/damage_behaviours.h"

#include <gmock/gmock.h>

#include "battle/engine/controllers/element_color_damage_modifiers.h"
#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

// Gives the same answer for any pair of colours, so a test sets the modificator directly. Its
// type, StrongAttack, appears in the records and shows that the rule was asked.
struct ColorRule final : IElementColorDamageModifiers {
  double modificator = 1;

  std::pair<ChangeHealthType, double> GetElementColorModificator(ElementColor,
                                                                 ElementColor) const override {
    return {ChangeHealthType::StrongAttack, modificator};
  }
};

// The fixture is a battle itself, but several tests create another one with other values and use
// only the config from here.
struct DamageBehavioursTest : testing::Test, TestBattle {
  ColorRule colorRule;
  // The random factor ranges from 1 to 1 and the other numbers are 1 too, so the damage is just
  // the percentage of attack / defence. The rule must be declared before the config that uses it.
  SkillAttackConfig config{1, 1, 1, 1, colorRule};

  // Lets Ann use the behaviour on the rat, and returns what happened as text.
  static std::vector<std::string> Strike(TestBattle& battle,
                                         const Ref<ISkillBehaviour>& behaviour) {
    const Ref<CommandList> commands = CommandList::New();
    behaviour->ApplySkill(BattleContextTarget(battle.Context(&battle.ann), &battle.rat), *commands);
    return battle.Story(*commands);
  }
  void KillAnn() { SetHealth(ann, 0); }
};

// The damage is modificator * linear * (factor * percent * attack / defence) ^ power. With a
// factor of 1.5 and a power of 2 this is (1.5 * 2) ^ 2 = 9, so the factor is inside the power.
// With 10, 3 and 0.5 it is 0.5 * 10 * 2 ^ 3 = 40, so the other two are outside. The sign of the
// percentage is ignored.
TEST_F(DamageBehavioursTest, DamageFollowsTheFormula) {
  struct Case {
    double percent;
    std::int64_t attack;
    std::int64_t defense;
    double factor;
    double linear;
    double power;
    double modificator;
    std::int64_t damage;
  };
  // Damage is rounded up, so 105 / 50 = 2.1 becomes 3. An attack of 7 % of 100 becomes 8, since an
  // error of floating-point arithmetic makes it a little more than 7.
  const Case cases[] = {
      {100, 100, 50, 1, 1, 1, 1, -2},   {100, 105, 50, 1, 1, 1, 1, -3},
      {-150, 100, 50, 1, 1, 1, 1, -3},  {7, 100, 1, 1, 1, 1, 1, -8},
      {100, 100, 50, 1.5, 1, 2, 1, -9}, {100, 100, 50, 1, 10, 3, 0.5, -40},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(&each - cases);
    TestBattle battle;
    // Returns a modifier that changes a value from 100 to `to`.
    const auto change = [](std::int64_t to) { return New<StatModifier<std::int64_t>>(to - 100); };
    // The damage depends on Ann's attack power against green targets, since the rat is green, and
    // on the rat's defence against skills of red attackers, since Ann is red.
    battle.ann.AttackPower().AddModificator(ElementColor::Green, change(each.attack));
    battle.rat.DefensePower().AddModificator(ElementColor::Red, true, change(each.defense));
    colorRule.modificator = each.modificator;
    battle.board.random.Answer({each.factor});
    const SkillAttackConfig attack{0.5, 2, each.linear, each.power, colorRule};
    EXPECT_THAT(Strike(battle, New<InstantDamageSkillBehaviour>(each.percent, attack)),
                ElementsAre("ChangeHealth Rat StrongAttack " + std::to_string(each.damage) + " " +
                            std::to_string(100 + each.damage) + " Ann"));
    // The factor must be drawn between the first two numbers of the config.
    EXPECT_EQ(battle.board.random.Draws().back(), std::make_pair(0.5, 2.0));
  }
}

TEST_F(DamageBehavioursTest, ManaOfTheTargetAddsToTheDamage) {
  // The two percentages are for an empty and a full mana bar. With an attack of 101 and a defence
  // of 1 they give 10.1 and 50.5, rounded up to 11 and 51. Values between are interpolated and
  // then rounded down, so 24.33 becomes 24.
  const auto strike = New<FullManaDamageSkillBehaviour>(10, 50, config);
  const auto healthAfter = [&](double mana, std::int64_t maxMana) {
    TestBattle battle({.Health = 100, .AttackPower = 101, .DefensePower = 1, .MaxMana = maxMana});
    battle.SetMana(battle.rat, mana);
    Strike(battle, strike);
    return battle.rat.Health().CurrentValue();
  };
  EXPECT_EQ(healthAfter(0, 30), 100 - 11);
  EXPECT_EQ(healthAfter(9.5, 30), 100 - 24);  // 9.5 mana counts as 10: 11 + (51 - 11) * 10 / 30
  EXPECT_EQ(healthAfter(30, 30), 100 - 51);
  // A hero without a mana bar takes the lower damage; the share of mana can't be calculated with a
  // maximum of 0.
  EXPECT_EQ(healthAfter(0, 0), 100 - 11);
}

TEST_F(DamageBehavioursTest, VampiresHealWhileTheyLive) {
  TestBattle battle({.Health = 100, .AttackPower = 25, .DefensePower = 1, .MaxMana = 5});
  battle.SetHealth(battle.rat, 20);
  // The bite does 25 damage and heals half of it, 12.5, rounded down to 12. The rat had only 20
  // health left, but the healing counts the full 25; half of 20 would be 10.
  const auto bite = New<VampirismSkillBehaviour>(100, 50, config);
  const std::vector<std::string> story = Strike(battle, bite);
  EXPECT_EQ(story.front(), "ChangeHealth Rat StrongAttack -25 0 Ann");
  EXPECT_EQ(story.back(), "ChangeHealth Ann Heal 12 100 Ann");

  battle.SetHealth(battle.rat, 100);
  // The veto keeps the damage from the rat, so its record is missing. Ann is healed by the same 12
  // nevertheless.
  const auto veto = New<Trigger>(battle.rat, nullptr, true, nullptr, false);
  battle.triggers.OnReceiveDamage().AddTrigger(veto);
  EXPECT_THAT(Strike(battle, bite), ElementsAre("ChangeHealth Ann Heal 12 100 Ann"));
}

TEST_F(DamageBehavioursTest, ACasterThatDiesOfItsAttackStaysDead) {
  // The handler kills Ann as soon as the rat's health changes, in the middle of her own attack.
  // The healing that would follow must not bring her back, so the damage is the last record.
  rat.Health().OnChange().Add(Handler<>::Of<&DamageBehavioursTest::KillAnn>(this));
  EXPECT_THAT(Strike(*this, New<VampirismSkillBehaviour>(100, 50, config)),
              ElementsAre("ChangeHealth Rat StrongAttack -1 99 Ann"));
}

TEST_F(DamageBehavioursTest, StolenHealthAndManaGoToTheCaster) {
  SetHealth(ann, 50);
  SetHealth(rat, 95);
  // The share is taken from the current health: 10 % of 95 is 9.5, rounded down to 9. Ann gets the
  // same 9.
  EXPECT_THAT(
      Strike(*this, New<StealHealthSkillBehaviour>(-10)),
      ElementsAre("ChangeHealth Rat NormalAttack -9 86 Ann", "ChangeHealth Ann Heal 9 59 Ann"));
  SetMana(rat, 5);
  // Mana isn't rounded, so half a point moves from the rat to Ann. The rat is no longer full and
  // loses the use of its skill.
  EXPECT_THAT(Strike(*this, New<StealManaSkillBehaviour>(10)),
              ElementsAre("ChangeMana Rat -0.500000 4.500000 false", "CanUseSkill Rat false",
                          "ChangeMana Ann 0.500000 0.500000 false", "CanUseSkill Ann false"));
}

TEST_F(DamageBehavioursTest, DamageOverTurnsIsFixedWhenItBegins) {
  TestBattle battle({.Health = 100, .AttackPower = 99, .DefensePower = 100});
  // The total is 10 % of Ann's attack of 99, rounded down from 9.9 to 9. The rat's defence of 100
  // plays no part, and the signs of turns and percentage are ignored.
  Strike(battle, New<DamagePerTurnSkillBehaviour>(-3, -10, false, DamagePerTurnType::Burn));
  // Here the 40 is the total itself and doesn't depend on the attack.
  Strike(battle, New<DamagePerTurnConstSkillBehaviour>(2, -40, true, DamagePerTurnType::Poison));
  const List<Ref<IStatus>> statuses = battle.rat.StatusesManager().GetAllStatuses();
  // Stops the test if a status is missing, since the lines below index the list and cast its
  // entries without a check.
  ASSERT_EQ(statuses.size(), 2u);
  const auto& burn = static_cast<DamagePerTurnStatus&>(*statuses[0]);
  EXPECT_EQ(burn.TotalDamage(), 9);
  EXPECT_EQ(burn.Turns(), 3);
  EXPECT_EQ(burn.StatusChangeHeroPropertyType(), StatusChangeHeroPropertyType::Burn);
  const auto& poison = static_cast<DamagePerTurnStatus&>(*statuses[1]);
  EXPECT_EQ(poison.TotalDamage(), 40);
  EXPECT_TRUE(poison.CantBeDispelled());
}

}  // namespace
}  // namespace Brannick::Core::Battle
