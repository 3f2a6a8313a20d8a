/*
 * Checks the two ways in which a tap on a tile becomes an attack. Both controllers remove the free
 * tiles of the group, hit the items next to them and leave the same board. They differ in the
 * commands: one reports the group as a single match, the other destroys its tiles one by one.
 */
#include "battle/engine/grid/projectiles.h"

#include <gmock/gmock.h>

#include "tests/support/battle/recording_bombs.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

// A tap on (1;0) takes the two free reds of the top row. The pinned red below joins the group but
// ends the search, so the red at (2;1) isn't reached.
constexpr std::string_view kBoard = R"(
  ^+r  r       S;2
  g    r+CH;2  r
)";
// The pinned tile loses one chain instead of being removed. The generator is still at (0;0), but a
// picture doesn't show it.
constexpr std::string_view kAfter = R"(
  .  .      S1
  g  r+CH1  r
)";

TEST(ProjectilesTest, AGroupAttacksOnce) {
  TestGrid test(kBoard);
  RecordingBombs bombs(2);
  OneProjectileController controller(test.grid, test.gatherer, bombs);
  EXPECT_TRUE(controller.ParseClickOnColorItem(test.At(1, 0), test.Top<ColorItem>(1, 0)));
  EXPECT_EQ(test.Picture(), Tidy(kAfter));
  // The group has three tiles, but the pinned one isn't removed, so the bombs are told of 2.
  EXPECT_THAT(bombs.calls, ElementsAre("2 at (1;0)"));
  EXPECT_THAT(
      RecordTexts(test.gatherer.Commands()),
      ElementsAre(
          "CommandImpulseItem Items:[ItemsGenerator, ColorItem Color:Green, ColorItem Color:Red, "
          "Shield, ColorItem Color:Red] ImpulsePoint:(1;0) Type:4",
          "CommandMatchColorItems Items:[ColorItem Color:Red, ColorItem Color:Red] "
          "Color:Red EndPosition:(1;0)",
          "CommandDestroyItem Items:[Shield] Position:(2;0)",
          "CommandDestroyItem Items:[Chains] Position:(1;1)"));
}

TEST(ProjectilesTest, EveryTileAttacks) {
  TestGrid test(kBoard);
  RecordingBombs bombs(2);
  MultipleProjectilesController controller(test.grid, test.gatherer, bombs);
  EXPECT_TRUE(controller.ParseClickOnColorItem(test.At(1, 0), test.Top<ColorItem>(1, 0)));
  EXPECT_EQ(test.Picture(), Tidy(kAfter));
  // There is no match command here; both tiles have their own command, and the neighbours are hit
  // after them.
  EXPECT_THAT(RecordTexts(test.gatherer.Commands()),
              ElementsAre("CommandDestroyItem Items:[ColorItem Color:Red] Position:(0;0)",
                          "CommandDestroyItem Items:[ColorItem Color:Red] Position:(1;0)",
                          "CommandDestroyItem Items:[Shield] Position:(2;0)",
                          "CommandDestroyItem Items:[Chains] Position:(1;1)"));
}

TEST(ProjectilesTest, ATileWithAPinnedNeighbourCanBeMatched) {
  TestGrid test("r r+CH;1 r+CH;1");
  RecordingBombs bombs;
  OneProjectileController controller(test.grid, test.gatherer, bombs);
  EXPECT_TRUE(controller.ParseClickOnColorItem(test.At(0, 0), test.Top<ColorItem>(0, 0)));
  // One free tile is enough if a pinned one touches it. The middle tile loses its chain but stays,
  // and the last one isn't hit, because the search ended at the middle tile.
  EXPECT_EQ(test.Picture(), ". r r+CH1");
  EXPECT_THAT(bombs.calls, ElementsAre("1 at (0;0)"));
  EXPECT_THAT(RecordNames(test.gatherer.Commands()),
              ElementsAre("CommandMatchColorItems", "CommandDestroyItem"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
