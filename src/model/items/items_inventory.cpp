/*
 * Keeps the player's stacks of items and sums them up by template id. A refresh rebuilds the sums
 * from nothing, and the lookups by template id bring the cache up to date before they read them.
 * Each stack finds its template through the templates cache.
 */
#include "model/items/items_inventory.h"

#include <algorithm>

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ItemsInventory> registered;

}  // namespace

void ItemInstance::UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerItemRef& row) {
  // If the base class reports false, the battle set flag keeps its earlier value.
  if (!RowWrapper::UpdateData(dataRoot, row)) return;
  _isInBattleSets = row.Set1Pos() != 0 || row.Set2Pos() != 0 || row.Set3Pos() != 0;
}

std::shared_ptr<Model::ItemTemplate> ItemInstance::ItemTemplate() const {
  return Root().ItemsTemplates().GetOrDefault(Data().ItemTpl(), true);
}

bool ItemInstance::HaveRequiredAmount() const {
  const auto itemTemplate = ItemTemplate();
  if (!itemTemplate->CanBeUsed()) return false;
  // Shards need a full set: if 80 are required, 79 aren't enough. The idle items need just one.
  return itemTemplate->Data().Type() == Tables::ItemType::HeroShards
             ? Data().Amount() >= itemTemplate->Data().RequiredShardsAmount()
             : Data().Amount() != 0;
}

uint32_t ItemsInventory::GetTotalItemsAmount(uint16_t templateId) {
  UpdateCacheIfNecessary();
  return templateId < _stacks.size() ? _stacks[templateId].TotalAmount : 0;
}

std::shared_ptr<ItemInstance> ItemsInventory::GetLastStack(uint16_t templateId) {
  UpdateCacheIfNecessary();
  return templateId < _stacks.size() ? _stacks[templateId].Last : nullptr;
}

std::shared_ptr<ItemInstance> ItemsInventory::FindOfType(Tables::ItemType type) {
  for (const auto& [id, item] : Data()) {
    if (item->ItemTemplate()->Data().Type() == type) return item;
  }
  return nullptr;
}

bool ItemsInventory::HasAllItems(std::span<const Tables::ItemPair> items) {
  // An empty list gives true.
  return std::ranges::all_of(items, [this](const auto& item) { return HasItem(item); });
}

void ItemsInventory::RefreshCache() {
  // OnObjectRefreshed adds to the totals, so old ones left here would be counted again.
  _stacks.clear();
  DictionaryDataCache::RefreshCache();
}

void ItemsInventory::OnObjectRefreshed(const std::shared_ptr<ItemInstance>& item) {
  const uint16_t templateId = item->Data().ItemTpl();
  // The vector is indexed by template id, so id 7 needs a size of 8. Ids in between get a total of
  // 0 and no stack.
  if (templateId >= _stacks.size()) _stacks.resize(templateId + size_t{1});
  _stacks[templateId].TotalAmount += item->Data().Amount();
  _stacks[templateId].Last = item;
}

}  // namespace Brannick::Model
