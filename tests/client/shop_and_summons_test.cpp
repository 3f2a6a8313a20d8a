// Buying and summoning in the whole game.
#include <gtest/gtest.h>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/application/running_game.h"

namespace Brannick::Ui {
namespace {

// Taps through the shop, the home tab and the summon screens of a running game, and checks which
// panels and controls become visible. Each test starts its own game, and controls are found by the
// names of their objects. Since panels slide and open over time, most steps either repeat a tap
// until it succeeds or wait for a panel before they go on.
TEST(ShopAndSummonsTest, GivesTheFreeGems) {
  RunningGame game({.IsVeteran = true});
  Platform::TestDriver& driver = game.Driver;
  ASSERT_TRUE(game.Start());
  driver.Picture("far_home.png");
  const std::string card = "Gems/OfferInstanceGridCollectionSlot[0]/Buy";
  EXPECT_TRUE(driver.Tap("BottomMenu/Shop"));
  ASSERT_TRUE(game.RunUntil([&] { return driver.Find(card) != nullptr; }));
  driver.Advance(2);
  driver.Picture("far_shop.png");
  // Taps fail while the tab or its list is sliding.
  ASSERT_TRUE(game.RunUntil([&] {
    if (!driver.Tap(card)) driver.Tap("Buttons/Gems");
    driver.Advance(1);
    return game.Services()->PanelsManager()->IsVisible(PanelType::RewardsPopup);
  }));
}

TEST(ShopAndSummonsTest, ANewOfferOpensByItselfAtHome) {
  RunningGame game({.IsVeteran = true, .IsGreeted = true});
  ASSERT_TRUE(game.Start());
  IPanelsManager& panels = *game.Services()->PanelsManager();
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  // Returns to the home tab until the offer opens. More important popups come first, one at each
  // return.
  const auto isOffered = [&] { return panels.IsVisible(PanelType::OfferInstancePopup); };
  // The limit of ten returns turns an offer that never opens into a failure at the end instead of
  // an endless loop.
  for (int returns = 0; !isOffered() && returns < 10; ++returns) {
    // Closes panels from the top down to the main screen. The offer is looked for again before
    // each step, so that the loop doesn't close the very popup it waits for.
    for (auto top = panels.GetTopMostPanel(); !isOffered() && top->Type() != PanelType::MainScreen;
         top = panels.GetTopMostPanel()) {
      top->PanelBehaviour()->Close();
      ASSERT_TRUE(game.Driver.RunUntilIdle());
    }
    if (isOffered()) break;
    // Time passes only on the manual clock here, five minutes for each return. The visit to
    // another tab is what makes the next tap a return to the home tab.
    Platform::Host::Current().ManualClock().Sleep(std::chrono::minutes(5));
    ASSERT_TRUE(game.Driver.Tap("BottomMenu/Heroes"));
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    ASSERT_TRUE(game.Driver.Tap("BottomMenu/Home"));
    ASSERT_TRUE(game.Driver.RunUntilIdle());
  }
  EXPECT_TRUE(isOffered());
}

TEST(ShopAndSummonsTest, ANewPlayerSummonsForFree) {
  RunningGame game;
  Platform::TestDriver& driver = game.Driver;
  ASSERT_TRUE(game.Start());
  // Repeats the tap until the driver accepts it, so a control that isn't ready yet only delays the
  // test.
  const auto tap = [&](const char* name) {
    return game.RunUntil([&] { return static_cast<bool>(driver.Tap(name)); });
  };
  EXPECT_TRUE(driver.Tap("BottomMenu/Summon"));
  // Lets the layout settle before it measures, and looks the card up again at each call.
  const auto cardHeight = [&] {
    EXPECT_TRUE(driver.RunUntilIdle());
    return driver.Find("SummonCardInstanceBehaviour[3]")->Transform().AsRectangle()->Height();
  };
  const float before = cardHeight();
  auto& screen = Platform::Host::Current().Device().Screen;
  const int height = screen.Height;
  // Multiplies before it divides, since 5 / 4 alone would be 1 in integers: a height of 1600
  // becomes 2000.
  screen.Resize(screen.Width, height * 5 / 4);
  EXPECT_GT(cardHeight(), before) << "the cards share the greater height";
  // The remaining taps and pictures use the original height again.
  screen.Resize(screen.Width, height);
  ASSERT_TRUE(tap("SummonCardInstanceBehaviour[3]/Free"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::SummonPreview));
  driver.Advance(1);
  driver.Picture("far_summon.png");
  ASSERT_TRUE(tap("SummonPreviewScreen/Summon"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::SummonAnimation));
  ASSERT_TRUE(game.RunUntil([&] {
    // Taps the animation only while the claim button is out of sight, then looks again, because
    // that tap may have brought the button up.
    if (!driver.IsSeen("Single/Claim")) driver.Tap("SummonAnimationScreen");
    return driver.IsSeen("Single/Claim");
  }));
  ASSERT_TRUE(tap("Single/Claim"));
  ASSERT_TRUE(tap("SummonPreviewScreen/Back"));
  ASSERT_TRUE(game.RunUntil([&] { return driver.IsSeen("BottomMenu/Summon"); }));
  driver.Advance(1);
  driver.Picture("far_summons.png");
  // The free summon has been used up, so the same card must have swapped its free sign for the
  // timer.
  EXPECT_FALSE(driver.IsSeen("SummonCardInstanceBehaviour[3]/Free/Sign"));
  EXPECT_TRUE(driver.IsSeen("SummonCardInstanceBehaviour[3]/Timer/Time"))
      << "the timer counts down to the next free summon";
}

}  // namespace
}  // namespace Brannick::Ui
