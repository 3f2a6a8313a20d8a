/*
 * Drives a whole GridController through taps and refills. A tap becomes a match or a bomb call,
 * then items fall, generators fill the gaps and poison may spread; the tests compare the board,
 * the order of the commands and the calls that reach the recording bombs. Scripted random numbers
 * decide which tiles appear, so the expected pictures depend on the order in which generators
 * draw. The last test covers MatchesCounter on its own.
 */
#include "battle/engine/grid/grid_controller.h"

#include <gmock/gmock.h>

#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/matches_counter.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"
#include "tests/support/battle/recorded_log.h"
#include "tests/support/battle/recording_bombs.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

// A test grid with a controller and its parts. Members are constructed in the order of their
// declaration, after the TestGrid base, so the projectiles must come after the bombs, and the
// controller after everything it is given.
struct Board : TestGrid {
  using TestGrid::TestGrid;

  GravityDownController gravity{grid};
  RecordingBombs bombs;
  OneProjectileController projectiles{grid, gatherer, bombs};
  PoisonController poison{grid, random};
  GridRandomReplaceDefault replace;
  GridController controller{grid, gravity, bombs, projectiles, poison, replace};
};

TEST(GridControllerTest, ATapThatIsNoMoveChangesNothing) {
  Board board(R"(
    r  g+C;1  ^
    b  g      g
  )");
  const std::string before = board.Picture();
  // Returns the texts between the start and end commands, which have to frame even a tap outside
  // the grid.
  const auto tap = [&](std::int32_t x, std::int32_t y) {
    const Ref<CommandList> commands = board.controller.ApplyPlayerMove({x, y});
    std::vector<std::string> texts = RecordTexts(*commands);
    EXPECT_EQ(texts.front(), "CommandStartGridActions");
    EXPECT_EQ(texts.back(), "CommandEndGridActions");
    return std::vector<std::string>(texts.begin() + 1, texts.end() - 1);
  };
  EXPECT_THAT(tap(-1, 0), ElementsAre("CommandWrongClickOnGrid Items:[none] Position:(-1;0)"));
  EXPECT_THAT(tap(1, 0), ElementsAre("CommandWrongClickOnGrid Items:[Cloud] Position:(1;0)"));
  EXPECT_THAT(tap(2, 0),
              ElementsAre("CommandWrongClickOnGrid Items:[ItemsGenerator] Position:(2;0)"));
  EXPECT_EQ(board.controller.MovesCount(), 0u);
  // A lone tile has no group, so the click is wrong, but it still costs a move. The three taps
  // before it cost none.
  EXPECT_THAT(tap(0, 0),
              ElementsAre("CommandChangeMovesCounter MovesCounter:1",
                          "CommandWrongClickOnGrid Items:[ColorItem Color:Red] Position:(0;0)"));
  EXPECT_EQ(board.controller.MovesCount(), 1u);
  // The slot of the generator is empty, so a refill after one of these taps would change the
  // picture.
  EXPECT_EQ(board.Picture(), before);
}

TEST(GridControllerTest, AMoveRefillsTheBoard) {
  Board board(R"(
    ^+b  ^+y  ^+g
    r    r    p
    P    y    p
  )");
  // The numbers stand for red, blue and purple. The match and the poison next to it empty three
  // slots. Red appears at (0;0) and blue at (1;0), then red falls by one and purple takes its
  // place.
  board.random.Answer({0, 3, 4});
  const Ref<CommandList> commands = board.controller.ApplyPlayerMove({0, 1});
  EXPECT_EQ(board.Picture(), Tidy(R"(
    p  b  g
    r  y  p
    b  y  p
  )"));
  // There are 9 colour tiles once the board is full again, so the icons are updated after the
  // refill.
  EXPECT_THAT(board.bombs.calls, ElementsAre("2 at (0;1)", "icons of 9"));
  EXPECT_THAT(
      RecordNames(*commands),
      ElementsAre("CommandStartGridActions", "CommandChangeMovesCounter", "CommandMatchColorItems",
                  "CommandDestroyItem", "CommandGridGravity", "CommandMoveItem", "CommandMoveItem",
                  "CommandCreateItem", "CommandCreateItem", "CommandMoveItem", "CommandCreateItem",
                  "CommandRefreshHint", "CommandEndGridActions"));
  for (std::size_t i = 1; i < commands->Size(); ++i)
    EXPECT_GT((*commands)[i].CommandId(), (*commands)[i - 1].CommandId());
}

TEST(GridControllerTest, RandomItemsAreReplacedAtTheStartAndPoisonSpreadsAfterAMove) {
  Board board("g r r g g\nP NW NW NW RI");
  // Building the board is enough to replace the random item; no move is needed.
  EXPECT_EQ(board.Picture().find("RI"), std::string::npos);
  board.controller.ApplyPlayerMove({1, 0});
  // The match touches no poison, so the poison spreads to the green tile above it. The comparison
  // stops before the last slot, because its item was drawn at random.
  EXPECT_THAT(board.Picture(), testing::StartsWith("P . . g g\nP NW NW NW "));
}

TEST(GridControllerTest, ATapOnABombIncludesTheBombsThatTouchIt) {
  Board board(R"(
    HB  RB  r
    g   VB  r
    CB;Red g+C;1 HB
  )");
  board.controller.ApplyPlayerMove({1, 0});
  board.controller.ApplyPlayerMove({2, 2});
  // The 3 includes the tapped bomb, the one to its left and the one below. A bomb that touches no
  // other counts as 0, not 1.
  EXPECT_THAT(board.bombs.calls,
              ElementsAre("tap (1;0) with 3", "icons of 4", "tap (2;2) with 0", "icons of 4"));
  EXPECT_EQ(board.controller.MovesCount(), 2u);
  EXPECT_EQ(board.controller.BombsUsedCount(), 2u);
}

TEST(GridControllerTest, AMobLeavesAtTheEndOfItsFall) {
  const RecordedLog log;
  Board board(R"(
    ^+MM2  ^  ^+MM1
    .      .  g
    .      .  g
  )");
  // These numbers give purple, yellow, red and green, in that order.
  board.random.Answer({4, 2, 0, 1});
  const Ref<CommandList> commands = CommandList::New();
  board.controller.ApplyGravityAndGenerateItems(*commands);
  EXPECT_EQ(board.Picture(), Tidy(R"(
    r r MM1
    r g g
    p y g
  )"));
  EXPECT_THAT(RecordTexts(board.gatherer.Commands()),
              ElementsAre("CommandActionWhenReachGridBorder Items:[MovableMob2X2]"));
  // The wide mob moves to the bottom, and two tiles are created above it before it is destroyed.
  // They then fall into the room it leaves, and four more tiles fill the columns. The single mob
  // stays, since tiles hold it up.
  EXPECT_THAT(
      RecordNames(*commands),
      ElementsAre("CommandMoveItem", "CommandCreateItem", "CommandCreateItem", "CommandDestroyItem",
                  "CommandMoveItem", "CommandMoveItem", "CommandCreateItem", "CommandCreateItem",
                  "CommandMoveItem", "CommandMoveItem", "CommandCreateItem", "CommandCreateItem"));
  EXPECT_THAT(log.lines, ElementsAre("NotImplementedException DoActionWhenReachGridBorder "
                                     "Brannick.Core.Battle.MovableMob2X2"));
}

TEST(GridControllerTest, GeneratorsThatNeverFillTheirSlotAreStopped) {
  // On a board of one row a mob is at the border at once and leaves again, and a cloud doesn't
  // take up the item layer. Either way the slot stays empty, so refilling has to end by a limit.
  for (const List<ItemProbability>& generated :
       {List<ItemProbability>{{&MovableMob1X1::kClass, {}, 1}},
        List<ItemProbability>{{&Cloud::kClass, {2}, 1}}}) {
    RecordedLog log;
    Board board("^ r r", generated);
    board.controller.ApplyGravityAndGenerateItems(*CommandList::New());
    EXPECT_EQ(log.lines.back(), "The generators never fill the grid; refilling was stopped.");
  }
}

TEST(GridControllerTest, MatchesAreCountedByTheirSizeAndColour) {
  MatchesCounter counter;
  counter.AddMatch(3, ElementColor::Red, -120);
  counter.AddMatch(2, ElementColor::Red, 5);
  counter.AddMatch(3, ElementColor::Red, 120);
  const List<MatchesCounter::MatchTypeData>& matches = counter.GetMatchDataAsList();
  ASSERT_EQ(matches.size(), 2u);
  EXPECT_EQ(matches[0].BlocksCount, 3);
  EXPECT_EQ(matches[0].MatchesCount, 2);
  // Damage is added without its sign: -120 and 120 make 240.
  EXPECT_EQ(matches[0].Damages, 240u);
}

}  // namespace
}  // namespace Brannick::Core::Battle
