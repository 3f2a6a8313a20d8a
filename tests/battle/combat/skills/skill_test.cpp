#include "battle/combat/skills/skill.h"

#include <gmock/gmock.h>

#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/matches_counter.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"
#include "tests/battle/combat/skills/fake_skills.h"
#include "tests/support/battle/recording_bombs.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Arena : Duel {
  GravityDownController gravity{board.grid};
  RecordingBombs bombs;
  OneProjectileController projectiles{board.grid, board.gatherer, bombs};
  PoisonController poison{board.grid, board.random};
  GridRandomReplaceDefault replace;
  GridController controller{board.grid, gravity, bombs, projectiles, poison, replace};

  static Ref<EffectsChain> Chain(List<Ref<SkillEffect>> effects,
                                 Ref<Conditions> conditions = New<Conditions>()) {
    return New<EffectsChain>(conditions, std::move(effects));
  }
  Ref<ISkill> MakeSkill(List<Ref<EffectsChain>> chains) {
    return New<Skill>(controller, std::move(chains));
  }
  SkillTargetsList Targets(ISkill& skill, ISkillCaster* caster) {
    return skill.GetTargets(caster, players, enemies, board.grid);
  }
  // The record of the last use.
  const CommandUseSkill& Use() { return *board.gatherer.GetCommands<CommandUseSkill>().back(); }
};

Ref<FakeBehaviour> Hit() {
  return New<FakeBehaviour>([](const BattleContextTarget& context, CommandList& commands) {
    context.Target()->AsHero()->Health().Change(-10, ChangeHealthType::NormalAttack, commands,
                                                context.Caster());
  });
}

Ref<Conditions> Never(IRandom& random) {
  return New<Conditions>(
      ConditionsList<BattleContext>{New<ConditionChance<BattleContext>>(random, 0.0)});
}

TEST(SkillTest, TargetsAreCheckedAfterAllEffectsOfAChainChose) {
  Arena arena;
  arena.rat.health.current = 0;
  const auto behaviour = New<FakeBehaviour>();
  const Ref<ISkill> skill = arena.MakeSkill({
      Arena::Chain({New<SkillEffect>(New<AllEnemies>(), behaviour, true),
                    New<SkillEffect>(New<UsePreviousTargets>(), nullptr, true),
                    New<SkillEffect>(New<UsePreviousTargets>(), behaviour, true)}),
      Arena::Chain({}),
      Arena::Chain({New<SkillEffect>(New<UsePreviousTargets>(), behaviour, true)}),
  });
  const SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  ASSERT_EQ(targets.size(), 3u);
  ASSERT_EQ(targets[0].size(), 3u);
  EXPECT_THAT(targets[0][0].Targets, ElementsAre(&arena.owl));
  EXPECT_EQ(targets[0][0].MaxTargets, 1);
  EXPECT_THAT(targets[0][1].Targets, IsEmpty());
  EXPECT_THAT(targets[0][2].Targets, ElementsAre(&arena.owl));
  EXPECT_THAT(targets[2][0].Targets, ElementsAre(&arena.owl));
}

TEST(SkillTest, AUseIsRecordedBetweenGridRecords) {
  Arena arena;
  const Ref<FakeBehaviour> hit = Hit();
  const Ref<ISkill> skill = arena.MakeSkill({
      Arena::Chain({New<SkillEffect>(New<AllEnemies>(), hit, true)}, Never(arena.board.random)),
      Arena::Chain({New<SkillEffect>(New<AllEnemies>(), hit, true)}),
  });
  SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  EXPECT_TRUE(skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr));

  EXPECT_THAT(RecordNames(arena.board.gatherer.Commands()),
              ElementsAre("CommandStartGridActions", "CommandUseSkill", "CommandGridGravity",
                          "CommandRefreshHint", "CommandEndGridActions"));
  EXPECT_THAT(arena.bombs.calls, ElementsAre("icons of 4"));
  ASSERT_EQ(arena.Use().SkillsData.size(), 1u);
  const CommandUseSkill::SkillData& data = arena.Use().SkillsData[0];
  EXPECT_EQ(data.SkillBehaviour, hit.get());
  EXPECT_THAT(data.Targets, ElementsAre(&arena.rat, &arena.owl));
  EXPECT_THAT(Deeds(*data.ChainedCommands),
              ElementsAre("Owl NormalAttack -10", "Rat NormalAttack -10"));

  // Chained and without any chain that runs.
  const Ref<ISkill> idle = arena.MakeSkill(
      {Arena::Chain({New<SkillEffect>(New<AllEnemies>(), hit, true)}, Never(arena.board.random))});
  SkillTargetsList idleTargets = arena.Targets(*idle, &arena.ann);
  const Ref<CommandList> chained = CommandList::New();
  arena.board.gatherer.Clear();
  EXPECT_FALSE(idle->ApplySkill(arena.Context(&arena.ann), idleTargets, true, chained.get()));
  EXPECT_THAT(RecordNames(arena.board.gatherer.Commands()),
              ElementsAre("CommandStartGridActions", "CommandGridGravity", "CommandRefreshHint",
                          "CommandEndGridActions"));
  ASSERT_THAT(RecordNames(*chained), ElementsAre("CommandUseSkill"));
  EXPECT_TRUE((*chained)[0].As<CommandUseSkill>()->IsSilent);
  EXPECT_THAT((*chained)[0].As<CommandUseSkill>()->SkillsData, IsEmpty());
}

TEST(SkillTest, TilesFallIntoTheGapsThatASkillLeaves) {
  Arena arena;
  const auto remove = New<FakeBehaviour>([&](const BattleContextTarget&, CommandList&) {
    for (const std::int32_t x : {0, 1})
      arena.board.Top<ColorItem>(x, 1).RemoveItem();
  });
  const Ref<ISkill> skill =
      arena.MakeSkill({Arena::Chain({New<SkillEffect>(New<Caster>(), remove, false)})});
  SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr);
  EXPECT_EQ(arena.board.Picture(), ". .\nr r");
  EXPECT_THAT(RecordNames(arena.board.gatherer.Commands()),
              ElementsAre("CommandStartGridActions", "CommandUseSkill", "CommandGridGravity",
                          "CommandMoveItem", "CommandMoveItem", "CommandRefreshHint",
                          "CommandEndGridActions"));
}

TEST(SkillTest, EachTargetIsRolledOnceAndOnlyOffensiveEffectsMiss) {
  Arena arena;
  arena.ann.accuracy.answers = {true, false};
  const Ref<ISkill> skill = arena.MakeSkill({
      Arena::Chain({New<SkillEffect>(New<AllEnemies>(), Hit(), true),
                    New<SkillEffect>(New<AllEnemies>(), Hit(), false)}),
      Arena::Chain({New<SkillEffect>(New<AllEnemies>(), Hit(), true)}),
  });
  SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr);
  EXPECT_EQ(arena.ann.accuracy.rolls, 2u);
  const auto& data = arena.Use().SkillsData;
  ASSERT_EQ(data.size(), 3u);
  EXPECT_THAT(Deeds(*data[0].ChainedCommands), ElementsAre("Owl NormalAttack -10", "Rat Miss +0"));
  EXPECT_THAT(Deeds(*data[1].ChainedCommands),
              ElementsAre("Owl NormalAttack -10", "Rat NormalAttack -10"));
  EXPECT_THAT(Deeds(*data[2].ChainedCommands), ElementsAre("Owl NormalAttack -10", "Rat Miss +0"));
}

TEST(SkillTest, TargetsThatFailTheirConditionsLeaveTheList) {
  Arena arena;
  arena.owl.color = ElementColor::Blue;
  const auto isBlue =
      New<ConditionHeroColor<BattleContextTarget>>(ConditionTarget::Target, ElementColor::Blue);
  const auto conditions =
      New<Conditions>(ConditionsList<BattleContext>{}, ConditionsList<BattleContextTarget>{isBlue});
  const Ref<ISkill> skill =
      arena.MakeSkill({Arena::Chain({New<SkillEffect>(New<AllEnemies>(), Hit(), false),
                                     New<SkillEffect>(New<AllAllies>(), Hit(), false)},
                                    conditions)});
  SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  EXPECT_TRUE(skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr));
  EXPECT_THAT(targets[0][0].Targets, ElementsAre(&arena.owl));
  EXPECT_EQ(targets[0][0].MaxTargets, 1);
  EXPECT_EQ(targets[0][1].MaxTargets, 0);
  ASSERT_EQ(arena.Use().SkillsData.size(), 1u);
  EXPECT_THAT(arena.Use().SkillsData[0].Targets, ElementsAre(&arena.owl));
}

TEST(SkillTest, BehavioursPassTargetsThatDiedOrResist) {
  struct Resists final : IResists<ISkillBehaviour> {
    bool CanResist(const ISkillBehaviour& behaviour) const override {
      return behaviour.Is<FakeBehaviour>();
    }
  };
  Duel duel;
  const Resists resists;
  duel.rat.resists = &resists;
  duel.owl.health.current = 0;
  const Ref<FakeBehaviour> hit = Hit();
  const Ref<CommandList> commands = CommandList::New();
  for (IBattleHero* const target :
       {static_cast<IBattleHero*>(&duel.rat), static_cast<IBattleHero*>(&duel.owl),
        static_cast<IBattleHero*>(&duel.bob)}) {
    hit->ApplySkill(BattleContextTarget(duel.Context(&duel.ann), target), *commands);
  }
  EXPECT_THAT(Deeds(*commands), ElementsAre("Rat Resist +0", "Bob NormalAttack -10"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
