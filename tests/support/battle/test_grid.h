#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "tests/support/battle/scripted_random.h"

namespace Brannick::Core::Battle {

// Draws a board as text, without generators. Items are shown by their state codes: "S3", "CH2".
std::string Picture(const BattleGrid& grid);

// A board that a test draws as text, with all objects that it needs. Each line is a row, with
// spaces between the slots:
//
//   TestGrid test(R"(
//     ^  ^+r  S;3
//     r  g    b+CH;2
//   )");
//
// The letters r g y b p are colour tiles, ^ is a generator without its own entries, . is an empty
// slot, and everything else is a tile code. + puts one item on another. A large item is written in
// its top-left slot, with dots in its other slots. The default generator makes colour tiles: a red
// one if the random source returns 0, then green, yellow, blue and purple for 1 to 4.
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

// Removes the extra spaces of a string literal from a drawn board, to compare it with a Picture().
std::string Tidy(std::string_view picture);

// Return the recorded events of a battle as text: only their class names, or everything.
std::vector<std::string> RecordNames(const CommandList& commands);
std::vector<std::string> RecordTexts(const CommandList& commands);

}  // namespace Brannick::Core::Battle
