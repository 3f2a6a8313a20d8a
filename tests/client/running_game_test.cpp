// The whole game, as a player has it.
#include <gtest/gtest.h>

#include "data/root/player_profile.h"
#include "services/log/glog.h"
#include "tests/support/app/running_game.h"

namespace Brannick {
namespace {

TEST(RunningGameTest, StartsAndRestartsAfterAnError) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const uint64_t player = game.Services()->PlayerProfile()->PlayerID();
  EXPECT_NE(player, 0U);
  game.Driver.Picture("main_screen.png");

  game.Driver.ExpectError("nothing works");
  GLog::Exception(std::make_exception_ptr(std::runtime_error("nothing works")));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
  game.Driver.Picture("reload_panel.png");
  ASSERT_TRUE(game.Driver.Tap("GameReloadPanel/Window/Ok"));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen)) << "the policy is accepted once";
  EXPECT_EQ(game.Services()->PlayerProfile()->PlayerID(), player);
  EXPECT_EQ(game.Server.CountRequests("unlogged/createplayer"), 1);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

}  // namespace
}  // namespace Brannick
