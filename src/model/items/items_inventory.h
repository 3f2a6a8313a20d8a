#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/player/inventory.h"
#include "data/tables/static/records.h"
#include "model/items/item_template.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// A stack of items that the player has.
class ItemInstance final : public RowWrapper<ItemInstance, Tables::PlayerItemRef> {
 public:
  void UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerItemRef& row);

  // Never null. Unknown items have an empty template.
  std::shared_ptr<Model::ItemTemplate> ItemTemplate() const;
  // Whether the stack has enough items to be used.
  bool HaveRequiredAmount() const;
  // Whether the item's record puts it into any battle set.
  bool IsInBattleSets() const { return _isInBattleSets; }

 private:
  bool _isInBattleSets = false;
};
using IItemInstance = ItemInstance;

// Everything countable that the player owns. Empty stacks are left out.
class ItemsInventory final : public Data::DictionaryDataCache<Tables::PlayerItemRef, ItemInstance> {
 public:
  explicit ItemsInventory(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // The amount in all stacks together.
  uint32_t GetTotalItemsAmount(uint16_t templateId);
  bool HasItem(uint16_t templateId, uint32_t requiredAmount) {
    return GetTotalItemsAmount(templateId) >= requiredAmount;
  }
  bool HasItem(const Tables::ItemPair& item) { return HasItem(item.ItemId(), item.Amount()); }
  bool HasAllItems(std::span<const Tables::ItemPair> items);
  // This function and the next return null if there is no such stack.
  std::shared_ptr<ItemInstance> GetLastStack(uint16_t templateId);
  std::shared_ptr<ItemInstance> FindOfType(Tables::ItemType type);

 private:
  bool ShouldSkipDataObject(const Tables::PlayerItemRef& item) const override {
    return item.IsDeleted() || item.Amount() == 0;
  }
  void RefreshCache() override;
  void OnObjectRefreshed(const std::shared_ptr<ItemInstance>& item) override;

  struct Stacks {
    uint32_t TotalAmount = 0;
    std::shared_ptr<ItemInstance> Last;
  };

  std::vector<Stacks> _stacks;  // by template id
};

}  // namespace Brannick::Model
