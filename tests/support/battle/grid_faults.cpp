/*
 * Scans a board slot by slot and returns the first fault as text with the slot's position, or an
 * empty string. The search for a possible match runs last, because it depends on a fact gathered
 * from all slots.
 */
#include "tests/support/battle/grid_faults.h"

#include <algorithm>

#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

std::string FindFault(const BattleGrid& grid, Direction gravity) {
  bool hasNeighbours = false;
  for (const Slot* const slot : grid.GetAllSlots()) {
    const std::string at = " at " + slot->Position().ToString();
    for (const ItemBase* const item : slot->GetItems()) {
      if (item->IsDestroyed()) return "a destroyed item" + at;
      if (std::ranges::count(item->Slots(), slot) != 1) return "an item that is elsewhere" + at;
      // The item's slots must equal, in the same order, the block of its size that starts at its
      // first slot.
      const auto block = grid.GetNearestSlots(item->Slots().front()->Position(), item->GetSize());
      if (!std::ranges::equal(item->Slots(), block)) return "an item without its block" + at;
    }
    const Slot* const next = grid.GetNearestSlot(*slot, gravity);
    const ItemBase* const item = slot->GetItem(GridLayers::Items);
    const bool falls = item && item->Is<IMovable>() && !slot->Has<IBlockMovable>();
    const bool isFree =
        next && next->SlotState() == SlotState::Enabled && !next->GetItem(GridLayers::Items);
    // An item over several slots is left out, since one free slot doesn't show that all of it
    // could fall.
    if (falls && item->Slots().size() == 1 && isFree) {
      return "an item that hangs" + at;
    }
    if (slot->Has<ItemsGenerator>() && !item) return "an idle generator" + at;
    const auto canBeMatched = [](const Slot& place) {
      return place.Has<ColorItem>() && !place.Has<IBlockClick>();
    };
    for (const Slot* const nearest : grid.GetNearestSlots(*slot, true))
      hasNeighbours |= canBeMatched(*slot) && canBeMatched(*nearest);
  }
  // If no two clickable tiles are near each other, a missing match isn't reported.
  return hasNeighbours && !grid.IsColorMatchPossible() ? "no move" : "";
}

}  // namespace Brannick::Core::Battle
