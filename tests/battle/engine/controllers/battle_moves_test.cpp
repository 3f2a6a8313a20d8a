/*
 * Checks how the moves of a battle are recorded and announced. A recorded move holds no pointers
 * to heroes, slots or consumables but their positions in the lists passed to its constructor, with
 * -1 for what isn't found there. The recorder keeps the moves in order and calls its listeners
 * after storing each one.
 */
#include "battle/engine/controllers/battle_moves.h"

#include <gmock/gmock.h>

#include "battle/combat/skills/skill_interface.h"
#include "battle/engine/controllers/consumables.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

TEST(BattleMovesTest, ObjectsAreRecordedByIndex) {
  TestBattle battle;
  TestGrid& board = battle.board;
  // Built from the same kind of data as the enemies of the battle but not part of its wave, so it
  // has no index. It is still recorded as an enemy, with -1.
  BattleEnemyHero gone(board.gatherer, board.random, TestBattle::Hero(), TestBattle::Enemy());
  const HeroSpan heroes = battle.team.Heroes();
  const EnemySpan wave = battle.wave.Heroes();

  const SkillUse skillUse(&battle.bob, heroes, &battle.owl, wave);
  EXPECT_EQ(skillUse.PlayerIndex, 1);
  EXPECT_EQ(skillUse.EnemyIndex, 1);
  EXPECT_EQ(SkillUse(&battle.bob, heroes, nullptr, wave).EnemyIndex, -1);

  // Both items have a null skill and both infos a count of 1, so nothing but the identity of the
  // item can lead to index 1.
  BattleConsumableItem item(nullptr);
  BattleConsumableItem otherItem(nullptr);
  BattleConsumableInfo info(board.gatherer, 1, item);
  BattleConsumableInfo otherInfo(board.gatherer, 1, otherItem);
  BattleConsumableInfo* const infos[] = {&otherInfo, &info};
  // The first chain has an effect with five targets and an empty effect, the second chain has no
  // effects. The empty parts keep their places in the record, while the null target is dropped,
  // which leaves four.
  const SkillTargetsList targets{
      {{{&board.At(1, 1), &battle.owl, &battle.ann, &gone, nullptr}, 3}, {}}, {}};
  const ConsumableUse use(&item, infos, targets, heroes, wave, board.grid.GetAllSlots());
  EXPECT_EQ(use.ConsumableIndex, 1);
  ASSERT_EQ(use.TargetsList.size(), 2u);
  ASSERT_EQ(use.TargetsList[0].size(), 2u);
  EXPECT_EQ(use.TargetsList[0][0].MaxTargets, 3);
  using Type = ConsumableUse::TargetType;
  const auto is = [](Type type, std::int32_t index) {
    return testing::AllOf(testing::Field(&ConsumableUse::Target::Type, type),
                          testing::Field(&ConsumableUse::Target::Index, index));
  };
  EXPECT_THAT(use.TargetsList[0][0].TargetsList,
              ElementsAre(is(Type::Slot, 3), is(Type::EnemyHero, 1), is(Type::PlayerHero, 0),
                          is(Type::EnemyHero, -1)));
  EXPECT_EQ(ConsumableUse(&item, {}, {}, heroes, wave, {}).ConsumableIndex, -1);
}

TEST(BattleMovesTest, ListenersAreCalledAfterEveryMove) {
  BattleMovesRecorder recorder;
  std::vector<std::string> heard;
  const auto listen = [&](std::string name) {
    // The name is captured by value, because the parameter is gone when a move calls the listener
    // later. The recorder and the list outlive the listener's calls.
    recorder.OnMoveAction([&, name] {
      heard.push_back(name + std::to_string(recorder.BattleMovesDTO().Moves.size()));
    });
  };
  listen("a");
  listen("b");
  // The number after each name is the count of stored moves: "a1" shows that the listener already
  // finds the first move in the recorder.
  recorder.AddMove(GridClick{{2, 3}});
  recorder.AddMove(ReviveAll{0.5f});
  EXPECT_THAT(heard, ElementsAre("a1", "b1", "a2", "b2"));
  const auto& moves = recorder.BattleMovesDTO().Moves;
  EXPECT_EQ(std::get<GridClick>(moves[0]).Position, (Point2Int{2, 3}));
  EXPECT_EQ(std::get<ReviveAll>(moves[1]).PercentOfHealth, 0.5f);
}

}  // namespace
}  // namespace Brannick::Core::Battle
