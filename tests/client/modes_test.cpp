// Arena, tower and portal, with the pictures of the sample game.
#include <gtest/gtest.h>

#include "app/contract/application_controller.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "model/texts/language_manager.h"
#include "tests/support/application/running_game.h"

namespace Brannick::Ui {
namespace {

// Walks through the screens in one session and takes a picture of each. Little is asserted, since
// the pictures themselves are the result.
TEST(ModesTest, Look) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  IPanelsManager& panels = *game.Services()->PanelsManager();
  const auto look = [&](const std::string& name) {
    // The condition is never true, so the game simply runs until the time limit. This lets the
    // screen finish opening before the picture is taken.
    game.RunUntil([] { return false; }, 1.5);
    game.Driver.Picture("mode_" + name + ".png");
  };
  const auto takeRewards = [&] {
    // The number of reward popups isn't fixed. The loop ends when none is visible for the whole
    // limit of 3.
    while (game.RunUntil([&] { return panels.IsVisible(PanelType::RewardsPopup); }, 3)) {
      look("keys");
      game.Driver.Tap("Collect");  // may fail while one popup closes and the next one opens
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
  // Closes the popups that greet the player.
  const auto isGreeted = [&] { return !panels.GetTopMostPanel()->Config().IsFullScreen; };
  // A top panel that isn't full screen counts as a popup. The greetings may come one after
  // another, so the loop ends only when none turns up within the limit.
  while (game.RunUntil(isGreeted, 3)) {
    game.Driver.PressBack();
    // Gives the closing popup time to go, so that the next check doesn't find it again.
    game.RunUntil([] { return false; }, 0.5);
  }
  look("explore");
}

// Tries each way into an arena battle, leaves the battle with the back button, and finally checks
// that the list keeps its scroll position.
TEST(ModesTest, ThreeButtonsLeadToAFightInTheArena) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  IPanelsManager& panels = *game.Services()->PanelsManager();
  const auto wait = [&] { static_cast<void>(game.RunUntil([] { return false; }, 0.7)); };
  const std::string row = "ArenaPanel/ArenaRankingGridCollectionSlot[1]/";
  // Each entry lists the buttons of one way in the order of the taps: directly from the row,
  // through the details of the opponent, or with the button of the panel.
  for (const std::vector<std::string>& way :
       std::vector<std::vector<std::string>>{{row + "Fight"},
                                             {row + "Info", "PvpPlayerDetailsPopup/Fight"},
                                             {"ArenaPanel/Challenge"}}) {
    panels.Open(PanelType::ArenaRanking);
    // The row is awaited even for the way that doesn't use it, because it shows that the list has
    // been filled.
    ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen(row + "Fight"); }));
    for (const std::string& button : way) {
      wait();
      // The tap is repeated until it succeeds, for example while a popup is still opening.
      // RunUntil stops at the first success, so the button isn't pressed twice.
      EXPECT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap(button)); })) << button;
    }
    ASSERT_TRUE(game.RunUntilShown(PanelType::Battle)) << way.back();
    wait();
    game.Driver.PressBack();
    // The old battle must be gone before the next round. Otherwise RunUntilShown would find it and
    // pass without a new fight.
    ASSERT_TRUE(game.RunUntil([&] { return !panels.IsVisible(PanelType::Battle); }));
  }
  // The visible rows show how far the list is scrolled. This must be the same after the battle
  // screen.
  const auto rows = [&] { return game.Driver.TextOf("ArenaPanel/List/Grid"); };
  wait();
  EXPECT_TRUE(game.Driver.Drag("ArenaPanel/List", {0, 300}));
  // The list may still be moving after the drag, and the rows read now must be those of its
  // resting position.
  EXPECT_TRUE(game.Driver.RunUntilIdle());
  const std::string before = rows();
  EXPECT_TRUE(game.Driver.Tap("ArenaPanel/Challenge"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  wait();
  game.Driver.PressBack();
  EXPECT_TRUE(game.RunUntil([&] { return rows() == before; }));
}

TEST(ModesTest, TheDefenceTeamIsSavedWhenThePlayerLeaves) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  // A failed ASSERT inside this lambda only leaves the lambda. The test itself goes on, but is
  // still marked as failed.
  const auto open = [&](PanelType screen, const std::string& part) {
    game.Services()->PanelsManager()->Open(screen);
    ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen(part); }));
    static_cast<void>(game.RunUntil([] { return false; }, 0.5));
  };
  const auto power = [&] { return game.Driver.TextOf("EditDefenseTeamPanel/Power/Number"); };
  open(PanelType::ArenaRanking, "Own/Might");
  EXPECT_TRUE(game.Driver.IsSeen("ArenaPanel/Defence/Badge/Mark"));
  const std::string own = game.Driver.TextOf("Own/Might");
  EXPECT_TRUE(game.Driver.Tap("ArenaPanel/Defence"));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("EditDefenseTeamPanel/Slots[0]"); }));
  static_cast<void>(game.RunUntil([] { return false; }, 0.5));
  const std::string before = power();
  EXPECT_TRUE(game.Driver.Tap("EditDefenseTeamPanel/Slots[0]"));
  // Tapping the filled slot changes the team, and the changed power shows that the tap has taken
  // effect.
  ASSERT_TRUE(game.RunUntil([&] { return power() != before; }));
  static_cast<void>(game.RunUntil([] { return false; }, 0.7));
  const std::string after = power();
  const auto sent = [&] { return game.Server.CountRequests("api/heroes/teamedit"); };
  // The requests are counted before the player leaves, so the check below sees exactly what
  // leaving sends.
  const int sentBefore = sent();
  game.Driver.PressBack();
  ASSERT_TRUE(game.RunUntilShown(PanelType::ArenaRanking));
  // The two screens format the number differently, hence the added prefix. The values must differ
  // here, or the next check could pass without any update of the arena screen.
  EXPECT_NE(after, "[power] " + own);
  EXPECT_TRUE(game.RunUntil([&] { return "[power] " + game.Driver.TextOf("Own/Might") == after; }));
  EXPECT_FALSE(game.Driver.IsSeen("ArenaPanel/Defence/Badge/Mark"));
  EXPECT_EQ(sent(), sentBefore + 1);

  game.Services()->ApplicationController()->ReloadGame("The player comes back", true);
  // Waits until the old services are gone, so that the next line can't be satisfied by the main
  // screen of the old session.
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ASSERT_TRUE(game.CloseAllPopups());
  open(PanelType::EditDefenseTeamPanel, "EditDefenseTeamPanel/Power/Number");
  EXPECT_EQ(power(), after);
}

}  // namespace
}  // namespace Brannick::Ui
