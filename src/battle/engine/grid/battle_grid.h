#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

#include "battle/engine/core/direction.h"
#include "battle/engine/core/handlers.h"
#include "battle/engine/core/random.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"

namespace Brannick::Core::Battle {

struct ItemRemovedEventArgs {
  ItemBase* RemovedItem;
};

// Returns whether a found item belongs to the same group as the first item.
using MatchCondition = bool (*)(const ItemBase& first, const ItemBase& found);

// The board of a battle.
class BattleGrid final {
 public:
  using Neighbours = InlineList<Slot*, 8>;
  using Footprint = InlineList<Slot*, 4>;

  BattleGrid(Battle::CommandsGatherer& commandsGatherer, Point2Int size,
             Ref<ItemsGenerator> defaultItemsGenerator, IRandom& random);
  BattleGrid(const BattleGrid&) = delete;
  BattleGrid& operator=(const BattleGrid&) = delete;
  ~BattleGrid() = default;

  Point2Int Size() const { return _size; }
  const ItemsGenerator& DefaultItemsGenerator() const { return *_defaultItemsGenerator; }
  IRandom& Random() const { return _random; }
  Battle::CommandsGatherer& CommandsGatherer() const { return _commandsGatherer; }
  // Null for a grid outside a battle.
  IGameConfig* GameConfig() const { return _gameConfig; }
  void SetGameConfig(IGameConfig* gameConfig) { _gameConfig = gameConfig; }

  // Returns null for a point outside the grid.
  Slot* GetSlot(Point2Int point) const {
    return IsPointInGridRange(point) ? _slots[static_cast<std::size_t>(point.Y * _size.X + point.X)]
                                     : nullptr;
  }
  bool IsPointInGridRange(Point2Int point) const {
    return point.X >= 0 && point.X < _size.X && point.Y >= 0 && point.Y < _size.Y;
  }
  // Row by row.
  std::span<Slot* const> GetAllSlots() const { return _slots; }
  // Returns the index of the slot in GetAllSlots.
  std::size_t IndexOf(const Slot& slot) const {
    return static_cast<std::size_t>(&slot - _ownedSlots.data());
  }
  // Returns the columns in which the layer GridLayers::Items is empty in at least one slot. Nothing
  // can fall in the other columns.
  List<std::int32_t> GetOpenColumns() const;

  // The next three functions find at most one item in each slot: the lowest one that is a T. They
  // go through the grid column by column, and find an item again in each slot that it covers.
  template <typename T>
  List<ItemFor<T>*> GetItems() const {
    List<ItemFor<T>*> items;
    items.reserve(_slots.size());
    ForEachItem<T>([&](Slot*, ItemFor<T>* item) { items.push_back(item); });
    return items;
  }
  template <typename T>
  SlotsList GetSlotsWithItem() const {
    SlotsList slots;
    ForEachItem<T>([&](Slot* slot, ItemFor<T>*) { slots.push_back(slot); });
    return slots;
  }
  template <typename T, typename Function>
  void ForEachItem(Function function) const {
    const auto width = static_cast<std::size_t>(_size.X);
    for (std::size_t x = 0; x < width; ++x) {
      for (std::size_t i = x; i < _slots.size(); i += width) {
        Slot* const slot = _slots[i];
        if (ItemFor<T>* const item = slot->template GetItem<T>()) function(slot, item);
      }
    }
  }

  // Returns the neighbour of a slot, or null if there is none or it is disabled. If
  // `ignoreDisabledSlots` is true, disabled neighbours are returned, too.
  Slot* GetNearestSlot(const Slot& slot, Direction direction,
                       bool ignoreDisabledSlots = false) const {
    Slot* const nearest = slot._nearest[static_cast<std::size_t>(direction)];
    const bool skip =
        nearest && !ignoreDisabledSlots && nearest->SlotState() == SlotState::Disabled;
    return skip ? nullptr : nearest;
  }
  Neighbours GetNearestSlots(const Slot& slot, bool onlyStraightSides) const;
  // Returns the slots that an item of this size covers if its top left corner is at `position`.
  Footprint GetNearestSlots(Point2Int position, Point2Int itemSize) const;
  // The distinct items next to a slot that are a T, in the order in which they are found.
  template <typename T>
  List<ItemFor<T>*> FindUniqueItemTypeNearSlot(Slot& slot, bool onlyStraightSides) const {
    Slot* const slots[] = {&slot};
    return FindUniqueItemTypeNearSlots<T>(slots, onlyStraightSides);
  }
  template <typename T>
  List<ItemFor<T>*> FindUniqueItemTypeNearSlots(std::span<Slot* const> slots,
                                                bool onlyStraightSides) const {
    List<ItemFor<T>*> found;
    for (const Slot* const slot : slots) {
      for (Slot* const nearest : GetNearestSlots(*slot, onlyStraightSides)) {
        ItemFor<T>* const item = nearest->template GetItem<T>();
        if (item && std::ranges::find(found, item) == found.end()) found.push_back(item);
      }
    }
    return found;
  }
  // Returns the farthest slot to which an item of the layer can fall, or null if it can't fall.
  Slot* FindEmptySlot(const Slot& slot, Direction direction, std::int32_t layer) const;

  // Returns false and changes nothing if the item's layer is occupied in one of the covered slots.
  bool AddItem(Point2Int position, ItemBase& item);
  void RemoveItem(Point2Int position, ItemBase& item);

  // Lets each generator whose slot is empty create an item. Returns true if an item was created,
  // even if there was no room for it. The caller should then try again, because the next item may
  // fit.
  bool GenerateItems(CommandList& commands);
  bool GenerateItem(Slot& slot, CommandList& commands);
  // Returns the colours on the grid, followed by other colours that the generators can create.
  List<ElementColor> GetPossibleColors() const;

  // Adds the slots of the group around `initialSlot` to `slots`, or nothing if none of its
  // neighbours match.
  template <typename T>
  void GetMatchedItems(SlotsList& slots, Slot& initialSlot, const ItemBase& initialItem,
                       bool onlyStraightSides, MatchCondition isFulfillCondition = nullptr) const;
  static bool IsColorItemMatched(const ItemBase& first, const ItemBase& found);
  // Returns the colour group that a tap on the tile matches. It is empty for a lone tile.
  static SlotsList GetColorGroup(const ColorItem& tile);
  // Whether the slot's tile is in a colour group of two or more.
  bool IsInColorGroup(const Slot& slot) const;
  bool IsColorMatchPossible() const;
  // Returns the colour group of each tile that can be tapped. So a group appears once for each of
  // these tiles.
  List<SlotsList> GetColorMatches() const;
  // Hits the items next to a match. Records this in `chainedCommands`, or in the CommandsGatherer
  // if `chainedCommands` is null.
  void MatchReaction(ElementColor color, std::span<Slot* const> slots,
                     CommandList* chainedCommands);

  // Shuffles the colour tiles, and makes sure that there is a colour group if one is possible.
  void ReshuffleColorItems(CommandList& commands);
  void SwapColorItems(CommandList& commands, Slot& firstSlot, Slot& secondSlot);

  void NotifyItemRemoved(ItemBase& item) { _itemRemoved.Raise({&item}); }
  // Raised when an item is destroyed or hit, while it is still on the grid.
  Handlers<ItemRemovedEventArgs>& ItemRemoved() { return _itemRemoved; }

 private:
  friend class Slot;

  // The colour tiles that can be matched, with their slots.
  struct ColorTiles {
    SlotsList slots;
    List<Ref<ColorItem>> items;
  };
  ColorTiles GetColorTiles() const;
  // Moves two tiles of one colour next to each other, somewhere in these slots.
  void JoinPair(CommandList& commands, const ColorItem& first, const ColorItem& second,
                std::span<Slot* const> slots);

  Battle::CommandsGatherer& _commandsGatherer;
  Point2Int _size;
  Ref<ItemsGenerator> _defaultItemsGenerator;
  IRandom& _random;
  IGameConfig* _gameConfig = nullptr;
  std::vector<Slot> _ownedSlots;
  std::vector<Slot*> _slots;
  // Number of slots with an empty item layer in each column.
  std::vector<std::int32_t> _openSlots;
  Handlers<ItemRemovedEventArgs> _itemRemoved;
};

}  // namespace Brannick::Core::Battle
