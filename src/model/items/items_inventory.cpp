#include "model/items/items_inventory.h"

#include <algorithm>

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ItemsInventory> registered;

}  // namespace

std::shared_ptr<Model::ItemTemplate> ItemInstance::ItemTemplate() const {
  return Root().ItemsTemplates().GetOrDefault(Data().ItemTpl(), true);
}

bool ItemInstance::HaveRequiredAmount() const {
  const auto itemTemplate = ItemTemplate();
  if (!itemTemplate->CanBeUsed()) return false;
  return itemTemplate->Data().Type() == Tables::ItemType::HeroShards
             ? Data().Amount() >= itemTemplate->Data().RequiredShardsAmount()
             : Data().Amount() != 0;
}

uint32_t ItemsInventory::GetTotalItemsAmount(uint16_t templateId) {
  UpdateCacheIfNecessary();
  return templateId < _totalAmounts.size() ? _totalAmounts[templateId] : 0;
}

bool ItemsInventory::HasAllItems(std::span<const Tables::ItemPair> items) {
  return std::ranges::all_of(items, [this](const auto& item) { return HasItem(item); });
}

void ItemsInventory::RefreshCache() {
  DictionaryDataCache::RefreshCache();
  _totalAmounts.clear();
  for (const auto& [id, item] : Objects()) {
    const uint16_t templateId = item->Data().ItemTpl();
    if (templateId >= _totalAmounts.size()) _totalAmounts.resize(templateId + size_t{1});
    _totalAmounts[templateId] += item->Data().Amount();
  }
}

}  // namespace Brannick::Model
