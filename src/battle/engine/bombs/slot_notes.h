#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

// A number on each slot of a grid, for as long as the board stands.
class SlotNotes {
 public:
  static constexpr std::int32_t kNone = std::numeric_limits<std::int32_t>::min();

  void Clear(const BattleGrid& grid) {
    _width = grid.Size().X;
    _notes.assign(grid.GetAllSlots().size(), kNone);
  }
  std::int32_t& operator[](const Slot& slot) {
    const Point2Int at = slot.Position();
    return _notes[static_cast<std::size_t>(at.Y * _width + at.X)];
  }

 private:
  std::int32_t _width = 0;
  std::vector<std::int32_t> _notes;
};

}  // namespace Brannick::Core::Battle
