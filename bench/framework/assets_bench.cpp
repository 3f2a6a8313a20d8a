#include <random>

#include "bench/cpu_time.h"
#include "bench/goals.h"
#include "framework/core/log/log_io.h"
#include "framework/core/log/ostrel_logger.h"
#include "tests/framework/services/assets/web_assets.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Bench::CpuSeconds;

struct LogFolder final : Core::ILogPathProvider {
  std::string GetPath() override {
    return Platform::Host::Current().Device().PersistentDataFolder / "logs";
  }
};

// A game that runs at 60 frames a second. It writes its log to a file, as the shipped game does.
struct Game : WebAssets {
  Game() {
    const auto file = std::make_shared<Core::LogIO>(std::make_shared<LogFolder>(),
                                                    std::make_shared<Core::UnixTimeProvider>());
    const auto logger = std::make_shared<Core::OstrelLogger>(Clock, file, nullptr);
    logger->IsVerboseMode = false;
    logger->SetDispatcher(Dispatcher);
    Services.Logger = logger;
  }

  // Returns how long the main thread works until the condition holds, in seconds. Sleep between
  // frames doesn't count.
  template <class Condition>
  double PlayUntil(Condition condition) {
    double seconds = 0;
    auto frame = std::chrono::steady_clock::now();
    while (!condition()) {
      const double start = CpuSeconds();
      Step();
      seconds += CpuSeconds() - start;
      std::this_thread::sleep_until(frame += std::chrono::microseconds(16'667));
    }
    return seconds;
  }
};

// Loads a thousand pictures that are on the device. Measures the main thread's time for each
// picture, or the time until all are loaded.
void LoadPictures(benchmark::State& state, bool countsMainThread) {
  constexpr int count = 1000;
  const Bytes picture = PictureOf(64, {10, 20, 30, 255});
  for (auto _ : state) {
    Game game;
    for (int i = 1; i <= count; ++i)
      WriteFile(game.DataFolder() / "assets" / (std::to_string(i) + ".png"), picture);
    game.Start();
    const auto start = std::chrono::steady_clock::now();
    double seconds = CpuSeconds();
    int loaded = 0;
    for (int i = 1; i <= count; ++i)
      game.Loader->LoadAssetAsync(i)->OnCompleted([&](AssetHandle&) { ++loaded; });
    seconds = CpuSeconds() - seconds + game.PlayUntil([&] { return loaded == count; });
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    state.SetIterationTime(countsMainThread ? seconds / count : passed.count());
  }
}

void LoadPicture(benchmark::State& state) {
  LoadPictures(state, true);
}
BENCHMARK(LoadPicture)->UseManualTime()->Iterations(3);
const Bench::TimeGoal pictureGoal("LoadPicture", 50'000);

void LoadThousandPictures(benchmark::State& state) {
  LoadPictures(state, false);
}
BENCHMARK(LoadThousandPictures)->UseManualTime()->Iterations(3);
const Bench::TimeGoal allPicturesGoal("LoadThousandPictures", 1e9);

// Measures how long the main thread works on a file of 10 MB until it is checked, stored and shown.
void FinishDownload(benchmark::State& state) {
  Platform::Bitmap noise{1600, 1600, Bytes(1600 * 1600 * 4)};
  std::mt19937 random(1);
  for (uint8_t& part : noise.Pixels)
    part = static_cast<uint8_t>(random());
  const Bytes file = Platform::EncodePng(noise);
  for (auto _ : state) {
    Game game;
    game.Files.Names[1] = NameWithHash("large", file);
    game.Start();
    const auto handle = game.Loader->LoadAssetAsync(1);
    game.StepUntil([&] { return game.Server->IsWaitingForResponse(); });
    Bytes answer = file;
    double seconds = CpuSeconds();
    game.Server->Answer(std::move(answer));
    seconds = CpuSeconds() - seconds + game.PlayUntil([&] { return handle->IsCompleted(); });
    state.SetIterationTime(seconds);
  }
}
BENCHMARK(FinishDownload)->UseManualTime()->Iterations(5);
const Bench::TimeGoal downloadGoal("FinishDownload", 1e6);

}  // namespace
}  // namespace Ostrel::Vantic::Assets
