/*
 * Checks how the target rules choose heroes and slots. Field lets a rule choose from a small
 * battle and writes the result as names, a slash and the number of targets that may be used. The
 * tests compare this text for casters of both sides, script the random numbers, and build heroes
 * at fixed places to check neighbours and targets passed on from an earlier effect.
 */
#include "battle/combat/skills/skill_targets.h"

#include <gmock/gmock.h>

#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

struct Field : TestBattle {
  // Slots are written as their position, such as (0;1), and an empty choice as "/0". No earlier
  // targets are passed in.
  std::string Choose(const Ref<SkillTargetsBase>& targets, ISkillCaster* caster) {
    const TargetsDTO found =
        targets->GetTargets(caster, team.Heroes(), wave.Heroes(), board.grid, {});
    std::string names;
    for (ISkillTarget* const target : found.Targets) {
      if (!names.empty()) names += ' ';
      names += target->AsHero() ? Named(target->AsHero()->ToString())
                                : target->AsSlot()->Position().ToString();
    }
    return names + "/" + std::to_string(found.MaxTargets);
  }
};

TEST(SkillTargetsTest, SidesDependOnTheCaster) {
  Field field;
  // Bob is dead but still listed by the rules for whole sides below. GivenTarget is the exception
  // and gives nothing for him.
  field.SetHealth(field.bob, 0);
  struct Case {
    Ref<SkillTargetsBase> targets;
    std::string_view byHero;
    std::string_view byEnemy;
    std::string_view byNobody;
  };
  const Case cases[] = {
      {New<Caster>(), "Ann/1", "Rat/1", "/0"},
      {New<AllAllies>(), "Ann Bob/2", "Rat Owl/2", "Ann Bob/2"},
      {New<AllEnemies>(), "Rat Owl/2", "Ann Bob/2", "Rat Owl/2"},
      {New<AllHeroes>(), "Ann Bob Rat Owl/4", "Rat Owl Ann Bob/4", "Ann Bob Rat Owl/4"},
      {New<ConsumablePickOneAlly>(), "Ann Bob/1", "Rat Owl/1", "Ann Bob/1"},
      {New<ConsumablePickOneEnemy>(), "Rat Owl/1", "Ann Bob/1", "Rat Owl/1"},
      {New<GivenTarget>(field.owl), "Owl/1", "Owl/1", "Owl/1"},
      {New<GivenTarget>(field.bob), "/0", "/0", "/0"},
      {New<ConsumablePickOneGridSlot>(), "(0;0) (1;0) (0;1) (1;1)/1", "(0;0) (1;0) (0;1) (1;1)/1",
       "(0;0) (1;0) (0;1) (1;1)/1"},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.byHero);
    EXPECT_EQ(field.Choose(each.targets, &field.ann), each.byHero);
    EXPECT_EQ(field.Choose(each.targets, &field.rat), each.byEnemy);
    EXPECT_EQ(field.Choose(each.targets, nullptr), each.byNobody);
  }
}

TEST(SkillTargetsTest, RandomTargetsAreAliveAndOnlyDrawnIfThereAreAny) {
  Field field;
  ScriptedRandom& random = field.board.random;
  MarkedTarget marked;
  const auto enemy = New<RandomEnemy>(random);
  const auto ally = New<RandomAlly>(random);
  const auto markedEnemy = New<MarkedEnemy>(random, marked);

  // The first number picks the second of two living enemies, the owl. With the rat dead, the
  // bounds shrink to one candidate, and 0 has to mean the owl.
  random.Answer({1, 0});
  EXPECT_EQ(field.Choose(enemy, &field.ann), "Owl/1");
  field.SetHealth(field.rat, 0);
  EXPECT_EQ(field.Choose(enemy, &field.ann), "Owl/1");
  EXPECT_THAT(random.Draws(), ElementsAre(testing::Pair(0, 2), testing::Pair(0, 1)));

  field.SetHealth(field.owl, 0);
  // With both of them dead, these three choices must come back empty without a draw, even the one
  // whose marked target is the owl. The count of draws is checked further down.
  EXPECT_EQ(field.Choose(enemy, &field.ann), "/0");
  EXPECT_EQ(field.Choose(ally, &field.rat), "/0");
  marked.SetTarget(&field.owl);
  EXPECT_EQ(field.Choose(markedEnemy, &field.ann), "/0");
  field.SetHealth(field.rat, 100);
  field.SetHealth(field.owl, 100);
  EXPECT_EQ(field.Choose(markedEnemy, &field.ann), "Owl/1");
  // A living marked enemy is taken directly, so there are still just the two draws from the start.
  EXPECT_EQ(random.Draws().size(), 2u);
  // The mark is of no use to the rat, so the rule falls back to a random enemy, which costs a
  // third draw.
  EXPECT_EQ(field.Choose(markedEnemy, &field.rat), "Ann/1")
      << "the marked owl is an ally of the rat";
  EXPECT_EQ(random.Draws().size(), 3u);

  // The hole leaves (1;0), (0;1) and (1;1) as candidates, and number 1 is the second of them.
  field.board.At(0, 0).SetSlotState(SlotState::Hole);
  random.Answer({1});
  EXPECT_EQ(field.Choose(New<RandomGridSlot>(random), &field.ann), "(0;1)/1");
  for (Slot* const slot : field.board.grid.GetAllSlots())
    slot->SetSlotState(SlotState::Disabled);
  EXPECT_EQ(field.Choose(New<RandomGridSlot>(random), &field.ann), "/0");
}

TEST(SkillTargetsTest, FindsEarlierTargetsAndTheirNeighbours) {
  TestGrid board("r");
  const auto at = [](Point2Int position) {
    return BattleHeroData{.PositionForSkills = position, .Health = 100};
  };
  // Ann and Bob touch at a corner, as do Bob and Cat, while Ann and Cat are two columns apart. The
  // rat stands right beside Ann and Bob but belongs to the enemies.
  BattleHero ann(board.gatherer, board.random, at({0, 0}));
  BattleHero bob(board.gatherer, board.random, at({1, 1}));
  BattleHero cat(board.gatherer, board.random, at({2, 0}));
  BattleEnemyHero rat(board.gatherer, board.random, at({0, 1}), {});
  const HeroList players{&ann, &bob, &cat};
  const EnemyList enemies{&rat};
  const auto choose = [&](const Ref<SkillTargetsBase>& targets,
                          const List<ISkillTarget*>& previous) {
    const TargetsDTO found = targets->GetTargets(&ann, players, enemies, board.grid, previous);
    // These rules use whatever they find, so the limit has to equal the number of targets.
    EXPECT_EQ(found.MaxTargets, std::ssize(found.Targets));
    return found.Targets;
  };
  EXPECT_THAT(choose(New<UsePreviousTargets>(), {&cat, &rat}), ElementsAre(&cat, &rat));
  // Corners count as near, so Bob is found. The rat is near as well but is left out, because it is
  // on the other side.
  EXPECT_THAT(choose(New<Nearby>(), {&ann}), ElementsAre(&bob));
  // Bob brings in Ann and Cat, and Cat then brings in Bob. An earlier target can therefore come
  // back as the neighbour of another.
  EXPECT_THAT(choose(New<Nearby>(), {&bob, &cat}), ElementsAre(&ann, &cat, &bob));
  // A slot is not a hero and has no neighbours here, even though its position is the same as
  // Ann's.
  EXPECT_THAT(choose(New<Nearby>(), {&board.At(0, 0)}), testing::IsEmpty());
}

}  // namespace
}  // namespace Brannick::Core::Battle
