#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <filesystem>

#include "app/contract/application_controller.h"
#include "app/contract/game_master.h"
#include "app/contract/panel_type.h"
#include "bench/goals.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "data/tables/player/inventory.h"
#include "framework/services/assets/assets_loader.h"
#include "net/contract/network_communicator.h"
#include "net/requests/start_requests.h"
#include "tests/support/application/process_use.h"
#include "tests/support/application/running_game.h"
#include "tests/support/paths.h"
#include "tests/support/tables/sample_game.h"
#include "tests/support/tables/written_tables.h"

namespace {

using namespace Brannick;

const Bench::TimeGoal firstStart("BM_FirstStart", 500e6);
const Bench::TimeGoal firstTap("BM_StartToFirstTap", 1e9);
const Bench::TimeGoal restart("BM_Restart", 300e6);
const Bench::TimeGoal largeFirstStart("BM_LargeFirstStart/1", 500e6);
const Bench::TimeGoal largeFirstStartAt60("BM_LargeFirstStart/16", 1e9);
const Bench::TimeGoal largeSecondStart("BM_LargeSecondStart", 100e6);
const Bench::TimeGoal idle("BM_IdleMainScreen", 20e3);
// Includes 1 ms, because the game's loop checks for the server's answers only every 1 ms.
const Bench::TimeGoal roundTrip("BM_RoundTrip", 500e3 + 1e6);
const Bench::TimeGoal records("BM_Apply500Records", 300e3);

// Uses the real clock. With the simulated clock, the default in tests, `RunningGame` sleeps before
// each frame until the game's services exist, which would slow down the start.
const RunningGame::Options inRealTime{.SteadyStart = {}};

void Check(benchmark::State& state, const testing::AssertionResult& result) {
  if (!result) state.SkipWithError(result.message());
}

// The start on a new device, until the player is asked to accept the privacy policy.
void BM_FirstStart(benchmark::State& state) {
  for (auto _ : state) {
    RunningGame game(inRealTime);
    Check(state, game.RunUntil([&] { return game.Driver.IsSeen("PrivacyPolicy/Panel"); }));
  }
}
BENCHMARK(BM_FirstStart)->Unit(benchmark::kMillisecond);

// The median of ten starts, until a tap on the main screen has an effect. Each start is a new
// process, with a player who has nearly everything.
void BM_StartToFirstTap(benchmark::State& state) {
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("first_tap_" + std::to_string(getpid()));
  const std::string command =
      (BuildFolder() / "first_tap").string() + " " + folder.string() + " 2> /dev/null";
  const auto measure = [&] {
    const auto start = std::chrono::steady_clock::now();
    FILE* const player = popen(command.c_str(), "r");
    char line[16] = "";
    const bool hasTapped = player && std::fgets(line, sizeof line, player);
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    if (!player || pclose(player) != 0 || !hasTapped) state.SkipWithError("the client failed");
    return passed.count();
  };
  measure();  // not counted, since the first start downloads everything
  std::array<double, 10> seconds;
  for (auto _ : state) {
    std::ranges::generate(seconds, measure);
    std::ranges::sort(seconds);
    state.SetIterationTime(seconds[seconds.size() / 2]);
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(BM_StartToFirstTap)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// Also checks that a restart leaves no open files, threads or memory behind.
void BM_Restart(benchmark::State& state) {
  RunningGame game;
  Check(state, game.Start());
  const auto measure = [&] {
    Check(state, game.Driver.RunUntilIdle());
    game.Driver.TakeLog();
    return ProcessUse::Measure(*game.Services()->ThreadPool());
  };
  ProcessUse before;
  int restarts = 0;
  for (auto _ : state) {
    game.Services()->ApplicationController()->ReloadGame("", true);
    Check(state, game.RunUntil([&] { return !game.Services(); }));
    Check(state, game.RunUntilShown(PanelType::MainScreen));
    if (++restarts != 50) continue;
    state.PauseTiming();
    before = measure();
    state.ResumeTiming();
  }
  // Allows a growth of 400 kB, since the use of memory also changes without a leak.
  const std::string growth = measure().GrowthSince(before, 400);
  if (!growth.empty()) state.SkipWithError(growth.c_str());
}
BENCHMARK(BM_Restart)->Unit(benchmark::kMillisecond)->Iterations(100);

// A frame of the main screen when nothing happens.
void BM_IdleMainScreen(benchmark::State& state) {
  RunningGame game;
  Check(state, game.Start());
  Check(state, game.Driver.RunUntilIdle());
  for (auto _ : state)
    game.Runtime.Step(1.0 / 60);
}
BENCHMARK(BM_IdleMainScreen);

// Makes the static data large: forty tables with at least 20 MB in all.
void MakeLarge(Server::GameServer& server) {
  for (const auto& file :
       std::filesystem::directory_iterator(BuildFolder() / "content/static_data")) {
    const std::string name = file.path().filename();
    std::vector<uint8_t> table = SampleBytes(name);
    table.resize(std::max<size_t>(table.size(), 512 * 1024));
    server.ReplaceTable(name, std::move(table));
  }
}

bool IsLoggedIn(const RunningGame& game) {
  return game.Services() && game.Services()->LoginManager()->IsLoggedIn();
}

// The argument is the time from one frame to the next in milliseconds.
void BM_LargeFirstStart(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto game = std::make_unique<RunningGame>(inRealTime);
    game->Frame = std::chrono::milliseconds(state.range(0));
    MakeLarge(game->Server);
    state.ResumeTiming();
    Check(state, game->RunUntil([&] { return IsLoggedIn(*game); }));
    state.PauseTiming();
    game = nullptr;
    state.ResumeTiming();
  }
}
BENCHMARK(BM_LargeFirstStart)->Arg(1)->Arg(16)->Iterations(3)->Unit(benchmark::kMillisecond);

void BM_LargeSecondStart(benchmark::State& state) {
  RunningGame game(inRealTime);
  MakeLarge(game.Server);
  Check(state, game.Start());
  for (auto _ : state) {
    state.PauseTiming();
    game.Services()->ApplicationController()->ReloadGame("", true);
    Check(state, game.RunUntil([&] { return !game.Services(); }));
    state.ResumeTiming();
    Check(state, game.RunUntil([&] { return IsLoggedIn(game); }));
  }
}
BENCHMARK(BM_LargeSecondStart)->Iterations(5)->Unit(benchmark::kMillisecond);

// Measures a request and its answer. Waits until all pictures have been loaded, since their
// downloads use the same connection.
void BM_RoundTrip(benchmark::State& state) {
  RunningGame game;
  Check(state, game.Start());
  auto& services = *game.Services();
  Check(state, game.RunUntil([&] { return !services.AssetsLoader()->IsLoading(); }));
  for (auto _ : state) {
    bool isAnswered = false;
    services.NetworkCommunicator()->SendRequest(
        std::make_shared<Net::EmptyRequest>(*services.LoginManager(), false),
        {.ResponseReceived = [&](const auto&) { isAnswered = true; }});
    Check(state, game.RunUntil([&] { return isAnswered; }));
  }
}
BENCHMARK(BM_RoundTrip);

void BM_Apply500Records(benchmark::State& state) {
  Platform::Runtime runtime;
  Data::DataRoot dataRoot;
  std::vector<std::vector<uint8_t>> heroes;
  std::vector<DataUpdatedNotification> batch;
  for (int i = 1; i <= 500; ++i) {
    heroes.push_back(WrittenBytes<Tables::PlayerHeroRef>("{Id: " + std::to_string(i) + "}"));
    batch.push_back({.Name = std::string(Tables::PlayerHeroRef::TypeName)});
  }
  for (auto _ : state) {
    for (const auto& hero : heroes)
      dataRoot.Store(Tables::PlayerHeroRef::TypeName, hero);
    dataRoot.NotifyDataUpdated(batch);
  }
}
BENCHMARK(BM_Apply500Records);

}  // namespace
