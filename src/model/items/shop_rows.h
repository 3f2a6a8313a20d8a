#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "data/root/data_cache.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/arena_and_spins.h"
#include "data/tables/static/offers.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// An item or hero that a shop sells for in-game currencies.
class ShopItemSlot final : public RowWrapper<ShopItemSlot, Tables::StaticShopRowEntity> {
 public:
  // Rows without a limit have 0, or a number that nobody reaches.
  bool HasBuyLimit() const { return Data().BuyLimit() > 0 && Data().BuyLimit() < 999; }
};

inline std::pair<Tables::ShopType, uint16_t> KeyOfShopItemSlot(
    const Tables::StaticShopRowEntity& row) {
  return {row.Type(), row.No()};
}

class ShopItemsSlotsCache final
    : public Data::ArrayDataCache<Tables::StaticShopRows, ShopItemSlot, KeyOfShopItemSlot> {
 public:
  explicit ShopItemsSlotsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null if there is no such row.
  std::shared_ptr<ShopItemSlot> Get(uint16_t no, Tables::ShopType type) { return Find({type, no}); }
};

// How often the player has bought from one row of a shop.
class PlayerShopRow final : public RowWrapper<PlayerShopRow, Tables::PlayerShopRowRef> {};

class PlayerShopRowsCache final
    : public Data::DictionaryDataCache<Tables::PlayerShopRowRef, PlayerShopRow> {
 public:
  explicit PlayerShopRowsCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // Null if the player has never bought from this row.
  std::shared_ptr<PlayerShopRow> Get(uint16_t no, Tables::ShopType type);
  // How often the player has bought from this row today.
  uint32_t CountBought(const ShopItemSlot& row);
  bool IsSoldOut(const ShopItemSlot& row) {
    return row.HasBuyLimit() && CountBought(row) >= row.Data().BuyLimit();
  }
};

}  // namespace Brannick::Model
