/*
 * Checks a whole skill, from the choice of targets to the recorded use. A skill is a list of
 * chains, and a chain is a list of effects with conditions. A test first asks the skill for its
 * targets, then passes that list to ApplySkill, which may shorten it, and reads the result from
 * the recorded CommandUseSkill, whose entries hold the commands of one effect. Arena builds the
 * skills and finds that record, and most behaviours are fakes that take 10 health from a hero.
 */
#include "battle/combat/skills/skill.h"

#include <gmock/gmock.h>

#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Arena : TestBattle {
  using TestBattle::TestBattle;

  static Ref<EffectsChain> Chain(List<Ref<SkillEffect>> effects,
                                 Ref<Conditions> conditions = New<Conditions>()) {
    // The chain has no conditions of its own unless a test passes some, so by default it takes
    // effect.
    return New<EffectsChain>(conditions, std::move(effects));
  }
  Ref<ISkill> MakeSkill(List<Ref<EffectsChain>> chains) {
    return New<Skill>(controller, std::move(chains));
  }
  SkillTargetsList Targets(ISkill& skill, ISkillCaster* caster) {
    return skill.GetTargets(caster, team.Heroes(), wave.Heroes(), board.grid);
  }
  // Returns the record that describes the last use of a skill.
  const CommandUseSkill& Use() { return *board.gatherer.GetCommands<CommandUseSkill>().back(); }
};

// Works on heroes only, because the function uses the target as a hero without a check.
Ref<FakeBehaviour> Hit() {
  return New<FakeBehaviour>([](const BattleContextTarget& context, CommandList& commands) {
    context.Target()->AsHero()->Health().Change(-10, ChangeHealthType::NormalAttack, commands,
                                                context.Caster());
  });
}

// Builds conditions for a whole chain with a chance of 0, so the chain has no effect.
Ref<Conditions> Never(IRandom& random) {
  return New<Conditions>(
      ConditionsList<BattleContext>{New<ConditionChance<BattleContext>>(random, 0.0)});
}

TEST(SkillTest, TargetsAreCheckedAfterTheWholeChainHasChosen) {
  Arena arena;
  arena.SetHealth(arena.rat, 0);
  const auto behaviour = New<FakeBehaviour>();
  // The three chains test how targets are passed on: through an effect without a behaviour, and
  // past a chain without effects.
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
  // AllEnemies also chose the dead rat. It is taken out because the behaviour refuses it, and the
  // limit drops from 2 to 1 with it.
  EXPECT_THAT(targets[0][0].Targets, ElementsAre(&arena.owl));
  EXPECT_EQ(targets[0][0].MaxTargets, 1);
  // An effect without a behaviour ends with no targets, yet the next effect still finds the owl
  // through it. This works because the lists are checked after the last effect of the chain has
  // chosen. Checking after every effect would leave the third one with nothing.
  EXPECT_THAT(targets[0][1].Targets, IsEmpty());
  EXPECT_THAT(targets[0][2].Targets, ElementsAre(&arena.owl));
  // The empty chain in between does not make the skill forget its earlier targets.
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
  // One chain that takes effect is enough for the result to be true.
  EXPECT_TRUE(skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr));

  EXPECT_THAT(RecordNames(arena.board.gatherer.Commands()),
              ElementsAre("CommandStartGridActions", "CommandUseSkill", "CommandGridGravity",
                          "CommandRefreshHint", "CommandEndGridActions"));
  EXPECT_THAT(arena.bombs.calls, ElementsAre("icons of 4"));
  // The chain that is stopped by its condition leaves no entry, so the one entry belongs to the
  // second chain.
  ASSERT_EQ(arena.Use().SkillsData.size(), 1u);
  const CommandUseSkill::SkillData& data = arena.Use().SkillsData[0];
  EXPECT_EQ(data.SkillBehaviour, hit.get());
  EXPECT_THAT(data.Targets, ElementsAre(&arena.rat, &arena.owl));
  // The targets are listed as rat and owl, but the effect goes through them from last to first, so
  // the owl is hit first.
  EXPECT_THAT(arena.Story(*data.ChainedCommands),
              ElementsAre("ChangeHealth Owl NormalAttack -10 90 Ann",
                          "ChangeHealth Rat NormalAttack -10 90 Ann"));

  // Uses a skill whose condition is never met, so it has no effect. The use is still recorded in
  // the list `chained`, but marked as silent.
  const Ref<ISkill> idle = arena.MakeSkill(
      {Arena::Chain({New<SkillEffect>(New<AllEnemies>(), hit, true)}, Never(arena.board.random))});
  SkillTargetsList idleTargets = arena.Targets(*idle, &arena.ann);
  const Ref<CommandList> chained = CommandList::New();
  // Removes the records of the first use, so that the check below sees the second one alone.
  arena.board.gatherer.Clear();
  // With a list given, the use goes into that list and not to the gatherer, while the records
  // around it still go to the gatherer.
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
  // The function ignores its target and clears the lower row itself. The effect aims at the
  // caster, a single target, so this runs once.
  const auto remove = New<FakeBehaviour>([&](const BattleContextTarget&, CommandList&) {
    for (const std::int32_t x : {0, 1})
      arena.board.Top<ColorItem>(x, 1).RemoveItem();
  });
  const Ref<ISkill> skill =
      arena.MakeSkill({Arena::Chain({New<SkillEffect>(New<Caster>(), remove, false)})});
  SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr);
  // The two tiles of the upper row have dropped into the lower one, which gives the two moves
  // after the gravity record.
  EXPECT_EQ(arena.board.Picture(), ". .\nr r");
  EXPECT_THAT(RecordNames(arena.board.gatherer.Commands()),
              ElementsAre("CommandStartGridActions", "CommandUseSkill", "CommandGridGravity",
                          "CommandMoveItem", "CommandMoveItem", "CommandRefreshHint",
                          "CommandEndGridActions"));
}

TEST(SkillTest, EachTargetIsRolledOnceAndOnlyOffensiveEffectsMiss) {
  BattleHeroData hero = TestBattle::Hero();
  hero.Accuracy = 50;
  Arena arena(hero);
  // The two numbers lie on both sides of the limit of 50. Three effects on two enemies could ask
  // for six rolls, but two must be enough for the whole skill.
  arena.board.random.Answer({51, 50});
  // The last argument marks an effect as offensive. The second effect is not, so the roll does not
  // count for it.
  const Ref<ISkill> skill = arena.MakeSkill({
      Arena::Chain({New<SkillEffect>(New<AllEnemies>(), Hit(), true),
                    New<SkillEffect>(New<AllEnemies>(), Hit(), false)}),
      Arena::Chain({New<SkillEffect>(New<AllEnemies>(), Hit(), true)}),
  });
  SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr);
  EXPECT_EQ(arena.board.random.Draws().size(), 2u);
  const auto& data = arena.Use().SkillsData;
  ASSERT_EQ(data.size(), 3u);
  // The owl is hit by all three effects and falls to 90, 80 and 70. The rat is missed by both
  // offensive effects, in different chains, and loses health to the second effect alone.
  EXPECT_THAT(
      arena.Story(*data[0].ChainedCommands),
      ElementsAre("ChangeHealth Owl NormalAttack -10 90 Ann", "ChangeHealth Rat Miss 0 100 Ann"));
  EXPECT_THAT(arena.Story(*data[1].ChainedCommands),
              ElementsAre("ChangeHealth Owl NormalAttack -10 80 Ann",
                          "ChangeHealth Rat NormalAttack -10 90 Ann"));
  EXPECT_THAT(
      arena.Story(*data[2].ChainedCommands),
      ElementsAre("ChangeHealth Owl NormalAttack -10 70 Ann", "ChangeHealth Rat Miss 0 90 Ann"));
}

TEST(SkillTest, TargetsThatFailTheirConditionsAreRemoved) {
  Arena arena;
  const auto isPurple =
      New<ConditionHeroColor<BattleContextTarget>>(ConditionTarget::Target, ElementColor::Purple);
  // The first list holds conditions for the whole chain and is empty. The second is asked about
  // single targets.
  const auto conditions = New<Conditions>(ConditionsList<BattleContext>{},
                                          ConditionsList<BattleContextTarget>{isPurple});
  const Ref<ISkill> skill =
      arena.MakeSkill({Arena::Chain({New<SkillEffect>(New<AllEnemies>(), Hit(), false),
                                     New<SkillEffect>(New<AllAllies>(), Hit(), false)},
                                    conditions)});
  SkillTargetsList targets = arena.Targets(*skill, &arena.ann);
  EXPECT_TRUE(skill->ApplySkill(arena.Context(&arena.ann), targets, false, nullptr));
  // ApplySkill changes the list it was given: the rat is not purple, so it is gone and the limit
  // falls to 1.
  EXPECT_THAT(targets[0][0].Targets, ElementsAre(&arena.owl));
  EXPECT_EQ(targets[0][0].MaxTargets, 1);
  EXPECT_EQ(targets[0][1].MaxTargets, 0);
  // Neither Ann nor Bob is purple, so the second effect has no targets left and gets no entry.
  ASSERT_EQ(arena.Use().SkillsData.size(), 1u);
  EXPECT_THAT(arena.Use().SkillsData[0].Targets, ElementsAre(&arena.owl));
}

TEST(SkillTest, BehavioursSkipTargetsThatDiedOrResist) {
  struct Resists final : IResists<ISkillBehaviour> {
    bool areOn = true;

    bool CanResist(const ISkillBehaviour& behaviour) const override {
      return areOn && behaviour.Is<FakeBehaviour>();
    }
  };
  // Declared before the battle, which gets a pointer to it through the hero data, so that it lives
  // longer than the battle.
  Resists resists;
  BattleHeroData hero = TestBattle::Hero();
  hero.SkillsResists = &resists;
  TestBattle battle(hero);
  battle.SetHealth(battle.owl, 0);
  const Ref<FakeBehaviour> hit = Hit();
  const Ref<CommandList> commands = CommandList::New();
  const auto strike = [&](ISkillTarget& target) {
    hit->ApplySkill(BattleContextTarget(battle.Context(&battle.ann), &target), *commands);
  };
  // The rat resists, which is recorded as a change of 0 in place of the hit. The owl is already
  // dead and leaves no record.
  strike(battle.rat);
  strike(battle.owl);
  // Resistance is asked for at each strike, so switching it off now lets the hit on Bob through.
  resists.areOn = false;
  strike(battle.bob);
  EXPECT_THAT(battle.Story(*commands), ElementsAre("ChangeHealth Rat Resist 0 100 Ann",
                                                   "ChangeHealth Bob NormalAttack -10 90 Ann"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
