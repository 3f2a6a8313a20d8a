// The heroes of a player who is far on, with the pictures of the sample game.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "model/heroes/heroes_inventory.h"
#include "tests/support/application/running_game.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/tooltip_openers.h"

namespace Brannick::Ui {
namespace {

TEST(HeroesTest, Look) {
  RunningGame game({.IsFarOn = true});
  Platform::TestDriver& driver = game.Driver;
  ASSERT_TRUE(game.Start());
  const auto look = [&](const char* name) {
    game.RunUntil([] { return false; }, 1.2);
    driver.Picture(name);
  };
  EXPECT_TRUE(driver.Tap("BottomMenu/Heroes"));
  look("heroes_deck.png");
  EXPECT_TRUE(driver.Tap("Tabs/Collection"));
  look("heroes_collection.png");
  EXPECT_TRUE(driver.Tap("Tabs/Sort"));
  look("heroes_collection_sort.png");
  EXPECT_TRUE(driver.Tap("Tabs/Deck"));
  EXPECT_TRUE(driver.Tap("Foot/Level/LevelUp"));
  look("heroes_level_up.png");
  EXPECT_TRUE(driver.Tap("SelectMax"));
  look("heroes_level_up_chosen.png");
  driver.PressBack();
  look("heroes_deck_again.png");
  IPanelsManager& panels = *game.Services()->PanelsManager();
  const auto hero = game.Services()->DataRoot()->HeroesInventory().Data().begin()->second;
  panels.Open(HeroCardTooltipConfig{.HeroInstance = hero,
                                    .ShowUpgradeSkillButton = true,
                                    .ShowAscendButton = true,
                                    .ShowLevelUpButton = true});
  look("heroes_card.png");
}

}  // namespace
}  // namespace Brannick::Ui
