#include "bench/goals.h"
#include "platform/animation/animator.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"

namespace Platform {
namespace {

// A frame of a thousand tweens that all run.
void RunningTweens(benchmark::State& state) {
  Runtime runtime;
  for (int i = 0; i < 1000; ++i) {
    Transform& transform = GameObject::Create("object").Transform();
    Tween::Property(transform, &Transform::LocalPosition, &Transform::SetLocalPosition,
                    {100, 100, 0}, 1)
        .SetLoops(Tween::kEndless, Tween::Loop::Return);
  }
  for (auto _ : state)
    runtime.Step(1.0 / 60);
}
BENCHMARK(RunningTweens)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal tweensGoal("RunningTweens", 200'000);

// A frame of a thousand animators, each with a clip that changes three numbers.
void RunningAnimators(benchmark::State& state) {
  Runtime runtime;
  AnimationClip clip{.Name = "walk", .Duration = 1, .IsLooping = true};
  for (const char* const field : {"localPosition.X", "localPosition.Y", "localRotation"}) {
    clip.Tracks.push_back(
        {.Component = "Transform", .Field = field, .Values = Curve::Smooth(0, 0, 1, 100)});
  }
  const AnimatorTable table{.Clips = {clip},
                            .Rules = {{.On = AnimatorRule::Cause::Start, .Clip = "walk"}}};
  for (int i = 0; i < 1000; ++i)
    GameObject::Create("object").Add<Animator>().SetTable(table);
  for (auto _ : state)
    runtime.Step(1.0 / 60);
}
BENCHMARK(RunningAnimators)->Unit(benchmark::kMicrosecond);
const Bench::TimeGoal animatorsGoal("RunningAnimators", 200'000);

}  // namespace
}  // namespace Platform
