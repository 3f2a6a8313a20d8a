// Tests the tooltip of battle items without the battles and popups that use it.
#include <gmock/gmock.h>

#include "data/tables/static/items.h"
#include "model/items/item_template.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/tooltips/battle_consumable_tooltip.h"

namespace Brannick::Ui {
namespace {

struct BattleItemsTest : ScreenTest {};

TEST_F(BattleItemsTest, TheTooltipIsBesideTheTargetsOfTheItem) {
  using Position = BattleConsumableTooltip::Position;
  ReceiveSample<Tables::StaticItems>();
  Platform::GameObject& canvas = Platform::Canvas::Create();
  canvas.Get<Platform::Canvas>()->SetSortingLayerName("Tutorial");  // above the main screen
  Platform::RectTransform& grid =
      *Platform::GameObject::Create("Grid", &canvas).Transform().AsRectangle();
  grid.SetSize({500, 400});
  auto& tooltip = *Platform::Template::Load("Parts/BattleConsumableTooltip")
                       ->Instantiate(&canvas)
                       .Get<BattleConsumableTooltip>();
  tooltip.Init(grid);
  const BattleItem item{DataRoot.ItemsTemplates().Find(1), "Bomb", "Hits all.", 2, 3};
  // Leaves the tooltip shown at the position, so the texts checked after a call belong to the
  // place just tried. The bounds are those of the card in the grid's own coordinates.
  const auto placed = [&](Position position) {
    tooltip.Show(item, {.Position = position});
    Driver.Step(3);
    return Driver.Find("Card")->Transform().AsRectangle()->BoundsIn(grid);
  };
  // The grid is 400 high with its middle at 0, so its edges lie at -200 and 200. For allies the
  // card's lower edge is 25 inside the bottom (-175), for enemies its upper edge is 25 inside the
  // top (175), and for the whole grid the card stands 25 above it (225).
  EXPECT_FLOAT_EQ(placed(Position::TargetAllies).Y, -200 + 25);
  EXPECT_FLOAT_EQ(placed(Position::TargetEnemies).Top(), 200 - 25);
  EXPECT_THAT(Driver.TextOf("Card"), testing::HasSubstr("Choose a target"));
  EXPECT_FLOAT_EQ(placed(Position::TargetGrid).Y, 200 + 25);
  EXPECT_THAT(Driver.TextOf("Card"), testing::HasSubstr("2/3"));
  Driver.Picture("battle_item_tooltip.png");
  tooltip.Hide();
  EXPECT_FALSE(Driver.IsSeen("Card"));
}

}  // namespace
}  // namespace Brannick::Ui
