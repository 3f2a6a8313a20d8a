/*
 * Builds the slots of the board, links each to its neighbours, and places, removes and searches by
 * slot. The slots live in one vector and are passed around as plain pointers, so that vector must
 * not grow after construction. Larger items are handled through the slots they cover, counted from
 * the top left corner.
 */
#include "battle/engine/grid/battle_grid.h"

#include <utility>

namespace Brannick::Core::Battle {

BattleGrid::BattleGrid(Battle::CommandsGatherer& commandsGatherer, Point2Int size,
                       Ref<ItemsGenerator> defaultItemsGenerator, IRandom& random)
    : _commandsGatherer(commandsGatherer),
      _size(size),
      _defaultItemsGenerator(std::move(defaultItemsGenerator)),
      _random(random),
      _openSlots(static_cast<std::size_t>(size.X), size.Y) {
  const auto count = static_cast<std::size_t>(size.X) * static_cast<std::size_t>(size.Y);
  // Without this reserve, emplace_back could move the slots and leave the pointers in _slots
  // dangling.
  _ownedSlots.reserve(count);
  _slots.reserve(count);
  for (std::int32_t y = 0; y < size.Y; ++y) {
    for (std::int32_t x = 0; x < size.X; ++x)
      _slots.push_back(&_ownedSlots.emplace_back(*this, Point2Int{x, y}));
  }
  // This needs a second pass, because a slot's right and lower neighbours don't exist yet while it
  // is being created. Beyond the edges, GetSlot gives null.
  for (Slot& slot : _ownedSlots) {
    for (std::size_t i = 0; i < slot._nearest.size(); ++i)
      slot._nearest[i] = GetSlot(slot.Position() + DirectionExtensions::Offsets[i]);
  }
}

List<std::int32_t> BattleGrid::GetOpenColumns() const {
  List<std::int32_t> columns;
  columns.reserve(_openSlots.size());
  for (std::int32_t x = 0; x < _size.X; ++x) {
    if (_openSlots[static_cast<std::size_t>(x)] > 0) columns.push_back(x);
  }
  return columns;
}

BattleGrid::Neighbours BattleGrid::GetNearestSlots(const Slot& slot, bool onlyStraightSides) const {
  Neighbours neighbours;
  for (const Direction side : DirectionExtensions::Sides(onlyStraightSides)) {
    if (Slot* const nearest = GetNearestSlot(slot, side)) neighbours.push_back(nearest);
  }
  return neighbours;
}

BattleGrid::Footprint BattleGrid::GetNearestSlots(Point2Int position, Point2Int itemSize) const {
  Footprint footprint;
  for (std::int32_t y = 0; y < itemSize.Y; ++y) {
    for (std::int32_t x = 0; x < itemSize.X; ++x) {
      if (Slot* const slot = GetSlot(position + Point2Int{x, y})) footprint.push_back(slot);
    }
  }
  return footprint;
}

Slot* BattleGrid::FindEmptySlot(const Slot& slot, Direction direction, std::int32_t layer) const {
  Slot* farthest = nullptr;
  for (Slot* next = GetNearestSlot(slot, direction, true); next;
       next = GetNearestSlot(*next, direction, true)) {
    // An occupied or disabled slot ends the fall, while a hole is passed over but never becomes
    // the target. If the slots ahead are empty, hole, empty, occupied, the third one is returned.
    if (next->GetItem(layer) || next->SlotState() == SlotState::Disabled) break;
    if (next->SlotState() != SlotState::Hole) farthest = next;
  }
  return farthest;
}

bool BattleGrid::AddItem(Point2Int position, ItemBase& item) {
  if (item.GetSize() == Point2Int{1, 1}) {
    Slot* const slot = GetSlot(position);
    // A position outside the grid counts as success, although nothing is placed.
    return !slot || slot->AddItem(item);
  }
  const Footprint footprint = GetNearestSlots(position, item.GetSize());
  // All covered slots are checked before the first one is changed, so a refusal leaves no
  // half-placed item.
  for (const Slot* const slot : footprint) {
    if (!slot->CanAddItem(item)) return false;
  }
  for (Slot* const slot : footprint)
    slot->AddItem(item);
  return true;
}

void BattleGrid::RemoveItem(Point2Int position, ItemBase& item) {
  const Ref<ItemBase> keepAlive(&item);  // the slots may hold the only references
  if (item.GetSize() == Point2Int{1, 1}) {
    if (Slot* const slot = GetSlot(position)) slot->RemoveItem(item);
    return;
  }
  for (Slot* const slot : GetNearestSlots(position, item.GetSize()))
    slot->RemoveItem(item);
}

}  // namespace Brannick::Core::Battle
