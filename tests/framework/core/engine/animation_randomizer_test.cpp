#include "framework/core/engine/animation_randomizer.h"

#include <gtest/gtest.h>

#include "platform/animation/animator.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "tests/support/platform/set_field.h"

namespace Ostrel::Vantic {
namespace {

TEST(AnimationRandomizerTest, CopiesStartAtDifferentTimes) {
  Platform::Runtime runtime;
  float earlier = 0;
  for (int i = 0; i < 4; ++i) {
    auto& object = Platform::GameObject::Create("flag", nullptr, false);
    // The randomizer is added first, so it wakes up before the animator does.
    auto& randomizer = object.Add<AnimationRandomizer>();
    auto& animator = object.Add<Platform::Animator>();
    SetField(randomizer, "_animator", animator);
    animator.SetTable({.Clips = {{.Name = "wave", .Duration = 100, .IsLooping = true}},
                       .Rules = {{.On = Platform::AnimatorRule::Cause::Start, .Clip = "wave"}}});
    object.SetActive(true);
    runtime.Step(0);
    const float time = animator.CurrentClip().NormalizedTime * 100;
    EXPECT_GT(time, 0);
    EXPECT_LE(time, 10);
    EXPECT_NE(time, earlier);
    earlier = time;
  }
}

}  // namespace
}  // namespace Ostrel::Vantic
