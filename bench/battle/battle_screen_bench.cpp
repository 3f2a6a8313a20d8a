/*
 * Measures the battle screen with its drawing, first while bombs explode on the largest board and
 * then while the player picks a team from a thousand heroes. For the bombs, each iteration sets up
 * a fight, taps the middle and times the frames one by one; the benchmarks report either their
 * mean or one of the slowest. The picker is timed from opening to its first picture, and then for
 * each step of a drag through the list. Goals are in nanoseconds and manual times in seconds.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <vector>

#include "base/format.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/setup/records/battle_game_config.h"
#include "bench/goals.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/inventory.h"
#include "platform/device/host.h"
#include "platform/picture/screen_picture.h"
#include "tests/support/battle_scene/battle_screen.h"

namespace Brannick::BattleScene {
namespace {

// The size of the pictures for the colour bomb and the picker; the chain of bombs brings its own
// sizes.
constexpr int kWidth = 540;
constexpr int kHeight = 960;

// Goals for a frame, both game and drawing. They leave time to spare at 60 frames a second.
const Bench::TimeGoal average("BM_PictureOfColorBomb", 8e6);
const Bench::TimeGoal slow("BM_SlowPictureOfColorBomb", 16e6);

// The numbers in these names come from the Args of the benchmark below, so a changed size must be
// changed in both places.
const Bench::TimeGoal chainOnPhone("BM_SlowPictureOfBombs/540/1170", 16.7e6);
const Bench::TimeGoal chainInWideWindow("BM_SlowPictureOfBombs/1920/1080", 16.7e6);
const Bench::TimeGoal chainInHighWindow("BM_SlowPictureOfBombs/1080/1920", 16.7e6);
const Bench::TimeGoal chainOnLargeDisplay("BM_SlowPictureOfBombs/3840/2160", 16.7e6);

// The largest board, with 8 by 7 slots. The bomb in the middle is tapped.
struct LargeBoard : BattleScreen {
  // Counted from zero, so this is the fourth column and the fourth row.
  static constexpr Battle::Point2Int kMiddle{3, 3};

  void TestBody() override {}

  // Returns the real time for each frame, the slowest first. Several threads draw a frame, so the
  // CPU time of one thread would say less.
  std::vector<double> Play(uint32_t seed, const ItemsAt& bombs, int pictures, int width = kWidth,
                           int height = kHeight) {
    Platform::Host::Current().Device().Screen.Resize(width, height);
    Fight(10, seed, {}, bombs);
    // The opening of the fight and its first drawing happen before the clock starts, so they do
    // not appear among the measured frames.
    Driver.Advance(1);
    Platform::ScreenPicture::Current().Draw(width, height);
    // The tap itself is not timed, only the frames that follow from it.
    Controller().OnGridSlotClick(kMiddle);
    std::vector<double> seconds;
    for (int picture = 0; picture < pictures; ++picture) {
      const auto begin = std::chrono::steady_clock::now();
      Driver.Step();
      Platform::ScreenPicture::Current().Draw(width, height);
      const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
      seconds.push_back(passed.count());
    }
    std::ranges::sort(seconds, std::greater<>());
    return seconds;
  }

  std::vector<double> PlayColorBomb(uint32_t seed) {
    return Play(seed, {{kMiddle, Battle::New<Battle::ColorBomb>(Battle::ElementColor::Purple)}},
                90);
  }

  // The first bomb hits four others, and these hit more.
  std::vector<double> PlayChain(uint32_t seed, int width, int height) {
    using enum Battle::ElementColor;
    // Four bombs lie in the row or column of the middle one, at its ends. The two vertical bombs
    // in the corners (0, 0) and (6, 6) are in neither line, so they need a later bomb to set them
    // off.
    return Play(seed,
                {{kMiddle, Battle::New<Battle::CrossBomb>()},
                 {{0, 3}, Battle::New<Battle::ColorBomb>(Purple)},
                 {{6, 3}, Battle::New<Battle::ColorRadialBomb>(Red)},
                 {{3, 0}, Battle::New<Battle::BigCrossBomb>()},
                 {{3, 6}, Battle::New<Battle::CrossBomb>()},
                 {{0, 0}, Battle::New<Battle::VerticalBomb>()},
                 {{6, 6}, Battle::New<Battle::VerticalBomb>()}},
                200, width, height);
  }
};

void BM_PictureOfColorBomb(benchmark::State& state) {
  LargeBoard board;
  uint32_t seed = 0;
  for (auto _ : state) {
    double sum = 0;
    // Iterations use the seeds 1 to 10, so the fights differ within a run but are the same from
    // run to run.
    const auto seconds = board.PlayColorBomb(++seed);
    for (const double each : seconds)
      sum += each;
    // The mean over the 90 frames. A single slow frame hardly shows here, which is why the next
    // benchmark looks at the slow end.
    state.SetIterationTime(sum / static_cast<double>(seconds.size()));
  }
}
BENCHMARK(BM_PictureOfColorBomb)->UseManualTime()->Iterations(10);

// Measures the 99th percentile of the time for a frame.
void BM_SlowPictureOfColorBomb(benchmark::State& state) {
  LargeBoard board;
  uint32_t seed = 0;
  for (auto _ : state) {
    const auto seconds = board.PlayColorBomb(++seed);
    // With 90 frames, 90 / 100 is 0, so this is the slowest frame of the fight.
    state.SetIterationTime(seconds[seconds.size() / 100]);
  }
}
BENCHMARK(BM_SlowPictureOfColorBomb)->UseManualTime()->Iterations(10);

void BM_SlowPictureOfBombs(benchmark::State& state) {
  LargeBoard board;
  uint32_t seed = 0;
  for (auto _ : state) {
    const auto seconds =
        board.PlayChain(++seed, static_cast<int>(state.range(0)), static_cast<int>(state.range(1)));
    // With 200 frames, 200 / 100 is 2, so this is the third slowest frame.
    state.SetIterationTime(seconds[seconds.size() / 100]);
  }
}
BENCHMARK(BM_SlowPictureOfBombs)
    ->Args({540, 1170})
    ->Args({1920, 1080})
    ->Args({1080, 1920})
    ->Args({3840, 2160})
    ->UseManualTime()
    ->Iterations(10);

// The list for choosing a team must appear at once, even with a thousand heroes.
const Bench::TimeGoal picker("BM_OpenPicker", 300e6);
const Bench::TimeGoal scrolling("BM_PictureOfScrolledPicker", 16e6);

// A player with a thousand heroes and a stored battle setup, ready to open the screen for choosing
// a team.
struct Picker : BattleScreen {
  void TestBody() override {}

  Picker() {
    for (int id = 1; id <= 1000; ++id) {
      // Only heroes 1 to 5 are in the team. Hero 13, for example, has template 102, four stars and
      // position 0.
      Store<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {1}, Stars: {2}, SkillLevel: 1, TeamPositions: [{3}]}}",
                       id, 101 + id % 12, 1 + id % 5, id <= 5 ? id : 0));
    }
    Notify();
    LogIn("{Id: 1, TeamLevel: 9, HeroesCapacity: 1000}");
    EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, BytesOf(SampleBattle())));
  }
  // Ends with a drawing, so the measured opening lasts until there is a picture and not just until
  // the screen exists.
  void Show() {
    Open(Battles.GetBattleConfig(Tables::LevelType::Campaign)->CreateBattleConfig(1, false, true));
    Platform::ScreenPicture::Current().Draw(kWidth, kHeight);
  }
  // Prepares the drag: waits until the screen has had time to appear, then presses the list and
  // keeps hold of it for Scroll.
  void Edit() {
    Show();
    Driver.Advance(2);
    EXPECT_TRUE(Driver.Press("Picker/Sheet/List/Grid"));
  }
  // Needs the press from Edit. Each call drags 12 further in the same direction, which makes 2400
  // over the 200 iterations.
  void Scroll() {
    Driver.MoveBy({0, 12}, 1);
    Platform::ScreenPicture::Current().Draw(kWidth, kHeight);
  }
};

void BM_OpenPicker(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    // A new screen for each iteration, built and destroyed while the clock is stopped, so that
    // nothing from an earlier opening helps the next.
    auto screen = std::make_unique<Picker>();
    state.ResumeTiming();
    screen->Show();
    state.PauseTiming();
    screen = nullptr;
    state.ResumeTiming();
  }
}
BENCHMARK(BM_OpenPicker)->Iterations(5);

void BM_PictureOfScrolledPicker(benchmark::State& state) {
  Picker screen;
  screen.Edit();
  for (auto _ : state)
    screen.Scroll();
}
BENCHMARK(BM_PictureOfScrolledPicker)->Iterations(200);

}  // namespace
}  // namespace Brannick::BattleScene
