// The whole game, with a real server.
#include <gmock/gmock.h>

#include <fstream>

#include "app/contract/app_info.h"
#include "app/contract/application_controller.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "client/player_report.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_profile.h"
#include "data/tables/player/files.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/missions.h"
#include "data/tables/static/texts.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/assets/resource_cleaner.h"
#include "framework/services/ports/outside_services.h"
#include "net/requests/start_requests.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "tests/support/application/process_use.h"
#include "tests/support/application/running_game.h"
#include "tests/support/platform/locked_folder.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick {
namespace {

struct BrokenAttribution final : Ostrel::Vantic::Ports::IAttribution {
  void Start(const Settings&, Ostrel::Vantic::Ports::IAttributionListener&) override {
    throw std::runtime_error("no attribution");
  }
  void SendEvent(std::string_view, const Values&) override {}
  std::string GetId() override { return ""; }
  void GenerateInviteLink(const Values&, Base::Callback<void(const std::string&)>,
                          Base::Callback<void(const std::string&)>) override {}
};

// Saves a picture of the screen, and checks the screen for flaws.
void Look(RunningGame& game, const std::string& picture) {
  game.Driver.Picture(picture);
  EXPECT_EQ(FindFlaws(), "") << picture;
}

void Fail(RunningGame& game, const std::string& message) {
  game.Driver.ExpectError(message);
  GLog::Exception(std::make_exception_ptr(std::runtime_error(message)));
}

// Checks that the message is general, and that only developers also see the error itself.
void ExpectTrouble(const std::string& shown, const std::string& error) {
  EXPECT_THAT(shown, testing::HasSubstr("Something went wrong"));
  EXPECT_EQ(shown.find(error) != shown.npos, Ostrel::Core::CodeStatics::EnableDevelopmentTools())
      << shown;
}

TEST(RunningGameTest, StartsAndRestartsAfterAnError) {
  RunningGame game;
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("LoadingScreen/Status/Label"); }));
  Look(game, "loading_screen.png");
  ASSERT_TRUE(game.Start());
  const uint64_t player = game.Services()->PlayerProfile()->PlayerID();
  const int tables = game.Server.CountRequests("unlogged/getstaticdata/");
  EXPECT_GT(tables, 0);
  EXPECT_NE(player, 0U);
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  Look(game, "main_screen.png");
  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Explore"));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  Look(game, "main_screen_explore.png");

  Fail(game, "nothing works");
  Fail(game, "and so does nothing else");
  ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
  game.Driver.Advance(0.3);  // until the popup has its full size
  Look(game, "reload_panel.png");
  ExpectTrouble(game.Driver.TextOf("GameReloadPanel/Window/Message"), "nothing works");
  game.Driver.ExpectError("not even the end");
  game.Services()->ApplicationController()->AddOnApplicationReload(
      {game.Driver.Find("GameReloadPanel"),
       [](const auto&) { throw std::runtime_error("not even the end"); }});
  ASSERT_TRUE(game.Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen))
      << "the policy has to be accepted only once";
  EXPECT_EQ(game.Services()->PlayerProfile()->PlayerID(), player);
  EXPECT_EQ(game.Server.CountRequests("unlogged/createplayer"), 1);
  EXPECT_EQ(game.Server.CountRequests("unlogged/getstaticdata/"), tables)
      << "all tables are already stored on the device";
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

// A restart takes some time, so the player must always be able to read why he waits.
TEST(RunningGameTest, ARestartIsAlwaysAnnounced) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  Fail(game, "nothing works");
  ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
  game.Driver.Advance(0.3);  // until the popup has its full size
  ASSERT_TRUE(game.Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
  Look(game, "reload_starting.png");
  const auto reads = [&](const std::string& label) {
    return game.Driver.IsSeen(label) && !game.Driver.TextOf(label).empty();
  };
  int silentFrames = 0;
  EXPECT_TRUE(game.RunUntil([&] {
    const bool isTold =
        reads("GameReloadPanel/Window/Starting") || reads("LoadingScreen/Status/Label");
    silentFrames = isTold ? 0 : silentFrames + 1;
    EXPECT_LT(silentFrames, 30) << game.Driver.Dump();
    return silentFrames >= 30 ||
           (game.Services() && game.Services()->PanelsManager() &&
            game.Services()->PanelsManager()->IsVisible(PanelType::MainScreen));
  }));
}

// The error occurs before any screen can show it, so the next start shows it.
TEST(RunningGameTest, TheNextStartExplainsAFailedOne) {
  RunningGame game;
  ASSERT_TRUE(game.RunUntil([&] { return game.Services(); }));
  Fail(game, "no luck");
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ReloadPopup"); }));
  Look(game, "reload_popup.png");
  ExpectTrouble(game.Driver.TextOf("ReloadPopup/Reason"), "no luck");
  EXPECT_THAT(game.Driver.TakeLog(),
              testing::Not(testing::Contains(testing::HasSubstr("no translation"))));
  const int starts = game.Server.CountRequests("unlogged/geturls");
  game.Driver.Step(50);
  EXPECT_EQ(game.Server.CountRequests("unlogged/geturls"), starts)
      << "the game only starts after the player has closed the message";
  ASSERT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  EXPECT_TRUE(game.Start());
}

// Only some services exist, but they are enough to show the error and to try again.
TEST(RunningGameTest, RestartsWhenAServiceCannotBeCreated) {
  RunningGame game;
  auto& attribution = Ostrel::Vantic::Ports::OutsideServices::Current().Attribution;
  const auto working = std::exchange(attribution, std::make_shared<BrokenAttribution>());
  game.Driver.ExpectError("no attribution");
  ASSERT_TRUE(game.RunUntil([&] {
    return testing::Matches(testing::Contains(testing::HasSubstr("no attribution")))(
        game.Driver.TakeLog());
  }));
  Fail(game, "nor anything else");
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ReloadPopup"); }));
  ExpectTrouble(game.Driver.TextOf("ReloadPopup/Reason"), "no attribution");
  attribution = working;
  ASSERT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  EXPECT_TRUE(game.Start());
}

TEST(RunningGameTest, BeginsOnceThePrivacyPolicyIsAccepted) {
  RunningGame game;
  const auto isAsked = [&] { return game.Driver.IsSeen("PrivacyPolicy/Panel"); };
  ASSERT_TRUE(game.RunUntil(isAsked));
  game.Driver.Step(300);
  EXPECT_TRUE(isAsked());
  EXPECT_FALSE(game.Services()->PanelsManager());
  EXPECT_TRUE(game.Start());
}

TEST(RunningGameTest, AsksForDailyChangesAfterMidnight) {
  constexpr int64_t kMidnight = 1'797'465'600;
  RunningGame game({.SteadyStart = kMidnight - 60});
  ASSERT_TRUE(game.Start());
  EXPECT_EQ(game.Server.CountRequests("api/player/dailyrefresh"), 0);
  game.Driver.Advance(120);
  EXPECT_TRUE(
      game.RunUntil([&] { return game.Server.CountRequests("api/player/dailyrefresh") == 1; }));
}

TEST(RunningGameTest, KeepsAwayFromNotches) {
  RunningGame game;
  Platform::Host::Current().Device().Screen.SafeArea = {0, 60, 1080, 1740};
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  Look(game, "notch.png");
  const auto heightOf = [&](const char* name) {
    return dynamic_cast<Platform::RectTransform&>(game.Driver.Find(name)->Transform())
        .Rect()
        .Height;
  };
  EXPECT_NEAR(heightOf("PanelsManager/Panels") / heightOf("PanelsManager"), 1740.0 / 1920, 0.001);
}

// Developers start other scenes directly.
TEST(RunningGameTest, AnySceneLeadsThroughTheBootScene) {
  RunningGame game({.FirstScene = "Main"});
  EXPECT_TRUE(game.Start());
}

TEST(RunningGameTest, AsksBeforeQuitting) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.PressBack();
  ASSERT_TRUE(game.RunUntilShown(PanelType::ConfirmationPopup));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  Look(game, "leave_game.png");
  ASSERT_TRUE(game.Driver.Tap("ConfirmationPopup/Window/Right"));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  EXPECT_FALSE(game.Driver.IsSeen("ConfirmationPopup"));

  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Shop"));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.PressBack();
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  EXPECT_TRUE(game.Driver.IsSeen("HomeScreenPanel"))
      << "the back button first leads to the home screen";
  ASSERT_TRUE(game.CloseAllPopups());
  game.Driver.PressBack();
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  EXPECT_FALSE(Platform::Application::Current().HasQuit());
  ASSERT_TRUE(game.Driver.Tap("ConfirmationPopup/Window/Left"));
  game.Driver.Step(2);
  EXPECT_TRUE(Platform::Application::Current().HasQuit());
}

// A run of the game must not leave anything behind for the next one.
TEST(RunningGameTest, RestartsLeakNothing) {
  RunningGame game;
  // On a device without memory, the game doesn't keep character figures after use. Otherwise, the
  // result would depend on which figures were loaded last, and this is random.
  Platform::Host::Current().Device().SystemMemoryMegabytes = 0;
  ASSERT_TRUE(game.Start());
  const auto restart = [&](int times) {
    for (int i = 0; i < times; ++i) {
      game.Services()->ApplicationController()->ReloadGame("", true);
      ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
      ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
      // Waits for all pictures of the home tab, since missing ones would change the result.
      ASSERT_TRUE(game.CloseAllPopups());
      ASSERT_TRUE(game.RunUntil([&] { return !game.Services()->AssetsLoader()->IsLoading(); }));
    }
  };
  // Releases unused resources before measuring. Waits first, since the background of the home tab
  // is kept for five seconds after it was loaded.
  const auto measure = [&] {
    game.Driver.Advance(6);
    bool isClean = false;
    game.Services()->ResourceCleaner()->Clean([&] { isClean = true; },
                                              {.Force = true, .ForceUnload = true});
    EXPECT_TRUE(game.RunUntil([&] { return isClean; }));
    return ProcessUse::Measure(*game.Services()->ThreadPool());
  };
  restart(3);
  const ProcessUse before = measure();
  restart(5);
  EXPECT_EQ(measure().GrowthSince(before), "");
}

TEST(RunningGameTest, ReportsAllThatThePlayerHas) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const std::string report = Client::ReportPlayer(*game.Services());
  for (const char* const part :
       {"Wanderer, level 1", "Odrun        Red    Attacker stars 3, level 1, power 139",
        "1: Odrun Torvel Kesh Sul Ishka, power 696, defends", "200 Gems",
        "First Lights: BestScoreEventPanel", "Royal call: 25 heroes", "Gem: Free gems, price P0",
        ": New, ", "Quest: First victory, 0 of 1",
        "Welcome, from The innkeeper, unread, with rewards"})
    EXPECT_THAT(report, testing::HasSubstr(part));
}

// Failed requests are repeated, and the player doesn't notice.
TEST(RunningGameTest, StartsDespiteBrokenAnswers) {
  RunningGame game;
  game.Server.SetScript("unlogged/geturls", {.Times = 1, .Status = 503});
  game.Server.SetScript("unlogged/getstaticdatacrcs", {.Times = 1, .WrongHashOf = "StaticHeroes"});
  game.Server.SetScript("unlogged/getstaticdata/", {.Times = 2, .MissingBytes = 5});
  game.Server.SetScript("unlogged/files/",
                        {.Times = 1, .Status = 500, .IsCompressed = true, .Text = "busy"});
  game.Server.SetScript("unlogged/createplayer", {.Delay = std::chrono::milliseconds(200)});
  game.Server.SetScript("api/player/init", {.Times = 1, .Status = 502});
  EXPECT_TRUE(game.Start());
  EXPECT_EQ(game.Server.CountRequests("unlogged/createplayer"), 1);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(RunningGameTest, FetchesNewStaticDataWhenThePlayerComesBack) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  const int tables = game.Server.CountRequests("unlogged/getstaticdata/");
  const int offers = game.Server.CountRequests("api/offers/getoffers");
  game.Server.ReplaceTable("StaticHomeComicClouds",
                           WrittenBytes<Tables::StaticHomeComicClouds>("{Collection: [{Id: 77}]}"));
  auto& device = Platform::Application::Current();
  device.ReportPause(true);
  game.Driver.Advance(11);
  device.ReportPause(false);
  ASSERT_TRUE(game.RunUntil(
      [&] { return game.Server.CountRequests("api/offers/getoffers") == offers + 1; }));
  EXPECT_EQ(game.Server.CountRequests("unlogged/getstaticdata/"), tables + 1);
  EXPECT_EQ(game.Services()->DataRoot()->StaticHomeComicClouds().Collection()[0]->Id(), 77U);
  EXPECT_TRUE(game.RunUntil(
      [&] { return !game.Services()->PanelsManager()->InputBlocker()->IsBlocking(); }));
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(RunningGameTest, ExplainsWhyItCantStartAndTriesAgain) {
  RunningGame game;
  const auto fails = [&](const std::string& logged, const std::string& message) {
    game.Driver.ExpectError(logged);
    EXPECT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ReloadPopup/Ok"); }));
    const std::string shown = game.Driver.TextOf("ReloadPopup/Reason");
    EXPECT_THAT(shown, testing::HasSubstr(message));
    EXPECT_THAT(shown, testing::Not(testing::HasSubstr("StaticHeroes")))
        << "players don't see names of tables";
    EXPECT_THAT(shown, testing::Not(testing::HasSubstr("unlogged/")))
        << "players don't see paths of requests";
    Look(game, "reload_at_start.png");
  };
  game.Server.SetScript("unlogged/getstaticdatacrcs", {.Status = 404});
  fails("404", "The server is having problems");
  game.Server.SetScript(
      "unlogged/getstaticdatacrcs",
      {.Status = 404, .IsCompressed = true, .Text = "\xEF\xBB\xBF\r\n<html>Not found</html>"});
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  fails("Not found", "The server is having problems");
  game.Server.SetScript("unlogged/getstaticdatacrcs",
                        {.Status = 400, .IsCompressed = true, .Text = "Out to lunch"});
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  fails("Out to lunch", "Out to lunch");
  game.Server.ClearScripts();
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  EXPECT_TRUE(game.Start());
}

TEST(RunningGameTest, SurvivesAServerOutage) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const uint64_t player = game.Services()->PlayerProfile()->PlayerID();
  game.Server.SetScript("unlogged/files/", {.Status = 503});
  game.Services()->ApplicationController()->ReloadGame("", true);
  game.Pace = 20;  // saves time, since the client takes half a minute to give up
  const double begin = game.Runtime.Time().UnscaledTime;
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ReloadPopup/Ok"); }));
  EXPECT_GT(game.Runtime.Time().UnscaledTime - begin, 20)
      << "the client waits longer between attempts";
  EXPECT_EQ(game.Server.CountRequests("unlogged/files/"), 2 + 11);
  game.Server.ClearScripts();
  EXPECT_TRUE(game.Driver.Tap("ReloadPopup/Ok"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(game.Services()->PlayerProfile()->PlayerID(), player);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(RunningGameTest, RecoversWhenPicturesAreAvailableAgain) {
  RunningGame game({.IsVeteran = true, .IsGreeted = true, .SteadyStart = {}});
  ASSERT_TRUE(game.Start());
  game.Server.SetScript("assets/", {.Status = 503});
  game.Pace = 5;
  ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
  EXPECT_THAT(game.Driver.TextOf("GameReloadPanel/Window/Message"),
              testing::HasSubstr("The server is having problems"));
  game.Server.ClearScripts();
  game.Pace = 1;
  ASSERT_TRUE(game.RunUntil([&] {
    static_cast<void>(game.Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
    return !game.Services();
  }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_TRUE(game.RunUntil([&] { return !game.Services()->AssetsLoader()->IsLoading(); }, 60));
}

// Requests for pictures are repeated for three seconds.
TEST(RunningGameTest, NewPicturesSurviveAShortOutage) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.Server.SetScript("assets/", {.Status = 503});
  const int requests = game.Server.CountRequests("assets/");
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  game.Driver.Advance(2);
  EXPECT_GT(game.Server.CountRequests("assets/"), requests);
  EXPECT_FALSE(game.Services()->PanelsManager()->IsVisible(PanelType::Reload));
  game.Server.ClearScripts();
  EXPECT_TRUE(game.RunUntil([&] { return !game.Services()->AssetsLoader()->IsLoading(); }));
  EXPECT_FALSE(game.Services()->PanelsManager()->IsVisible(PanelType::Reload));
}

// The game waits longer for pictures than for anything else.
TEST(RunningGameTest, AFightWaitsForPicturesOnASlowConnection) {
  RunningGame game({.IsVeteran = true, .SteadyStart = {}});
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Foot/Fight"); }));
  game.Server.SetScript("assets/", {.Times = 20, .Delay = std::chrono::seconds(1)});
  game.Pace = 20;
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  const auto begins = [&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return bool(game.Driver.Tap("BattlePanel/Auto"));
  };
  EXPECT_TRUE(game.RunUntil(begins, 20));
}

// The battle's report is repeated as often as other requests. Then the game restarts.
TEST(RunningGameTest, TheGameRestartsIfABattleCantBeReported) {
  RunningGame game({.EnemyStrength = 0.1, .IsVeteran = true});
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return bool(game.Driver.Tap("BattlePanel/Auto"));
  }));
  game.Server.SetScript("api/campaign/battleend", {.Status = 503});
  ASSERT_TRUE(
      game.Driver.RunUntil([&] { return game.Driver.IsSeen("InputBlocker/Server/Message"); }, 600));
  game.Driver.Advance(1);
  Look(game, "battle_end_without_server.png");
  EXPECT_TRUE(game.RunUntilShown(PanelType::Reload));
  EXPECT_EQ(game.Server.CountRequests("api/campaign/battleend"), 11);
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

// Otherwise, the device would be full some day.
TEST(RunningGameTest, RemovesOldFilesFromTheDevice) {
  RunningGame game;
  const std::filesystem::path device = Platform::Host::Current().Device().PersistentDataFolder;
  const auto logs = device / "ostrel/logs";
  const auto oldPicture = device / "assets/hero_of_last_year.png";
  std::filesystem::create_directories(logs);
  for (int run = 1; run < 20; ++run)
    std::ofstream(logs / (std::to_string(run) + ".log")) << "old log";
  std::filesystem::create_directories(oldPicture.parent_path());
  std::ofstream(oldPicture) << "old picture";
  ASSERT_TRUE(game.Start());
  EXPECT_TRUE(game.RunUntil([&] { return !exists(oldPicture); }));
  EXPECT_LT(std::distance(std::filesystem::directory_iterator(logs), {}), 10);
  EXPECT_EQ(game.Services()->LocalData()->StreamingAssetsInstalledVersion().Get(),
            AppInfo::AppVersion())
      << "the included files are installed once for each version";
}

// The failure must not be logged as an exception, since that would restart the game at every start.
TEST(RunningGameTest, StartsEvenIfTheIncludedAssetsCantBeInstalled) {
  RunningGame game;
  const auto& dataFolder = Platform::Host::Current().Device().PersistentDataFolder;
  std::ofstream(dataFolder / "assets_installed") << "a file where the folder should be";
  game.Driver.ExpectError("cannot install the included assets");
  EXPECT_TRUE(game.Start());
}

// The game can't write to its folders, which belong to another user, and its stored tables are out
// of date.
TEST(RunningGameTest, StartsEvenIfItsFilesCantBeReplaced) {
  const std::filesystem::path folder =
      std::filesystem::path(testing::TempDir()) / ("locked_" + std::to_string(getpid()));
  const auto device = folder / "device";
  {
    RunningGame game({.Folder = folder});
    ASSERT_TRUE(game.Start());
  }
  std::ofstream(device / "static_data/StaticMissions") << "old";
  std::filesystem::create_directories(device / "perf/network");
  for (const char* const kind : {"slow", "fast"})
    std::ofstream(device / "perf/network" / (std::string("samples_") + kind)) << "damaged\n";
  {
    const LockedFolder tables(device / "static_data");
    const LockedFolder samples(device / "perf/network");
    RunningGame game({.Folder = folder});
    for (const char* const kind : {"slow", "fast"})
      game.Driver.ExpectError(std::string("line damaged, in samples_") + kind);
    EXPECT_TRUE(game.RunUntilShown(PanelType::MainScreen));
    EXPECT_FALSE(game.Services()->DataRoot()->StaticMissions().Collection().empty());
  }
  std::filesystem::remove_all(folder);
}

TEST(RunningGameTest, WaitsUntilTheServersAreOpenAgain) {
  RunningGame game;
  const Server::Script closed{
      .Tables = {{"Alert", WrittenBytes<Tables::Alert>("{Type: Maintenance, Msg: \"300\"}")}}};
  game.Server.SetScript("unlogged/geturls", closed);
  game.Server.SetScript("api/player/void", closed);
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Maintenance/Timer"); }));
  Look(game, "maintenance.png");
  EXPECT_EQ(game.Server.CountRequests("unlogged/createplayer"), 0);
  const auto isAsked = [&](int times) {
    return [&game, times] { return game.Server.CountRequests("api/player/void") >= times; };
  };
  game.Driver.Advance(5);
  ASSERT_TRUE(game.RunUntil(isAsked(1)));
  EXPECT_FALSE(game.Driver.IsSeen("Maintenance/Play"));
  game.Server.SetScript("api/player/void", {.Text = "<html>Closed</html>"});
  game.Driver.Advance(50);
  EXPECT_TRUE(isAsked(10)());
  EXPECT_FALSE(game.Driver.IsSeen("Maintenance/Play"))
      << "an answer that isn't valid changes nothing";
  EXPECT_EQ(game.Driver.TextOf("Maintenance/Timer"), "Back in 4 min 10 s");

  game.Server.ClearScripts();
  game.Server.SetScript("api/player/void", {.Text = "FB\n0\n"});  // an answer without any data
  const auto closesAgain =
      WrittenBytes<Tables::UpcomingMaintenance>("{StartInSeconds: 9999999999}");
  game.Server.SetScript("api/player/init", {.Tables = {{"UpcomingMaintenance", closesAgain}}});
  game.Driver.Advance(6);
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Maintenance/Play"); }));
  Look(game, "maintenance_over.png");
  EXPECT_EQ(game.Driver.TextOf("Maintenance/Open"), "We’re back! The servers are open again. Play");
  ASSERT_TRUE(game.Driver.Tap("Maintenance/Play"));
  ASSERT_TRUE(game.Start());
  EXPECT_TRUE(game.Driver.IsSeen("UpcomingMaintenance/Notice/Sign"))
      << "the notice is visible before the main screen";
}

// Two devices with the same player would undo each other's changes.
TEST(RunningGameTest, GivesWayToAnotherDevice) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  game.Server.SetScript(
      "api/player/void",
      {.Times = 1, .Tables = {{"Alert", WrittenBytes<Tables::Alert>("{Type: DeviceConflict}")}}});
  Send<Net::EmptyRequest>(*game.Services(), game.Services(), true);
  ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  Look(game, "other_device.png");
  EXPECT_THAT(game.Driver.TextOf("GameReloadPanel/Window/Message"),
              testing::HasSubstr("another device"));
  ASSERT_TRUE(game.Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  EXPECT_TRUE(game.RunUntilShown(PanelType::MainScreen));
}

TEST(RunningGameTest, SendsOldClientsToTheStore) {
  RunningGame game;
  game.Server.SetScript(
      "unlogged/geturls",
      {.Tables = {{"Alert", WrittenBytes<Tables::Alert>(
                                "{Type: VersionTooOld, Msg: \"New heroes wait for you.\"}")}}});
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("ClientUpdate/Store"); }));
  Look(game, "client_update.png");
  EXPECT_EQ(game.Driver.TextOf("ClientUpdate/Message"), "New heroes wait for you.");
  ASSERT_TRUE(game.Driver.Tap("ClientUpdate/Store"));
  EXPECT_THAT(Platform::Host::Current().OpenedLinks(),
              testing::ElementsAre(testing::StartsWith("market://details")));
}

// The servers may close for maintenance at any moment.
TEST(RunningGameTest, StopsTheStartWhenTheServersClose) {
  const std::vector<uint8_t> alert =
      WrittenBytes<Tables::Alert>("{Type: Maintenance, Msg: \"60\"}");
  for (const std::string path :
       {"unlogged/getstaticdatacrcs", "unlogged/files/", "unlogged/createplayer", "api/player/init",
        "api/events/getevents"}) {
    RunningGame game;
    // Makes the client ask for events during its start. It only does so if it learns about new
    // pictures after the login, so the server must not mention them earlier.
    if (path == "api/events/getevents") {
      const auto nothing = WrittenBytes<Tables::FilesUpdate>("{}");
      game.Server.SetScript("unlogged/getstaticdatacrcs", {.Tables = {{"FilesUpdate", nothing}}});
    }
    game.Server.SetScript(path, {.Times = 1, .Tables = {{"Alert", alert}}});
    const auto isClosed = [&] { return game.Runtime.ActiveScene().Name() == "Maintenance"; };
    EXPECT_TRUE(game.RunUntil(isClosed)) << path;
    // Answers to requests that were sent at the same time may still arrive. They must not close the
    // maintenance screen.
    EXPECT_FALSE(game.RunUntil([&] { return !isClosed(); }, 0.5)) << path;
    const int requests = game.Server.CountRequests("");
    EXPECT_FALSE(game.RunUntil([&] { return !isClosed(); }, 0.2)) << path;
    EXPECT_EQ(game.Server.CountRequests(""), requests) << path;
  }
}

}  // namespace
}  // namespace Brannick
