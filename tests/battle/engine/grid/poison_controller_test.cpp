/*
 * Checks when and where poison spreads. PoisonController spreads it by one slot per call, unless
 * poison was destroyed since the call before. It draws a group of poison and then a poison in that
 * group, and turns a neighbouring tile or empty slot into poison.
 */
#include "battle/engine/grid/poison_controller.h"

#include <gmock/gmock.h>

#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

TEST(PoisonControllerTest, SpreadsAfterAMoveThatDestroyedNone) {
  TestGrid test(R"(
    r g
    P P
  )");
  PoisonController controller(test.grid, test.random);
  const Ref<CommandList> commands = CommandList::New();
  test.At(1, 1).GetTopItem()->Destroy(false, nullptr);
  // The destroyed poison holds back this call alone; the next one spreads again.
  controller.SpreadPoison(*commands);
  EXPECT_THAT(RecordTexts(*commands), IsEmpty());

  controller.SpreadPoison(*commands);
  EXPECT_EQ(test.Picture(), "P g\nP .");
  // The tile is removed before the poison is created in its slot. An empty slot, as in the next
  // call, needs just the second command.
  EXPECT_THAT(RecordTexts(*commands),
              ElementsAre("CommandRemoveItem Items:[ColorItem Color:Red] Position:(0;0)",
                          "CommandCreateItem Items:[Poison] Position:(0;0) "
                          "NeedMoveAnimation:false InstantShow:false"));
  commands->Clear();
  controller.SpreadPoison(*commands);  // spreads again, since no poison was removed
  EXPECT_EQ(test.Picture(), "P g\nP P");
  EXPECT_THAT(RecordNames(*commands), ElementsAre("CommandCreateItem"));
}

TEST(PoisonControllerTest, DrawsTheGroupAndThenItsPoison) {
  TestGrid test(R"(
    P  P  r  r
    NW NW g  g
    y  y  y  P
  )");
  PoisonController controller(test.grid, test.random);
  // The list of groups begins with the single poison at the bottom, followed by the two at the top.
  test.random.Answer({1, 0});
  controller.SpreadPoison(*CommandList::New());
  // The first range is the number of groups, the second the number of poisons in the group at the
  // top. The slot to infect isn't drawn.
  EXPECT_THAT(test.random.Draws(), ElementsAre(Pair(0, 2), Pair(0, 2)));
  EXPECT_EQ(test.Picture(), Tidy(R"(
    P  P  P  r
    NW NW g  g
    y  y  y  P
  )"));
}

TEST(PoisonControllerTest, OnlyTilesAndEmptySlotsAreInfected) {
  // Ice and chains protect a tile, and keys, walls and shields can't be infected. A slot with a
  // generator is spared even when it is empty.
  for (const std::string_view picture : {"r+I;1 P W;1", "K P r+CH;1", "^ P S;2"}) {
    TestGrid test(picture);
    const std::string before = test.Picture();
    PoisonController controller(test.grid, test.random);
    controller.SpreadPoison(*CommandList::New());
    EXPECT_EQ(test.Picture(), before);
  }
  TestGrid test("r g");
  PoisonController(test.grid, test.random).SpreadPoison(*CommandList::New());
  // Without poison there is no group to choose, so no random number is used up.
  EXPECT_THAT(test.random.Draws(), IsEmpty());
}

}  // namespace
}  // namespace Brannick::Core::Battle
