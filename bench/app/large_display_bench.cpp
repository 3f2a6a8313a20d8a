// Measures game and drawing together, in a window that fills a large display. The goal is 60 frames
// per second.
#include <algorithm>
#include <chrono>
#include <functional>
#include <vector>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "bench/goals.h"
#include "platform/device/host.h"
#include "platform/picture/screen_picture.h"
#include "platform/ui/input.h"
#include "tests/support/application/running_game.h"

namespace {

using namespace Brannick;

// The goals are in nanoseconds: 16.7e6 is one frame at 60 frames per second.
const Bench::TimeGoal mainScreen("BM_SlowPictureOfMainScreen", 16.7e6);
const Bench::TimeGoal rays("BM_SlowPictureOfRays", 16.7e6);
const Bench::TimeGoal list("BM_SlowPictureOfScrolledHeroes", 16.7e6);

struct LargeDisplay : RunningGame {
  static constexpr int kWidth = 3840;
  static constexpr int kHeight = 2160;

  explicit LargeDisplay(benchmark::State& state) : RunningGame({.IsVeteran = true}), State(state) {
    Platform::Host::Current().Device().Screen.Resize(kWidth, kHeight);
    Check(Start());
  }

  // Turns a failed step into a skipped benchmark. The caller goes on after this, but a measuring
  // loop that starts later runs no iterations.
  void Check(const testing::AssertionResult& result) {
    if (!result) State.SkipWithError(result.message());
  }
  // Measures the 99th percentile of the time for a frame.
  void Measure(const std::function<void()>& move = [] {}) {
    constexpr int kPictures = 300;
    constexpr int kFirst = 60;  // not measured, since a new screen is still moving at first
    for (auto _ : State) {
      std::vector<double> seconds;
      for (int picture = 0; picture < kFirst + kPictures; ++picture) {
        // Runs before the clock starts, so the cost of simulating input is not part of the frame.
        move();
        const auto begin = std::chrono::steady_clock::now();
        // The game advances by the same 1/60 s however long the drawing takes, so a slow machine
        // plays through the same moments as a fast one.
        Runtime.Step(1.0 / 60);
        Platform::ScreenPicture::Current().Draw(kWidth, kHeight);
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
        if (picture >= kFirst) seconds.push_back(passed.count());
      }
      std::ranges::sort(seconds, std::greater<>());
      // The slowest frames come first, and 300 / 100 = 3 selects the fourth slowest: three of the
      // 300 measured frames took at least as long.
      State.SetIterationTime(seconds[kPictures / 100]);
    }
  }

  benchmark::State& State;
};

void BM_SlowPictureOfMainScreen(benchmark::State& state) {
  LargeDisplay game(state);
  game.Measure();
}
BENCHMARK(BM_SlowPictureOfMainScreen)->UseManualTime()->Iterations(1);

// Measures a popup with rays that turn behind it.
void BM_SlowPictureOfRays(benchmark::State& state) {
  LargeDisplay game(state);
  game.Services()->PanelsManager()->Open(PanelType::BuyPortalSmashEnergyPopup);
  game.Check(game.RunUntilShown(PanelType::BuyPortalSmashEnergyPopup));
  game.Measure();
}
BENCHMARK(BM_SlowPictureOfRays)->UseManualTime()->Iterations(1);

void BM_SlowPictureOfScrolledHeroes(benchmark::State& state) {
  LargeDisplay game(state);
  game.Check(game.Driver.Tap("BottomMenu/Heroes"));
  game.Driver.Advance(2);
  // The pointer stays pressed from here on, so the moves below drag the list.
  game.Check(game.Driver.Press("DeckTab/HeroSlotSelectableGridCollectionSlot[4]"));
  game.Measure([picture = 0]() mutable {
    Platform::Input& input = Platform::Input::Current();
    // Changes direction after about 50 frames, which keeps the pointer within a limited stretch:
    // calls 1 to 49 add up to 1176, and the next 50 take back 1200. The counter lives in the
    // lambda and also runs during the unmeasured frames.
    const float offset = ++picture % 100 < 50 ? 24 : -24;
    input.ReportMove(input.PointerPosition() + Platform::Vector2{0, offset});
  });
}
BENCHMARK(BM_SlowPictureOfScrolledHeroes)->UseManualTime()->Iterations(1);

}  // namespace
