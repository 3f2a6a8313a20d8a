#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include "battle/engine/core/forward.h"
#include "battle/engine/grid/slot.h"

namespace Brannick::Core::Battle {

// The colours of a board in a form that is quick to search: after every move the hints need the
// group of each tile. A note can be left on each slot until the next update.
class ColorBoard {
 public:
  static constexpr std::int32_t kNoNote = std::numeric_limits<std::int32_t>::min();

  // Takes over the board as it stands.
  void Update(const IGrid& grid);
  // The slots that a search of the grid for matched tiles finds from here, in the same order. They
  // stay until the next search.
  std::span<ISlot* const> FindGroup(const ISlot& slot);

  std::int32_t& Note(const ISlot& slot) { return _cells[IndexOf(slot)].note; }

 private:
  struct Cell {
    ISlot* slot = nullptr;
    std::uint32_t search = 0;  // the last one that found it
    std::int32_t note = kNoNote;
    std::uint8_t color = 0;  // 0 where nothing can be matched
    bool isPinned = false;   // joins a group, which does not grow beyond it
  };
  std::size_t IndexOf(const ISlot& slot) const {
    const Point2Int at = slot.Position();
    return static_cast<std::size_t>(at.Y + 1) * _width + static_cast<std::size_t>(at.X + 1);
  }
  void Search(Cell& from);
  void Add(Cell& cell);
  void Resize(const IGrid& grid);

  // With a border, so that every slot has neighbours on all sides.
  std::vector<Cell> _cells;
  std::size_t _width = 0;
  std::array<std::ptrdiff_t, 4> _sides{};
  std::uint32_t _search = 0;
  SlotsList _found;
};

}  // namespace Brannick::Core::Battle
