/*
 * Builds a grid whose tile colours share one probability value, and picks taps by stepping through
 * its slots from the last one.
 */
#include "bench/battle/board.h"

#include "battle/engine/bombs/bombs.h"
#include "battle/engine/grid/items.h"

namespace Bench {

using namespace Brannick::Core::Battle;

namespace {

List<ItemProbability> Tiles() {
  List<ItemProbability> tiles;
  for (const ElementColor color : ElementColorExtensions::AllColors)
    tiles.push_back({&ColorItem::kClass, {color}, 1});
  return tiles;
}

}  // namespace

Board::Board() : Grid(Gatherer, kLargestBoard, New<ItemsGenerator>(Tiles()), Random) {
  for (std::int32_t x = 0; x < kLargestBoard.X; ++x)
    Grid.AddItem({x, 0}, *New<ItemsGenerator>());
}

Point2Int Board::NextTap() {
  const auto slots = Grid.GetAllSlots();
  do {
    // 17 has no common factor with the 56 cells of an 8 by 7 board, so the steps reach each cell
    // before one repeats: 0, 17, 34, 51, then 68 % 56 = 12.
    _next = (_next + 17) % slots.size();
  } while (!Grid.IsInColorGroup(*slots[_next]) && !slots[_next]->Has<BombBase>());
  return slots[_next]->Position();
}

}  // namespace Bench
