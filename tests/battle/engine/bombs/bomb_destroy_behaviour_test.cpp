/*
 * Checks what happens when one bomb sets off others, mostly by comparing the text of the recorded
 * events after a tap. Braces in that text enclose the events that a record has caused, and
 * positions are written as column and row, counted from the top left. The options of each board
 * switch merging, gravity and turning, which decide whether a bomb that is hit goes off inside the
 * first record or after the board has settled.
 */
#include "battle/engine/bombs/bomb_destroy_behaviour.h"

#include <gtest/gtest.h>

#include "battle/engine/core/item_commands.h"
#include "tests/support/battle/bombs_board.h"
#include "tests/support/battle/recorded_log.h"

namespace Brannick::Core::Battle {
namespace {

TEST(BombDestroyBehaviourTest, WithoutGravityTheRecordsOfAChainAreNested) {
  BombsBoard board(R"(
    g  r  b   b
    p  g  HB  y
    y  K  RB  p
  )",
                   {.combinations = false});
  // The row of HB also contains (1;1) and (3;1), but RB has already destroyed those tiles, so only
  // CIP(0;1) is left for HB.
  EXPECT_EQ(board.Tap(2, 2),
            "Destroy RB(2;2) {Impulse, Destroy CIP(3;2), Destroy CIY(3;1), Destroy CIG(1;1), "
            "Destroy HB(2;1) {Impulse, Destroy CIP(0;1)}}");
  EXPECT_EQ(board.Picture(), "g r b b\n. . . .\ny K . .");
}

TEST(BombDestroyBehaviourTest, WithGravityABombGoesOffInTheSlotToWhichItFell) {
  BombsBoard board(R"(
    ^  ^   ^   ^   r
    y  g   HB  p   r
    r  .   RB  b   K
    K  NW  .   NW  K
  )",
                   {.combinations = false, .gravity = true});
  board.random.Answer({1, 1, 1, 1, 1, 1, 1, 1, 1, 1});
  // HB is hit at (2;1) but falls two rows before it goes off, so its record follows the first
  // Settle instead of being nested. At (2;3) it has no tiles to destroy.
  EXPECT_EQ(board.Tap(2, 2),
            "Destroy RB(2;2) {Impulse, Destroy CIB(3;2), Destroy CIP(3;1), Destroy CIG(1;1)}, "
            "Settle, Destroy HB(2;3) {Impulse}, Settle");
}

TEST(BombDestroyBehaviourTest, ALineBombTurnsWhenItIsHitAlongItsLine) {
  constexpr std::string_view column = R"(
    r  VB  b
    p  K   K
    p  VB  y
  )";
  constexpr std::string_view row = R"(
    r   K  g
    HB  K  VB
    r   K  y
    r   K  K
  )";
  BombsBoard turned(column, {.rotation = true});
  // The upper VB is hit along its own column, where a second vertical blast would find nothing
  // new. As HB it clears its row instead.
  EXPECT_EQ(turned.Tap(1, 2),
            "Destroy VB(1;2) {Impulse, Rotate VB(1;0) {Remove VB(1;0), Create HB(1;0), "
            "Destroy HB(1;0) {Impulse, Destroy CIB(2;0), Destroy CIR(0;0)}}}");
  BombsBoard across(row, {.rotation = true});
  // Here the blast crosses the line of VB, so it keeps its direction and clears its column.
  EXPECT_EQ(across.Tap(0, 1),
            "Destroy HB(0;1) {Impulse, "
            "Destroy VB(2;1) {Impulse, Destroy CIY(2;2), Destroy CIG(2;0)}}");
  BombsBoard straight(column);
  EXPECT_EQ(straight.Tap(1, 2), "Destroy VB(1;2) {Impulse, Destroy VB(1;0) {Impulse}}");
  BombsBoard falling(column, {.gravity = true, .rotation = true});
  // The upper VB falls from row 0 to row 1 first, so it turns there and destroys the tile of that
  // row.
  EXPECT_EQ(falling.Tap(1, 2),
            "Destroy VB(1;2) {Impulse}, Settle, Rotate VB(1;1) {Remove VB(1;1), Create HB(1;1), "
            "Destroy HB(1;1) {Destroy CIP(0;1)}}, Settle");
}

TEST(BombDestroyBehaviourTest, LineBombsThatMayTurnGoOffFirst) {
  // Both layouts are tried, so the order must come from the kinds of the bombs and not from their
  // positions.
  for (const std::string_view row : {"HB RB SCB", "SCB RB HB"}) {
    BombsBoard board(row, {.combinations = false, .rotation = true});
    const std::string story = board.Tap(1, 0);
    EXPECT_LT(story.find("Destroy HB"), story.find("Destroy SCB")) << story;
  }
}

TEST(BombDestroyBehaviourTest, AColorCrossBombTurnsTheTilesOfItsColorIntoBombs) {
  for (const bool gravity : {false, true}) {
    BombsBoard board(R"(
      CB;Red  VB  IS;Red  b
      r       K   r+C;1   b
      K       K   r       NW
    )",
                     {.gravity = gravity});
    // A random number chooses the kind of each new bomb. The second bomb isn't placed, since the
    // shield stays in its slot.
    board.random.Answer({0, 1, 0});
    const std::string story = board.Tap(0, 0);
    EXPECT_TRUE(story.starts_with("Merge 2 to (0;0), Remove ")) << story;
    EXPECT_NE(story.find("Create CCBR(0;0), Destroy CCBR(0;0) {Impulse, "), story.npos) << story;
    EXPECT_EQ(story.find("Create HB(2;0)"), story.npos) << story;
    EXPECT_EQ(story.find("Create VB(2;0)"), story.npos) << story;
    // The text "B(0;1)" matches both HB(0;1) and VB(0;1), so the check doesn't depend on the
    // direction that was drawn.
    EXPECT_NE(story.find("B(0;1)"), story.npos) << story;
    EXPECT_NE(story.find("B(2;2)"), story.npos) << story;
    // The numbers belong to (0;1), (2;0) and (2;2). The chained tile at (2;1) takes none.
    EXPECT_EQ(board.random.Draws().size(), 3u);
    EXPECT_TRUE(board.grid.GetItems<BombBase>().empty());
  }
}

TEST(BombDestroyBehaviourTest, ChainedRecordsHaveLowerIdsThanTheirBomb) {
  BombsBoard board("RB r r\nr HB r");
  const Ref<CommandList> commands = CommandList::New();
  // The two bombs touch only diagonally, so they don't merge, and the tap leaves a single record.
  board.battle.bombs.ParseClickOnBomb(board.battle.controller, board.At(0, 0), {}, *commands);
  ASSERT_EQ(commands->Size(), 1u);
  std::uint64_t last = 0;
  for (const Ref<ICommand>& command : *(*commands)[0].As<CommandDestroyItem>()->ChainedCommands) {
    EXPECT_GT(command->CommandId(), last);
    last = command->CommandId();
  }
  // The bomb gets its id after all the records that it contains.
  EXPECT_GT((*commands)[0].CommandId(), last);
}

TEST(BombDestroyBehaviourTest, AnEndlessChainIsStopped) {
  BombsBoard board(R"(
    ^+RB  ^+RB  ^+RB
    ^+RB  ^+RB  ^+RB
  )",
                   {.combinations = false, .gravity = true}, {{&RadialBomb::kClass, {}, 1}});
  // Each slot has a generator that can only make RB, so every blast supplies the bombs for the
  // next one.
  const RecordedLog log;
  board.Tap(0, 0);
  EXPECT_EQ(log.lines.size(), 1u);
  // Stopping the chain must still leave all six slots filled.
  EXPECT_EQ(board.grid.GetItems<IMovable>().size(), 6u);
}

}  // namespace
}  // namespace Brannick::Core::Battle
