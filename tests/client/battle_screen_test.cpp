// Battles on the real screen, against the server.
#include <gtest/gtest.h>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/battle_panel.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

using BattleScene::LookOf;
using Tables::LevelType;

struct BattleScreen : RunningGame {
  using RunningGame::RunningGame;

  BattleScene::VanticGameController& Controller() { return Panel->VanticGameController(); }
  bool IsQuiet() {
    return !Controller().VanticCommandsManager().IsPlayingCommands() && Driver.RunUntilIdle(5);
  }
  void Open(LevelType type, uint16_t levelNo) {
    Services()->BattleDataFactory()->GoToBattlePanel(type, levelNo, [&](PanelBehaviour* panel) {
      Panel = dynamic_cast<BattleScene::BattlePanel*>(panel);
    });
    ASSERT_TRUE(RunUntilShown(PanelType::Battle));
    ASSERT_TRUE(Panel);
    ASSERT_TRUE(Driver.Tap("Start"));
    ASSERT_TRUE(RunUntil([&] { return !Controller().IsInPreBattle(); }));
  }
  // Whether the screen shows what the rules hold.
  void Compare() {
    const auto& grid = Controller().VanticGrid().Grid();
    size_t items = 0;
    for (Battle::ISlot* const slot : grid.GetAllSlots()) {
      for (Battle::IItem* const item : slot->GetItems({&Battle::ItemsGenerator::kClass})) {
        if (item->Slots().front() != slot) continue;
        ++items;
        const auto* const view = Controller().VanticGrid().GetVanticItem(item);
        ASSERT_TRUE(view) << slot->ToString();
        EXPECT_EQ(view->Position(), slot->Position()) << slot->ToString();
        EXPECT_EQ(view->Picture().Look(), LookOf(*item)) << slot->ToString();
        const Platform::Vector2 place = Controller().VanticGrid().PlaceOf(slot->Position());
        EXPECT_NEAR(view->Transform().LocalPosition().X, place.X, 0.5) << slot->ToString();
        EXPECT_NEAR(view->Transform().LocalPosition().Y, place.Y, 0.5) << slot->ToString();
      }
    }
    EXPECT_EQ(Controller().VanticGrid().CachedItems().size(), items);
    const auto compareHero = [&](Battle::IBattleHero* hero) {
      const auto* const view = Controller().GetVanticBattleHero(hero);
      ASSERT_TRUE(view);
      EXPECT_EQ(view->Health(), hero->Health().CurrentValue()) << hero->ToString();
      EXPECT_EQ(view->IsDead(), hero->IsDied()) << hero->ToString();
      EXPECT_NEAR(view->Mana(), static_cast<double>(hero->Mana().CurrentValue()), 0.01)
          << hero->ToString();
    };
    for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
      compareHero(hero);
    for (auto* const hero : Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes())
      compareHero(hero);
  }

  BattleScene::BattlePanel* Panel = nullptr;
};

TEST(BattleScreenTest, ShowsWhatTheRulesHoldAfterEveryTap) {
  BattleScreen game;
  ASSERT_TRUE(game.Start());
  game.Open(LevelType::Campaign, 1);
  if (testing::Test::HasFatalFailure()) return;
  game.Driver.Advance(0.5);
  game.Driver.Picture("battle_at_rest.png");
  game.Compare();
  for (int tap = 0;
       tap < 25 && !game.Controller().VanticBattleGameConfig().GameController->IsGameEnded();
       ++tap) {
    game.Controller().OnGridSlotClick({tap * 5 % 7, tap * 3 % 6});
    if (tap == 1) {
      game.Driver.Advance(0.2);
      game.Driver.Picture("battle_move.png");
    }
    ASSERT_TRUE(game.Driver.RunUntil(
        [&] { return !game.Controller().VanticCommandsManager().IsPlayingCommands(); }, 20))
        << tap;
    game.Driver.Advance(0.7);
    game.Compare();
    if (testing::Test::HasFailure()) {
      ADD_FAILURE() << "after tap " << tap;
      break;
    }
  }
}

TEST(BattleScreenTest, AutoBattleWinsALevelAndThePlayerGoesOn) {
  BattleScreen game({.EnemyStrength = 0.3});
  ASSERT_TRUE(game.Start());
  game.Open(LevelType::Campaign, 1);
  if (testing::Test::HasFatalFailure()) return;
  ASSERT_TRUE(game.Driver.Tap("Auto"));
  ASSERT_TRUE(game.Driver.RunUntil([&] { return game.Driver.IsSeen("Outcome"); }, 300));
  EXPECT_EQ(game.Driver.TextOf("Outcome/Title"), "Victory!");
  game.Driver.Picture("battle_won.png");
  ASSERT_TRUE(game.Driver.Tap("Outcome/Next"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
}

}  // namespace
}  // namespace Brannick
