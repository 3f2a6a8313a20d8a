#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "battle/engine/controllers/battle_objects.h"
#include "battle/engine/core/element_color.h"
#include "battle/setup/forward.h"
#include "data/root/data_cache.h"
#include "data/tables/static/level_grids.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Core::Battle {
class FactoryGridItems;
}

namespace Brannick::Setup {

// The start grid of some levels.
class LevelGrid final : public Model::RowWrapper<LevelGrid, Tables::StaticLevelGridEntity> {
 public:
  // Returns a grid that belongs to the battle, or null if nobody could play on the grid. The reason
  // is logged, unless the grid has no generators.
  Battle::BattleGrid* GetGrid(Battle::BattleObjects& battle,
                              const Battle::FactoryGridItems& factoryGridItems,
                              Battle::CommandsGatherer& commandsGatherer,
                              Battle::IRandom& random) const;
  // Returns the colours that tiles on this grid can have, or an empty list if it can't be played
  // on. Doesn't disturb a running battle.
  Battle::List<Battle::ElementColor> GetPossibleColors(
      const Battle::FactoryGridItems& factoryGridItems) const;

 private:
  using Generator = Battle::Ref<Battle::ItemsGenerator>;

  // Returns nullopt and logs an error if there is no such generator.
  std::optional<Tables::StaticLevelTileGenerator> GetStaticLevelTileGenerator(
      uint8_t generatorId) const;
  Generator GetGenerator(const Battle::FactoryGridItems& factoryGridItems,
                         uint8_t generatorId) const;
  // Returns false if the lowest item can't be created.
  bool CreateTileOnGrid(Battle::BattleGrid& grid, const Battle::FactoryGridItems& factoryGridItems,
                        std::size_t tileIndex, int32_t& generatorsCount) const;
  std::string IdLine() const;
};

class LevelsGridCache final : public Data::ArrayDataCache<Tables::StaticLevelGrids, LevelGrid,
                                                          &Tables::StaticLevelGridEntity::Id> {
 public:
  explicit LevelsGridCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Returns null if there is no such grid.
  std::shared_ptr<LevelGrid> GetGrid(uint32_t gridId) { return Find(gridId); }
};

}  // namespace Brannick::Setup
