#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "data/root/data_cache.h"
#include "data/tables/static/items.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// A kind of item.
class ItemTemplate final : public RowWrapper<ItemTemplate, Tables::StaticItemEntity> {
 public:
  int32_t Stars() const { return Data().Stars(); }
  std::string Name() const;
  std::string Description() const;
  // Whether the player can use the item from its card in the inventory.
  bool CanBeUsed() const;
};
using IItemTemplate = ItemTemplate;

class ItemsTemplatesCache final : public Data::ArrayDataCache<Tables::StaticItems, ItemTemplate,
                                                              &Tables::StaticItemEntity::Id> {
 public:
  explicit ItemsTemplatesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null. All unknown items share one empty template.
  std::shared_ptr<ItemTemplate> GetOrDefault(uint16_t templateId, bool logWhenNotFound);
};

}  // namespace Brannick::Model
