/*
 * Checks the behaviours that change the grid, mainly by comparing text. A board is built from a
 * picture, a behaviour is applied to one of its slots, and the resulting commands become a story
 * in which braces hold what one command sets off. Some tests also compare the picture of the board
 * afterwards, or script the random numbers and check the bounds of the draws. The last test uses
 * the heroes of a battle instead, because its behaviour gives a status to a hero.
 */
#include "battle/combat/skills/grid_behaviours.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/sudden_death.h"
#include "tests/battle/combat/skills/fake_skills.h"
#include "tests/support/battle/bombs_board.h"
#include "tests/support/battle/recorded_log.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::Pair;

// Applies the behaviour to a slot, and returns what happened as text.
std::string Apply(BombsBoard& board, const Ref<ISkillBehaviour>& behaviour, std::int32_t x,
                  std::int32_t y) {
  const Ref<CommandList> commands = CommandList::New();
  // There is no caster and there are no heroes here, so the behaviour has to work from the grid
  // and the slot alone.
  const BattleContext context(nullptr, {}, {}, board.grid);
  behaviour->ApplySkill(BattleContextTarget(context, &board.At(x, y)), *commands);
  return Story(*commands);
}

TEST(GridBehavioursTest, EachAcceptsTheSlotsThatItCanChange) {
  BombsBoard board("r r . K NW S;2 r+C;1 ^");
  // Gives one character per slot, in the order of the board's text, with x for a slot that is
  // accepted.
  const auto valid = [&](const Ref<ISkillBehaviour>& behaviour) {
    std::string slots;
    for (Slot* const slot : board.grid.GetAllSlots())
      slots += behaviour->IsValidTarget(nullptr, slot) ? 'x' : '.';
    return slots;
  };
  EXPECT_EQ(valid(New<AddGridItem>(*New<Garbage>())), "xxxxxxxx");
  EXPECT_EQ(valid(New<ReshuffleGrid>()), "xxxxxxxx");
  // The seventh slot also holds a red tile, but C;1 lies on it, so these two behaviours refuse it
  // as a starting point.
  EXPECT_EQ(valid(New<ColorSpread>(1)), "xx......");
  EXPECT_EQ(valid(New<RemoveSameColorGridItems>(1)), "xx......");
  // Removal is looser than the colour behaviours: it accepts the empty slot and the covered tile,
  // and refuses just K and NW.
  for (const Ref<ISkillBehaviour>& behaviour : {Ref<ISkillBehaviour>(New<RemoveOneGridItem>()),
                                                Ref<ISkillBehaviour>(New<RemoveOneGridColumn>()),
                                                Ref<ISkillBehaviour>(New<RemoveOneGridRow>())})
    EXPECT_EQ(valid(behaviour), "xxx..xxx");

  // A hole cannot hold an item, so even AddGridItem refuses it now. EmptySkillBehaviour does not
  // look at the state of the slot.
  for (Slot* const slot : board.grid.GetAllSlots())
    slot->SetSlotState(SlotState::Hole);
  EXPECT_EQ(valid(New<AddGridItem>(*New<Garbage>())), "........");
  EXPECT_EQ(valid(New<EmptySkillBehaviour>()), "xxxxxxxx");
}

TEST(GridBehavioursTest, ANewItemReplacesTheOldOne) {
  BombsBoard board(R"(
    r  r+C;1  CA2  .
    r  .      .    .
  )");
  // One behaviour fills three slots in this test, and its item stands in all three at the end, so
  // the item given here serves as a pattern.
  const Ref<ISkillBehaviour> bomb = New<AddGridItem>(*New<ColorBomb>(ElementColor::Blue));
  EXPECT_EQ(Apply(board, bomb, 1, 0), "Remove CIR(1;0), Create CBB(1;0)");
  // Chains and ice lie on top of a slot's content, so they are created without a Remove. The bomb
  // placed at (1;1) afterwards goes under the chains, and the ice leaves the red tile in place.
  EXPECT_EQ(Apply(board, New<AddGridItem>(*New<Chains>(1)), 1, 1), "Create CH1(1;1)");
  EXPECT_EQ(Apply(board, bomb, 1, 1), "Create CBB(1;1)");
  EXPECT_EQ(Apply(board, New<AddGridItem>(*New<Ice>(2)), 0, 0), "Create I2(0;0)");
  // A wide item is removed as a whole.
  EXPECT_EQ(Apply(board, bomb, 3, 1), "Remove CA2(2;0), Create CBB(3;1)");
  // The bomb at (1;0) replaced the tile but kept C1. Of the four slots that CA2 covered, three are
  // now empty.
  EXPECT_EQ(board.Picture(), "r+I2 CBB+C1 . .\nr CBB+CH1 . CBB");
}

TEST(GridBehavioursTest, AColorSpreadsToOtherTiles) {
  BombsBoard board("r r b y g+CH;1");
  // Three tiles have another colour. The draws run from 0 to 3 and then from 1 to 3, with the
  // upper bound left out, as in a shuffle that swaps each place with itself or a later one. The
  // answer 2 brings the third tile, the green one at (4;0), to the front.
  board.random.Answer({2, 1});
  EXPECT_EQ(Apply(board, New<ColorSpread>(1), 0, 0), "Remove CIG(4;0), Create CIR(4;0)");
  EXPECT_THAT(board.random.Draws(), ElementsAre(Pair(0, 3), Pair(1, 3)));
  // Asking for more tiles than are left is allowed: the two remaining ones change and the
  // behaviour stops. The chains on the last tile outlast the change of the tile under them.
  Apply(board, New<ColorSpread>(9), 0, 0);
  EXPECT_EQ(board.Picture(), "r r r r r+CH1");
}

TEST(GridBehavioursTest, ALineIsClearedAndItsBombsGoOffLast) {
  constexpr std::string_view picture = R"(
    p  VB   b  b
    g  RB   K  K
    K  K    K  K
    K  r    K  K
    g  HB   K  y
  )";
  BombsBoard column(picture);
  // The first four entries stand for the slots (1;0), (1;1), (1;3) and (1;4), since K at (1;2)
  // gives no entry. A bomb gives None at its turn and goes off after the line is done. VB would
  // clear the same column again, so it is first turned into HB, which clears its row instead.
  EXPECT_EQ(Apply(column, New<RemoveOneGridColumn>(), 1, 3),
            "None, None, Destroy CIR(1;3), None, "
            "Rotate VB(1;0) {Remove VB(1;0), Create HB(1;0), "
            "Destroy HB(1;0) {Impulse, Destroy CIB(2;0), Destroy CIP(0;0), Destroy CIB(3;0)}}, "
            "Destroy HB(1;4) {Impulse, Destroy CIG(0;4), Destroy CIY(3;4)}, "
            "Destroy RB(1;1) {Impulse, Destroy CIG(0;1)}");
  BombsBoard row(picture);
  // In a row it is HB that is turned. The new VB reaches RB at (1;1), and that blast reaches VB at
  // (1;0), so the later bombs are nested in the first one. The last bomb has nothing left to
  // destroy in its column and gives just its impulse.
  EXPECT_EQ(Apply(row, New<RemoveOneGridRow>(), 0, 4),
            "Destroy CIG(0;4), None, Destroy CIY(3;4), Rotate HB(1;4) {Remove HB(1;4), "
            "Create VB(1;4), Destroy VB(1;4) {Impulse, Destroy CIR(1;3), "
            "Destroy RB(1;1) {Impulse, Destroy CIG(0;1), "
            "Destroy CIB(2;0), Destroy CIP(0;0), Destroy VB(1;0) {Impulse}}}}");
  BombsBoard one(picture);
  EXPECT_EQ(Apply(one, New<RemoveOneGridItem>(), 3, 0), "Destroy CIB(3;0)");
}

TEST(GridBehavioursTest, AWideItemIsHitOncePerSlotWithoutStoppingTheRemoval) {
  const RecordedLog log;
  BombsBoard board(R"(
    b  b    K
    K  CA2  .
    K  .    .
    K  HB   g
  )");
  const Ref<ISkillBehaviour> column = New<RemoveOneGridColumn>();
  // CA2 covers two slots of this row and takes a hit for both, each reported at its top left slot
  // (1;1).
  EXPECT_EQ(Apply(board, New<RemoveOneGridRow>(), 1, 1), "Destroy CA2(1;1), Destroy CA2(1;1)");
  // The hit at (1;1) comes first, and the other slot of CA2 in this column, (1;2), then gives
  // None. The second None is the bomb at (1;3), which still goes off at the end. HB already lies
  // across the column, so it is not turned.
  EXPECT_EQ(Apply(board, column, 1, 0),
            "Destroy CIB(1;0), Destroy CA2(1;1), None, None, "
            "Destroy HB(1;3) {Impulse, Destroy CIG(2;3)}");
}

TEST(GridBehavioursTest, ATrailFollowsTheNearestTilesOfItsColor) {
  constexpr std::string_view picture = R"(
    r  b  r  K  K
    b  r  b  K  r
    r  b  b  K  K
  )";
  BombsBoard board(picture);
  board.random.Answer({2, 0});
  // The nearest red tiles are at three corners around (1;1). They are numbered in the order (0;2)
  // (2;0) (0;0), so the random number 2 chooses (0;0).
  EXPECT_EQ(Apply(board, New<RemoveSameColorGridItems>(3), 1, 1),
            "Destroy CIR(1;1), Destroy CIR(0;0), Destroy CIR(2;0)");
  EXPECT_THAT(board.random.Draws(), ElementsAre(Pair(0, 3), Pair(0, 2)));
  BombsBoard all(picture);
  // Nine is more than the five red tiles, so the trail ends when no red tile is left. It also gets
  // past the K slots that cut off (4;1).
  Apply(all, New<RemoveSameColorGridItems>(9), 4, 1);
  EXPECT_EQ(all.Picture(), ". b . K K\nb . b K .\n. b b K K");
  BombsBoard one(picture);
  EXPECT_EQ(Apply(one, New<RemoveSameColorGridItems>(1), 1, 1), "Destroy CIR(1;1)");
  // The starting tile uses up the whole amount, so no random number may be drawn.
  EXPECT_TRUE(one.random.Draws().empty());
}

// A caster that is no hero and has no colour, but reports itself as the controller of sudden
// death.
struct FakeSuddenDeath final : ISkillCaster {
  std::optional<ElementColor> SkillColor() const override { return std::nullopt; }
  std::string ToString() const override { return "Sudden death"; }
  bool IsSuddenDeathController() const override { return true; }
};

TEST(GridBehavioursTest, OnlySuddenDeathStartsSuddenDeath) {
  TestBattle battle;
  FakeSuddenDeath suddenDeath;
  const Ref<ISkillBehaviour> behaviour = New<StartSuddenDeathBehaviour>(50.0, 10.0);
  const Ref<CommandList> commands = CommandList::New();
  // Three attempts are made: Ann is the wrong caster for Bob, the rat is a proper target, and the
  // owl has died before its turn. Just the rat may end up with a status.
  behaviour->ApplySkill(BattleContextTarget(battle.Context(&battle.ann), &battle.bob), *commands);
  behaviour->ApplySkill(BattleContextTarget(battle.Context(&suddenDeath), &battle.rat), *commands);
  battle.SetHealth(battle.owl, 0);
  behaviour->ApplySkill(BattleContextTarget(battle.Context(&suddenDeath), &battle.owl), *commands);
  EXPECT_TRUE(battle.bob.StatusesManager().GetAllStatuses().empty());
  EXPECT_TRUE(battle.owl.StatusesManager().GetAllStatuses().empty());
  ASSERT_EQ(battle.rat.StatusesManager().GetAllStatuses().size(), 1u);
  const IStatus& status = *battle.rat.StatusesManager().GetAllStatuses()[0];
  EXPECT_TRUE(status.Is<SuddenDeathStatus>() && status.IsGlobalStatus());
  EXPECT_EQ(status.Caster(), &suddenDeath);
}

}  // namespace
}  // namespace Brannick::Core::Battle
