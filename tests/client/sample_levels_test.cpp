// Plays the levels of the sample game on the real board of a battle.
#include <gtest/gtest.h>

#include "battle/engine/grid/factory_grid_items.h"
#include "data/tables/static/level_grids.h"
#include "tests/support/battle/bombs_board.h"
#include "tests/support/battle/grid_faults.h"
#include "tests/support/battle/recorded_log.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Core::Battle {
namespace {

// Plays each level grid of the sample tables with seeds 1 to 10 and checks the board after each
// tap. Fill lays the level's items on a grid, Play taps randomly chosen matches on it, and the
// test finally requires that the log holds nothing unexpected. One Random made from the seed goes
// to the grid and also picks the taps, so the traced grid and seed name the battle to repeat.
constexpr int kBattlesOfEachGrid = 10;
constexpr int kTaps = 40;

Ref<ItemBase> MakeItem(int tileId) {
  for (const auto& tile : Sample<Tables::StaticLevelTiles>().Collection()) {
    if (tile.Id() != tileId) continue;
    // A tile that gives no item doesn't end the search, since a later entry with the same id may
    // still give one.
    if (const Ref<ItemBase> item = FactoryGridItems().GetInstance(*tile.TileCode())) return item;
  }
  throw std::invalid_argument("no item can be made of tile " + std::to_string(tileId));
}

Ref<ItemsGenerator> MakeGenerator(const Tables::StaticLevelTileGenerator& generator) {
  List<ItemProbability> entries;
  for (std::size_t i = 0; i < generator.Tiles().size(); ++i) {
    const Ref<ItemBase> item = MakeItem(generator.Tiles()[i]);
    // Weights belong to tiles by position, so a generator needs at least as many weights as tiles.
    entries.push_back({&item->Class(), item->GetConstructorData(), generator.Weights()[i]});
  }
  return New<ItemsGenerator>(std::move(entries));
}

void Fill(BattleGrid& grid, const Tables::StaticLevelGridEntity& level) {
  for (std::int32_t i = 0; i < grid.Size().X * grid.Size().Y; ++i) {
    const auto cell = *level.Tiles()[static_cast<std::size_t>(i)];
    // Cells are stored row by row: on a grid 7 wide, cell 16 lies at x = 2, y = 2.
    const Point2Int place{i % grid.Size().X, i / grid.Size().X};
    for (const auto& generator : level.Generators()) {
      if (generator.Id() == cell.GeneratorId()) grid.AddItem(place, *MakeGenerator(generator));
    }
    EXPECT_TRUE(grid.AddItem(place, *MakeItem(cell.Layer1LevelTileEntityId())));
    // Zero means that the cell has no overlay. An overlay is added after the item of layer 1.
    if (const int overlay = cell.Layer2LevelTileEntityId()) {
      EXPECT_TRUE(grid.AddItem(place, *MakeItem(overlay)));
    }
  }
}

void Play(const Tables::StaticLevelGridEntity& level, std::int32_t seed) {
  CommandsGatherer gatherer;
  Random random(seed);
  BattleGrid grid(gatherer, {level.SizeX(), level.SizeY()}, MakeGenerator(*level.Generators()[0]),
                  random);
  Fill(grid, level);
  BombsOfGrid battle(grid, {});
  for (int tap = 0; tap < kTaps; ++tap) {
    // A fatal assertion only leaves Play, so the remaining seeds and grids are still played.
    const List<SlotsList> matches = grid.GetColorMatches();
    ASSERT_FALSE(matches.empty()) << "nothing left to tap:\n" << Picture(grid);
    const auto chosen = random.Range(0, static_cast<std::int32_t>(matches.size()));
    battle.controller.ApplyPlayerMove(
        matches[static_cast<std::size_t>(chosen)].front()->Position());
    ASSERT_EQ(FindFault(grid, Direction::Down), "") << Picture(grid);
  }
}

TEST(SampleLevels, CanBePlayed) {
  RecordedLog log;
  for (const auto& level : Sample<Tables::StaticLevelGrids>().Collection()) {
    for (std::int32_t seed = 1; seed <= kBattlesOfEachGrid; ++seed) {
      SCOPED_TRACE("grid " + std::to_string(level.Id()) + ", seed " + std::to_string(seed));
      Play(level, seed);
    }
  }
  // Ignores the log lines about imps that have reached the ground.
  std::erase_if(log.lines, [](const std::string& line) {
    return line.starts_with("NotImplementedException DoActionWhenReachGridBorder ");
  });
  EXPECT_EQ(log.lines, std::vector<std::string>());
}

}  // namespace
}  // namespace Brannick::Core::Battle
