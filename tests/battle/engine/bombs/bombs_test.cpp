/*
 * Checks the bombs themselves: the slots that each kind affects and their order, the items it hits
 * there, its texts and its properties. A bomb is usually placed on a small board, taken off again
 * and then asked for its slots, so these tests rely on a bomb still knowing its position after its
 * removal. For the small cross bomb, prepared random numbers make the choice of the projectile's
 * target repeatable.
 */
#include "battle/engine/bombs/bombs.h"

#include <gmock/gmock.h>

#include "tests/support/battle/bombs_board.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::Pair;
using enum ElementColor;

// Returns a picture of an empty board. An x marks each slot that a bomb at this position affects.
std::string Blast(BombBase& bomb, std::int32_t x, std::int32_t y) {
  TestGrid test(R"(
    . . . . . .
    . . . . . .
    . . . . . .
    . . . . . .
    . . . . . .
  )");
  test.grid.AddItem({x, y}, bomb);
  // The picture is taken after the removal, so each slot of it is a single dot.
  bomb.RemoveItem();
  std::string picture = test.Picture();
  for (const Slot* const slot : bomb.GetAffectedSlots()) {
    const Point2Int at = slot->Position();
    // Each of the six slots in a row takes two characters, the dot and a space or line break, so a
    // row takes 12. Slot (3;2) is at 12 * 2 + 2 * 3 = 30. A board of another width needs another
    // factor.
    picture[static_cast<std::size_t>(12 * at.Y + 2 * at.X)] = 'x';
  }
  return picture;
}

TEST(BombsTest, EachKindHasItsPattern) {
  // The line and cross bombs leave out their own slot, while the radial, giant and color bombs
  // include it. At a border the pattern is cut off. The small cross bomb created with `false`
  // marks just its neighbours, without the extra slot that the projectile tests below expect.
  struct {
    Ref<BombBase> bomb;
    Point2Int at;
    std::string_view blast;
  } const cases[] = {
      {New<HorizontalBomb>(),
       {1, 2},
       ". . . . . .\n. . . . . .\nx . x x x x\n. . . . . .\n. . . . . ."},
      {New<VerticalBomb>(),
       {1, 2},
       ". x . . . .\n. x . . . .\n. . . . . .\n. x . . . .\n. x . . . ."},
      {New<CrossBomb>(), {1, 2}, ". x . . . .\n. x . . . .\nx . x x x x\n. x . . . .\n. x . . . ."},
      {New<BigCrossBomb>(),
       {3, 0},
       "x x x . x x\nx x x x x x\n. . x x x .\n. . x x x .\n. . x x x ."},
      {New<RadialBomb>(),
       {2, 2},
       ". . . . . .\n. x x x . .\n. x x x . .\n. x x x . .\n. . . . . ."},
      {New<RadialBomb>(),
       {0, 0},
       "x x . . . .\nx x . . . .\n. . . . . .\n. . . . . .\n. . . . . ."},
      {New<GiantBomb>(), {5, 4}, ". . . . . .\n. . . . . .\n. . . x x x\n. . . x x x\n. . . x x x"},
      {New<SmallCrossBomb>(false),
       {0, 1},
       "x . . . . .\n. x . . . .\nx . . . . .\n. . . . . .\n. . . . . ."},
      {New<ColorBomb>(Red),
       {0, 1},
       "x x x x x x\nx x x x x x\nx x x x x x\nx x x x x x\nx x x x x x"},
  };
  for (const auto& [bomb, at, blast] : cases)
    EXPECT_EQ(Blast(*bomb, at.X, at.Y), blast) << bomb->ToString();
}

TEST(BombsTest, TheFarthestSlotsComeFirst) {
  TestGrid test(". . . . VB .\n. . . . . .\n. . . . . .");
  const auto columnsOf = [&](const Ref<BombBase>& bomb) {
    // The bomb stands in column 2, so column 5 is three slots away, columns 0 and 4 are two, and
    // columns 1 and 3 are one.
    test.grid.AddItem({2, 0}, *bomb);
    bomb->RemoveItem();
    std::vector<std::int32_t> columns;
    for (const Slot* const slot : bomb->GetAffectedSlots())
      columns.push_back(slot->Position().X);
    return columns;
  };
  // Slots at the same distance may come in either order, which is why most positions accept two
  // columns.
  EXPECT_THAT(columnsOf(New<HorizontalBomb>()),
              ElementsAre(5, testing::AnyOf(0, 4), testing::AnyOf(0, 4), testing::AnyOf(1, 3),
                          testing::AnyOf(1, 3)));
  // A cross bomb hits its row from left to right, and then its column.
  EXPECT_THAT(columnsOf(New<CrossBomb>()), ElementsAre(0, 1, 3, 4, 5, 2, 2));
}

TEST(BombsTest, EachKindHasItsTextAndProperties) {
  using enum ImpulseType;
  // `state` is the short text used in pictures and stories, and it doesn't always show the color:
  // CCBY ends with the letter of its color, but CRB and HB don't.
  struct {
    Ref<BombBase> bomb;
    std::string_view state;
    std::int32_t priority;
    ImpulseType impulse;
    std::string_view text;
  } const cases[] = {
      {New<HorizontalBomb>(Blue), "HB", 1, DiodeBombImpulse, "HorizontalBomb"},
      {New<VerticalBomb>(Blue), "VB", 1, DiodeBombImpulse, "VerticalBomb"},
      {New<RadialBomb>(), "RB", 2, ExplosionImpulse, "RadialBomb"},
      {New<ColorBomb>(Blue), "CBB", 3, ExplosionImpulse, "ColorBomb Color:Blue"},
      {New<SmallCrossBomb>(), "SCB", 1, None, "SmallCrossBomb"},
      {New<CrossBombWithoutCombination>(), "CBW", -1, DiodeBombImpulse,
       "CrossBombWithoutCombination"},
      {New<CrossBomb>(), "CB", -1, DiodeBombImpulse, "CrossBomb"},
      {New<BigCrossBomb>(), "BCB", -1, BigCrossBombImpulse, "BigCrossBomb"},
      {New<GiantBomb>(), "GB", 2, GiantBombImpulse, "GiantBomb"},
      {New<ColorCrossBomb>(Yellow), "CCBY", 3, ExplosionImpulse, "ColorCrossBomb Color:Yellow"},
      {New<ColorRadialBomb>(Yellow), "CRB", 3, ExplosionImpulse, "ColorRadialBomb Color:Yellow"},
      {New<GiantColorBomb>(), "GCB", -1, ExplosionImpulse, "GiantColorBomb"},
  };
  for (const auto& [bomb, state, priority, impulse, text] : cases) {
    EXPECT_EQ(bomb->ToString(), text);
    EXPECT_EQ(bomb->GetItemStateAsString(), state) << text;
    EXPECT_EQ(bomb->GetPriorityWhenMerge(), priority) << text;
    EXPECT_EQ(bomb->GetImpulseType(), impulse) << text;
    EXPECT_TRUE(bomb->Is<IMovable>() && bomb->Is<IBombReaction>()) << text;
    // A bomb that is created again from its parameters is equal.
    const Ref<ItemBase> again = bomb->Class().Create(bomb->GetConstructorData());
    // Equality holds only if the constructor data contains each argument that the comparison looks
    // at, such as the color.
    EXPECT_TRUE(ItemEqualityComparer::Equals(again.get(), bomb.get())) << text;
  }
  const Ref<DiodeBomb> turned = New<HorizontalBomb>(Green)->GetRotatedBomb();
  // The turned bomb is a new item that isn't in any slot yet, so the caller has to place it.
  EXPECT_TRUE(turned->Is<VerticalBomb>() && turned->Slots().empty());
  EXPECT_EQ(turned->Color(), Green);
}

TEST(BombsTest, OnlyTopItemsAreHit) {
  constexpr std::string_view picture = R"(
    b  b+C;1  IS;Blue  K
    r  .      RB       IS;Red
  )";
  TestGrid test(picture);
  const auto hit = [&](const BombBase& bomb) {
    std::vector<std::string> items;
    for (const Ref<ItemBase>& item : bomb.GetItemsToDestroy(test.grid.GetAllSlots()))
      items.push_back(item->GetItemStateAsString());
    return items;
  };
  // The blue tile under the chains isn't hit, because the chains lie on top of it and have no
  // color.
  EXPECT_THAT(hit(*New<ColorBomb>(Blue)), ElementsAre("CIB", "SYB"));
  // Without a color to match, the chains are hit in place of their tile. Only the key is spared.
  EXPECT_THAT(hit(*New<GiantColorBomb>()), ElementsAre("CIB", "C1", "SYB", "CIR", "RB", "SYR"));
}

TEST(BombsTest, TheProjectileOfASmallCrossBombChoosesItsTarget) {
  // The projectile can only hit these slots: (0;0) (2;0) (3;0) (3;1) (0;2) (2;2) (3;2).
  constexpr std::string_view picture = R"(
    b  b    r  K
    y  SCB  g  r+C;1
    y  p    p  VB
  )";
  const auto target = [&](std::initializer_list<double> answers, const Ref<ItemBase>& goalItem,
                          std::size_t draws) {
    BombsBoard board(picture);
    // The goal needs an item even when the case has none. The key then merely fills the place,
    // since the goal isn't given to the battle.
    Goal goal(ItemList{goalItem ? goalItem : Ref<ItemBase>(New<Key>())}, 1);
    if (goalItem) board.battle.goals = Goals({&goal});
    board.random.Answer(answers);
    SmallCrossBomb& bomb = board.Top<SmallCrossBomb>(1, 1);
    // Keeps the bomb alive, since its removal from the board may drop the last other reference.
    const Ref<ItemBase> held(&bomb);
    bomb.RemoveItem();
    const SlotsList slots = bomb.GetAffectedSlots();
    // These are the four neighbours, followed by the target of the projectile in the last place.
    EXPECT_EQ(slots.size(), 5u);
    EXPECT_EQ(board.random.Draws().size(), draws);
    return slots.back()->Position().ToString();
  };
  // The projectile flies to a goal of the battle if the board has one, such as this key. Otherwise
  // it flies to a bomb if the last random number is below 25. With `{}`, all random numbers are as
  // small as possible.
  EXPECT_EQ(target({}, New<Key>(), 6), "(3;0)");
  // The board has no poison, so this goal can't be reached and the choice goes on as if there were
  // no goal.
  EXPECT_EQ(target({}, New<Poison>(), 7), "(3;2)");
  EXPECT_EQ(target({}, nullptr, 7), "(3;2)");
  // The last numbers of this case and the next, 25 and 24, lie on either side of the limit. With
  // 25 the VB at (3;2) is ignored.
  EXPECT_EQ(target({0, 1, 2, 3, 4, 5, 25}, nullptr, 7), "(0;0)");
  EXPECT_EQ(target({6, 1, 2, 3, 4, 5, 24}, nullptr, 7), "(3;2)");
  // Like 25 above, 99 rules out the bomb, so the different first number alone moves the target
  // from (0;0) to (2;0).
  EXPECT_EQ(target({3, 1, 2, 3, 4, 5, 99}, nullptr, 7), "(2;0)");
}

TEST(BombsTest, TheProjectileSparesTilesThatWouldMakeABomb) {
  BombsBoard board(R"(
    r r   r r r
    g SCB b y r
  )",
                   {.combinations = false});
  // The first five numbers shuffle the slots that the projectile can hit: (0;0) (2;0) (3;0) (4;0)
  // (3;1) (4;1). The last number, 99, means that it doesn't look for a bomb.
  board.random.Answer({0, 1, 2, 3, 4, 99});
  SmallCrossBomb& bomb = board.Top<SmallCrossBomb>(1, 1);
  const Ref<ItemBase> held(&bomb);
  bomb.RemoveItem();
  // Five of the six possible slots belong to the group of six red tiles, which is large enough for
  // a bomb. Only the yellow tile at (3;1) is left, although the shuffled list also offers the red
  // ones.
  EXPECT_EQ(bomb.GetAffectedSlots().back()->Position(), (Point2Int{3, 1}));
}

}  // namespace
}  // namespace Brannick::Core::Battle
