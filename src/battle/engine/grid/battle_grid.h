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

// Whether a found item belongs to the group of the first one.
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
  // None for a grid outside a battle.
  IGameConfig* GameConfig() const { return _gameConfig; }
  void SetGameConfig(IGameConfig* gameConfig) { _gameConfig = gameConfig; }

  // None outside the grid.
  Slot* GetSlot(Point2Int point) const {
    return IsPointInGridRange(point) ? _slots[static_cast<std::size_t>(point.Y * _size.X + point.X)]
                                     : nullptr;
  }
  bool IsPointInGridRange(Point2Int point) const {
    return point.X >= 0 && point.X < _size.X && point.Y >= 0 && point.Y < _size.Y;
  }
  // Row by row.
  std::span<Slot* const> GetAllSlots() const { return _slots; }
  // Its number among them.
  std::size_t IndexOf(const Slot& slot) const {
    return static_cast<std::size_t>(&slot - _ownedSlots.data());
  }
  // The columns in which nothing lies on the item layer of some slot: only there can things fall.
  List<std::int32_t> GetOpenColumns() const;

  // The typed queries go column by column and look at the lowest T of each slot, so that a wide
  // item comes once for each of its slots.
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

  // The slot one step away; a disabled one only when disabled slots are not to be skipped.
  Slot* GetNearestSlot(const Slot& slot, Direction direction,
                       bool ignoreDisabledSlots = false) const {
    Slot* const nearest = slot._nearest[static_cast<std::size_t>(direction)];
    const bool skip =
        nearest && !ignoreDisabledSlots && nearest->SlotState() == SlotState::Disabled;
    return skip ? nullptr : nearest;
  }
  Neighbours GetNearestSlots(const Slot& slot, bool onlyStraightSides) const;
  // The block of slots that an item of this size covers at a position.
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
  // The farthest slot to which an item of the layer can fall.
  Slot* FindEmptySlot(const Slot& slot, Direction direction, std::int32_t layer) const;

  // False, and nothing changes, when one of the covered slots has its layer taken.
  bool AddItem(Point2Int position, ItemBase& item);
  void RemoveItem(Point2Int position, ItemBase& item);

  // One pass over all generators; true when one of them created an item. It is so even when the
  // item found no place: the next one may.
  bool GenerateItems(CommandList& commands);
  bool GenerateItem(Slot& slot, CommandList& commands);
  // The colours on the grid, then those that its generators can add.
  List<ElementColor> GetPossibleColors() const;

  // Adds the slots of the group around the first slot; none when nothing next to it matches.
  template <typename T>
  void GetMatchedItems(SlotsList& slots, Slot& initialSlot, const ItemBase& initialItem,
                       bool onlyStraightSides, MatchCondition isFulfillCondition = nullptr) const;
  static bool IsColorItemMatched(const ItemBase& first, const ItemBase& found);
  // The colour group that a tap on the tile takes; none for a lone tile.
  static SlotsList GetColorGroup(const ColorItem& tile);
  // Whether the slot's tile is in a colour group of two or more.
  bool IsInColorGroup(const Slot& slot) const;
  bool IsColorMatchPossible() const;
  // The colour group of each tile that can be tapped, so that it comes once for each of them.
  List<SlotsList> GetColorMatches() const;
  // Hits the items next to a match; without a list the records go to the gatherer.
  void MatchReaction(ElementColor color, std::span<Slot* const> slots,
                     CommandList* chainedCommands);

  // Gives the colour tiles new places, so that a group comes about wherever there can be one.
  void ReshuffleColorItems(CommandList& commands);
  void SwapColorItems(CommandList& commands, Slot& firstSlot, Slot& secondSlot);

  void NotifyItemRemoved(ItemBase& item) { _itemRemoved.Raise({&item}); }
  // Raised before a destroyed or hit item leaves the grid.
  Handlers<ItemRemovedEventArgs>& ItemRemoved() { return _itemRemoved; }

 private:
  friend class Slot;

  // The colour tiles that can be matched, with their slots.
  struct ColorTiles {
    SlotsList slots;
    List<Ref<ColorItem>> items;
  };
  ColorTiles GetColorTiles() const;
  // Brings two tiles of one colour together somewhere in these slots.
  void JoinPair(CommandList& commands, const ColorItem& first, const ColorItem& second,
                std::span<Slot* const> slots);

  Battle::CommandsGatherer& _commandsGatherer;
  Point2Int _size;
  Ref<ItemsGenerator> _defaultItemsGenerator;
  IRandom& _random;
  IGameConfig* _gameConfig = nullptr;
  std::vector<Slot> _ownedSlots;
  std::vector<Slot*> _slots;
  std::vector<std::int32_t> _openSlots;  // for each column, those with an empty item layer
  Handlers<ItemRemovedEventArgs> _itemRemoved;
};

}  // namespace Brannick::Core::Battle
