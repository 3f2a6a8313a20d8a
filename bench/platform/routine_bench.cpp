#include "platform/frame/routine.h"

#include "bench/goals.h"

namespace {

using namespace Platform;

Routine EachFrame() {
  for (;;)
    co_await NextFrame();
}

Routine WaitLong() {
  co_await WaitSeconds(1e9);
}

// Measures frames in which a thousand routines run. The result and its goal are the time for one
// routine.
void StepRoutines(benchmark::State& state, Routine (*make)()) {
  constexpr int routines = 1000;
  FrameTime time;
  RoutineScheduler scheduler(time);
  for (int i = 0; i < routines; ++i)
    scheduler.Start(make());
  while (state.KeepRunningBatch(routines)) {
    time.Advance(1.0 / 60);
    scheduler.Step();
  }
}

void BM_RoutineStep(benchmark::State& state) {
  StepRoutines(state, EachFrame);
}
BENCHMARK(BM_RoutineStep);
const Bench::TimeGoal stepGoal("BM_RoutineStep", 100);

void BM_RoutineWait(benchmark::State& state) {
  StepRoutines(state, WaitLong);
}
BENCHMARK(BM_RoutineWait);

void BM_RoutineStart(benchmark::State& state) {
  FrameTime time;
  RoutineScheduler scheduler(time);
  for (auto _ : state) {
    scheduler.Start(EachFrame()).Stop();
    scheduler.Step();
  }
}
BENCHMARK(BM_RoutineStart);

}  // namespace
