// The fighters and all that is shown around them, with the figures of the sample game.
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/records/outcome_config.h"
#include "data/root/local_data_manager.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/battle_scene/battle_screen.h"

namespace Brannick::BattleScene {
namespace {

struct FightersTest : BattleScreen {
  FightersTest() { LoadBundles(); }
};

TEST_F(FightersTest, PauseStopsTheBattleUntilThePlayerGoesOn) {
  Fight(1, 3);
  Driver.Advance(2);
  Driver.Picture("fighters.png");
  Controller().OnClickSettings();
  Driver.Advance(1);
  Driver.Picture("pause.png");
  EXPECT_TRUE(Driver.Tap("Resume"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::BattlePause));
}

TEST_F(FightersTest, AnItemIsUsedOnWhomThePlayerPicks) {
  Services.LocalData()->ShowBattleConsumableItems().Set(true);
  FightWith({});
  Driver.Advance(2);
  const auto left = [this] {
    uint32_t count = 0;
    for (auto* const info : Controller().GameConfig().BattleConsumablesInfo().Items())
      count += info->Count();
    return count;
  };
  const uint32_t before = left();
  Driver.Picture("items.png");
  ASSERT_TRUE(Driver.Tap("Item 1"));
  Driver.Advance(0.5);
  Driver.Picture("items_choosing.png");
  ASSERT_TRUE(Driver.Tap("VanticBattleConsumableMarker[0]"));
  Driver.Advance(1);
  EXPECT_EQ(left(), before - 1);
}

TEST_F(FightersTest, NobodyHidesThoseBehindHim) {
  Fight(1, 3, [](auto& setup) {
    for (auto& enemy : setup.Defenders)
      enemy->PosY = enemy->PosX == 2 ? 0 : 1;
  });
  Driver.Advance(2);
  Driver.Picture("fighters_rows.png");
  const auto& enemies = Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes();
  const auto top = [this](auto* enemy) {
    const auto& view = *Controller().GetVanticBattleHero(enemy);
    return view.Transform().LocalPosition().Y + view.Transform().AsRectangle()->Height();
  };
  const auto bottom = [this](auto* enemy) {
    return Controller().GetVanticBattleHero(enemy)->Transform().LocalPosition().Y;
  };
  for (auto* const front : enemies) {
    for (auto* const behind : enemies) {
      if (front->HitPriority() >= behind->HitPriority()) continue;
      EXPECT_LE(top(front), bottom(behind) + 1);
    }
  }
}

TEST_F(FightersTest, Outcomes) {
  Fight(1, 3);
  Setup::BattleOutcomePanelConfig config;
  config.BattlePanel = Controller().BattlePanel();
  config.RewardedItems = {{.HeroTemplateId = 103, .Amount = 1},
                          {.ItemTemplateId = 1, .Amount = 450},
                          {.ItemTemplateId = 2, .Amount = 120}};
  config.RewardItems = config.RewardedItems;
  config.ShowReviveButton = true;
  config.ReviveCost = 50;
  Open({PanelType::BattleDefeat, config});
  Driver.Advance(2);
  Driver.Picture("defeat.png");
  Open({PanelType::BattleVictory, config});
  Driver.Advance(2);
  Driver.Picture("victory.png");
  Open({PanelType::BestScoreEventVictory, config});
  Driver.Advance(2);
  Driver.Picture("victory_score.png");
}

}  // namespace
}  // namespace Brannick::BattleScene
