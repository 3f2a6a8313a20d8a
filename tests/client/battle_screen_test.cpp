// A battle from the main screen and back, by hand and against the server.
#include <gtest/gtest.h>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"

#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

// News may welcome the player first.
void CloseWelcome(RunningGame& game) {
  const auto& panels = *game.Services()->PanelsManager();
  for (int i = 0; i < 20; ++i) {
    game.Driver.Advance(0.3);
    const auto top = panels.GetTopMostPanel();
    if (top && top->Type() != PanelType::MainScreen) {
      top->PanelBehaviour()->Close();
    }
  }
}

TEST(BattleScreenTest, APlayerWinsALevelAndGoesOn) {
  RunningGame game({.EnemyStrength = 0.3});
  ASSERT_TRUE(game.Start());
  CloseWelcome(game);
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Foot/Fight"); }));
  game.Driver.Advance(1);
  game.Driver.Picture("battle_before.png");
  // He looks at one of his heroes and comes back to the same team.
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("BattlePanel/Heroes/Hint[1]")); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::HeroInstanceDetails));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.PressBack();
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  game.Driver.Advance(1);
  game.Driver.Picture("battle_before_again.png");
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Driver.IsSeen("Foot/Fight"); }));
  // Items that he sees for the first time are explained to him.
  ASSERT_TRUE(game.RunUntilShown(PanelType::NewBattleItemPopup));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("new_battle_item.png");
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return bool(game.Driver.Tap("BattlePanel/Auto"));
  }));
  game.Driver.Advance(4);
  game.Driver.Picture("battle_auto.png");
  ASSERT_TRUE(
      game.Driver.RunUntil([&] { return game.Driver.IsSeen("BattleVictoryPanel/Next"); }, 600));
  EXPECT_EQ(game.Driver.TextOf("Victory"), "Victory!");
  game.Driver.Advance(3);
  game.Driver.Picture("victory_won.png");
  ASSERT_TRUE(game.Driver.Tap("BattleVictoryPanel/Next"));
  EXPECT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

}  // namespace
}  // namespace Brannick
