#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "tests/support/battle/scripted_random.h"

namespace Brannick::Core::Battle {

// Any board as a picture, without generators and with the state codes of items: "S3", "CH2".
std::string Picture(const BattleGrid& grid);

// A board that is written as a picture, with all that it needs. One line a row, blanks between the
// slots:
//
//   TestGrid test(R"(
//     ^  ^+r  S;3
//     r  g    b+CH;2
//   )");
//
// r g y b p are colour tiles, ^ is a generator without entries of its own, . is an empty slot, and
// everything else a tile code; + puts one item on the other. A wide item stands in its top-left
// slot and has dots in the others. The default generator makes colour tiles: the answer 0 of the
// random source gives a red one, 1 green, 2 yellow, 3 blue and 4 purple.
class TestGrid {
 public:
  explicit TestGrid(std::string_view picture, List<ItemProbability> generated = AllTiles());

  static List<ItemProbability> AllTiles();

  Slot& At(std::int32_t x, std::int32_t y) { return *grid.GetSlot({x, y}); }
  // The item on top of a slot, as a T.
  template <typename T>
  T& Top(std::int32_t x, std::int32_t y) {
    return *At(x, y).GetTopItem()->As<T>();
  }
  std::string Picture() const { return Battle::Picture(grid); }

  CommandsGatherer gatherer;
  ScriptedRandom random;
  BattleGrid grid;
};

// A picture with the blanks of a literal tidied, to compare with a board's.
std::string Tidy(std::string_view picture);

// The records one by one: their class, or everything that they say.
std::vector<std::string> RecordNames(const CommandList& commands);
std::vector<std::string> RecordTexts(const CommandList& commands);

}  // namespace Brannick::Core::Battle
