/*
 * Builds the start grid of a level from its row in the static tables. GetGrid makes the default
 * generator, checks the size and then fills the slots one by one, and it gives up with null as
 * soon as a lowest item can't be made. Generators are looked up by id and turned into weighted
 * lists of item classes. GetPossibleColors takes the same path with temporary objects, so it finds
 * colours just for grids that GetGrid accepts.
 */
#include "battle/setup/grids/level_grids.h"

#include <algorithm>

#include "base/format.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/random.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/setup/grids/grid_tiles.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

const Data::RegisteredObject<LevelsGridCache> registered;

// Used for grids on which nobody plays. Creating a real Random would restart the random numbers of
// the running battle.
class NoRandom final : public Battle::IRandom {
  // The lower bound is a valid answer for a range, and it is the same each time: RangeInt(2, 5)
  // gives 2.
  float RangeFloat(float min, float) override { return min; }
  double RangeDouble(double min, double) override { return min; }
  int32_t RangeInt(int32_t min, int32_t) override { return min; }
};

}  // namespace

std::string LevelGrid::IdLine() const {
  return Base::Format("LevelGridId. {0}", Data().Id());
}

Battle::BattleGrid* LevelGrid::GetGrid(Battle::BattleObjects& battle,
                                       const Battle::FactoryGridItems& factoryGridItems,
                                       Battle::CommandsGatherer& commandsGatherer,
                                       Battle::IRandom& random) const {
  const auto generators = Data().Generators();
  if (generators.empty()) return nullptr;
  // The first generator of the row is the default for the grid as a whole. It doesn't count as a
  // generator in a slot, so the check after the loop can still fail.
  const Generator defaultGenerator = GetGenerator(factoryGridItems, generators[0]->Id());
  if (!defaultGenerator) {
    GLog::Error("Level default items generator is null", {IdLine()});
    return nullptr;
  }
  const Battle::Point2Int size{Data().SizeX(), Data().SizeY()};
  // This check has to stay before the loop, because CreateTileOnGrid divides by the width.
  if (size.X == 0 || size.Y == 0) {
    GLog::Error("Level grid has no slots", {IdLine()});
    return nullptr;
  }
  auto& grid = battle.Make<Battle::BattleGrid>(commandsGatherer, size, defaultGenerator, random);
  int32_t generatorsCount = 0;
  for (std::size_t i = 0; i < Data().Tiles().size(); ++i) {
    if (!CreateTileOnGrid(grid, factoryGridItems, i, generatorsCount)) return nullptr;
  }
  // CreateTileOnGrid counts just the generators that it could place. A grid whose slots name
  // nothing but generators that can't be made therefore ends here too.
  if (generatorsCount == 0) {
    GLog::Error("Level doesn't have any generator on grid", {IdLine()});
    return nullptr;
  }
  return &grid;
}

Battle::List<Battle::ElementColor> LevelGrid::GetPossibleColors(
    const Battle::FactoryGridItems& factoryGridItems) const {
  // The grid and its helpers belong to this local object and are gone when the method returns, so
  // no pointer to them may leave it.
  Battle::BattleObjects objects;
  const Battle::BattleGrid* const grid =
      GetGrid(objects, factoryGridItems, objects.Make<Battle::CommandsGatherer>(),
              objects.Make<NoRandom>());
  return grid ? grid->GetPossibleColors() : Battle::List<Battle::ElementColor>();
}

bool LevelGrid::CreateTileOnGrid(Battle::BattleGrid& grid,
                                 const Battle::FactoryGridItems& factoryGridItems,
                                 std::size_t tileIndex, int32_t& generatorsCount) const {
  const auto tile = *Data().Tiles()[tileIndex];
  const auto index = static_cast<int32_t>(tileIndex);
  // The tiles are stored row by row. On a grid that is 7 wide, tile 17 is at x = 17 % 7 = 3 and y
  // = 17 / 7 = 2.
  const Battle::Point2Int position{index % grid.Size().X, index / grid.Size().X};
  // An id of 0 means that the slot has no generator. If a generator can't be made, GetGenerator
  // has logged it and the slot goes without one, but the grid is still built.
  if (tile.GeneratorId() != 0) {
    if (const Generator generator = GetGenerator(factoryGridItems, tile.GeneratorId())) {
      grid.AddItem(position, *generator);
      ++generatorsCount;
    }
  }
  auto& tiles = Root().GridTilesCache();
  const uint16_t lowest = tile.Layer1LevelTileEntityId();
  const auto item = tiles.GetItem(factoryGridItems, lowest);
  if (!item) {
    GLog::Error("Item on Layer1 is null",
                {Base::Format("ITEM_ID: {0}", lowest), IdLine(),
                 Base::Format("POSITION(x,y): ({0},{1})", position.X, position.Y)});
    return false;
  }
  grid.AddItem(position, *item);
  // The second layer is optional. An id of 0 means that nothing lies there, and an item that can't
  // be made is skipped, whereas on the first layer it makes the whole grid fail.
  if (tile.Layer2LevelTileEntityId() != 0) {
    if (const auto above = tiles.GetItem(factoryGridItems, tile.Layer2LevelTileEntityId())) {
      grid.AddItem(position, *above);
    }
  }
  return true;
}

std::optional<Tables::StaticLevelTileGenerator> LevelGrid::GetStaticLevelTileGenerator(
    uint8_t generatorId) const {
  const auto generators = Data().Generators();
  const auto found = std::ranges::find_if(
      generators, [&](const auto& generator) { return generator.Id() == generatorId; });
  if (found != generators.end()) return *found;
  GLog::Error("Not found generator with GENERATOR_ID",
              {Base::Format("GENERATOR_ID: {0}", generatorId), IdLine()});
  return std::nullopt;
}

LevelGrid::Generator LevelGrid::GetGenerator(const Battle::FactoryGridItems& factoryGridItems,
                                             uint8_t generatorId) const {
  const std::string generatorLine = Base::Format("GENERATOR_ID: {0}", generatorId);
  const auto generator = GetStaticLevelTileGenerator(generatorId);
  if (!generator) {
    GLog::Error("Can't load generator with GENERATOR_ID", {generatorLine, IdLine()});
    return nullptr;
  }
  const auto tileIds = generator->Tiles();
  const auto weights = generator->Weights();
  Battle::List<Battle::ItemProbability> probabilities;
  for (std::size_t i = 0; i < tileIds.size(); ++i) {
    const auto item = Root().GridTilesCache().GetItem(factoryGridItems, tileIds[i]);
    // One missing item rejects the whole generator. Leaving out just that tile would change how
    // likely the others are.
    if (!item) {
      GLog::Error(
          "Can't load generator with GENERATOR_ID because of invalid grid item with ITEM_ID",
          {generatorLine, Base::Format("ITEM_ID: {0}", tileIds[i]), IdLine()});
      return nullptr;
    }
    // The two lists run in parallel, so the table must have a weight for each tile. Tiles {3, 5}
    // with weights {70, 30} give the class of tile 3 the weight 70 and that of tile 5 the weight
    // 30.
    probabilities.push_back({&item->Class(), item->GetConstructorData(), weights[i]});
  }
  return Battle::New<Battle::ItemsGenerator>(std::move(probabilities));
}

}  // namespace Brannick::Setup
