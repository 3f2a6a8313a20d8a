#include <benchmark/benchmark.h>

#include "bench/goals.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"

namespace Platform {
namespace {

class Counter : public Component {
 public:
  void OnUpdate() override { ++_count; }
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_title, _speed, _limit, _isLocked, _next, _owner));
  }

  std::string _title = "Counter";
  float _speed = 1;
  int _limit = 10;
  bool _isLocked = false;
  Handle<Counter> _next;
  Handle<GameObject> _owner;
  int _count = 0;
};

class Quiet : public Component {
 public:
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_size, _counter));
  }

  Vector2 _size;
  Handle<Counter> _counter;
};

void Frame(benchmark::State& state) {
  Runtime runtime;
  GameObject& root = GameObject::Create("root");
  for (int i = 0; i < 10'000; ++i) {
    GameObject& object = GameObject::Create("object", &root);
    object.Add<Quiet>();
    if (i % 10 == 0) object.Add<Counter>();
  }
  for (auto _ : state)
    runtime.Step(1.0 / 60);
}
BENCHMARK(Frame)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal frameGoal("Frame", 500'000);

// A frame in which nothing happens, with as many inactive objects as the argument says.
void IdleFrame(benchmark::State& state) {
  Runtime runtime;
  GameObject& root = GameObject::Create("root", nullptr, false);
  for (int i = 0; i < state.range(0); ++i)
    GameObject::Create("object", &root).Add<Counter>();
  for (auto _ : state)
    runtime.Step(1.0 / 60);
}
BENCHMARK(IdleFrame)->Arg(0)->Arg(10'000);
const Bench::RatioGoal idleGoal("IdleFrame/10000", "IdleFrame/0", 1.5);

// 50 objects with 150 components, which refer to each other.
GameObject& MakeTemplate() {
  GameObject& root = GameObject::Create("root", nullptr, false);
  Handle<Counter> previous;
  for (int i = 0; i < 50; ++i) {
    GameObject& object = i == 0 ? root : GameObject::Create("object", &root);
    Counter& counter = object.Add<Counter>();
    counter._next = previous;
    counter._owner = &object;
    object.Add<Quiet>()._counter = &counter;
    previous = &counter;
  }
  return root;
}

void CopyTemplate(benchmark::State& state) {
  Runtime runtime;
  GameObject& original = MakeTemplate();
  std::vector<GameObject*> copies;
  for (auto _ : state) {
    copies.push_back(&Copy(original));
    if (copies.size() < 100) continue;
    state.PauseTiming();
    for (GameObject* const copy : copies)
      Destroy(copy);
    copies.clear();
    runtime.Step(0);
    state.ResumeTiming();
  }
}
BENCHMARK(CopyTemplate)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal copyGoal("CopyTemplate", 50'000);

void TestHandle(benchmark::State& state) {
  Runtime runtime;
  Handle<Counter> handle = &GameObject::Create("object").Add<Counter>();
  for (auto _ : state) {
    benchmark::DoNotOptimize(handle);
    benchmark::DoNotOptimize(handle.Get());
  }
}
BENCHMARK(TestHandle);
const Bench::TimeGoal handleGoal("TestHandle", 3);

void FindComponent(benchmark::State& state) {
  Runtime runtime;
  GameObject& object = GameObject::Create("object");
  object.Add<Quiet>();
  object.Add<Counter>();
  for (auto _ : state)
    benchmark::DoNotOptimize(object.Get<Counter>());
}
BENCHMARK(FindComponent);

}  // namespace
}  // namespace Platform
