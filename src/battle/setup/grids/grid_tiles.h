#pragma once

#include <cstdint>
#include <vector>

#include "battle/engine/grid/item.h"
#include "battle/setup/forward.h"
#include "data/root/data_cache.h"
#include "data/tables/static/level_grids.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Core::Battle {
class FactoryGridItems;
}

namespace Brannick::Setup {

// A kind of item that can be on the grids of the game's levels.
class TileTemplate final : public Model::RowWrapper<TileTemplate, Tables::StaticLevelTileEntity> {
 public:
  // Returns a new item each time, or null if the battle doesn't know the tile's code.
  Battle::Ref<Battle::ItemBase> GetItem(const Battle::FactoryGridItems& factoryGridItems) const;
};

class GridTilesCache final : public Data::ArrayDataCache<Tables::StaticLevelTiles, TileTemplate,
                                                         &Tables::StaticLevelTileEntity::Id> {
 public:
  struct ItemType {
    uint16_t TileId;
    const Battle::ItemClass* Type;
    Battle::ConstructorData ConstructorData;
  };

  explicit GridTilesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Returns null and logs an error if there is no such tile.
  Battle::Ref<Battle::ItemBase> GetItem(const Battle::FactoryGridItems& factoryGridItems,
                                        uint16_t itemId);
  std::vector<ItemType> GetAllItemsTypes(const Battle::FactoryGridItems& factoryGridItems);
};

}  // namespace Brannick::Setup
