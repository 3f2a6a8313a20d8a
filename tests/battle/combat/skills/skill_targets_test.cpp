#include "battle/combat/skills/skill_targets.h"

#include <gmock/gmock.h>

#include "tests/battle/combat/skills/fake_skills.h"

namespace Brannick::Core::Battle {
namespace {

std::string Names(const TargetsDTO& targets) {
  std::string names;
  for (ISkillTarget* const target : targets.Targets) {
    if (!names.empty()) names += ' ';
    names +=
        target->AsHero() ? target->AsHero()->ToString() : target->AsSlot()->Position().ToString();
  }
  return names + "/" + std::to_string(targets.MaxTargets);
}

struct Field : Duel {
  std::string Choose(Ref<SkillTargetsBase> targets, ISkillCaster* caster,
                     const List<ISkillTarget*>& previous = {}) {
    return Names(targets->GetTargets(caster, players, enemies, board.grid, previous));
  }
};

TEST(SkillTargetsTest, SidesAreSeenFromTheCaster) {
  Field field;
  field.bob.health.current = 0;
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

TEST(SkillTargetsTest, RandomTargetsLiveAndDrawOnlyWhenThereIsAChoice) {
  Field field;
  ScriptedRandom& random = field.board.random;
  MarkedTarget marked;
  const auto enemy = New<RandomEnemy>(random);
  const auto ally = New<RandomAlly>(random);
  const auto markedEnemy = New<MarkedEnemy>(random, marked);

  random.Answer({1, 0});
  EXPECT_EQ(field.Choose(enemy, &field.ann), "Owl/1");
  field.rat.health.current = 0;
  EXPECT_EQ(field.Choose(enemy, &field.ann), "Owl/1");
  EXPECT_THAT(random.Draws(), testing::ElementsAre(testing::Pair(0, 2), testing::Pair(0, 1)));

  field.owl.health.current = 0;
  EXPECT_EQ(field.Choose(enemy, &field.ann), "/0");
  EXPECT_EQ(field.Choose(ally, &field.rat), "/0");
  marked.SetTarget(&field.owl);
  EXPECT_EQ(field.Choose(markedEnemy, &field.ann), "/0");
  field.rat.health.current = field.owl.health.current = 100;
  EXPECT_EQ(field.Choose(markedEnemy, &field.ann), "Owl/1");
  EXPECT_EQ(random.Draws().size(), 2u);
  EXPECT_EQ(field.Choose(markedEnemy, &field.rat), "Ann/1") << "the mark is no enemy of the rat";
  EXPECT_EQ(random.Draws().size(), 3u);

  field.board.At(0, 0).SetSlotState(SlotState::Hole);
  random.Answer({1});
  EXPECT_EQ(field.Choose(New<RandomGridSlot>(random), &field.ann), "(0;1)/1");
  for (Slot* const slot : field.board.grid.GetAllSlots())
    slot->SetSlotState(SlotState::Disabled);
  EXPECT_EQ(field.Choose(New<RandomGridSlot>(random), &field.ann), "/0");
}

TEST(SkillTargetsTest, EarlierTargetsAndTheirNeighbours) {
  Field field;
  FakeHero cat(field.board, "Cat");
  field.players.push_back(&cat);
  field.ann.position = {0, 0};
  field.bob.position = {1, 1};
  cat.position = {2, 0};
  field.rat.position = {0, 1};
  EXPECT_EQ(field.Choose(New<UsePreviousTargets>(), &field.ann, {&cat, &field.rat}), "Cat Rat/2");
  EXPECT_EQ(field.Choose(New<Nearby>(), &field.ann, {&field.ann}), "Bob/1");
  EXPECT_EQ(field.Choose(New<Nearby>(), &field.ann, {&field.bob, &cat}), "Ann Cat Bob/3");
  EXPECT_EQ(field.Choose(New<Nearby>(), &field.ann, {&field.board.At(0, 0)}), "/0");
}

}  // namespace
}  // namespace Brannick::Core::Battle
