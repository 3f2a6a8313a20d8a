/*
 * Checks which tiles of one colour form a group and what a match does to the items around it. A
 * text picture builds the board, BattleGrid is asked for groups, matches or a possible move, and
 * slot lists, sizes or a new picture are compared. The order of the slots counts too, so a
 * different search order fails here even if the groups hold the same slots.
 */
#include <gmock/gmock.h>

#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The slot must hold a ColorItem, because the result of GetItem is dereferenced at once.
std::vector<std::string> Group(TestGrid& test, std::int32_t x, std::int32_t y) {
  std::vector<std::string> positions;
  for (const Slot* const slot : BattleGrid::GetColorGroup(*test.At(x, y).GetItem<ColorItem>()))
    positions.push_back(slot->Position().ToString());
  return positions;
}

TEST(ColorGroupsTest, AreFoundDepthFirst) {
  TestGrid test(R"(
    g r r
    r r b
    r g r
  )");
  // The search starts at (1;1), yet that slot comes second, after the one above it.
  EXPECT_THAT(Group(test, 1, 1), ElementsAre("(1;0)", "(1;1)", "(0;1)", "(0;2)", "(2;0)"));
  EXPECT_THAT(Group(test, 2, 2), IsEmpty());
  // The result has an entry per tile, not per group: five tiles share one group here.
  EXPECT_EQ(test.grid.GetColorMatches().size(), 5u);
}

TEST(ColorGroupsTest, APinnedTileJoinsAndEndsTheSearch) {
  TestGrid test(R"(
    r       r  g
    r+CH;2  g  b
    r       b  r+CH;1
  )");
  // The pinned tile at (0;1) joins the groups above and below it, but the search doesn't go on
  // through it, so (0;0) and (0;2) stay apart.
  EXPECT_THAT(Group(test, 1, 0), ElementsAre("(0;0)", "(0;1)", "(1;0)"));
  EXPECT_THAT(Group(test, 0, 2), ElementsAre("(0;1)", "(0;2)"));
  EXPECT_THAT(Group(test, 0, 1), IsEmpty());
}

TEST(ColorGroupsTest, EachTileThatCanBeTappedHasItsGroup) {
  TestGrid test(R"(
    r       r  g
    r+CH;1  b  g
    r       b  b
  )");
  const auto sizes = [&] {
    std::vector<std::size_t> sizes;
    for (const SlotsList& group : test.grid.GetColorMatches())
      sizes.push_back(group.size());
    return sizes;
  };
  // The sizes follow the tiles row by row. The pinned tile has no entry of its own, but counts in
  // the 3 of the tile above it and the 2 of the tile below.
  EXPECT_THAT(sizes(), ElementsAre(3, 3, 2, 3, 2, 2, 3, 3));
  test.At(0, 1).GetItem<Chains>()->Destroy(false, nullptr);
  EXPECT_THAT(sizes(), ElementsAre(4, 4, 2, 4, 3, 2, 4, 3, 3));
  test.At(1, 1).GetItem<ColorItem>()->RemoveItem();
  EXPECT_THAT(sizes(), ElementsAre(4, 4, 2, 4, 2, 4, 2, 2));
}

TEST(ColorGroupsTest, AMoveNeedsTwoTilesThatTouch) {
  const std::pair<std::string_view, bool> cases[] = {
      {"r r", true},        {"r g r", false},       {"r r+CH;1", true}, {"r+CH;1 r+CH;1", false},
      {"r r+I;1 r", false}, {"r+C;1 r+C;1", false}, {"r HB", false},    {". .", false},
  };
  for (const auto& [picture, possible] : cases)
    EXPECT_EQ(TestGrid(picture).grid.IsColorMatchPossible(), possible) << picture;
}

TEST(ColorGroupsTest, AMatchHitsTheItemsNextToIt) {
  TestGrid test(R"(
    S;3      P     K+C;2  IS;Red
    r        r     r      r
    IS;Blue  b+I;1 CA2    .
    .        .     .      .
  )");
  SlotsList slots;
  for (std::int32_t x = 0; x < 4; ++x)
    slots.push_back(&test.At(x, 1));
  const Ref<CommandList> chained = CommandList::New();
  test.grid.MatchReaction(ElementColor::Red, slots, chained.get());
  // MatchReaction leaves the matched tiles in place. The cloud takes the hit instead of the key
  // under it, and the iron shield loses its gem only where the gem has the colour of the match.
  EXPECT_EQ(test.Picture(), Tidy(R"(
    S2   .  K+C1  SN
    r    r  r     r
    SYB  b  CA2   .
    .    .  .     .
  )"));
  EXPECT_THAT(RecordTexts(*chained),
              ElementsAre("CommandDestroyItem Items:[Shield] Position:(0;0)",
                          "CommandDestroyItem Items:[Poison] Position:(1;0)",
                          "CommandDestroyItem Items:[Ice] Position:(1;2)",
                          "CommandDestroyItem Items:[Cloud] Position:(2;0)",
                          "CommandDestroyItem Items:[IronShield] Position:(3;0)"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
