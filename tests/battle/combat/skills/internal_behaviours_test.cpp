/*
 * Checks the behaviours that answer an event, such as a hit, and take their amount from the data
 * of that event. The fixture puts the data into a context cast by the rat, applies the behaviour
 * to a hero, and returns the story, while LastInvoker shows who is named as the source of the
 * change. Health carries over between the calls within a test.
 */
#include "battle/combat/skills/internal_behaviours.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/statuses.h"
#include "battle/engine/core/hero_commands.h"
#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct InternalBehavioursTest : testing::Test {
  TestBattle battle;
  const Ref<CommandList> commands = CommandList::New();

  std::vector<std::string> Apply(const Ref<ISkillBehaviour>& behaviour, IBattleHero& target,
                                 IBattleContextAdditionalData data) {
    // Drops the records of the previous call, so that the story and LastInvoker deal with this
    // call alone.
    commands->Clear();
    const BattleContext context = battle.Context(&battle.rat, std::move(data));
    behaviour->ApplySkill(BattleContextTarget(context, &target), *commands);
    return battle.Story(*commands);
  }
  // Needs a call to Apply that recorded a change of health first, since it reads the first command
  // without a check.
  const Invoker& LastInvoker() { return (*commands)[0].As<CommandChangeHealth>()->Invoker; }
  void Share(IBattleHero& hero) {
    battle.Apply(New<SharedDamageStatus>(StatusTerms{&hero, hero, 3, false}));
  }
};

TEST_F(InternalBehavioursTest, TheyUseTheDamageOfTheEvent) {
  const HealthData hit{ChangeHealthType::NormalAttack, -15};
  const Ref<ISkillBehaviour> reflect = New<DamageInternalSkillBehaviour>(50.0);
  // Half of 15 is 7.5, which is recorded as 8, so the rat falls from 100 to 92.
  EXPECT_THAT(Apply(reflect, battle.rat, hit),
              ElementsAre("ChangeHealth Rat ReflectedDamage -8 92 Rat"));
  EXPECT_EQ(LastInvoker().Caster(), &battle.rat);
  const Ref<ISkillBehaviour> barrier = New<ImmuneInternalSkillBehaviour>();
  EXPECT_THAT(Apply(barrier, battle.ann, hit), ElementsAre("ChangeHealth Ann Immune 0 100 Ann"));
  // The target is named as the source here, although the rat is the caster of the context.
  EXPECT_EQ(LastInvoker().Caster(), &battle.ann);

  // Without damage in the event data there is nothing to work from: a change of mana and empty
  // data both give no command.
  EXPECT_THAT(Apply(reflect, battle.rat, ManaData{5}), IsEmpty());
  EXPECT_THAT(Apply(barrier, battle.ann, {}), IsEmpty());
  battle.SetHealth(battle.rat, 0);
  EXPECT_THAT(Apply(reflect, battle.rat, hit), IsEmpty());
}

TEST_F(InternalBehavioursTest, LivingHeroesOfASideShareDamage) {
  const HealthData hit{ChangeHealthType::NormalAttack, -15};
  const Ref<ISkillBehaviour> share = New<ShareDamageInternalSkillBehaviour>();
  EXPECT_THAT(Apply(share, battle.ann, hit), IsEmpty());
  Share(battle.ann);
  Share(battle.bob);
  Share(battle.rat);
  // The damage is divided by the living heroes on the target's side who have the status. Ann and
  // Bob make two, so 15 becomes 7.5 and is recorded as 8. The rat has the status too but is on the
  // other side.
  EXPECT_THAT(Apply(share, battle.ann, hit),
              ElementsAre("ChangeHealth Ann SharedDamage -8 92 ShareDamageInternalSkillBehaviour"));
  EXPECT_EQ(LastInvoker().Caster(), nullptr);
  EXPECT_EQ(LastInvoker().Behaviour(), share.get());
  // The owl has no such status itself. The rat is the one hero counted on its side, so the amount
  // stays 15.
  EXPECT_THAT(
      Apply(share, battle.owl, hit),
      ElementsAre("ChangeHealth Owl SharedDamage -15 85 ShareDamageInternalSkillBehaviour"));
  // Once Bob is dead, Ann alone is counted and takes the full 15, from 92 down to 77.
  battle.SetHealth(battle.bob, 0);
  EXPECT_THAT(
      Apply(share, battle.ann, hit),
      ElementsAre("ChangeHealth Ann SharedDamage -15 77 ShareDamageInternalSkillBehaviour"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
