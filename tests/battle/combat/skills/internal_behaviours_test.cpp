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
  Duel duel;
  const Ref<CommandList> commands = CommandList::New();

  std::vector<std::string> Apply(const Ref<ISkillBehaviour>& behaviour, IBattleHero& target,
                                 IBattleContextAdditionalData data) {
    commands->Clear();
    const BattleContext context = duel.Context(&duel.rat, std::move(data));
    behaviour->ApplySkill(BattleContextTarget(context, &target), *commands);
    return Deeds(*commands);
  }
  const Invoker& LastInvoker() { return (*commands)[0].As<CommandChangeHealth>()->Invoker; }
  void Share(IBattleHero& hero) {
    const Ref<IStatus> status = New<SharedDamageStatus>(StatusTerms{&hero, hero, 3, false});
    hero.StatusesManager().AddStatus(duel.Context(&hero, StatusData{status}), *commands);
  }
};

TEST_F(InternalBehavioursTest, TheyWorkOnTheDamageOfTheEvent) {
  const HealthData hit{ChangeHealthType::NormalAttack, -15};
  const Ref<ISkillBehaviour> reflect = New<DamageInternalSkillBehaviour>(50.0);
  EXPECT_THAT(Apply(reflect, duel.rat, hit), ElementsAre("Rat ReflectedDamage -8"));
  EXPECT_EQ(LastInvoker().Caster(), &duel.rat);
  const Ref<ISkillBehaviour> barrier = New<ImmuneInternalSkillBehaviour>();
  EXPECT_THAT(Apply(barrier, duel.ann, hit), ElementsAre("Ann Immune +0"));
  EXPECT_EQ(LastInvoker().Caster(), &duel.ann);

  EXPECT_THAT(Apply(reflect, duel.rat, ManaData{5}), IsEmpty());
  EXPECT_THAT(Apply(barrier, duel.ann, {}), IsEmpty());
  duel.rat.health.current = 0;
  EXPECT_THAT(Apply(reflect, duel.rat, hit), IsEmpty());
}

TEST_F(InternalBehavioursTest, TheLivingHeroesOfASideShare) {
  const HealthData hit{ChangeHealthType::NormalAttack, -15};
  const Ref<ISkillBehaviour> share = New<ShareDamageInternalSkillBehaviour>();
  EXPECT_THAT(Apply(share, duel.ann, hit), IsEmpty());
  Share(duel.ann);
  Share(duel.bob);
  Share(duel.rat);
  EXPECT_THAT(Apply(share, duel.ann, hit), ElementsAre("Ann SharedDamage -8"));
  EXPECT_EQ(LastInvoker().Caster(), nullptr);
  EXPECT_EQ(LastInvoker().Behaviour(), share.get());
  EXPECT_THAT(Apply(share, duel.owl, hit), ElementsAre("Owl SharedDamage -15"));
  duel.bob.health.current = 0;
  EXPECT_THAT(Apply(share, duel.ann, hit), ElementsAre("Ann SharedDamage -15"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
