#include "battle/engine/grid/slot.h"

#include <algorithm>

#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

bool Slot::AddItem(ItemBase& item) {
  if (!CanAddItem(item)) return false;
  item.AddSlot(*this);
  _items[IndexOf(item.GetLayer())] = Ref<ItemBase>(&item);
  _tags |= item.Class().tags;
  if (item.GetLayer() == GridLayers::Items) {
    const bool isTile = item.Class().Has(ColorItem::kTag);
    NoteTile(isTile ? static_cast<std::int32_t>(static_cast<ColorItem&>(item).Color()) : -1, -1);
  }
  return true;
}

bool Slot::RemoveItem(ItemBase& item) {
  const Ref<ItemBase> removed = std::exchange(_items[IndexOf(item.GetLayer())], nullptr);
  if (!removed) return false;
  removed->RemoveSlot(*this);
  _tags = 0;
  for (const Ref<ItemBase>& left : _items) {
    if (left) _tags |= left->Class().tags;
  }
  if (item.GetLayer() == GridLayers::Items) NoteTile(-1, 1);
  return true;
}

void Slot::NoteTile(std::int32_t color, std::int32_t opened) {
  _tileColor = color;
  _grid->_openSlots[static_cast<std::size_t>(_position.X)] += opened;
}

Slot::Items Slot::GetItems(std::initializer_list<const ItemClass*> excludeTypes) const {
  Items items;
  for (const Ref<ItemBase>& item : _items) {
    if (item && std::ranges::find(excludeTypes, &item->Class()) == excludeTypes.end()) {
      items.push_back(item.get());
    }
  }
  return items;
}

ItemBase* Slot::GetTopItem(std::initializer_list<const ItemClass*> excludeTypes) const {
  const Items items = GetItems(excludeTypes);
  return items.empty() ? nullptr : items.back();
}

std::string Slot::ToString() const {
  return "Slot Point2Int:" + _position.ToString();
}

}  // namespace Brannick::Core::Battle
