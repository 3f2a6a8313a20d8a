#include <benchmark/benchmark.h>

#include "bench/goals.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"

namespace Platform {
namespace {

// A list of a hundred rows with nine elements each, of which one element changes in every frame.
void LayoutAfterOneChange(benchmark::State& state) {
  Runtime runtime;
  GameObject& list = GameObject::Create("list");
  list.Add<RectTransform>().SetSize({1000, 5000});
  list.Add<VerticalLayoutGroup>();
  LayoutElement* element = nullptr;
  for (int row = 0; row < 100; ++row) {
    GameObject& line = GameObject::Create("row", &list);
    line.Add<HorizontalLayoutGroup>();
    for (int i = 0; i < 9; ++i) {
      element = &GameObject::Create("element", &line).Add<LayoutElement>();
      element->SetPreferredWidth(50);
      element->SetPreferredHeight(20);
    }
  }
  Layout::Current().Update();
  float height = 20;
  for (auto _ : state) {
    element->SetPreferredHeight(height = 61 - height);
    Layout::Current().Update();
  }
}
BENCHMARK(LayoutAfterOneChange)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal changeGoal("LayoutAfterOneChange", 500'000);

void LayoutWithoutChange(benchmark::State& state) {
  Runtime runtime;
  GameObject& list = GameObject::Create("list");
  list.Add<RectTransform>();
  list.Add<VerticalLayoutGroup>();
  for (int i = 0; i < 1000; ++i)
    GameObject::Create("element", &list).Add<LayoutElement>();
  Layout::Current().Update();
  for (auto _ : state)
    Layout::Current().Update();
}
BENCHMARK(LayoutWithoutChange);
const Bench::TimeGoal idleGoal("LayoutWithoutChange", 100);

}  // namespace
}  // namespace Platform
