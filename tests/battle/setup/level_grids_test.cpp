/*
 * Tests how a row of the level grid table becomes a battle grid. The fixture loads three tiles,
 * two coloured items and one chain, and Make receives a grid under Id 5 and builds it at once. A
 * grid that can't be played gives null, and the log tells the reason, so the tests check the
 * pointer and the log together.
 */
#include "battle/setup/grids/level_grids.h"

#include <gmock/gmock.h>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/random.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/slot.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Setup {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct LevelGridsTest : testing::Test, ModelServices {
  LevelGridsTest() {
    Receive<Tables::StaticLevelTiles>(
        "{Collection: [{Id: 1, TileCode: \"CI;Red\"}, {Id: 2, TileCode: \"CI;Blue\"}, "
        "{Id: 3, TileCode: \"CH;1\"}]}");
  }
  Battle::BattleGrid* Make(const std::string& fields) {
    Receive<Tables::StaticLevelGrids>("{Collection: [{Id: 5, " + fields + "}]}");
    // Drops what was logged while the table was received, so the tests see only the lines from
    // building the grid.
    Logger->TakeLines();
    // Objects holds the gatherer and the random numbers, because they must outlive this call
    // together with the grid.
    auto& gatherer = Objects.Make<Battle::CommandsGatherer>();
    auto& random = Objects.Make<Battle::Random>(1);
    return DataRoot.LevelsGridCache().GetGrid(5)->GetGrid(Objects, Items, gatherer, random);
  }

  Battle::BattleObjects Objects;
  Battle::FactoryGridItems Items;
};

// Tiles are listed row by row, so tile i lies at x = i % SizeX, y = i / SizeX. The fifth, i = 4,
// is at {1, 1} in a grid 3 wide. The unknown tile 77 on the second layer costs an error, but the
// slot keeps its colour and the grid is built.
TEST_F(LevelGridsTest, TilesFillTheRowsFromTheTop) {
  auto* const grid = Make(
      "SizeX: 3, SizeY: 2, Generators: [{Id: 4, Tiles: [1], Weights: [1]}, {Id: 4}], Tiles: ["
      "{GeneratorId: 4, Layer1LevelTileEntityId: 1}, {Layer1LevelTileEntityId: 1}, "
      "{Layer1LevelTileEntityId: 1}, {Layer1LevelTileEntityId: 1}, {Layer1LevelTileEntityId: 2, "
      "Layer2LevelTileEntityId: 3}, {Layer1LevelTileEntityId: 1, Layer2LevelTileEntityId: 77}]");
  ASSERT_TRUE(grid);
  EXPECT_EQ(grid->GetSlot({1, 1})->GetItem<Battle::ColorItem>()->GetConstructorData(),
            Battle::ConstructorData{Battle::ElementColor::Blue});
  EXPECT_TRUE(grid->GetSlot({1, 1})->Has<Battle::Chains>());
  EXPECT_TRUE(grid->GetSlot({2, 1})->Has<Battle::ColorItem>());
  EXPECT_TRUE(grid->GetSlot({0, 0})->Has<Battle::ItemsGenerator>());
  EXPECT_THAT(Logger->TakeLines(), ElementsAre("Error: Cant find grid item with GRID_ITEM_ID | "
                                               "GRID_ITEM_ID: 77"));
}

TEST_F(LevelGridsTest, ALookAtTheColoursDoesNotDisturbABattle) {
  ASSERT_TRUE(
      Make("SizeX: 2, SizeY: 1, Generators: [{Id: 4, Tiles: [1], Weights: [1]}], Tiles: ["
           "{GeneratorId: 4, Layer1LevelTileEntityId: 2}, {Layer1LevelTileEntityId: 2}]"));
  Battle::Random random(7);
  const int32_t first = random.RangeInt(0, 1000);
  const int32_t second = random.RangeInt(0, 1000);
  // Has the same seed, so it must repeat both numbers. The look at the colours comes between them:
  // if it drew from or reset anything that Random objects share, the second number would differ.
  Battle::Random again(7);
  EXPECT_EQ(again.RangeInt(0, 1000), first);
  // Blue lies on the tiles, while Red can only come from the generator.
  EXPECT_THAT(DataRoot.LevelsGridCache().GetGrid(5)->GetPossibleColors(Items),
              ElementsAre(Battle::ElementColor::Blue, Battle::ElementColor::Red));
  EXPECT_EQ(again.RangeInt(0, 1000), second);
}

TEST_F(LevelGridsTest, UnplayableGridsAreRefused) {
  const std::string generators = "Generators: [{Id: 4, Tiles: [1], Weights: [1]}]";
  const std::string tile = "{GeneratorId: 4, Layer1LevelTileEntityId: 1}";
  // Each row breaks one thing: no tile uses the generator, there are no tiles, the width is 0, the
  // generator's tile 66 doesn't exist, or a slot has no first layer.
  const struct {
    std::string Fields;
    std::string Complaint;
  } cases[] = {
      {"SizeX: 1, SizeY: 1, " + generators + ", Tiles: [{Layer1LevelTileEntityId: 1}]",
       "Error: Level doesn't have any generator on grid | LevelGridId. 5"},
      {"SizeX: 1, SizeY: 1, " + generators,
       "Error: Level doesn't have any generator on grid | "
       "LevelGridId. 5"},
      {"SizeX: 0, SizeY: 1, " + generators + ", Tiles: [" + tile + "]",
       "Error: Level grid has no slots | LevelGridId. 5"},
      {"SizeX: 1, SizeY: 1, Generators: [{Id: 4, Tiles: [66]}], Tiles: [" + tile + "]",
       "Error: Level default items generator is null | LevelGridId. 5"},
      {"SizeX: 1, SizeY: 1, " + generators + ", Tiles: [{GeneratorId: 4}]",
       "Error: Item on Layer1 is null | ITEM_ID: 0 | LevelGridId. 5 | POSITION(x,y): (0,0)"},
  };
  for (const auto& [fields, complaint] : cases) {
    EXPECT_FALSE(Make(fields)) << fields;
    const auto lines = Logger->TakeLines();
    // Compares the last line, since others may come before it. An empty log counts as "", which
    // fails the comparison without calling back() on an empty list.
    EXPECT_EQ(lines.empty() ? "" : lines.back(), complaint);
  }
  // Without generators and tiles the grid is refused too, but silently.
  EXPECT_FALSE(Make("SizeX: 1, SizeY: 1"));
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
}

}  // namespace
}  // namespace Brannick::Setup
