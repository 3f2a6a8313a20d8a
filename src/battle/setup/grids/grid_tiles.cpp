/*
 * Turns the tile rows of the static tables into items for the battle's grid. Both methods of the
 * cache go through TileTemplate::GetItem, which asks the factory for the tile's code.
 */
#include "battle/setup/grids/grid_tiles.h"

#include "base/format.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

const Data::RegisteredObject<GridTilesCache> registered;

}  // namespace

Battle::Ref<Battle::ItemBase> TileTemplate::GetItem(
    const Battle::FactoryGridItems& factoryGridItems) const {
  return factoryGridItems.GetInstance(Data().TileCode().value_or(""));
}

Battle::Ref<Battle::ItemBase> GridTilesCache::GetItem(
    const Battle::FactoryGridItems& factoryGridItems, uint16_t itemId) {
  if (const auto tile = Find(itemId)) return tile->GetItem(factoryGridItems);
  GLog::Error("Cant find grid item with GRID_ITEM_ID", {Base::Format("GRID_ITEM_ID: {0}", itemId)});
  return nullptr;
}

std::vector<GridTilesCache::ItemType> GridTilesCache::GetAllItemsTypes(
    const Battle::FactoryGridItems& factoryGridItems) {
  std::vector<ItemType> types;
  for (const auto& [id, tile] : Data()) {
    // Tiles for which the factory has no item are left out, so the list can be shorter than the
    // table. The item is needed just to read its class and constructor data.
    if (const auto item = tile->GetItem(factoryGridItems)) {
      types.push_back({id, &item->Class(), item->GetConstructorData()});
    }
  }
  return types;
}

}  // namespace Brannick::Setup
