/*
 * Plays random games with the real bombs, gravity, poison and projectiles, and looks for boards
 * that break the rules of the grid. A seed decides the size and contents of the board, the options
 * of the controllers and the taps, so a failure can be repeated from its seed. After a tap that
 * moved the board, FindFault examines the grid. Some seeds are played twice to show that the same
 * seed gives the same commands.
 */
#include <gtest/gtest.h>

#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"
#include "tests/support/battle/grid_faults.h"
#include "tests/support/battle/recorded_log.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

// Fills the board with random items and some obstacles, mobs and overlays. Puts a generator, which
// creates new items, on top of each column.
void Furnish(BattleGrid& grid, IRandom& random) {
  constexpr std::string_view things[] = {"CA1", "CA2", "K",   "EK",  "MM1",     "MM2",
                                         "NW",  "S;3", "W;1", "IS",  "IS;Blue", "P",
                                         "G",   "C;1", "I;2", "CH;2"};
  const FactoryGridItems factory;
  for (Slot* const slot : grid.GetAllSlots()) {
    const Point2Int position = slot->Position();
    if (position.Y == 0) grid.AddItem(position, *New<ItemsGenerator>());
    // The upper bound is exclusive, so about one slot in six gets a thing.
    if (random.RangeInt(0, 6) == 0) {
      const auto thing = static_cast<std::size_t>(random.RangeInt(0, std::ssize(things)));
      const Ref<ItemBase> item = factory.GetInstance(things[thing]);
      const Point2Int size = item->GetSize();
      // The position is the top left corner of an item, so its bottom right corner must be on the
      // board too. A 2x2 item at (3;0) on a board 4 wide would reach (4;1) and is left out.
      const bool fits = grid.IsPointInGridRange(position + Point2Int{size.X - 1, size.Y - 1});
      if (fits) grid.AddItem(position, *item);
    }
    grid.AddItem(position, *New<RandomItem>());
  }
}

// Plays the random board that belongs to this seed, and returns what happened as text.
std::vector<std::string> Play(std::int32_t seed, bool up) {
  // The board, the generators, the bombs and the taps share this one source. An added, removed or
  // moved draw changes what follows it, and so the game that belongs to a seed.
  Random random(seed);
  List<ItemProbability> generated = TestGrid::AllTiles();
  generated.push_back({&Garbage::kClass, {}, 1});
  generated.push_back({&MovableMob1X1::kClass, {}, 1});
  generated.push_back({&Ice::kClass, {1}, 1});
  if (seed % 3 == 0) generated.push_back({&MovableMob2X2::kClass, {}, 1});

  // Sizes run from 2 to 8, so a 2x2 item has room on the smallest board.
  const std::int32_t width = random.RangeInt(2, 9);
  const std::int32_t height = random.RangeInt(2, 9);
  CommandsGatherer gatherer;
  BattleGrid grid(gatherer, {width, height}, New<ItemsGenerator>(generated), random);
  Furnish(grid, random);
  GravityDownController down(grid);
  GravityUpController upward(grid);
  // The two controllers are different types, so one branch is cast to the base class to give the
  // conditional a common type.
  SimpleBaseGravityController& gravity =
      up ? static_cast<SimpleBaseGravityController&>(upward) : down;
  BombsControllerWithCombinationsConfig config(random, {.RotateDiodeBomb = seed % 2 == 0,
                                                        .DiodeBomb = {3, 3},
                                                        .RadialBomb = {4, 4},
                                                        .ColorBomb = {5, 99}});
  BombDestroyBehaviourWithGravityController falling(config);
  BombDestroyBehaviourWithoutGravityController standing(config);
  IBombDestroyBehaviourController& chains =
      seed % 4 == 0 ? static_cast<IBombDestroyBehaviourController&>(falling) : standing;
  BombsControllerWithCombinations bombs(grid, config, chains);
  OneProjectileController projectiles(grid, gatherer, bombs);
  PoisonController poison(grid, random);
  GridRandomReplaceSmart replace(5, 3);
  GridController controller(grid, gravity, bombs, projectiles, poison, replace);

  std::vector<std::string> texts;
  for (int tap = 0; tap < 40; ++tap) {
    const std::int32_t x = random.RangeInt(0, width);
    const std::int32_t y = random.RangeInt(0, height);
    const Ref<CommandList> commands = controller.ApplyPlayerMove({x, y});
    // The command id is part of the text, so a replay must give the same ids as well as the same
    // commands.
    for (const Ref<ICommand>& command : *commands)
      texts.push_back(std::to_string(command->CommandId()) + ' ' + command->ToString());
    // FindFault is given the direction of gravity, so taps that recorded no gravity command are
    // not examined.
    if (gatherer.GetCommands<CommandGridGravity>().empty()) continue;
    const std::string fault = FindFault(grid, gravity.GravityDirection());
    if (fault.empty()) continue;
    ADD_FAILURE() << "seed " << seed << ", tap " << tap << ": " << fault;
    // The first fault ends the game, since later ones could merely follow from it.
    break;
  }
  return texts;
}

TEST(GridPlayTest, BoardsStayValid) {
  const RecordedLog log;
  // HasFailure is also true after ADD_FAILURE in Play, so no further seed is played after a fault.
  // Seed 30, for example, has upward gravity, also generates 2x2 mobs and is played twice.
  for (std::int32_t seed = 1; seed <= 300 && !HasFailure(); ++seed) {
    const bool up = seed % 5 == 0;
    const std::vector<std::string> texts = Play(seed, up);
    if (seed % 10 == 0) {
      EXPECT_EQ(Play(seed, up), texts) << "seed " << seed;
    }
  }
}

}  // namespace
}  // namespace Brannick::Core::Battle
