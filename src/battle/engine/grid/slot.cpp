/*
 * Puts items into the layers of a slot and takes them out, and keeps the data derived from them up
 * to date. AddItem and RemoveItem both go through OnChanged, which refreshes the cached tags and
 * matched tile, and both adjust the grid's count of open slots in the column when the item layer
 * changes.
 */
#include "battle/engine/grid/slot.h"

#include <algorithm>

#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

bool Slot::AddItem(ItemBase& item) {
  if (!CanAddItem(item)) return false;
  item.AddSlot(*this);
  _items[IndexOf(item.GetLayer())] = Ref<ItemBase>(&item);
  OnChanged(item.GetLayer(), item.Class().tags);
  if (item.GetLayer() == GridLayers::Items) --OpenSlotsOfColumn();
  return true;
}

bool Slot::RemoveItem(ItemBase& item) {
  // Holding the item in a Ref keeps it alive until RemoveSlot has run.
  const Ref<ItemBase> removed = std::exchange(_items[IndexOf(item.GetLayer())], nullptr);
  if (!removed) return false;
  removed->RemoveSlot(*this);
  OnChanged(item.GetLayer(), 0);
  if (item.GetLayer() == GridLayers::Items) ++OpenSlotsOfColumn();
  return true;
}

std::int32_t& Slot::OpenSlotsOfColumn() {
  return _grid->_openSlots[static_cast<std::size_t>(_position.X)];
}

void Slot::OnChanged(std::int32_t layer, ItemTags tags) {
  _itemTags[IndexOf(layer)] = tags;
  // Rebuilt from all layers, since another layer may still carry a tag of the removed item. The
  // lines below read the new tags, so this comes first.
  _tags = _itemTags[0] | _itemTags[1] | _itemTags[2];
  const bool isCovered = Has<IBlockClick>() && !Has<IUnblockOnMatch>();
  _matchedTile = isCovered ? nullptr : GetItem<ColorItem>();
}

Slot::Items Slot::GetItems(std::initializer_list<const ItemClass*> excludeTypes) const {
  Items items;
  for (const Ref<ItemBase>& item : _items) {
    // Compares class addresses, so a Wall isn't excluded by Shield.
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
