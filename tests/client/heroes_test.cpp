// The heroes of a player who is far on, with the pictures of the sample game.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "tests/support/application/running_game.h"

namespace Brannick::Ui {
namespace {

TEST(HeroesTest, Look) {
  RunningGame game({.IsFarOn = true});
  Platform::TestDriver& driver = game.Driver;
  ASSERT_TRUE(game.Start());
  EXPECT_TRUE(driver.Tap("BottomMenu/Heroes"));
  game.RunUntil([] { return false; }, 2);
  driver.Picture("heroes_deck.png");
}

}  // namespace
}  // namespace Brannick::Ui
