/*
 * Turns bomb calls into lines of text in `calls`, in the order in which they arrive, and leaves
 * the slots, tiles and command lists unchanged.
 */
#include "tests/support/battle/recording_bombs.h"

#include "battle/engine/grid/slot.h"

namespace Brannick::Core::Battle {

void RecordingBombs::TrySpawnBomb(Slot& slot, ColorItem&, std::int64_t matches) {
  calls.push_back(std::to_string(matches) + " at " + slot.Position().ToString());
}

void RecordingBombs::ParseClickOnBomb(GridController&, Slot& clickedSlot,
                                      std::span<Slot* const> slots, CommandList&) {
  // Only the number of passed slots is kept, so a test can't tell from the text which slots they
  // were.
  calls.push_back("tap " + clickedSlot.Position().ToString() + " with " +
                  std::to_string(slots.size()));
}

void RecordingBombs::RebuildBombIconsCache(std::span<ColorItem* const> items, CommandList&,
                                           CommandsGatherer&) {
  calls.push_back("icons of " + std::to_string(items.size()));
}

}  // namespace Brannick::Core::Battle
