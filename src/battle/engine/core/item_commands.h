#pragma once

#include <algorithm>
#include <cassert>
#include <concepts>
#include <cstddef>
#include <ranges>
#include <span>
#include <utility>

#include "battle/engine/bombs/bombs.h"
#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/impulse_type.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

// The items of a record: one, which may be none, or those of any list of pointers.
template <typename T>
class RecordedItems : public List<Ref<T>> {
 public:
  RecordedItems() = default;
  template <std::convertible_to<Ref<T>> Item>
  RecordedItems(Item&& item) {
    this->emplace_back(std::forward<Item>(item));
  }
  template <std::ranges::input_range Items>
  requires(!std::same_as<Items, RecordedItems>) RecordedItems(const Items& items)
      : List<Ref<T>>(std::ranges::begin(items), std::ranges::end(items)) {}
};

// A record about items of a kind.
template <typename T>
struct CommandItemBase : Record<CommandItemBase<T>, ICommandGrid> {
  RecordedItems<T> Items;
  RECORD(Items);

  bool IsItemInList(const T* item) const {
    return std::ranges::any_of(Items, [&](const Ref<T>& each) { return each == item; });
  }
};
template <typename T>
using ICommandItem = CommandItemBase<T>;

// A record of items that go somewhere.
template <typename T>
struct ICommandItemMove : Record<ICommandItemMove<T>, CommandItemBase<T>> {
  using CommandItemBase<T>::Items;
  Point2Int EndPosition;
  RECORD(Items, EndPosition);
};

struct CommandActionWhenReachGridBorder final
    : Record<CommandActionWhenReachGridBorder, CommandItemBase<ItemBase>> {};

struct CommandCreateItem final : Record<CommandCreateItem, CommandItemBase<ItemBase>> {
  Point2Int Position;
  bool NeedMoveAnimation;
  bool InstantShow;
  RECORD(Items, Position, NeedMoveAnimation, InstantShow);
};

// An item was destroyed or hit; what this caused is chained to it.
struct CommandDestroyItem : Record<CommandDestroyItem, CommandItemBase<ItemBase>> {
  Point2Int Position;
  Ref<CommandList> ChainedCommands;
  RECORD(Items, Position, ChainedCommands);

  ItemBase* ItemToDestroy() const { return Items.front().get(); }
};

struct CommandImpulseItem final : Record<CommandImpulseItem, CommandItemBase<ItemBase>> {
  using ImpulseType = Battle::ImpulseType;

  Point2Int ImpulsePoint;
  ImpulseType Type;
  RECORD(Items, ImpulsePoint, Type);
};

// The matched tiles, which fly to the tapped slot.
struct CommandMatchColorItems final : Record<CommandMatchColorItems, ICommandItemMove<ColorItem>> {
  ElementColor Color;
  RECORD(Items, Color, EndPosition);
};

struct CommandMergeBombs final : Record<CommandMergeBombs, ICommandItemMove<BombBase>> {};

struct CommandMoveItem final : Record<CommandMoveItem, ICommandItemMove<ItemBase>> {};

struct CommandRefreshColorItemIcons final
    : Record<CommandRefreshColorItemIcons, CommandItemBase<ColorItem>> {
  // Tiles that show the same hint. All of them are items of the record, which holds them.
  struct Group {
    std::span<ColorItem* const> ColorItems;
    Battle::BombIconType BombIconType;
    bool NeedRefresh;

    bool IsItemInGroup(const ColorItem* item) const {
      return std::ranges::find(ColorItems, item) != ColorItems.end();
    }
  };

  // Their tiles stand in one list: most groups are small.
  class GroupsList {
   public:
    GroupsList() = default;
    // For at most so many groups and tiles.
    GroupsList(std::size_t groups, std::size_t items) : _items(items), _groups(groups) {}
    // The groups point into the list of tiles, which moves along but can't be copied.
    GroupsList(GroupsList&&) = default;
    GroupsList& operator=(GroupsList&&) = default;

    // Adds a tile to the group that is ended next.
    void AddItem(ColorItem* item) {
      assert(_end < _items.size());
      _items[_end++] = item;
    }
    void EndGroup(Battle::BombIconType icon, bool needRefresh) {
      assert(_size < _groups.size());
      _groups[_size++] = {{_items.data() + _begin, _end - _begin}, icon, needRefresh};
      _begin = _end;
    }

    auto begin() const { return _groups.begin(); }
    auto end() const { return begin() + static_cast<std::ptrdiff_t>(_size); }
    std::size_t size() const { return _size; }
    const Group& operator[](std::size_t index) const { return _groups[index]; }

   private:
    List<ColorItem*> _items;
    std::size_t _begin = 0;  // of the group that is ended next
    std::size_t _end = 0;
    List<Group> _groups;
    std::size_t _size = 0;
  };

  GroupsList Groups;
  RECORD(Items, Groups);
};

struct CommandRefreshHint final : Record<CommandRefreshHint, CommandItemBase<ItemBase>> {};

struct CommandRemoveItem final : Record<CommandRemoveItem, CommandItemBase<ItemBase>> {
  Point2Int Position;
  RECORD(Items, Position);
};

struct CommandReshuffleItem final : Record<CommandReshuffleItem, ICommandItemMove<ItemBase>> {};

// A line bomb turned before it went off.
struct CommandRotateDiodeBomb final : Record<CommandRotateDiodeBomb, CommandDestroyItem> {
  bool IsBlockingAnimation;  // the scene waits for the turn
  RECORD(Items, Position, IsBlockingAnimation, ChainedCommands);
};

// The item is none when the slot holds nothing or the tap fell outside the grid.
struct CommandWrongClickOnGrid final : Record<CommandWrongClickOnGrid, CommandItemBase<ItemBase>> {
  Point2Int Position;
  RECORD(Items, Position);
};

}  // namespace Brannick::Core::Battle
