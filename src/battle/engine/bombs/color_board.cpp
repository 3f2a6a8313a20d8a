/*
 * Copies the colours of the grid into a flat array of cells and finds connected groups there by a
 * recursive search. Update has to run before the first search, and again after the board changes.
 */
#include "battle/engine/bombs/color_board.h"

#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

void ColorBoard::Update(const IGrid& grid) {
  if (_cells.empty()) Resize(grid);
  for (Cell& cell : _cells) {
    if (!cell.slot) continue;
    const ISlot& slot = *cell.slot;
    cell.note = kNoNote;
    cell.isPinned = slot.Has<IUnblockOnMatch>();
    const bool isInPlay = slot.Has<ColorItem>() && slot.SlotState() != SlotState::Disabled &&
                          (cell.isPinned || !slot.Has<IBlockClick>());
    cell.color = 0;
    if (isInPlay) cell.color = 1 + static_cast<std::uint8_t>(slot.GetItem<ColorItem>()->Color());
  }
}

void ColorBoard::Resize(const IGrid& grid) {
  // With a grid 7 wide, a row takes 9 cells, and the slot at (0, 0) has index 9 + 1 = 10. Border
  // cells keep colour 0, which ends the search there.
  _width = static_cast<std::size_t>(grid.Size().X) + 2;
  _cells.assign(_width * (static_cast<std::size_t>(grid.Size().Y) + 2), Cell());
  for (ISlot* const slot : grid.GetAllSlots())
    _cells[IndexOf(*slot)].slot = slot;
  const auto below = static_cast<std::ptrdiff_t>(_width);
  _sides = {-below, below, 1, -1};  // up, down, right, left
}

std::span<ISlot* const> ColorBoard::FindGroup(const ISlot& slot) {
  Cell& start = _cells[IndexOf(slot)];
  _found.clear();
  // A new number outdates the marks of earlier searches without a pass over the cells.
  ++_search;
  if (start.color != 0 && !start.isPinned) Search(start);
  return _found;
}

void ColorBoard::Search(Cell& from) {
  for (const std::ptrdiff_t side : _sides) {
    Cell& next = *(&from + side);
    if (next.color != from.color || next.search == _search) continue;
    Add(next);
    if (!next.isPinned) {
      Search(next);
    } else if (from.search != _search) {
      // An unpinned neighbour adds this cell when its own search looks back, but a pinned one
      // isn't searched.
      Add(from);
    }
  }
}

void ColorBoard::Add(Cell& cell) {
  cell.search = _search;
  _found.push_back(cell.slot);
}

}  // namespace Brannick::Core::Battle
