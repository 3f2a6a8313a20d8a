// The fighters and all that is shown around them, with the figures of the sample game.
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/scene/grid/vantic_grid.h"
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

// Sixteen kinds, on eight fighters at a time.
TEST_F(FightersTest, EachChangeOfHealthHasItsNumber) {
  Fight(1, 3);
  Driver.Advance(2);
  std::vector<Battle::IBattleHero*> fighters;
  for (auto* const enemy : Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes())
    fighters.push_back(enemy);
  for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
    fighters.push_back(hero);
  auto& gatherer = Controller().GameConfig().CommandsGatherer();
  for (size_t i = 0; i < EnumNames(Battle::ChangeHealthType()).size(); ++i) {
    const auto type = static_cast<Battle::ChangeHealthType>(i);
    const int64_t change =
        type == Battle::ChangeHealthType::Heal ? 120 : -87 * (1 + int64_t(i) % 4);
    Controller().VanticCommandsManager().PlayInternalCommand(
        gatherer.Create<Battle::CommandChangeHealth>(fighters[i % fighters.size()], type, change,
                                                     int64_t{400}, Battle::Invoker()));
    if ((i + 1) % fighters.size() != 0) continue;
    Driver.Advance(0.25);
    Driver.Picture(Base::Format("numbers_{0}.png", i / fighters.size()));
    size_t labels = 0;
    const std::string seen = Driver.Dump();
    for (size_t at = 0; (at = seen.find("AttackNumbersVisualizer", at)) != seen.npos; ++at)
      ++labels;
    EXPECT_EQ(labels, fighters.size());
    Driver.Advance(2);
  }
}

TEST_F(FightersTest, GoalsCountDownWithTheMovesLeft) {
  Fight(1, 3, [](auto& setup) {
    setup.Params->GameController = 1;
    setup.Params->GoalMovesToLoose = 6;
    setup.Params->GoalEnemiesToKill = 3;
    setup.Params->GoalItemsIds = {1, 4};
    setup.Params->GoalItemsCount = {12, 2};
  });
  Driver.Advance(2);
  EXPECT_EQ(Driver.TextOf("Hud/Moves"), "Moves 6");
  const std::string before = Driver.TextOf("Hud/Goals");
  int moves = 0;
  while (moves < 5 && Driver.TextOf("Hud/Goals") == before) {
    const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
    const auto group = groups.begin() + moves++ % std::ssize(groups);
    Controller().OnGridSlotClick(group->front()->Position());
    ASSERT_TRUE(Wait());
  }
  Driver.Picture("goals.png");
  EXPECT_EQ(Driver.TextOf("Hud/Moves"), Base::Format("Moves {0}", 6 - moves));
  EXPECT_NE(Driver.TextOf("Hud/Goals"), before);
}

TEST_F(FightersTest, AFingerThatRestsTellsAboutAFighter) {
  Fight(10, 3);
  Driver.Advance(2);
  Controller().OnClickAutoBattle();
  Driver.Advance(12);
  Controller().OnClickAutoBattle();
  ASSERT_TRUE(Wait());
  for (const std::string fighter : {"VanticEnemyHero", "VanticBattlePlayerHero"}) {
    ASSERT_TRUE(Driver.Press(fighter + "/Touch"));
    Driver.Advance(0.6);
    Driver.Picture("tooltip_" + fighter + ".png");
    EXPECT_THAT(Driver.TextOf("Tooltip/Card"), testing::HasSubstr("FIGHTER"));
    EXPECT_GT(Driver.Find("Tooltip/Card/Skill")->Transform().AsRectangle()->Width(), 400);
    Driver.Release();
    Driver.Step(2);
    EXPECT_FALSE(Driver.IsSeen("Tooltip/Card"));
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
