#include <benchmark/benchmark.h>

#include "bench/goals.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

constexpr int kRowHeight = 100;
constexpr size_t kInView = 40;

class BenchCard : public BasicGridCollectionSlot<std::string> {
 public:
  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_name));
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& item) override { _name->SetText(*item); }

 private:
  Platform::Handle<Platform::Label> _name;
};
using BenchGrid = CollectionOf<BenchCard>;
const Platform::Registered<BenchCard> registeredCard;
const Platform::Registered<BenchGrid> registeredGrid("BenchGrid");

// A list with ten rows of four cards in view. Each card has seven objects.
struct List {
  explicit List(int64_t count) {
    auto items = std::make_shared<BenchGrid::Items>();
    for (int64_t i = 0; i < count; ++i)
      items->push_back(std::make_shared<std::string>("entry " + std::to_string(i)));
    Items = std::move(items);
    Runtime.Step(0);
  }

  Platform::Runtime Runtime;
  BenchGrid& Grid = *Platform::ReadObject(R"(
    object "List" {
      RectTransform { _sizeDelta: (400, 1000) }
      BenchGrid {}
      object "LoopGrid" {
        RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) }
        ScrollRectEx { _content: "./Content" _scrollsHorizontally: false }
        LoopGrid { _elementTemplate: "./Card" _grid: "./Content" }
        object "Content" {
          RectTransform { _anchorMin: (0, 1) _anchorMax: (1, 1) _pivot: (0, 1) _anchoredPosition: (0, 0) _sizeDelta: (0, 0) }
          VirtualGridLayoutGroup {}
        }
        object "Card" {
          active: false
          RectTransform {}
          Image {}
          BenchCard { _name: "./Name" }
          object "Name" { RectTransform {} Label {} }
          object "Level" { RectTransform {} Label { _text: "12" } }
          object "Face" { RectTransform {} Image {} }
          object "Frame" { RectTransform {} Image {} }
          object "Star" { RectTransform {} Image {} }
          object "Badge" { RectTransform {} Image {} }
        }
      }
    })",
                                          "bench", &Platform::Canvas::Create())
                         .Get<BenchGrid>();
  BenchGrid::ItemsPointer Items;
};

void ListOpens(benchmark::State& state) {
  List list(state.range(0));
  for (auto _ : state) {
    list.Grid.Setup(list.Items);
    list.Runtime.Step(0.016F);
    state.PauseTiming();
    list.Grid.Clear();
    list.Runtime.Step(0.016F);
    state.ResumeTiming();
  }
}
BENCHMARK(ListOpens)->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal shortOpens("ListOpens/100", 1'000'000);
const Bench::TimeGoal longOpens("ListOpens/100000", 1'000'000);

void ListOpensAgain(benchmark::State& state) {
  List list(state.range(0));
  for (auto _ : state) {
    list.Grid.Setup(list.Items);
    list.Runtime.Step(0.016F);
  }
}
BENCHMARK(ListOpensAgain)->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal shortAgain("ListOpensAgain/100", 400'000);
const Bench::TimeGoal longAgain("ListOpensAgain/100000", 400'000);

void ListScrollsByARow(benchmark::State& state) {
  List list(state.range(0));
  list.Grid.Setup(list.Items);
  list.Runtime.Step(0.016F);
  if (list.Grid.Grid()->Elements().size() != kInView) {
    return state.SkipWithError("not all cards are in view");
  }
  int row = 0;
  for (auto _ : state) {
    row = (row + 1) % 15;
    list.Grid.Grid()->Scroll().SetContentAnchoredPosition(
        {0, static_cast<float>(row * kRowHeight)});
    list.Runtime.Step(0.016F);
  }
}
BENCHMARK(ListScrollsByARow)->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal shortScrolls("ListScrollsByARow/100", 30'000);
const Bench::TimeGoal longScrolls("ListScrollsByARow/100000", 30'000);

void SwitchesChangeWhatIsShown(benchmark::State& state) {
  Platform::Runtime runtime;
  Platform::GameObject& canvas = Platform::Canvas::Create();
  std::vector<MultiSwitch*> switches;
  for (int i = 0; i < 200; ++i) {
    switches.push_back(Platform::ReadObject(R"(
      object "Switch" {
        RectTransform {}
        MultiSwitchGameObjectActive { _objects: ["./Off" "./On"] }
        object "Off" { RectTransform {} Image {} }
        object "On" { RectTransform {} Image {} }
      })",
                                            "bench", &canvas)
                           .Get<MultiSwitch>());
  }
  runtime.Step(0);
  bool isOn = false;
  for (auto _ : state) {
    isOn = !isOn;
    for (MultiSwitch* const each : switches)
      each->SetState(isOn);
  }
}
BENCHMARK(SwitchesChangeWhatIsShown)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal switchesChange("SwitchesChangeWhatIsShown", 60'000);

}  // namespace
}  // namespace Brannick::Ui
