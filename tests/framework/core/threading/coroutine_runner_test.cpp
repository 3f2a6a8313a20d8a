/*
 * Steps a runtime frame by frame and counts the calls that delayed actions make. Schedule waits in
 * game time, which stands still at a time scale of 0, while ScheduleWithTimestamp counts real time
 * and regularly asks a clock. Giving a routine an owner ties its life to that component. The last
 * test uses the wait conditions directly, without the runner.
 */
#include "framework/core/threading/coroutine_runner.h"

#include <gtest/gtest.h>

#include "framework/core/threading/waits.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Vantic::Wrappers {
namespace {

struct TestClock final : Core::Utils::ITimestampProvider {
  int64_t GetTimeSeconds() override {
    // Counts the requests, so a test can tell how often the clock was asked.
    ++Questions;
    return Seconds;
  }
  int64_t Seconds = 1000;
  int Questions = 0;
};

struct CoroutineRunnerTest : testing::Test {
  void Step(double seconds, int times = 1) {
    for (int i = 0; i < times; ++i)
      Runtime.Step(seconds);
  }
  std::function<void()> Count() {
    return [this] { ++Calls; };
  }

  // Has to stay the first field, because the initializers below already create objects in the
  // scene.
  Platform::Runtime Runtime;
  Platform::GameObject& Screen = Platform::GameObject::Create("screen");
  Platform::Component& Owner = Screen.Add<Platform::Component>();
  DefaultCoroutineRunner& Runner =
      Platform::GameObject::Create("runner").Add<DefaultCoroutineRunner>();
  TestClock Clock;
  int Calls = 0;
};

TEST_F(CoroutineRunnerTest, CallsAfterADelayInGameTime) {
  Runner.Schedule(Count(), 0);  // with a delay of 0, the function is never called
  Runner.Schedule(Count(), 0.5f);
  Runtime.SetTimeScale(0);
  Step(1, 3);
  EXPECT_EQ(Calls, 0);
  Runtime.SetTimeScale(1);
  // Three steps of 0.25 make 0.75 seconds, enough for the delay of 0.5. The three steps at scale 0
  // added nothing.
  Step(0.25, 3);
  EXPECT_EQ(Calls, 1);
}

TEST_F(CoroutineRunnerTest, RoutinesEndWithTheirOwner) {
  Runner.Schedule(Count(), 0.5f, &Owner);
  Runner.Schedule(Count(), 0.5f);
  // Ends the routine that belongs to Owner, so one call is left. No new routine can start on the
  // inactive owner.
  Screen.SetActive(false);
  EXPECT_FALSE(Runner.Schedule(Count(), 0.5f, &Owner));
  // An owner that is explicitly null is refused, unlike one that is left out.
  EXPECT_FALSE(Runner.Schedule(Count(), 0.5f, nullptr));
  Step(1, 3);
  EXPECT_EQ(Calls, 1);
}

TEST_F(CoroutineRunnerTest, StoppingEmptiesTheHandle) {
  Platform::RoutineHandle handle = Runner.Schedule(Count(), 0.5f);
  // With a null owner nothing is stopped and the handle stays valid, so the next call can still
  // stop the routine.
  EXPECT_FALSE(Runner.Stop(handle, nullptr));
  EXPECT_TRUE(Runner.Stop(handle));
  EXPECT_FALSE(handle);
  EXPECT_FALSE(Runner.Stop(handle));
  Step(1, 3);
  EXPECT_EQ(Calls, 0);
}

TEST_F(CoroutineRunnerTest, ChecksTheClockOnceASecond) {
  EXPECT_FALSE(Runner.ScheduleWithTimestamp(Count(), 0, nullptr));
  Runner.ScheduleWithTimestamp(Count(), 0, &Clock);  // a time in the past
  Runner.ScheduleWithTimestamp(Count(), 1001, &Clock, &Owner);
  Runtime.SetTimeScale(0);  // has no effect, since real time counts
  Step(0.25, 3);
  EXPECT_EQ(Calls + Clock.Questions, 0);
  // The fourth step completes the first second. Both routines ask the clock, which makes two
  // questions: 1000 is past 0 but not yet 1001, so one action is called. The second routine asks
  // again a second later, which is the third question.
  Step(0.25);
  EXPECT_EQ(Calls, 1);
  Clock.Seconds = 1001;
  Step(0.25, 3);
  EXPECT_EQ(Calls, 1);
  Step(0.25);
  EXPECT_EQ(Calls, 2);
  EXPECT_EQ(Clock.Questions, 3);
}

TEST_F(CoroutineRunnerTest, ADestroyedClockNeverCallsTheAction) {
  auto clock = std::make_unique<TestClock>();
  Runner.ScheduleWithTimestamp(Count(), 0, clock.get());
  // The clock is gone before the first check, and the routine then ends without calling its
  // action.
  clock.reset();
  Step(1, 3);
  EXPECT_EQ(Calls, 0);
}

TEST_F(CoroutineRunnerTest, WaitsForFramesAndCallsBackAtEachCheck) {
  const Utils::WaitForFrames none(0);
  const Utils::WaitForFrames two(2);
  EXPECT_FALSE(none.ShouldWait(Runtime.Time()));
  // The action is called at each check, even at the one that ends the wait. One check finds 1000
  // and goes on waiting, the next finds 1001 and ends it, which makes two calls.
  Utils::WaitForTimestamp wait(1001, &Clock, 0.5f, Count());
  Step(0.25);
  EXPECT_TRUE(two.ShouldWait(Runtime.Time()));
  EXPECT_TRUE(wait.ShouldWait(Runtime.Time()));
  Step(0.25);
  EXPECT_FALSE(two.ShouldWait(Runtime.Time()));
  EXPECT_TRUE(wait.ShouldWait(Runtime.Time()));
  Clock.Seconds = 1001;
  Step(0.5);
  EXPECT_FALSE(wait.ShouldWait(Runtime.Time()));
  Clock.Seconds = 0;
  Step(0.5);
  EXPECT_FALSE(wait.ShouldWait(Runtime.Time()));  // the wait doesn't begin again
  EXPECT_EQ(Calls, 2);
}

}  // namespace
}  // namespace Ostrel::Vantic::Wrappers
