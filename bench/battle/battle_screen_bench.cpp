#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "base/format.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/setup/records/battle_game_config.h"
#include "bench/goals.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/inventory.h"
#include "platform/picture/screen_picture.h"
#include "tests/support/battle_scene/battle_screen.h"

namespace Brannick::BattleScene {
namespace {

constexpr int kWidth = 540;
constexpr int kHeight = 960;

// Game and drawing together, for 60 pictures a second with room to spare.
const Bench::TimeGoal average("BM_PictureOfColorBomb", 8e6);
const Bench::TimeGoal slow("BM_SlowPictureOfColorBomb", 16e6);

struct LargeBoard : BattleScreen {
  void TestBody() override {}

  // The time of each picture while a colour bomb goes off on a board of nine by nine.
  std::vector<double> PlayColorBomb(uint32_t seed) {
    const Battle::Point2Int middle{4, 4};
    Fight(10, seed, {}, {{middle, Battle::New<Battle::ColorBomb>(Battle::ElementColor::Purple)}});
    Driver.Advance(1);
    Controller().OnGridSlotClick(middle);
    std::vector<double> seconds;
    for (int picture = 0; picture < 90; ++picture) {
      const auto begin = std::chrono::steady_clock::now();
      Driver.Step();
      Platform::ScreenPicture::Current().Draw(kWidth, kHeight);
      seconds.push_back(
          std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    }
    return seconds;
  }
};

void BM_PictureOfColorBomb(benchmark::State& state) {
  LargeBoard board;
  uint32_t seed = 0;
  for (auto _ : state) {
    double sum = 0;
    const auto seconds = board.PlayColorBomb(++seed);
    for (const double each : seconds)
      sum += each;
    state.SetIterationTime(sum / static_cast<double>(seconds.size()));
  }
}
BENCHMARK(BM_PictureOfColorBomb)->UseManualTime()->Iterations(10);

// Ninety-nine of a hundred are faster.
void BM_SlowPictureOfColorBomb(benchmark::State& state) {
  LargeBoard board;
  uint32_t seed = 0;
  for (auto _ : state) {
    auto seconds = board.PlayColorBomb(++seed);
    std::ranges::sort(seconds);
    state.SetIterationTime(seconds[seconds.size() * 99 / 100]);
  }
}
BENCHMARK(BM_SlowPictureOfColorBomb)->UseManualTime()->Iterations(10);

// Who has a thousand heroes still sees the choice of a team at once.
const Bench::TimeGoal picker("BM_OpenPicker", 300e6);
const Bench::TimeGoal scrolling("BM_PictureOfScrolledPicker", 16e6);

struct Picker : BattleScreen {
  void TestBody() override {}

  Picker() {
    for (int id = 1; id <= 1000; ++id) {
      Store<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {1}, Stars: {2}, SkillLevel: 1, TeamPositions: [{3}]}}",
                       id, 101 + id % 12, 1 + id % 5, id <= 5 ? id : 0));
    }
    Notify();
    LogIn("{Id: 1, TeamLevel: 9, HeroesCapacity: 1000}");
    EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, BytesOf(SampleBattle())));
  }
  void Show() {
    Open(Battles.GetBattleConfig(Tables::LevelType::Campaign)->CreateBattleConfig(1, false, true));
    Platform::ScreenPicture::Current().Draw(kWidth, kHeight);
  }
  void Edit() {
    Show();
    Driver.Advance(2);
    EXPECT_TRUE(Driver.Tap("Heroes/Slots[0]"));
    Driver.Advance(1);
    EXPECT_TRUE(Driver.Press("Picker/Grid"));
  }
  void Scroll() {
    Driver.MoveBy({0, 12}, 1);
    Platform::ScreenPicture::Current().Draw(kWidth, kHeight);
  }
};

void BM_OpenPicker(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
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
