/*
 * Times `Mark` on a monitor that has a real thread pool and file storage. The monitor lives in an
 * inner block, and the pool is shut down only after the monitor is gone.
 */
#include <thread>

#include "bench/goals.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/services/performance/performance_monitor.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/application_events.h"

namespace {

using namespace Ostrel;
using namespace Ostrel::Core::Threading;

// The time limit for a call of `Mark`, even while background jobs write earlier measurements to a
// file.
const Bench::TimeGoal goal("BM_Mark", 200'000);

void BM_Mark(benchmark::State& state) {
  // Declared first and so destroyed last, after the application, the clock and the pool.
  const Platform::Runtime runtime;
  Core::ApplicationEvents application;
  const auto clock = std::make_shared<Core::TimestampGenerator>();
  const auto pool = std::make_shared<ThreadPool>(false, nullptr, clock);
  {
    Vantic::Performance::PerformanceMonitor monitor(
        {.Logger = nullptr,
         .UnixTimeProvider = std::make_shared<Core::UnixTimeProvider>(),
         .TimestampGenerator = clock,
         .BackgroundWorker =
             std::make_shared<BackgroundWorker>(pool, std::make_shared<DispatcherMock>()),
         .ThreadPool = pool,
         .FileStorage = std::make_shared<Vantic::FileStorage>(
             Platform::Host::Current().Device().PersistentDataFolder),
         .DeviceInfo = std::make_shared<Vantic::DeviceInfo>(nullptr),
         .ApplicationController = &application,
         .CoroutineRunner = &Platform::GameObject::Create("runner")
                                 .Add<Vantic::Wrappers::DefaultCoroutineRunner>()},
        {.GetServerTimestamp = [] { return 0; }, .GetAccountId = [] { return ""; }});
    for (auto _ : state) {
      monitor.Mark("gui.panel.main_screen");
      state.PauseTiming();
      // The pause gives background jobs time to run between two marks. It isn't timed, but 2000
      // iterations still sleep for at least 0.4 seconds in total.
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      state.ResumeTiming();
    }
  }
  pool->Shutdown();
  // `Shutdown` alone isn't relied on to have ended the threads, so the loop waits until the pool
  // reports that it no longer runs.
  while (pool->IsRunning(true))
    std::this_thread::yield();
}
BENCHMARK(BM_Mark)->UseRealTime()->Iterations(2000);

}  // namespace
