/*
 * Measures how fast the summon preview and the item inventory open for a player with 500 items.
 * The fixture receives the static tables, sets the client configuration, stores the items, logs in
 * and runs a frame. Each iteration then opens one screen in a new fixture, and the time covers the
 * opening and the frame after it, but neither the setup nor the teardown.
 */
#include "app/contract/client_configs.h"
#include "bench/goals.h"
#include "data/tables/player/inventory.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/skills.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/screens.h"

namespace {

using namespace Brannick;

constexpr int kItems = 500;
// Both goals are in nanoseconds, so each allows 100 ms.
const Bench::TimeGoal summon("BM_OpenSummon", 100e6);
const Bench::TimeGoal inventory("BM_OpenInventory", 100e6);

// A player with very many items.
struct Items : ScreenTest {
  Items() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticLoots>();
    ReceiveSample<Tables::StaticSkills>();
    ReceiveSample<Tables::StaticSkillLevels>();
    ReceiveSample<Tables::StaticSummons>();
    Services.SetClientConfigs(Platform::ReadObject(R"(object "Configs" {
        Transform {} ClientConfigs { _itemsClientConfig: "./Items" }
        object "Items" { Transform {} ItemsClientConfig { _categories: [
          { Category: General CategoryMode: IncludesAllTypesExceptForListed }
          { Category: BattleItems Types: [BattleItem] }
        ] } } })",
                                                   "configs")
                                  .Get<ClientConfigs>());
    for (int id = 1; id <= kItems; ++id) {
      // The 500 items share 50 templates, ten items to each: item 49 gets template 50, and item 50
      // starts again at template 1.
      Store<Tables::PlayerItemRef>(
          Base::Format("{{Id: {0}, ItemTpl: {1}, Amount: 3}}", id, 1 + id % 50));
    }
    Notify();
    LogIn("{Id: 1, SummonColor: Green}");
    Driver.Step();
  }
  void TestBody() override {}
  // Opens a screen and runs the frame in which it appears.
  void Show(PanelOpening opening) {
    Open(std::move(opening));
    Driver.Step();
  }
  // Returns the first epic summon in the collection. It throws if there is none, since the preview
  // cannot be measured without a slot to show. The search runs inside the timed part of
  // BM_OpenSummon.
  std::shared_ptr<Model::SummonSlotData> EpicSummon() {
    for (const auto& slot : Player.SummonsCollection().AllSummons())
      if (slot->Type() == Model::SummonType::Epic) return slot;
    throw std::runtime_error("There is no epic summon");
  }
};

template <class Open>
void OpenFirst(benchmark::State& state, Open open) {
  for (auto _ : state) {
    state.PauseTiming();
    // A new fixture for each iteration keeps a screen that is already open, or data loaded for it,
    // from making later openings faster.
    auto items = std::make_unique<Items>();
    state.ResumeTiming();
    open(*items);
    state.PauseTiming();
    // The teardown happens while the clock is stopped.
    items = nullptr;
    state.ResumeTiming();
  }
}

void BM_OpenSummon(benchmark::State& state) {
  OpenFirst(state, [](Items& items) {
    items.Show(Ui::SummonPreviewScreenSetupConfig{items.EpicSummon()});
  });
}
BENCHMARK(BM_OpenSummon)->Iterations(10);

void BM_OpenInventory(benchmark::State& state) {
  OpenFirst(state, [](Items& items) { items.Show(PanelType::ItemsInventory); });
}
BENCHMARK(BM_OpenInventory)->Iterations(10);

}  // namespace
