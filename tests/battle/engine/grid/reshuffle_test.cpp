#include <gmock/gmock.h>

#include "battle/engine/grid/grid_random_replace.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ReshuffleTest, BringsTwoTilesOfAColourTogether) {
  struct Case {
    std::string_view before;
    std::vector<double> answers;
    std::string_view after;
    std::vector<std::string> records;
  };
  const std::string remove = "CommandRemoveItem";
  const std::string create = "CommandCreateItem";
  const std::string place = "CommandReshuffleItem";
  const Case cases[] = {
      {"r", {}, "r", {}},
      {"r g", {}, "r r", {remove, create, place, place}},
      {"r g b", {0, 2}, "r r b", {remove, create, place, place, place, place, place}},
      {"r g r b+C;1", {}, "r r g b+C1", {place, place, place, place, place}},
      {"r g r g", {0, 2}, "r r g g", {place, place, place, place}},
      // The first slot has no neighbour that can hold a tile, since K stays where it is. So the two
      // red tiles only fit together to the right of K.
      {"r K g b r", {}, "g K r r b", {place, place, place, place, place, place, place, place}},
      {"r K g r", {}, "g K r r", {place, place, place, place, place, place, place}},
      {"r K r g", {}, "g K r r", {place, place, place, place, place, place, place}},
      {"r K r", {}, "r K r", {place, place}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.before);
    TestGrid test(each.before);
    for (const double answer : each.answers)
      test.random.Answer({answer});
    const Ref<CommandList> commands = CommandList::New();
    test.grid.ReshuffleColorItems(*commands);
    EXPECT_EQ(test.Picture(), each.after);
    EXPECT_EQ(RecordNames(*commands), each.records);
  }
}

TEST(ReshuffleTest, DefaultReplacesRandomItemsOnce) {
  TestGrid test(R"(
    RI+I;1 RI
    RI     y
  )");
  test.random.Answer({0, 1, 2});
  GridRandomReplaceDefault().ReplaceRandomItems(test.grid);
  EXPECT_EQ(test.Picture(), Tidy(R"(
    r+I1 y
    g    y
  )"));
}

TEST(ReshuffleTest, SmartKeepsTheBestBoard) {
  struct Case {
    std::uint32_t attempts;
    std::uint32_t target;
    std::string_view after;
    std::size_t draws;
  };
  // The first attempt replaces the random items (RI) by r r g b, and the next three replace them by
  // r r y p, b b g y and r r r r.
  const Case cases[] = {
      {0, 0, "r r g b", 4},  {1, 0, "r r g b", 4},
      {9, 2, "r r g b", 4},  {3, 1, "b b g y", 12},  // the last of three equally good boards
      {9, 0, "r r r r", 16},
  };
  for (const Case& each : cases) {
    TestGrid test("RI RI RI RI");
    test.random.Answer({0, 0, 1, 3, 0, 0, 2, 4, 3, 3, 1, 2});
    GridRandomReplaceSmart(each.attempts, each.target).ReplaceRandomItems(test.grid);
    EXPECT_EQ(test.Picture(), each.after);
    EXPECT_EQ(test.random.Draws().size(), each.draws);
    for (ItemBase* const item : test.grid.GetItems<ItemBase>())
      EXPECT_EQ(item->Slots().size(), 1u);
  }

  TestGrid endless("r r g RI", {{&Key::kClass, {}, 1}});
  GridRandomReplaceSmart(50, 0).ReplaceRandomItems(endless.grid);
  EXPECT_EQ(endless.random.Draws().size(), 40u);
}

TEST(ReshuffleTest, AStartWithoutMoveIsReshuffled) {
  for (const std::uint32_t attempts : {0u, 1u}) {
    TestGrid test("r g r");
    test.random.Answer({1});
    GridRandomReplaceSmart(attempts, 0).ReplaceRandomItems(test.grid);
    EXPECT_EQ(test.Picture(), "g r r");
    EXPECT_EQ(test.gatherer.Commands().Size(), 3u);
  }
}

}  // namespace
}  // namespace Brannick::Core::Battle
