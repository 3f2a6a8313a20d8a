#include "app/contract/panel_type.h"
#include "bench/goals.h"
#include "data/tables/static/game_settings.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "tests/support/app/screen_test.h"

namespace {

using namespace Brannick;

const Bench::TimeGoal kept("BM_OpenKeptScreen", 100e3);
const Bench::TimeGoal fresh("BM_OpenNewScreen", 1e6);
const Bench::TimeGoal firstOne("BM_OpenFirstScreen", 2e6);
const Bench::TimeGoal ready("BM_ScreenTest", 10e6);

// A screen with 300 objects.
class LargeBenchPanel : public PanelBehaviour {
 public:
  LargeBenchPanel() : PanelBehaviour(PanelType::Marketplace) {}
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    for (auto& object : _objects)
      fields("_object", {object});
  }

 private:
  Platform::Handle<Platform::GameObject> _objects[300];
};
class OtherBenchPanel : public PanelBehaviour {
 public:
  OtherBenchPanel() : PanelBehaviour(PanelType::EventsOverview) {}
};

const Platform::Registered<LargeBenchPanel, OtherBenchPanel> registered;

struct Screens : ScreenTest {
  explicit Screens(const std::string& keptScreens) {
    Receive<Tables::GameSettings>("{PanelSwitchingMethod: 1, PreserveScreensAndroidHd: \"" +
                                  keptScreens + "\"}");
  }
  void TestBody() override {}
  void Show(PanelType type) { ScreenTest::Screens().Open(type); }
  void Step() { Driver.Step(); }
};

void OpenAgain(benchmark::State& state, const std::string& keptScreens) {
  Screens screens(keptScreens);
  screens.Show(PanelType::Marketplace);
  for (auto _ : state) {
    state.PauseTiming();
    screens.Show(PanelType::EventsOverview);
    screens.Step();
    state.ResumeTiming();
    screens.Show(PanelType::Marketplace);
  }
}

void BM_OpenKeptScreen(benchmark::State& state) {
  OpenAgain(state, "Marketplace;EventsOverview");
}
BENCHMARK(BM_OpenKeptScreen)->Iterations(2000);

void BM_OpenNewScreen(benchmark::State& state) {
  OpenAgain(state, "");
}
BENCHMARK(BM_OpenNewScreen)->Iterations(500);

// Measures opening a screen for the first time, which includes reading its layout.
void BM_OpenFirstScreen(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto screens = std::make_unique<Screens>("");
    state.ResumeTiming();
    screens->Show(PanelType::Marketplace);
    state.PauseTiming();
    screens = nullptr;
    state.ResumeTiming();
  }
}
BENCHMARK(BM_OpenFirstScreen)->Iterations(50);

// Measures the setup that each test of a screen needs. In these tests, the tabs of the main screen
// are empty.
void BM_ScreenTest(benchmark::State& state) {
  for (auto _ : state)
    Screens screens("");
}
BENCHMARK(BM_ScreenTest);

}  // namespace
