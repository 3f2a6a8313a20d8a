// Arena, tower and portal, with the pictures of the sample game.
#include <gtest/gtest.h>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "model/texts/language_manager.h"
#include "tests/support/application/running_game.h"

namespace Brannick::Ui {
namespace {

TEST(ModesTest, Look) {
  RunningGame game({.IsFarOn = true});
  game.ServerAhead =
      36 * 3600 - std::time(nullptr) % (24 * 3600);  // at noon the others have fought
  ASSERT_TRUE(game.Start());
  IPanelsManager& panels = *game.Services()->PanelsManager();
  const auto look = [&](const std::string& name) {
    game.RunUntil([] { return false; }, 1.5);
    game.Driver.Picture("mode_" + name + ".png");
  };
  const auto takeRewards = [&] {
    while (game.RunUntil([&] { return panels.IsVisible(PanelType::RewardsPopup); }, 3)) {
      look("keys");
      game.Driver.Tap("Collect");  // while one closes, the next one may come already
    }
  };
  panels.Open(PanelType::ArenaRanking);
  look("arena");
  EXPECT_TRUE(game.Driver.Tap("ArenaRankingGridCollectionSlot[1]/Info"));
  look("opponent");
  panels.Open(PanelType::EditDefenseTeamPanel);
  look("defence");
  panels.Open(PanelType::TowerPanel);
  takeRewards();
  look("tower");
  panels.Open(PanelType::Portal);
  look("portal");
  panels.Open(PanelType::BuyPortalSmashEnergyPopup);
  look("tickets");
  panels.Open(MainScreenTabToOpenSetupConfig{MainScreenType::Explore});
  // Popups greet the player there.
  const auto isGreeted = [&] { return !panels.GetTopMostPanel()->Config().IsFullScreen; };
  while (game.RunUntil(isGreeted, 3)) {
    game.Driver.PressBack();
    game.RunUntil([] { return false; }, 0.5);
  }
  look("explore");
}

}  // namespace
}  // namespace Brannick::Ui
