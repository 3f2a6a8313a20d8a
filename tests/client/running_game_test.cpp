// The whole game, as a player has it.
#include <gmock/gmock.h>

#include <fstream>

#include "app/contract/application_controller.h"
#include "client/player_report.h"
#include "data/root/player_profile.h"
#include "data/tables/player/server_state.h"
#include "platform/device/host.h"
#include "platform/scene/scene.h"
#include "services/log/glog.h"
#include "tests/support/application/running_game.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick {
namespace {

TEST(RunningGameTest, StartsAndRestartsAfterAnError) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const uint64_t player = game.Services()->PlayerProfile()->PlayerID();
  const int tables = game.Server.CountRequests("unlogged/getstaticdata/");
  EXPECT_GT(tables, 0);
  EXPECT_NE(player, 0U);
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("main_screen.png");
  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Explore"));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("main_screen_explore.png");

  game.Driver.ExpectError("nothing works");
  GLog::Exception(std::make_exception_ptr(std::runtime_error("nothing works")));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
  game.Driver.Picture("reload_panel.png");
  ASSERT_TRUE(game.Driver.Tap("GameReloadPanel/Window/Ok"));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen)) << "the policy is accepted once";
  EXPECT_EQ(game.Services()->PlayerProfile()->PlayerID(), player);
  EXPECT_EQ(game.Server.CountRequests("unlogged/createplayer"), 1);
  EXPECT_EQ(game.Server.CountRequests("unlogged/getstaticdata/"), tables)
      << "all are on the device";
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(RunningGameTest, KnowsAllThatThePlayerHas) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const std::string report = Client::ReportPlayer(*game.Services());
  for (const char* const part :
       {"Wanderer, level 1", "Odrun        Red    Attacker stars 3, level 1, power 139",
        "1: Odrun Torvel Kesh Sul Ishka, power 696, defends", "200 Gems",
        "Heroes Wanted: SummonEventPanel", "Royal call: 7 heroes", "Gem: Free gems, price P0",
        "Berry picking: New, 600 s left", "Quest: First victory, 0 of 1",
        "Welcome, from The innkeeper, unread, with rewards"})
    EXPECT_THAT(report, testing::HasSubstr(part));
}

// What goes wrong on the way is asked for again, and the player doesn't notice.
TEST(RunningGameTest, StartsInSpiteOfBrokenAnswers) {
  RunningGame game;
  game.Server.SetScript("unlogged/geturls", {.Times = 1, .Status = 503});
  game.Server.SetScript("unlogged/getstaticdatacrcs", {.Times = 1, .WrongHashOf = "StaticHeroes"});
  game.Server.SetScript("unlogged/getstaticdata/", {.Times = 2, .MissingBytes = 5});
  game.Server.SetScript("unlogged/files/",
                        {.Times = 1, .Status = 500, .IsPacked = true, .Text = "busy"});
  game.Server.SetScript("unlogged/createplayer", {.Delay = std::chrono::milliseconds(200)});
  game.Server.SetScript("api/player/init", {.Times = 1, .Status = 502});
  EXPECT_TRUE(game.Start());
  EXPECT_EQ(game.Server.CountRequests("unlogged/createplayer"), 1);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(RunningGameTest, TellsWhyItCantStartAndTriesAgain) {
  RunningGame game;
  const auto fails = [&](const std::string& message) {
    game.Driver.ExpectError(message);
    EXPECT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ReloadPopup/Ok"); }));
    const std::string shown = game.Driver.TextOf("ReloadPopup/Reason");
    EXPECT_THAT(shown, testing::HasSubstr(message));
    EXPECT_THAT(shown, testing::Not(testing::HasSubstr("StaticHeroes"))) << "tables are no text";
    game.Driver.Picture("reload_at_start.png");
  };
  game.Server.SetScript("unlogged/getstaticdatacrcs", {.Status = 404});
  fails("404");
  game.Server.SetScript("unlogged/getstaticdatacrcs",
                        {.Status = 400, .IsPacked = true, .Text = "Out to lunch"});
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  fails("Out to lunch");
  game.Server.ClearScripts();
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  EXPECT_TRUE(game.Start());
}

TEST(RunningGameTest, OutlivesAServerThatGoesAway) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const uint64_t player = game.Services()->PlayerProfile()->PlayerID();
  game.Server.SetScript("unlogged/files/", {.Status = 503});
  game.Services()->ApplicationController()->ReloadGame("", true);
  game.Pace = 20;  // it takes half a minute to give up
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ReloadPopup/Ok"); }));
  EXPECT_EQ(game.Server.CountRequests("unlogged/files/"), 2 + 11);
  game.Server.ClearScripts();
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(game.Services()->PlayerProfile()->PlayerID(), player);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(RunningGameTest, FetchesStaticDataFromItsSecondAddress) {
  RunningGame game;
  const std::string server = game.Server.Address();
  const std::string urls = "{StaticUrl: \"" + server + "broken/:name/:crc/\", StaticUrlBackup: \"" +
                           server + "unlogged/getstaticdata/:name/:crc/\", AssetsUrl: \"" + server +
                           "assets/:name\"}";
  game.Server.SetScript("unlogged/geturls",
                        {.Tables = {{"UrlConfig", WrittenBytes<Tables::UrlConfig>(urls)}}});
  game.Server.SetScript("broken/", {.Text = "FB\n9\nGameSettings:0\ncut"});
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ReloadPopup/Ok"); }));
  EXPECT_EQ(game.Server.CountRequests("broken/"), 3);
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  EXPECT_TRUE(game.Start());
}

// Only what is logged as an exception restarts the game, and it would do so at every start.
TEST(RunningGameTest, StartsWhereTheIncludedAssetsCantBeInstalled) {
  RunningGame game;
  const auto& dataFolder = Platform::Host::Current().Device().PersistentDataFolder;
  std::ofstream(dataFolder / "assets_installed") << "in the way";
  game.Driver.ExpectError("cannot install the included assets");
  EXPECT_TRUE(game.Start());
}

TEST(RunningGameTest, EndsWhereTheServersAreClosed) {
  RunningGame game;
  game.Server.SetScript(
      "unlogged/geturls",
      {.Tables = {{"Alert", WrittenBytes<Tables::Alert>("{Type: Maintenance, Msg: \"60\"}")}}});
  EXPECT_TRUE(game.RunUntil([&] { return game.Runtime.ActiveScene().Name() == "Maintenance"; }));
  EXPECT_EQ(game.Server.CountRequests("unlogged/createplayer"), 0);
}

}  // namespace
}  // namespace Brannick
