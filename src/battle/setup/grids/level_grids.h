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

// The grid that the battles of some levels begin with.
class LevelGrid final : public Model::RowWrapper<LevelGrid, Tables::StaticLevelGridEntity> {
 public:
  // Belongs to the battle. Null, with an error in the log, when the battle couldn't be played on
  // it.
  Battle::BattleGrid* GetGrid(Battle::BattleObjects& battle,
                              const Battle::FactoryGridItems& factoryGridItems,
                              Battle::CommandsGatherer& commandsGatherer,
                              Battle::IRandom& random) const;
  // The colours of tiles that a battle on it can have; none when it can't be played on. A battle
  // that goes on meanwhile is not disturbed.
  Battle::List<Battle::ElementColor> GetPossibleColors(
      const Battle::FactoryGridItems& factoryGridItems) const;

 private:
  using Generator = Battle::Ref<Battle::ItemsGenerator>;

  // Nothing, with an error in the log, when there is none.
  std::optional<Tables::StaticLevelTileGenerator> GetStaticLevelTileGenerator(
      uint8_t generatorId) const;
  Generator GetGenerator(const Battle::FactoryGridItems& factoryGridItems,
                         uint8_t generatorId) const;
  // False when the lowest item can't be made.
  bool CreateTileOnGrid(Battle::BattleGrid& grid, const Battle::FactoryGridItems& factoryGridItems,
                        std::size_t place, int32_t& generatorsCount) const;
  std::string IdLine() const;
};

class LevelsGridCache final : public Data::ArrayDataCache<Tables::StaticLevelGrids, LevelGrid,
                                                          &Tables::StaticLevelGridEntity::Id> {
 public:
  explicit LevelsGridCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null when there is none.
  std::shared_ptr<LevelGrid> GetGrid(uint32_t gridId) { return Find(gridId); }
};

}  // namespace Brannick::Setup
