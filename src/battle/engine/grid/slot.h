#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>

#include "battle/combat/skills/skill_target.h"
#include "battle/engine/core/inline_list.h"
#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

enum class SlotState : std::int32_t {
  Enabled = 0,
  Hole = 1,      // items fall through it but never rest in it
  Disabled = 2,  // outside the play area
};

// A cell of the grid, with at most one item on each layer.
class Slot final : public ISkillTarget {
 public:
  using Items = InlineList<ItemBase*, 3>;

  Slot(BattleGrid& grid, Point2Int position) : _grid(&grid), _position(position) {}

  Point2Int Position() const { return _position; }
  Battle::SlotState SlotState() const { return _state; }
  void SetSlotState(Battle::SlotState state) { _state = state; }
  BattleGrid& Grid() const { return *_grid; }
  Slot* AsSlot() override { return this; }
  const IResists<ISkillBehaviour>* SkillsResists() const override { return nullptr; }

  bool CanAddItem(const ItemBase& item) const { return !_items[IndexOf(item.GetLayer())]; }
  // Returns false and changes nothing if the item's layer is occupied.
  bool AddItem(ItemBase& item);
  // Empties the item's layer, even if another item is there.
  bool RemoveItem(ItemBase& item);

  // Whether an item of the slot is a T.
  template <typename T>
  bool Has() const {
    return Has(T::kTag);
  }
  bool Has(ItemTag tag) const { return (_tags & TagsOf(tag)) != 0; }

  ItemBase* GetItem(std::int32_t layer) const { return _items[IndexOf(layer)].get(); }
  // Returns the lowest item that is a T, or null.
  template <typename T>
  ItemFor<T>* GetItem() const {
    return static_cast<ItemFor<T>*>(GetItem(T::kTag));
  }
  ItemBase* GetItem(ItemTag tag) const {
    if (!Has(tag)) return nullptr;
    std::size_t i = 0;
    while ((_itemTags[i] & TagsOf(tag)) == 0)
      ++i;
    return _items[i].get();
  }
  // The items that are a T, the lowest first.
  template <typename T = ItemBase>
  InlineList<ItemFor<T>*, 3> GetItems() const {
    InlineList<ItemFor<T>*, 3> found;
    for (const Ref<ItemBase>& item : _items) {
      if (item && item->template Is<T>()) found.push_back(static_cast<ItemFor<T>*>(item.get()));
    }
    return found;
  }
  // Returns the items except those of exactly these classes.
  Items GetItems(std::initializer_list<const ItemClass*> excludeTypes) const;
  // The colour tile of the slot if it can belong to a colour group, else null. A covered tile
  // can't, but a tile pinned by chains can.
  const ColorItem* MatchedTile() const { return _matchedTile; }
  ItemBase* GetTopItem() const {
    for (std::size_t i = _items.size(); i-- > 0;) {
      if (_items[i]) return _items[i].get();
    }
    return nullptr;
  }
  ItemBase* GetTopItem(std::initializer_list<const ItemClass*> excludeTypes) const;

  std::string ToString() const;

 private:
  friend class BattleGrid;

  static constexpr std::size_t IndexOf(std::int32_t layer) {
    return layer == GridLayers::Items ? 1 : (layer == GridLayers::Overlays ? 2 : 0);
  }

  // The number of slots in this column with an empty item layer.
  std::int32_t& OpenSlotsOfColumn();
  // Called when a layer has changed. `tags` are those of its new item, or 0 if the layer is empty.
  void OnChanged(std::int32_t layer, ItemTags tags);

  BattleGrid* _grid;
  Point2Int _position;
  Battle::SlotState _state = Battle::SlotState::Enabled;
  std::array<Ref<ItemBase>, 3> _items;
  std::array<ItemTags, 3> _itemTags = {};
  ItemTags _tags = 0;  // of all items in the slot
  const ColorItem* _matchedTile = nullptr;
  std::array<Slot*, 8> _nearest = {};  // indexed by Direction; set by the grid
};

}  // namespace Brannick::Core::Battle
