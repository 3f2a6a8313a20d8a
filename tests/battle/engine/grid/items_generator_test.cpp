/*
 * Checks how a generator picks an item by weight and how the grid uses generators to fill empty
 * slots. A random number below the sum of the weights selects an entry, with the entries ordered
 * from light to heavy. GenerateItems then puts the result into the slot of the generator and
 * records a command.
 */
#include "battle/engine/grid/items_generator.h"

#include <gmock/gmock.h>

#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

// Sorted by weight, these are green 0, poison 5, red 10 and blue 30, 45 in total. Numbers 0 to 4
// give poison, 5 to 14 red and 15 to 44 blue.
const List<ItemProbability> kEntries = {{&ColorItem::kClass, {ElementColor::Red}, 10},
                                        {&ColorItem::kClass, {ElementColor::Blue}, 30},
                                        {&Poison::kClass, {}, 5},
                                        {&ColorItem::kClass, {ElementColor::Green}, 0}};

TEST(ItemsGeneratorTest, TheLightestEntriesComeFirst) {
  const Ref<ItemsGenerator> generator = New<ItemsGenerator>(kEntries);
  // The numbers lie on both sides of the borders between the entries: 4 and 5, then 14 and 15, and
  // last the highest, 44.
  ScriptedRandom random = {4, 5, 14, 15, 44};
  std::vector<std::string> items;
  for (int i = 0; i < 5; ++i)
    items.push_back(generator->GenerateItem(random)->GetItemStateAsString());
  EXPECT_THAT(items, ElementsAre("P", "CIR", "CIR", "CIB", "CIB"));
  EXPECT_THAT(random.Draws()[0], Pair(0, 45));
  // Green is left out, since a weight of 0 means that it can't be drawn.
  EXPECT_THAT(generator->GetElementColorsPossibleToSpawn(),
              ElementsAre(ElementColor::Red, ElementColor::Blue));

  // The generator draws a random number even if all entries have a weight of 0.
  const Ref<ItemsGenerator> weightless =
      New<ItemsGenerator>(List<ItemProbability>{{&Key::kClass, {}, 0}, {&Garbage::kClass, {}, 0}});
  // With nothing to choose by weight, the last entry is the result.
  EXPECT_EQ(weightless->GenerateItem(random)->GetItemStateAsString(), "G");
  EXPECT_EQ(random.Draws().size(), 6u);
}

TEST(ItemsGeneratorTest, FillsTheItemLayerOfItsSlot) {
  TestGrid test(R"(
    ^+r  ^+C;2  g
    .    ^      g
  )");
  test.grid.AddItem({2, 0}, *New<ItemsGenerator>(kEntries));
  test.random.Answer({1, 2});
  const Ref<CommandList> commands = CommandList::New();
  EXPECT_TRUE(test.grid.GenerateItems(*commands));
  // A cloud leaves the item layer free, so green appears under it. The slots that hold a tile get
  // nothing, and neither does (0;1), which has no generator.
  EXPECT_EQ(test.Picture(), "r g+C2 g\n. y g");
  EXPECT_EQ(RecordTexts(*commands)[0],
            "CommandCreateItem Items:[ColorItem Color:Green] Position:(1;0) "
            "NeedMoveAnimation:true InstantShow:false");
  EXPECT_FALSE(test.grid.GenerateItems(*commands));
  EXPECT_EQ(commands->Size(), 2u);

  using enum ElementColor;
  // The colours of the generators are merged, so red and blue, which two kinds of generator can
  // create, are listed once.
  EXPECT_THAT(test.grid.GetPossibleColors(), ElementsAre(Red, Green, Yellow, Blue, Purple));
}

TEST(ItemsGeneratorTest, AnItemWithoutRoomIsNotRecorded) {
  TestGrid test("^+C;2", {{&Ice::kClass, {1}, 1}});
  const Ref<CommandList> commands = CommandList::New();
  // True although the ice found no place, so a caller that repeats this until it returns false
  // needs a limit of its own.
  EXPECT_TRUE(test.grid.GenerateItems(*commands));
  EXPECT_THAT(RecordNames(*commands), IsEmpty());
  EXPECT_EQ(test.Picture(), "C2");
}

}  // namespace
}  // namespace Brannick::Core::Battle
