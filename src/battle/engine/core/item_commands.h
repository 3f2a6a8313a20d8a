#pragma once

#include <algorithm>
#include <concepts>
#include <ranges>
#include <utility>

#include "battle/engine/bombs/bombs.h"
#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/impulse_type.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

// The list of items in a record. It can be created from a single item, which may be null, or from
// any list of pointers.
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

// The base of the records of events that happen to items of type T.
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

// The base of the records of items that move to EndPosition.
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

// An item was destroyed or hit. ChainedCommands contains what this caused.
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
  // Tiles that show the same hint. The plain pointers are safe because the record's Items hold the
  // tiles.
  struct Group {
    List<const ColorItem*> ColorItems;
    Battle::BombIconType BombIconType;
    bool NeedRefresh;

    bool IsItemInGroup(const ColorItem* item) const {
      return std::ranges::find(ColorItems, item) != ColorItems.end();
    }
  };

  List<Group> Groups;
  RECORD(Items, Groups);
};

struct CommandRefreshHint final : Record<CommandRefreshHint, CommandItemBase<ItemBase>> {};

struct CommandRemoveItem final : Record<CommandRemoveItem, CommandItemBase<ItemBase>> {
  Point2Int Position;
  RECORD(Items, Position);
};

struct CommandReshuffleItem final : Record<CommandReshuffleItem, ICommandItemMove<ItemBase>> {};

// A line bomb that turned before it exploded.
struct CommandRotateDiodeBomb final : Record<CommandRotateDiodeBomb, CommandDestroyItem> {
  bool IsBlockingAnimation;  // whether the scene waits until the bomb has turned
  RECORD(Items, Position, IsBlockingAnimation, ChainedCommands);
};

// The item is null if the slot is empty or the tap was outside the grid.
struct CommandWrongClickOnGrid final : Record<CommandWrongClickOnGrid, CommandItemBase<ItemBase>> {
  Point2Int Position;
  RECORD(Items, Position);
};

}  // namespace Brannick::Core::Battle
