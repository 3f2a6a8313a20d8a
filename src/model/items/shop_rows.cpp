/*
 * Finds the player's purchase record for a row of a shop and counts what was bought.
 */
#include "model/items/shop_rows.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ShopItemsSlotsCache> registeredSlots;
const Data::RegisteredObject<PlayerShopRowsCache> registeredRows;

}  // namespace

std::shared_ptr<PlayerShopRow> PlayerShopRowsCache::Get(uint16_t no, Tables::ShopType type) {
  for (const auto& [id, row] : Data()) {
    // The number alone doesn't identify a row, because different shops can use the same one.
    if (row->Data().No() == no && row->Data().Type() == type) return row;
  }
  return nullptr;
}

uint32_t PlayerShopRowsCache::CountBought(const ShopItemSlot& row) {
  const auto record = Get(row.Data().No(), row.Data().Type());
  // No record means that nothing was bought.
  return record ? record->Data().BoughtCnt() : 0;
}

}  // namespace Brannick::Model
