// Errors on a device are reported to the server, once.
#include <gmock/gmock.h>

#include <csignal>
#include <thread>

#include "app/contract/application_controller.h"
#include "app/contract/panel_type.h"
#include "data/root/player_login_manager.h"
#include "framework/services/performance/anr_detector.h"
#include "framework/services/storage/file_storage.h"
#include "platform/device/application.h"
#include "services/log/glog.h"
#include "services/reports/error_logger.h"
#include "services/support/support_desk.h"
#include "tests/support/application/running_game.h"
#include "tests/support/paths.h"

namespace Brannick {
namespace {

// Returns the reports that were sent to this path and contain the text.
std::vector<std::string> Received(const RunningGame& game, std::string_view path,
                                  std::string_view text = "") {
  std::vector<std::string> reports;
  for (const auto& [from, report] : game.Server.Reports()) {
    if (from == path && report.find(text) != std::string::npos) reports.push_back(report);
  }
  return reports;
}

testing::AssertionResult RunUntilAllIsSent(RunningGame& game) {
  return game.RunUntil(
      [&] {
        const auto* const services = game.Services();
        return services &&
               services->FileStorage()->GetAllFilesInDirectory("stored_logs", false).empty();
      },
      60);
}

TEST(ReportsTest, AnErrorArrivesOnceAndWithoutTheToken) {
  RunningGame game({.SteadyStart = {}});
  ASSERT_TRUE(game.Start());
  const std::string token = game.Services()->LoginManager()->Token();
  for (int i = 0; i < 3; ++i) {
    game.Driver.ExpectError("A hero is lost");
    GLog::Error("A hero is lost: " + token);
  }
  ASSERT_TRUE(RunUntilAllIsSent(game));
  const auto reports = Received(game, "dev/vantic/error", "A hero is lost");
  ASSERT_EQ(reports.size(), 1U);
  EXPECT_THAT(reports[0], testing::Not(testing::HasSubstr(token)));
}

TEST(ReportsTest, AsksForSupportRepliesAfterAVisitToTheSupportPage) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const auto hasAsked = [&](int times) {
    game.RunUntil([] { return false; }, 0.5);
    return game.Server.CountRequests("support/unread") == times;
  };
  const auto goAndComeBack = [&] {
    for (const bool hasFocus : {false, true}) {
      Platform::Application::Current().ReportFocus(hasFocus);
      game.Driver.Step(2);
    }
  };
  EXPECT_TRUE(hasAsked(1));
  goAndComeBack();
  EXPECT_TRUE(hasAsked(1));
  game.Services()->HelpshiftService()->ShowFAQ();
  goAndComeBack();
  EXPECT_TRUE(hasAsked(2));
  goAndComeBack();
  EXPECT_TRUE(hasAsked(2));
}

// Jobs that run for 5 seconds are logged as errors, unless they wait for the network.
TEST(ReportsTest, ASupportDeskThatDoesNotAnswerIsNoError) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  game.JobTimeout = 0;
  game.Server.SetScript("support/unread", {.Delay = std::chrono::minutes(1)});
  game.Services()->HelpshiftService()->Refresh();
  game.Driver.Advance(8);
  EXPECT_EQ(game.Server.CountRequests("support/unread"), 2);
}

// The watchdog writes its report while the main thread sleeps. Then the process is killed, as the
// operating system would kill a game that doesn't respond.
void StandStillAndDie(const std::filesystem::path& device) {
  RunningGame game({.SteadyStart = {}, .Folder = device});
  ASSERT_TRUE(game.Start());
  // Gives the watchdog a new logger, since each logger stores only one report of a stall. The old
  // logger may have stored one while the game started slowly on a busy machine.
  const auto watchdogs =
      game.Runtime.FindAll<Ostrel::Vantic::Performance::ANR::ANRDetectorLoader>();
  ASSERT_EQ(watchdogs.size(), 1U);
  watchdogs[0]->SetSaver(std::make_shared<ErrorLogger>(50, 16384));
  const auto hasReport = [&] {
    return !game.Services()->FileStorage()->GetAllFilesInDirectory("anr", false).empty();
  };
  for (int i = 0; i < 6000 && !hasReport(); ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  if (hasReport()) std::raise(SIGKILL);
}

TEST(ReportsTest, TheNextStartReportsAStallThatEndedInAKill) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto device = BuildFolder() / "killed" / "stall";
  std::filesystem::remove_all(device);
  EXPECT_EXIT(StandStillAndDie(device), testing::KilledBySignal(SIGKILL), "");

  RunningGame game({.SteadyStart = {}, .Folder = device});
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ASSERT_TRUE(RunUntilAllIsSent(game));
  game.Services()->ApplicationController()->ReloadGame("", true);
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ASSERT_TRUE(RunUntilAllIsSent(game));
  EXPECT_EQ(Received(game, "anr/stats").size(), 1U);
  EXPECT_EQ(Received(game, "api/player/init").size(), 1U)
      << "the login reports that the game was killed";
}

}  // namespace
}  // namespace Brannick
