/*
 * Checks which bomb a match creates, and what a group of touching bombs turns into when one of
 * them is tapped. The first test calls the spawning code directly with a number of matched tiles.
 * The others tap a board and compare the story or the picture that results.
 */
#include "battle/engine/bombs/bombs_controllers.h"

#include <gtest/gtest.h>

#include <limits>

#include "tests/support/battle/bombs_board.h"

namespace Brannick::Core::Battle {
namespace {

using enum ElementColor;

TEST(BombsControllersTest, TheSizeOfAMatchDecidesItsBomb) {
  // `draws` is the expected number of random numbers. Only the line bomb needs one, for its
  // direction, and the answer 1 makes it vertical.
  struct {
    std::int64_t matches;
    std::string_view left;
    std::size_t draws;
  } const cases[] = {{4, ".", 0}, {5, "VB", 1}, {7, "RB", 0}, {9, "CBB", 0}, {101, ".", 0}};
  for (const auto& [matches, left, draws] : cases) {
    BombsBoard board(".");
    board.random.Answer({1});
    board.battle.bombs.TrySpawnBomb(board.At(0, 0), *New<ColorItem>(Blue), matches);
    EXPECT_EQ(board.Picture(), left);
    EXPECT_EQ(board.random.Draws().size(), draws);
    EXPECT_EQ(Story(board.gatherer.Commands()),
              left == "." ? "" : "Create " + std::string(left) + "(0;0)");
  }

  TestGrid test("r r r");
  BombsControllerWithCombinationsConfig off(test.random, {.DiodeBomb = {0, 9}});
  // The largest possible count stands for a bomb that no match can reach.
  EXPECT_EQ(off.GetMatchesCountToSpawnBomb(), std::numeric_limits<std::int64_t>::max());
}

TEST(BombsControllersTest, TwoTouchingBombsBecomeOne) {
  struct {
    std::string_view first;
    std::string_view second;
    std::string_view combination;
  } const cases[] = {
      {"HB", "VB", "CB"},
      {"HB", "SCB", "CB"},
      {"RB", "HB", "BCB"},
      {"RB", "RB", "GB"},
      {"CB;Green", "VB", "CCBG"},
      {"CB;Green", "RB", "CRB"},
      {"CB;Red", "CB;Blue", "GCB"},
      // The bombs in the following cases don't merge.
      {"RB", "SCB", ""},
      {"SCB", "CBWC", ""},
      {"CB;Red", "CBWC", ""},
  };
  for (const auto& [first, second, combination] : cases) {
    // The test taps `second`. If both bombs have the same priority, `first` counts more, because
    // the tapped bomb is the last in its group.
    BombsBoard board("K " + std::string(second) + " " + std::string(first));
    const std::string story = board.Tap(1, 0);
    if (combination.empty()) {
      EXPECT_TRUE(story.starts_with("Destroy ")) << story;
    } else {
      EXPECT_TRUE(story.starts_with("Merge 2 to (1;0), ")) << story;
      EXPECT_NE(story.find("Create " + std::string(combination) + "(1;0), Destroy "), story.npos)
          << story;
    }
  }
}

TEST(BombsControllersTest, TheBestTwoOfAGroupCount) {
  BombsBoard board(R"(
    K  HB        K
    RB CB;Yellow K
    K  K         K
  )");
  // CB has priority 3, RB 2 and HB 1, so the color bomb and the radial bomb decide the result. HB
  // is removed with them but adds nothing to the combination.
  EXPECT_EQ(board.Tap(0, 1),
            "Merge 3 to (0;1), Remove CBY(1;1), Remove HB(1;0), Remove RB(0;1), "
            "Create CRB(0;1), Destroy CRB(0;1) {Impulse}");
}

TEST(BombsControllersTest, WithoutCombinationsATappedBombGoesOffAlone) {
  BombsBoard board("VB VB RB", {.combinations = false});
  EXPECT_EQ(board.Tap(0, 0), "Destroy VB(0;0) {Impulse}");
  // The blast runs along the column, so the neighbours in the row stay.
  EXPECT_EQ(board.Picture(), ". VB RB");
}

}  // namespace
}  // namespace Brannick::Core::Battle
