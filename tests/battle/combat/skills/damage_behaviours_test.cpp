#include "battle/combat/skills/damage_behaviours.h"

#include <gmock/gmock.h>

#include "battle/engine/controllers/element_color_damage_modifiers.h"
#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

struct ColorRule final : IElementColorDamageModifiers {
  double modificator = 1;

  std::pair<ChangeHealthType, double> GetElementColorModificator(ElementColor,
                                                                 ElementColor) const override {
    return {ChangeHealthType::StrongAttack, modificator};
  }
};

struct DamageBehavioursTest : testing::Test, Duel {
  ColorRule colorRule;
  SkillAttackConfig config{1, 1, 1, 1, colorRule};

  std::vector<std::string> Apply(Ref<ISkillBehaviour> behaviour) {
    const Ref<CommandList> commands = CommandList::New();
    behaviour->ApplySkill(BattleContextTarget(Context(&ann), &rat), *commands);
    return Deeds(*commands);
  }
  void KillAnn() { ann.health.current = 0; }
};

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
  const Case cases[] = {
      {100, 100, 50, 1, 1, 1, 1, -2},   {100, 105, 50, 1, 1, 1, 1, -3},  // 2.1
      {-150, 100, 50, 1, 1, 1, 1, -3},  {7, 100, 1, 1, 1, 1, 1, -8},     // 7 / 100 * 100 > 7
      {100, 100, 50, 1.5, 1, 2, 1, -9}, {100, 100, 50, 1, 10, 3, 0.5, -40},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(&each - cases);
    ann.attackPower.againstColors = each.attack;
    rat.defensePower.againstSkills = each.defense;
    colorRule.modificator = each.modificator;
    board.random.Answer({each.factor});
    const SkillAttackConfig attack{0.5, 2, each.linear, each.power, colorRule};
    EXPECT_THAT(Apply(New<InstantDamageSkillBehaviour>(each.percent, attack)),
                ElementsAre("Rat StrongAttack " + std::to_string(each.damage)));
    EXPECT_EQ(board.random.Draws().back(), std::make_pair(0.5, 2.0));
  }
}

TEST_F(DamageBehavioursTest, ManaOfTheTargetAddsToTheDamage) {
  rat.defensePower.againstSkills = 1;
  ann.attackPower.againstColors = 101;
  const auto strike = New<FullManaDamageSkillBehaviour>(10, 50, config);
  const auto damageAt = [&](double mana, double maxMana) {
    rat.health.current = 100;
    rat.mana.current = mana;
    rat.mana.max = maxMana;
    return Apply(strike).at(0);
  };
  EXPECT_EQ(damageAt(0, 30), "Rat StrongAttack -11");
  EXPECT_EQ(damageAt(9.5, 30), "Rat StrongAttack -24");  // 11 + 10 * 40 / 30
  EXPECT_EQ(damageAt(30, 30), "Rat StrongAttack -51");
  EXPECT_EQ(damageAt(0, 0), "Rat StrongAttack -11");
}

TEST_F(DamageBehavioursTest, VampiresHealWhileTheyLive) {
  rat.defensePower.againstSkills = 1;
  rat.health.current = 20;
  ann.attackPower.againstColors = 25;
  const auto bite = New<VampirismSkillBehaviour>(100, 50, config);
  EXPECT_THAT(Apply(bite), ElementsAre("Rat StrongAttack -25", "Ann Heal +12"));

  rat.health.current = 100;
  rat.health.isVetoed = true;
  EXPECT_THAT(Apply(bite), ElementsAre("Ann Heal +12"));
}

TEST_F(DamageBehavioursTest, ACasterThatDiesOfItsAttackStaysDead) {
  rat.health.OnChange().Add(Handler<>::Of<&DamageBehavioursTest::KillAnn>(this));
  EXPECT_THAT(Apply(New<VampirismSkillBehaviour>(100, 50, config)),
              ElementsAre("Rat StrongAttack -2"));
}

TEST_F(DamageBehavioursTest, StolenPartsGoToTheCaster) {
  rat.health.current = 95;
  EXPECT_THAT(Apply(New<StealHealthSkillBehaviour>(-10)),
              ElementsAre("Rat NormalAttack -9", "Ann Heal +9"));
  rat.mana.current = 25;
  EXPECT_THAT(Apply(New<StealManaSkillBehaviour>(10)),
              ElementsAre("Rat mana -2.5", "Ann mana +2.5"));
}

TEST_F(DamageBehavioursTest, DamageOverTurnsIsFixedWhenItBegins) {
  ann.attackPower.raw = 99;
  Apply(New<DamagePerTurnSkillBehaviour>(-3, -10, false, DamagePerTurnType::Burn));
  Apply(New<DamagePerTurnConstSkillBehaviour>(2, -40, true, DamagePerTurnType::Poison));
  ASSERT_EQ(rat.statusesManager.statuses.size(), 2u);
  const auto& burn = static_cast<DamagePerTurnStatus&>(*rat.statusesManager.statuses[0]);
  EXPECT_EQ(burn.TotalDamage(), 9);
  EXPECT_EQ(burn.Turns(), 3);
  EXPECT_EQ(burn.StatusChangeHeroPropertyType(), StatusChangeHeroPropertyType::Burn);
  const auto& poison = static_cast<DamagePerTurnStatus&>(*rat.statusesManager.statuses[1]);
  EXPECT_EQ(poison.TotalDamage(), 40);
  EXPECT_TRUE(poison.CantBeDispelled());
}

}  // namespace
}  // namespace Brannick::Core::Battle
