#include <benchmark/benchmark.h>

#include "bench/goals.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/ray_casts.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

RectTransform& Make(GameObject& parent, Vector2 place, Vector2 size) {
  GameObject& object = GameObject::Create("graphic", &parent);
  object.Add<Graphic>();
  RectTransform& rectangle = *object.Transform().AsRectangle();
  rectangle.SetSize(size);
  rectangle.SetAnchoredPosition(place);
  return rectangle;
}

// 500 cards of ten graphics each, in a list on a screen, and a pointer that wanders over them.
void PointerHit(benchmark::State& state) {
  Runtime runtime;
  ScreenView::Current().SetCanvasSize({1080, 1920});
  GameObject& canvas = GameObject::Create("canvas");
  canvas.Add<Canvas>();
  canvas.Add<RayCaster>();
  GameObject& list = GameObject::Create("list", &canvas);
  for (int i = 0; i < 500; ++i) {
    const Vector2 place{static_cast<float>(i % 20) * 54 - 513,
                        static_cast<float>(i / 20) * 76 - 912};
    RectTransform& card = Make(list, place, {50, 70});
    for (int part = 0; part < 9; ++part)
      Make(card.Object(), {0, static_cast<float>(part * 4 - 16)}, {40, 30});
  }
  Vector2 pointer{1, 1};
  for (auto _ : state) {
    pointer = {pointer.X > 1000 ? 1 : pointer.X + 37, pointer.Y > 1850 ? 1 : pointer.Y + 61};
    benchmark::DoNotOptimize(RayCasts::Current().Topmost(pointer));
  }
}
BENCHMARK(PointerHit)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal hitGoal("PointerHit", 200'000);

// 5,000 graphics that all lie under the pointer.
void PointerHitOnPile(benchmark::State& state) {
  Runtime runtime;
  GameObject& canvas = GameObject::Create("canvas");
  canvas.Add<Canvas>();
  canvas.Add<RayCaster>();
  for (int i = 0; i < 5000; ++i)
    Make(canvas, {}, {100, 100});
  for (auto _ : state)
    benchmark::DoNotOptimize(RayCasts::Current().Topmost({540, 960}));
}
BENCHMARK(PointerHitOnPile)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Platform
