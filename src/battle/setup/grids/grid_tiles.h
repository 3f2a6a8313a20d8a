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

// What can lie on the grids of the game's levels.
class TileTemplate final : public Model::RowWrapper<TileTemplate, Tables::StaticLevelTileEntity> {
 public:
  // A new one each time; none when the battle doesn't know its code.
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

  // None, and an error in the log, when there is no such tile.
  Battle::Ref<Battle::ItemBase> GetItem(const Battle::FactoryGridItems& factoryGridItems,
                                        uint16_t itemId);
  std::vector<ItemType> GetAllItemsTypes(const Battle::FactoryGridItems& factoryGridItems);
};

}  // namespace Brannick::Setup
