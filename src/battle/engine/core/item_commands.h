#pragma once

#include <algorithm>
#include <cassert>
#include <cstddef>
#include <cstdint>
#include <ranges>
#include <span>
#include <string>
#include <utility>

#include "battle/engine/bombs/bombs.h"
#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/impulse_type.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

// The items of a record, taken from any list of pointers to them.
template <typename T>
struct RecordedItems {
  RecordedItems() = default;
  template <std::ranges::input_range Items>
  RecordedItems(const Items& from) {
    if constexpr (std::ranges::sized_range<const Items>) items.reserve(std::ranges::size(from));
    for (const auto& item : from)
      items.push_back(Ref<T>(&*item));
  }

  List<Ref<T>> items;
};

// A record about items of a kind.
template <typename T>
class CommandItemBase : public ICommandGrid {
 public:
  static constexpr ClassDescription kClass{"CommandItemBase", &ICommandGrid::kClass};

  const List<Ref<T>>& Items() const { return _items; }
  bool IsItemInList(const T* item) const {
    return std::ranges::any_of(_items, [&](const Ref<T>& each) { return each == item; });
  }
  void AppendFields(std::string& text) const override;

 protected:
  CommandItemBase(std::uint64_t commandId, Ref<T> item) : ICommandGrid(commandId) {
    _items.push_back(std::move(item));
  }
  CommandItemBase(std::uint64_t commandId, RecordedItems<T> items)
      : ICommandGrid(commandId), _items(std::move(items.items)) {}

 private:
  List<Ref<T>> _items;
};
template <typename T>
using ICommandItem = CommandItemBase<T>;

// A record of items that go somewhere.
template <typename T>
class ICommandItemMove : public CommandItemBase<T> {
 public:
  static constexpr ClassDescription kClass{"ICommandItemMove", &CommandItemBase<T>::kClass};

  Point2Int EndPosition() const { return _endPosition; }
  void AppendFields(std::string& text) const override;

 protected:
  template <typename Items>
  ICommandItemMove(std::uint64_t commandId, Items items, Point2Int endPosition)
      : CommandItemBase<T>(commandId, std::move(items)), _endPosition(endPosition) {}

 private:
  Point2Int _endPosition;
};

class CommandActionWhenReachGridBorder final : public CommandItemBase<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandActionWhenReachGridBorder",
                                           &CommandItemBase<IItem>::kClass};

  CommandActionWhenReachGridBorder(std::uint64_t commandId, Ref<IItem> item)
      : CommandItemBase<IItem>(commandId, std::move(item)) {}
};

class CommandCreateItem final : public CommandItemBase<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandCreateItem", &CommandItemBase<IItem>::kClass};

  CommandCreateItem(std::uint64_t commandId, Ref<IItem> item, Point2Int position,
                    bool needMoveAnimation, bool instantShow)
      : CommandItemBase<IItem>(commandId, std::move(item)),
        _position(position),
        _needMoveAnimation(needMoveAnimation),
        _instantShow(instantShow) {}

  Point2Int Position() const { return _position; }
  bool NeedMoveAnimation() const { return _needMoveAnimation; }
  bool InstantShow() const { return _instantShow; }
  void AppendFields(std::string& text) const override;

 private:
  Point2Int _position;
  bool _needMoveAnimation;
  bool _instantShow;
};

// An item was destroyed or hit; what this caused is chained to it.
class CommandDestroyItem : public CommandItemBase<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandDestroyItem", &CommandItemBase<IItem>::kClass};

  // Without a list the record starts an empty one.
  CommandDestroyItem(std::uint64_t commandId, Ref<IItem> item, Point2Int position,
                     Ref<CommandList> chainedCommands = nullptr)
      : CommandItemBase<IItem>(commandId, std::move(item)),
        _position(position),
        _chainedCommands(chainedCommands ? std::move(chainedCommands) : CommandList::New()) {}

  Point2Int Position() const { return _position; }
  CommandList& ChainedCommands() const { return *_chainedCommands; }
  List<const CommandList*> ChainedLists() const override { return {_chainedCommands.get()}; }
  IItem* ItemToDestroy() const { return Items().front().get(); }
  void AppendFields(std::string& text) const override;

 private:
  Point2Int _position;
  Ref<CommandList> _chainedCommands;
};

class CommandImpulseItem final : public CommandItemBase<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandImpulseItem", &CommandItemBase<IItem>::kClass};

  using ImpulseType = Battle::ImpulseType;

  CommandImpulseItem(std::uint64_t commandId, RecordedItems<IItem> items, Point2Int impulsePoint,
                     ImpulseType type)
      : CommandItemBase<IItem>(commandId, std::move(items)),
        _impulsePoint(impulsePoint),
        _type(type) {}

  Point2Int ImpulsePoint() const { return _impulsePoint; }
  ImpulseType Type() const { return _type; }
  void AppendFields(std::string& text) const override;

 private:
  Point2Int _impulsePoint;
  ImpulseType _type;
};

// The matched tiles, which fly to the tapped slot.
class CommandMatchColorItems final : public ICommandItemMove<ColorItem> {
 public:
  static constexpr ClassDescription kClass{"CommandMatchColorItems",
                                           &ICommandItemMove<ColorItem>::kClass};

  CommandMatchColorItems(std::uint64_t commandId, RecordedItems<ColorItem> items,
                         ElementColor color, Point2Int endPosition)
      : ICommandItemMove<ColorItem>(commandId, std::move(items), endPosition), _color(color) {}

  ElementColor Color() const { return _color; }
  void AppendFields(std::string& text) const override;

 private:
  ElementColor _color;
};

class CommandMergeBombs final : public ICommandItemMove<BombBase> {
 public:
  static constexpr ClassDescription kClass{"CommandMergeBombs",
                                           &ICommandItemMove<BombBase>::kClass};

  CommandMergeBombs(std::uint64_t commandId, RecordedItems<BombBase> items, Point2Int endPosition)
      : ICommandItemMove<BombBase>(commandId, std::move(items), endPosition) {}
};

class CommandMoveItem final : public ICommandItemMove<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandMoveItem", &ICommandItemMove<IItem>::kClass};

  CommandMoveItem(std::uint64_t commandId, Ref<IItem> item, Point2Int endPosition)
      : ICommandItemMove<IItem>(commandId, std::move(item), endPosition) {}
};

class CommandRefreshColorItemIcons final : public CommandItemBase<ColorItem> {
 public:
  static constexpr ClassDescription kClass{"CommandRefreshColorItemIcons",
                                           &CommandItemBase<ColorItem>::kClass};

  // Tiles that show the same hint. They stay as long as the record.
  struct Group {
    std::span<const Ref<ColorItem>> ColorItems;
    Battle::BombIconType BombIconType;
    bool NeedRefresh;

    bool IsItemInGroup(const ColorItem* item) const {
      return std::ranges::any_of(ColorItems,
                                 [&](const Ref<ColorItem>& each) { return each == item; });
    }
  };

  // The groups in the making. Their tiles stand in one list: most groups are small.
  class GroupsList {
   public:
    // For at most so many groups and tiles.
    GroupsList(std::size_t groups, std::size_t items) {
      _groups.reserve(groups);
      _items.reserve(items);
    }

    // Adds a tile to the group that is ended next.
    void AddItem(ColorItem* item) {
      assert(_items.size() < _items.capacity());  // the groups point into the list
      _items.emplace_back(item);
    }
    void EndGroup(Battle::BombIconType icon, bool needRefresh) {
      _groups.push_back({{_items.data() + _begin, _items.size() - _begin}, icon, needRefresh});
      _begin = _items.size();
    }

   private:
    friend CommandRefreshColorItemIcons;

    List<Ref<ColorItem>> _items;
    std::size_t _begin = 0;
    List<Group> _groups;
  };

  CommandRefreshColorItemIcons(std::uint64_t commandId, RecordedItems<ColorItem> items,
                               GroupsList groups)
      : CommandItemBase<ColorItem>(commandId, std::move(items)), _groups(std::move(groups)) {}

  const List<Group>& Groups() const { return _groups._groups; }
  void AppendFields(std::string& text) const override;

 private:
  GroupsList _groups;
};

class CommandRefreshHint final : public CommandItemBase<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandRefreshHint", &CommandItemBase<IItem>::kClass};

  CommandRefreshHint(std::uint64_t commandId, RecordedItems<IItem> items)
      : CommandItemBase<IItem>(commandId, std::move(items)) {}
};

class CommandRemoveItem final : public CommandItemBase<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandRemoveItem", &CommandItemBase<IItem>::kClass};

  CommandRemoveItem(std::uint64_t commandId, Ref<IItem> item, Point2Int position)
      : CommandItemBase<IItem>(commandId, std::move(item)), _position(position) {}

  Point2Int Position() const { return _position; }
  void AppendFields(std::string& text) const override;

 private:
  Point2Int _position;
};

class CommandReshuffleItem final : public ICommandItemMove<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandReshuffleItem",
                                           &ICommandItemMove<IItem>::kClass};

  CommandReshuffleItem(std::uint64_t commandId, Ref<IItem> item, Point2Int endPosition)
      : ICommandItemMove<IItem>(commandId, std::move(item), endPosition) {}
};

// A line bomb turned before it went off.
class CommandRotateDiodeBomb final : public CommandDestroyItem {
 public:
  static constexpr ClassDescription kClass{"CommandRotateDiodeBomb", &CommandDestroyItem::kClass};

  CommandRotateDiodeBomb(std::uint64_t commandId, Ref<IItem> item, Point2Int position,
                         bool isBlockingAnimation, Ref<CommandList> chainedCommands)
      : CommandDestroyItem(commandId, std::move(item), position, std::move(chainedCommands)),
        _isBlockingAnimation(isBlockingAnimation) {}

  // Whether the scene waits for the turn.
  bool IsBlockingAnimation() const { return _isBlockingAnimation; }
  void AppendFields(std::string& text) const override;

 private:
  bool _isBlockingAnimation;
};

// The item is none when the slot holds nothing or the tap fell outside the grid.
class CommandWrongClickOnGrid final : public CommandItemBase<IItem> {
 public:
  static constexpr ClassDescription kClass{"CommandWrongClickOnGrid",
                                           &CommandItemBase<IItem>::kClass};

  CommandWrongClickOnGrid(std::uint64_t commandId, Ref<IItem> item, Point2Int position)
      : CommandItemBase<IItem>(commandId, std::move(item)), _position(position) {}

  Point2Int Position() const { return _position; }
  void AppendFields(std::string& text) const override;

 private:
  Point2Int _position;
};

}  // namespace Brannick::Core::Battle
