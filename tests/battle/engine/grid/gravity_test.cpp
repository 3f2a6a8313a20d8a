/*
 * Runs the two gravity controllers on small boards and compares the settled picture and the
 * recorded moves. The same start picture is used for both directions, so a case shows what falls,
 * what rises and what holds its place. The cases cover chains, ice, clouds, obstacles and mobs
 * that take up two columns.
 */
#include "battle/engine/grid/gravity.h"

#include <gmock/gmock.h>

#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

TEST(GravityTest, OnePassSettlesTheBoard) {
  struct Case {
    std::string_view what;
    std::string_view before;
    std::string_view down;
    std::string_view up;
  };
  // Rows are separated by '|'. In the third case the red tile takes its ice down to the last row,
  // the green one drops out from under its cloud, and the blue one lands on the key, which has
  // fallen too.
  const Case cases[] = {
      {"tiles fall as far as they can", "r . | . g | . . | b .", ". . | . . | r . | b g",
       "r g | b . | . . | . ."},
      {"what chains pin holds up the rest", "r . | g+CH;1 b | . .", "r . | g+CH1 . | . b",
       "r b | g+CH1 . | . ."},
      {"ice goes along, clouds and obstacles stay", "r+I;1 g+C;1 S;1 b | . . . K | . . . .",
       ". C1 S1 . | . . . b | r+I1 g . K", "r+I1 g+C1 S1 b | . . . K | . . . ."},
      {"ice that finds no place stays", "r+I;2 | C;1", "I2 | r+C1", "r+I2 | C1"},
      {"a wide mob stays whole", "MM2 . | . . | . . | r . | . .", ". . | . . | MM2 . | . . | r .",
       "MM2 . | . . | r . | . . | . ."},
      {"one chain pins a wide mob", "MM2 . | . CH;1 | r . | . .", "MM2 . | . CH1 | . . | r .",
       "MM2 . | . CH1 | r . | . ."},
      {"a wide mob rises whole", "r . | . . | . . | MM2 . | . .", ". . | . . | r . | MM2 . | . .",
       "r . | MM2 . | . . | . . | . ."},
  };
  const auto rows = [](std::string_view picture) {
    std::string text(picture);
    std::ranges::replace(text, '|', '\n');
    return Tidy(text);
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    const Ref<CommandList> commands = CommandList::New();
    TestGrid down(rows(each.before));
    EXPECT_TRUE(GravityDownController(down.grid).ApplyGravity(*commands));
    EXPECT_EQ(down.Picture(), rows(each.down));
    // A second call has nothing left to move, which shows that the first one settled the whole
    // board.
    EXPECT_FALSE(GravityDownController(down.grid).ApplyGravity(*commands));

    TestGrid up(rows(each.before));
    // The result isn't checked here, because three of the cases have nothing that can rise.
    GravityUpController(up.grid).ApplyGravity(*commands);
    EXPECT_EQ(up.Picture(), rows(each.up));
  }
}

TEST(GravityTest, EveryMoveIsRecorded) {
  TestGrid test(R"(
    r+I;1
    g
    .
    b
  )");
  const Ref<CommandList> commands = CommandList::New();
  GravityDownController(test.grid).ApplyGravity(*commands);
  // Lower tiles move first: green must leave (0;1) before red can take it. The ice has a command
  // of its own after its tile, and the blue tile, already at the bottom, has none.
  EXPECT_THAT(RecordTexts(*commands),
              ElementsAre("CommandMoveItem Items:[ColorItem Color:Green] EndPosition:(0;2)",
                          "CommandMoveItem Items:[ColorItem Color:Red] EndPosition:(0;1)",
                          "CommandMoveItem Items:[Ice] EndPosition:(0;1)"));
}

TEST(GravityTest, AWideMobNeverRestsInAHole) {
  TestGrid test(R"(
    MM2 .
    .   .
    .   .
    .   .
    .   .
  )");
  // The hole is under the right half of the mob only. Resting on rows 2 and 3 or on rows 3 and 4
  // would cover it, so rows 1 and 2 are the lowest place left.
  test.At(1, 3).SetSlotState(SlotState::Hole);
  GravityDownController(test.grid).ApplyGravity(*CommandList::New());
  EXPECT_EQ(test.Picture(), Tidy(R"(
    .   .
    MM2 .
    .   .
    .   .
    .   .
  )"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
