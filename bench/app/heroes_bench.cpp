/*
 * Measures how fast the hero screens open and react for a player with a thousand heroes. The
 * fixture fills the tables, logs in and runs a frame; its helpers then tap or open something and
 * run the frame that follows. The opening benchmarks build a new fixture for each iteration, so
 * each opening is a first one. Scrolling, filtering and choosing reuse one fixture, whose screen
 * settles before the clock starts. Goals are in nanoseconds, so 300e6 is 300 ms.
 */
#include "bench/goals.h"
#include "data/tables/player/player.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/levels.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"

namespace {

using namespace Brannick;

// The login record repeats this number as HeroesCapacity, so change both together.
constexpr int kHeroCount = 1000;
const Bench::TimeGoal deck("BM_OpenDeck", 300e6);
const Bench::TimeGoal details("BM_OpenDetails", 300e6);
const Bench::TimeGoal ascension("BM_OpenAscension", 300e6);
const Bench::TimeGoal scroll("BM_ScrollDeck", 1e9 / 60);
const Bench::TimeGoal filter("BM_FilterDeck", 100e6);
const Bench::TimeGoal choice("BM_ChooseForAscension", 100e6);

// A player with very many heroes.
struct Heroes : ScreenTest {
  Heroes() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticHeroAscendRules>();
    ReceiveSample<Tables::StaticSettingsLevelTypes>();
    for (int id = 1; id <= kHeroCount; ++id) {
      // The remainders spread the heroes over templates 101 to 112 and one to five stars. Heroes 1
      // to 5 take the team position of their own number and the rest get 0: hero 7 has template
      // 108, three stars and position 0.
      Store<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {1}, Stars: {2}, SkillLevel: 1, TeamPositions: [{3}]}}",
                       id, 101 + id % 12, 1 + id % 5, id <= 5 ? id : 0));
    }
    Notify();
    LogIn("{Id: 1, TeamLevel: 9, HeroesCapacity: 1000}");
    Driver.Step();
  }
  void TestBody() override {}
  // Opens a screen and runs the frame in which it appears.
  void Show(PanelOpening opening) {
    Open(std::move(opening));
    Driver.Step();
  }
  void Tap(const char* name) {
    // A failed tap must not be counted as a very fast one, so it ends the run.
    if (!Driver.Tap(name)) throw std::runtime_error(name);
    Driver.Step();
  }
  void OpenDeck() { Tap("BottomMenu/Heroes"); }
  void Settle() { (void)Driver.RunUntilIdle(); }
  Ui::ScrollRectEx& Scroll() {
    return Driver.Find("DeckTab/Deck")
        ->GetInChildren<Ui::HeroSlotGridCollection>()
        ->Grid()
        ->Scroll();
  }
  void Step() { Driver.Step(); }
};

template <class Action>
void OpenFirst(benchmark::State& state, Action open) {
  for (auto _ : state) {
    state.PauseTiming();
    auto heroes = std::make_unique<Heroes>();
    state.ResumeTiming();
    open(*heroes);
    state.PauseTiming();
    // Destroys the fixture while the clock is stopped, since its teardown is not part of opening a
    // screen.
    heroes = nullptr;
    state.ResumeTiming();
  }
}

void BM_OpenDeck(benchmark::State& state) {
  OpenFirst(state, [](Heroes& heroes) { heroes.OpenDeck(); });
}
BENCHMARK(BM_OpenDeck)->Iterations(5);

void BM_OpenDetails(benchmark::State& state) {
  OpenFirst(state, [](Heroes& heroes) { heroes.Show(Ui::HeroInstanceDetailsConfig{}); });
}
BENCHMARK(BM_OpenDetails)->Iterations(5);

void BM_OpenAscension(benchmark::State& state) {
  OpenFirst(state, [](Heroes& heroes) { heroes.Show(Ui::AscendScreenPanelSetupConfig{}); });
}
BENCHMARK(BM_OpenAscension)->Iterations(5);

void BM_ScrollDeck(benchmark::State& state) {
  Heroes heroes;
  heroes.OpenDeck();
  heroes.Settle();
  // Asks for a height of at least 1000 / 4 * 100 = 25000, because scrolling a nearly empty list
  // would give a meaningless time.
  if (heroes.Scroll().Content()->Height() < kHeroCount / 4 * 100) state.SkipWithError("no heroes");
  float position = 1;
  for (auto _ : state) {
    // Each frame moves by 0.002, so 400 iterations go from 1 to about 0.2. The jump back to 1
    // matters only with more than about 490 iterations.
    position = position < 0.01F ? 1 : position - 0.002F;
    heroes.Scroll().SetNormalizedPosition(position, Platform::Axis::Vertical);
    heroes.Step();
  }
}
BENCHMARK(BM_ScrollDeck)->Iterations(400);

void BM_FilterDeck(benchmark::State& state) {
  Heroes heroes;
  heroes.OpenDeck();
  heroes.Settle();
  heroes.Tap("Sort");
  heroes.Settle();
  for (auto _ : state)
    heroes.Tap("FilterTooltip/Red");
}
BENCHMARK(BM_FilterDeck)->Iterations(20);

void BM_ChooseForAscension(benchmark::State& state) {
  Heroes heroes;
  heroes.Show(Ui::AscendScreenPanelSetupConfig{});
  heroes.Settle();
  for (auto _ : state)
    heroes.Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[0]");
}
BENCHMARK(BM_ChooseForAscension)->Iterations(20);

}  // namespace
