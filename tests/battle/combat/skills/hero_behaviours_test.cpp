#include "battle/combat/skills/hero_behaviours.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/statuses.h"
#include "battle/engine/core/hero_commands.h"
#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

struct HeroBehavioursTest : testing::Test, Duel {
  Ref<CommandList> commands = CommandList::New();

  void Apply(Ref<ISkillBehaviour> behaviour, IBattleHero& target) {
    behaviour->ApplySkill(BattleContextTarget(Context(&ann), &target), *commands);
  }
  // The status that the target was given.
  Ref<IStatus> Give(Ref<ISkillBehaviour> behaviour, FakeHero& target) {
    target.statusesManager.statuses.clear();
    Apply(behaviour, target);
    return target.statusesManager.statuses.empty() ? nullptr : target.statusesManager.statuses[0];
  }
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
  EXPECT_EQ(Describe(New<AttackChangeSkillBehaviour>(-3, true, 10, any)),
            "AttackChangeStatus 3 lasting");
  EXPECT_EQ(Describe(New<DefenseChangeSkillBehaviour>(-3, false, 10, any)),
            "DefenseChangeStatus 3");
  EXPECT_EQ(Describe(New<ChangeSkillDefenseSkillBehaviour>(-3, false, 10, any)),
            "SkillDefenseChangeStatus 3");
  EXPECT_EQ(Describe(New<ChangeAccuracySkillBehaviour>(-3, false, 10)), "ChangeAccuracyStatus 3");
  EXPECT_EQ(Describe(New<ChangeCriticalChanceSkillBehaviour>(-3, false, 10)),
            "ChangeCriticalChanceStatus 3");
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
  const Ref<IStatus> barrier = Give(New<ElementalBarrierSkillBehaviour>(2, false, any), bob);
  EXPECT_EQ(barrier->StatusChangeHeroPropertyType(),
            StatusChangeHeroPropertyType::RedElementalBarrier);
}

TEST_F(HeroBehavioursTest, StatusesTakeTheirValueFromTheOriginalStat) {
  bob.defensePower.raw = 100;
  bob.accuracy.value = 55;
  bob.criticalChance.value = 11;
  bob.health.max = 95;
  const std::optional<ElementColor> any;
  const auto begin = [&](Ref<ISkillBehaviour> behaviour) {
    const Ref<IStatus> status = Give(behaviour, bob);
    status->OnBeginStatus(*commands);
    return status;
  };
  // 7 / 100 * 100 is a little more than 7.
  begin(New<DefenseChangeSkillBehaviour>(1, false, 7, any));
  begin(New<ChangeSkillDefenseSkillBehaviour>(1, false, -7, any));
  EXPECT_THAT(bob.defensePower.modifiers, ElementsAre(8, -7));
  begin(New<ChangeAccuracySkillBehaviour>(1, false, 10));
  begin(New<ChangeAccuracySkillBehaviour>(1, false, -10));
  EXPECT_THAT(bob.accuracy.modifiers, ElementsAre(6, -5));
  begin(New<ChangeCriticalChanceSkillBehaviour>(1, false, 100));
  EXPECT_THAT(bob.criticalChance.modifiers, ElementsAre(11));
  begin(New<HealPerTurnSkillBehaviour>(1, 10, false))->OnTurnStatus();
  EXPECT_THAT(Deeds(board.gatherer.Commands()), ElementsAre("Bob Heal +10"));
}

TEST_F(HeroBehavioursTest, AColorGoesRoundItsCycle) {
  using enum ElementColor;
  const std::pair<ElementColor, ElementColor> steps[] = {
      {Red, Green}, {Green, Blue}, {Blue, Red}, {Yellow, Purple}, {Purple, Yellow}};
  const auto change = New<ColorElementChangeSkillBehaviour>(2, false);
  const auto changedTo = [&] {
    EXPECT_EQ(bob.statusesManager.statuses.size(), 1u);
    return bob.statusesManager.FindStatusType<ColorElementChangeStatus>()->ChangedToColor();
  };
  for (const auto& [from, to] : steps) {
    bob.color = from;
    bob.statusesManager.statuses.clear();
    Apply(change, bob);
    EXPECT_EQ(changedTo(), to);
  }
  Apply(change, bob);
  EXPECT_EQ(changedTo(), Purple) << "a second change goes on from the first one";
  EXPECT_EQ(commands->Size(), 6u);
  EXPECT_TRUE((*commands)[5].Is<CommandUpdateElementColor>());
}

TEST_F(HeroBehavioursTest, HealthManaAndAttacksChangeAtOnce) {
  bob.health.max = 95;
  bob.health.current = 50;
  bob.mana.max = 25;
  rat.health.current = 0;

  Apply(New<ChangeHealthConstSkillBehaviour>(5), bob);
  Apply(New<ChangeHealthConstSkillBehaviour>(5), ann);  // in full health
  Apply(New<ChangeHealthConstSkillBehaviour>(-5), ann);
  Apply(New<InstantHealSkillBehaviour>(-10), bob);
  Apply(New<InstantHealSkillBehaviour>(10), rat);
  Apply(New<ReviveConst>(-20), rat);
  Apply(New<ReviveConst>(20), bob);
  Apply(New<ChangeManaSkillBehaviour>(10), bob);
  Apply(New<ChangeManaSkillBehaviour>(-10), bob);
  bob.mana.current = 25;
  Apply(New<ChangeManaSkillBehaviour>(10), bob);
  EXPECT_THAT(Deeds(*commands), ElementsAre("Bob Heal +5", "Ann NormalAttack -5", "Bob Heal +10",
                                            "Rat Heal +20", "Bob mana +2.5", "Bob mana -2.5"));

  const auto delay = New<DelayAttackConstSkillBehaviour>(-2);
  Apply(delay, owl);
  EXPECT_EQ(owl.attackRate.current, 5);
  EXPECT_FALSE(delay->IsValidTarget(&ann, &bob));
  EXPECT_FALSE(delay->IsValidTarget(&ann, &board.At(0, 0)));
}

TEST_F(HeroBehavioursTest, RemovalSparesProtectedStatuses) {
  using Property = StatusChangeHeroPropertyType;
  const auto buff = New<FakeStatus>(bob, StatusType::Buff, Property::RawAttack);
  const auto debuff = New<FakeStatus>(bob, StatusType::Debuff, Property::Poison);
  const auto lasting = New<FakeStatus>(bob, StatusType::Debuff, Property::Burn);
  lasting->cantBeDispelled = true;
  const auto global = New<FakeStatus>(bob, StatusType::Buff, Property::RawAttack);
  global->isGlobal = true;
  const auto leaves = [&](Ref<ISkillBehaviour> behaviour) {
    bob.statusesManager.statuses = {buff, debuff, lasting, global};
    Apply(behaviour, bob);
    return bob.statusesManager.statuses;
  };
  EXPECT_THAT(leaves(New<RemoveAllBuffsSkillBehaviour>(true)),
              ElementsAre(debuff, lasting, global));
  EXPECT_THAT(leaves(New<RemoveAllDebuffsSkillBehaviour>(false)),
              ElementsAre(buff, lasting, global));
  EXPECT_THAT(leaves(New<RemoveAllStatusesSkillBehaviour>(false)), ElementsAre(lasting, global));
  EXPECT_THAT(leaves(New<RemoveAllStatusesSkillBehaviour>(true)), ElementsAre(global));
}

}  // namespace
}  // namespace Brannick::Core::Battle
