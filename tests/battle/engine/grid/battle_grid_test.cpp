/*
 * Checks the grid of slots and the items in its layers: the order in which slots and items are
 * listed, the search for neighbours and for a place to fall to, and the adding, hitting and
 * removing of items. Boards are drawn as text, and Picture draws the current state back, so most
 * changes are compared as drawings. The orders are part of what is tested.
 */
#include "battle/engine/grid/battle_grid.h"

#include <gmock/gmock.h>

#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> Positions(const auto& slots) {
  std::vector<std::string> positions;
  for (const Slot* const slot : slots)
    positions.push_back(slot->Position().ToString());
  return positions;
}

TEST(BattleGridTest, SlotsAreOrderedByRowsAndItemsByColumns) {
  TestGrid test(R"(
    r+C;1  g  b
    r      S;2  b
  )");
  EXPECT_THAT(Positions(test.grid.GetAllSlots()),
              ElementsAre("(0;0)", "(1;0)", "(2;0)", "(0;1)", "(1;1)", "(2;1)"));
  // Slot (0;0) holds a red tile and a cloud but is listed once. The items go down each column
  // before the next one, while the slots above go along the rows.
  EXPECT_THAT(Positions(test.grid.GetSlotsWithItem<ItemBase>()),
              ElementsAre("(0;0)", "(0;1)", "(1;0)", "(1;1)", "(2;0)", "(2;1)"));
  EXPECT_THAT(Positions(test.grid.GetSlotsWithItem<IMatchReactionOneTimePerItem>()),
              ElementsAre("(0;0)", "(1;1)"));
  // The lower layer comes first, so the tile is listed before the cloud that covers it.
  EXPECT_TRUE(test.grid.GetItems<ItemBase>()[0]->Is<ColorItem>());
  EXPECT_TRUE(test.Top<Cloud>(0, 0).Is<IBlockClick>());
  EXPECT_EQ(test.grid.GetSlot({0, -1}), nullptr);
  EXPECT_EQ(test.grid.GetSlot({3, 0}), nullptr);
}

TEST(BattleGridTest, NeighboursComeInTheOrderOfTheSides) {
  TestGrid test(R"(
    . . .
    . . .
    . . .
  )");
  // The order is up, down, right, left. With false, the diagonal neighbours are included as well.
  EXPECT_THAT(Positions(test.grid.GetNearestSlots(test.At(1, 1), true)),
              ElementsAre("(1;0)", "(1;2)", "(2;1)", "(0;1)"));
  EXPECT_THAT(Positions(test.grid.GetNearestSlots(test.At(0, 0), false)),
              ElementsAre("(1;0)", "(1;1)", "(0;1)"));
  test.At(1, 0).SetSlotState(SlotState::Disabled);
  EXPECT_THAT(Positions(test.grid.GetNearestSlots(test.At(0, 0), true)), ElementsAre("(0;1)"));
  // The list above leaves out the disabled slot, but asking for a single neighbour still returns
  // it.
  EXPECT_EQ(test.grid.GetNearestSlot(test.At(0, 0), Direction::Right, true), &test.At(1, 0));
}

TEST(BattleGridTest, ItemsFallOverHolesButNotPastOccupiedSlots) {
  TestGrid test("r . . . . g .");
  const auto end = [&](std::int32_t x) {
    // The limit of 100 is longer than the row, so only the slots themselves stop the search.
    Slot* const slot = test.grid.FindEmptySlot(test.At(x, 0), Direction::Right, 100);
    return slot ? slot->Position().X : -1;
  };
  EXPECT_EQ(end(0), 4);
  EXPECT_EQ(end(4), -1);  // slot 6 is free, but the item in slot 5 is in the way
  // An item can't rest in a hole. From slot 0 the last free place is now slot 3, and from slot 3
  // the way leads over the hole to the item in slot 5, so nothing is found.
  test.At(4, 0).SetSlotState(SlotState::Hole);
  EXPECT_EQ(end(0), 3);
  EXPECT_EQ(end(3), -1);
  // A disabled slot stops the fall, unlike a hole, so slot 3 is free but out of reach.
  test.At(2, 0).SetSlotState(SlotState::Disabled);
  EXPECT_EQ(end(0), 1);
}

TEST(BattleGridTest, AnItemOccupiesItsLayerInAllItsSlots) {
  TestGrid test(R"(
    . . .
    . r .
  )");
  const Ref<ItemBase> wide = New<MovableMob2X2>();
  // The item would cover four slots, and the red tile occupies one of them. Nothing is placed
  // then, not even in the three free slots.
  EXPECT_FALSE(test.grid.AddItem({0, 0}, *wide));
  EXPECT_THAT(wide->Slots(), IsEmpty());
  EXPECT_EQ(test.grid.GetSlot({0, 0})->GetTopItem(), nullptr);

  EXPECT_TRUE(test.grid.AddItem({2, 0}, *wide));  // the item is partly outside of the grid
  EXPECT_THAT(Positions(wide->Slots()), ElementsAre("(2;0)", "(2;1)"));
  // Ice lies in a layer of its own above the tile, while garbage needs a layer that is already
  // taken there.
  EXPECT_TRUE(test.grid.AddItem({1, 1}, *New<Ice>(3)));
  EXPECT_FALSE(test.grid.AddItem({1, 1}, *New<Garbage>()));
  EXPECT_EQ(test.Picture(), ". . MM2\n. r+I3 .");

  // One call clears the item from both of its slots.
  wide->RemoveItem();
  EXPECT_EQ(test.Picture(), ". . .\n. r+I3 .");
}

TEST(BattleGridTest, EveryHitIsReportedAndTheLastOneClearsTheSlot) {
  struct Listener {
    void OnRemoved(ItemRemovedEventArgs args) { slots.push_back(args.RemovedItem->Slots().size()); }
    std::vector<std::size_t> slots;
  } listener;
  TestGrid test("S;2 r");
  const auto handler = Handler<ItemRemovedEventArgs>::Of<&Listener::OnRemoved>(&listener);
  test.grid.ItemRemoved().Add(handler);
  // This reference keeps the shield alive after it has left the grid, so it can be hit once more
  // below.
  const Ref<ItemBase> shield = test.At(0, 0).GetTopItem();
  const Ref<CommandList> commands = CommandList::New();

  // Destroy returns true only for the hit that removes the item. The first hit leaves one layer,
  // the second removes the shield, and the third finds nothing to remove and isn't reported to the
  // listener.
  EXPECT_FALSE(shield->Destroy(true, commands.get()));
  EXPECT_EQ(test.Picture(), "S1 r");
  EXPECT_TRUE(shield->Destroy(true, nullptr));
  EXPECT_FALSE(shield->Destroy(true, nullptr));
  EXPECT_TRUE(test.At(1, 0).GetTopItem()->Destroy(false, nullptr));
  EXPECT_EQ(test.Picture(), ". .");
  EXPECT_THAT(listener.slots, ElementsAre(1, 1, 1));  // the item was still on the grid in each call
  // A list passed to Destroy takes the record in place of the gatherer. With null the record goes
  // to the gatherer, and the red tile, hit with false, leaves no record, so each list holds one.
  EXPECT_THAT(RecordTexts(*commands),
              ElementsAre("CommandDestroyItem Items:[Shield] Position:(0;0)"));
  EXPECT_THAT(RecordNames(test.gatherer.Commands()), ElementsAre("CommandDestroyItem"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
