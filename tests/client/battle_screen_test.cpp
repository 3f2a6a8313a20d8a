// A battle from the main screen and back, by hand and against the server.
#include <gtest/gtest.h>

#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

TEST(BattleScreenTest, APlayerWinsALevelAndGoesOn) {
  RunningGame game({.EnemyStrength = 0.3});
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  game.Driver.Step(5);
  ASSERT_TRUE(game.Driver.Tap("BattlePanel/Start"));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Driver.IsSeen("BattlePanel/Start"); }));
  ASSERT_TRUE(game.Driver.Tap("BattlePanel/Auto"));
  ASSERT_TRUE(game.Driver.RunUntil([&] { return game.Driver.IsSeen("Outcome"); }, 600));
  EXPECT_EQ(game.Driver.TextOf("Outcome/Title"), "Victory!");
  game.Driver.Advance(1);
  ASSERT_TRUE(game.Driver.Tap("Outcome/Next"));
  EXPECT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

}  // namespace
}  // namespace Brannick
