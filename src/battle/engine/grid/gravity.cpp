/*
 * Goes through the open columns row by row, beginning at the end towards which items fall, and
 * moves each movable item as far as it can go. Items in one slot use the grid's search directly,
 * while wide ones combine the searches of their columns. Each move is recorded as a command and
 * applied to the grid at once, so the items handled next find the freed slots.
 */
#include "battle/engine/grid/gravity.h"

#include <algorithm>
#include <cstdlib>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

bool SimpleBaseGravityController::ApplyGravity(CommandList& commands) {
  const List<std::int32_t> columns = _grid.GetOpenColumns();
  const std::int32_t height = columns.empty() ? 0 : _grid.Size().Y;
  bool moved = false;
  for (std::int32_t row = 0; row < height; ++row) {
    // With 8 rows and gravity down, y runs from 7 to 0, so an item has left before the one above
    // it is handled.
    const std::int32_t y = _direction == Direction::Down ? height - 1 - row : row;
    for (const std::int32_t x : columns)
      moved |= ApplyGravity(*_grid.GetSlot({x, y}), commands);
  }
  return moved;
}

bool SimpleBaseGravityController::ApplyGravity(Slot& slot, CommandList& commands) {
  if (!slot.Has<IMovable>() || slot.Has<IBlockMovable>()) return false;
  bool moved = false;
  for (const std::int32_t layer : {GridLayers::Items, GridLayers::Overlays}) {
    ItemBase* const item = slot.GetItem(layer);
    // An item that covers several slots is only moved once, from its top left slot.
    if (!item || !item->Is<IMovable>() || item->Slots().front() != &slot) continue;
    const Slot* const target = FindTarget(slot, *item);
    if (!target) continue;
    moved = true;
    const Point2Int size = item->GetSize();
    Move(*item, slot, *target, commands);
    // Riders follow after the item, and only if they have the same size and the target has room
    // for them.
    for (ItemBase* const rider : slot.GetItems<IMovableWithOtherObject>()) {
      if (rider->GetSize() == size && target->CanAddItem(*rider)) {
        Move(*rider, slot, *target, commands);
      }
    }
  }
  return moved;
}

Slot* SimpleBaseGravityController::FindTarget(const Slot& slot, const ItemBase& item) const {
  if (item.Slots().size() > 1) return FindTargetOfWideItem(slot, item);
  return _grid.FindEmptySlot(slot, _direction, item.GetLayer());
}

// A wide item falls only as far as all of its columns allow.
Slot* SimpleBaseGravityController::FindTargetOfWideItem(const Slot& slot,
                                                        const ItemBase& item) const {
  // ApplyGravity has only checked the top left slot, but a block on any covered slot holds the
  // whole item.
  const bool isPinned = std::ranges::any_of(
      item.Slots(), [](const Slot* covered) { return covered->Has<IBlockMovable>(); });
  if (isPinned) return nullptr;
  const std::int32_t edge =
      _direction == Direction::Down ? item.Slots().back()->Position().Y : slot.Position().Y;
  std::int32_t distance = _grid.Size().Y;
  for (const Slot* const covered : item.Slots()) {
    // Only the leading row is measured, because from the other rows the item itself would be in
    // the way.
    if (covered->Position().Y != edge) continue;
    const Slot* const end = _grid.FindEmptySlot(*covered, _direction, item.GetLayer());
    if (!end) return nullptr;
    // If one column allows 3 steps and the other only 1, the item falls 1 step.
    distance = std::min(distance, std::abs(end->Position().Y - edge));
  }
  const std::int32_t step = DirectionExtensions::DirectionOffset(_direction).Y;
  // The shortest distance of one column may end on a hole in another. If that happens at 2 steps,
  // 1 step is tried next, and the item stays if no distance is left.
  for (; distance > 0; --distance) {
    const Point2Int position = slot.Position() + Point2Int{0, step * distance};
    const auto footprint = _grid.GetNearestSlots(position, item.GetSize());
    if (std::ranges::none_of(footprint, [](const Slot* covered) {
          return covered->SlotState() == SlotState::Hole;
        })) {
      return _grid.GetSlot(position);
    }
  }
  return nullptr;
}

void SimpleBaseGravityController::Move(ItemBase& item, const Slot& from, const Slot& to,
                                       CommandList& commands) {
  // RemoveItem may drop the last reference held by the slots, and the item is still needed for
  // AddItem.
  const Ref<ItemBase> moved(&item);
  _grid.CommandsGatherer().RecordInto<CommandMoveItem>(commands, moved, to.Position());
  _grid.RemoveItem(from.Position(), item);
  _grid.AddItem(to.Position(), item);
}

}  // namespace Brannick::Core::Battle
