#include <gmock/gmock.h>

#include "battle/engine/core/item_commands.h"
#include "tests/support/battle/bombs_board.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

// Refreshes the icons, and returns a text such as "6 vertical new" for each group of tiles: the
// number of tiles, the name of their icon, and "new" if the icon has to be redrawn.
std::vector<std::string> Refresh(BombsBoard& board) {
  const Ref<CommandList> commands = CommandList::New();
  board.battle.config.RebuildBombIconsCache(board.grid.GetItems<ColorItem>(), *commands,
                                            board.gatherer);
  static constexpr std::string_view names[] = {"none",   "horizontal", "vertical", "line",
                                               "radial", "color",      "cross",    "small cross"};
  std::vector<std::string> groups;
  for (const auto& group : (*commands)[0].As<CommandRefreshColorItemIcons>()->Groups) {
    groups.push_back(std::to_string(group.ColorItems.size()) + " " +
                     std::string(names[static_cast<std::size_t>(group.BombIconType)]) +
                     (group.NeedRefresh ? " new" : ""));
  }
  return groups;
}

void Put(BombsBoard& board, std::int32_t x, std::int32_t y, ElementColor color) {
  const Ref<ItemBase> old = board.At(x, y).GetItem<ColorItem>();
  if (old) old->RemoveItem();
  board.grid.AddItem({x, y}, *New<ColorItem>(color));
}

TEST(BombsIconsTest, WithCombinationsEachTileShowsTheBombOfItsGroup) {
  BombsBoard board(R"(
    r r r
    r r b
  )");
  EXPECT_THAT(Refresh(board), ElementsAre("1 line new", "1 line new", "1 line new", "1 line new",
                                          "1 line new", "1 none new"));
  EXPECT_EQ(board.random.Draws().size(), 1u);  // one random number for the group, not for each tile

  // An icon stays until the next refresh, even if its tile has been destroyed.
  ColorItem& tile = board.Top<ColorItem>(0, 0);
  const Ref<ItemBase> held(&tile);
  tile.Destroy(false, nullptr);
  EXPECT_EQ(board.battle.config.GetIcon(tile), BombIconType::DiodeBomb);
  EXPECT_THAT(Refresh(board), testing::Each("1 none new"));
  EXPECT_EQ(board.battle.config.GetIcon(tile), BombIconType::NoBomb);
}

TEST(BombsIconsTest, PinnedTilesDontCountForTheBomb) {
  BombsBoard board(R"(
    r r r
    r r b
  )");
  board.grid.AddItem({0, 0}, *New<Chains>(1));
  EXPECT_THAT(Refresh(board), testing::Each("1 none new"));
  board.battle.controller.ApplyPlayerMove({1, 1});
  EXPECT_FALSE(board.At(1, 1).GetItem<BombBase>()) << "the tile's icon has announced no bomb";

  BombsBoard other("r r r r\nb g b g", {.combinations = false});
  other.grid.AddItem({0, 0}, *New<Chains>(1));
  EXPECT_THAT(Refresh(other), ElementsAre("8 none new"));
  other.battle.controller.ApplyPlayerMove({1, 0});
  EXPECT_FALSE(other.At(1, 0).GetItem<BombBase>());
}

TEST(BombsIconsTest, AGroupKeepsItsBombUntilItChanges) {
  BombsBoard board(R"(
    r r r r
    r r b g
    b b b b
  )",
                   {.combinations = false});
  board.random.Answer({1, 0});
  // The scene may ask for an icon before the first refresh.
  EXPECT_EQ(board.battle.config.GetIcon(board.Top<ColorItem>(0, 0)), BombIconType::VerticalBomb);
  EXPECT_EQ(board.random.Draws().size(), 2u);
  EXPECT_THAT(Refresh(board), ElementsAre("6 vertical", "5 horizontal", "1 none new"));
  EXPECT_EQ(board.random.Draws().size(), 2u);

  // The red group loses a tile, so it gets a new icon. If the old and the new icon are both line
  // bombs, the direction always changes, whatever random number is drawn.
  Put(board, 3, 0, ElementColor::Yellow);
  board.random.Answer({1});
  EXPECT_THAT(Refresh(board), ElementsAre("5 horizontal new", "5 horizontal", "2 none new"));
  EXPECT_EQ(board.random.Draws().size(), 3u);
  // A match creates the bomb that its tiles showed, whatever the size of the match.
  EXPECT_TRUE(board.battle.config.GetBomb(board.Top<ColorItem>(1, 1), 1)->Is<HorizontalBomb>());

  // These changes make the red group too small for a bomb, and the blue one larger.
  Put(board, 2, 0, ElementColor::Blue);
  Put(board, 1, 0, ElementColor::Yellow);
  EXPECT_THAT(Refresh(board), ElementsAre("6 vertical new", "6 none new"));
  EXPECT_FALSE(board.battle.config.GetBomb(board.Top<ColorItem>(0, 0), 9));
}

TEST(BombsIconsTest, GroupsThatMeetBecomeOne) {
  BombsBoard board(R"(
    r r g r r
    r r g r r
  )",
                   {.combinations = false});
  EXPECT_THAT(Refresh(board), ElementsAre("4 small cross new", "4 small cross new", "2 none new"));
  Put(board, 2, 0, ElementColor::Red);
  EXPECT_THAT(Refresh(board), ElementsAre("9 cross new", "1 none new"));
  EXPECT_THAT(Refresh(board), ElementsAre("9 cross", "1 none new"));
  Put(board, 2, 1, ElementColor::Red);
  EXPECT_THAT(Refresh(board), ElementsAre("10 color new", "0 none new"));
}

TEST(BombsIconsTest, ALineBombTurnsWhenItsTilesMove) {
  BombsBoard board("r r r r r\nK K K K .", {.combinations = false});
  EXPECT_THAT(Refresh(board), ElementsAre("5 horizontal new", "0 none new"));
  const Ref<ColorItem> last(&board.Top<ColorItem>(0, 0));
  last->RemoveItem();
  board.grid.AddItem({4, 1}, *last);
  EXPECT_THAT(Refresh(board), ElementsAre("5 vertical new", "0 none new"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
