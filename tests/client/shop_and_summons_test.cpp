// Buying and summoning in the whole game.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "tests/support/application/running_game.h"

namespace Brannick::Ui {
namespace {

TEST(ShopAndSummonsTest, GivesTheFreeGems) {
  RunningGame game({.IsFarOn = true});
  Platform::TestDriver& driver = game.Driver;
  ASSERT_TRUE(game.Start());
  driver.Picture("far_home.png");
  const std::string card = "Gems/OfferInstanceGridCollectionSlot[0]/Buy";
  EXPECT_TRUE(driver.Tap("BottomMenu/Shop"));
  ASSERT_TRUE(game.RunUntil([&] { return driver.Find(card) != nullptr; }));
  driver.Picture("far_shop.png");
  // As long as the tab slides in, taps go astray.
  ASSERT_TRUE(game.RunUntil([&] {
    const bool isBought = static_cast<bool>(driver.Tap(card));
    return isBought || (driver.Tap("Buttons/Gems") && false);
  }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::RewardsPopup));
}

TEST(ShopAndSummonsTest, ANewPlayerSummonsForNothing) {
  RunningGame game;
  Platform::TestDriver& driver = game.Driver;
  ASSERT_TRUE(game.Start());
  const auto tap = [&](const char* name) {
    return game.RunUntil([&] { return static_cast<bool>(driver.Tap(name)); });
  };
  EXPECT_TRUE(driver.Tap("BottomMenu/Summon"));
  ASSERT_TRUE(tap("SummonCardInstanceBehaviour[3]/Free"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::SummonPreview));
  driver.Picture("far_summon.png");
  ASSERT_TRUE(tap("SummonPreviewScreen/Summon"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::SummonAnimation));
  ASSERT_TRUE(game.RunUntil([&] { return driver.IsSeen("Tap/Text"); }));
  ASSERT_TRUE(tap("SummonAnimationScreen"));
  ASSERT_TRUE(tap("Single/Claim"));
  ASSERT_TRUE(tap("SummonPreviewScreen/Back"));
  ASSERT_TRUE(game.RunUntil([&] { return driver.IsSeen("BottomMenu/Summon"); }));
}

}  // namespace
}  // namespace Brannick::Ui
