#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "bench/goals.h"
#include "framework/core/threading/thread_pool.h"

namespace Ostrel::Core::Threading {
namespace {

// Measures the time from handing over a job until it runs, on a thread that was waiting.
void HandOverJob(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  ThreadPool pool(true, nullptr, std::make_shared<TimestampGenerator>());
  std::atomic<Clock::time_point> began;
  const auto handOver = [&] {
    began = Clock::time_point();
    const auto start = Clock::now();
    pool.ExecuteActionInBackground(
        nullptr, [&](auto&, auto&) { began = Clock::now(); }, "job");
    while (began.load() == Clock::time_point())
      continue;
    while (!pool.GetThreadsInfo().ThreadsInUse.empty())
      std::this_thread::yield();
    return began.load() - start;
  };
  handOver();  // not measured, since the first job creates the thread
  for (auto _ : state) {
    state.SetIterationTime(std::chrono::duration<double>(handOver()).count());
  }
}
BENCHMARK(HandOverJob)->UseManualTime();

// Measures the least time that the system takes to wake a thread.
void WakeBareThread(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  std::atomic<Clock::time_point> began;
  std::mutex lock;
  std::condition_variable_any wake;
  bool isAwake = false;
  std::jthread thread([&](std::stop_token stop) {
    std::unique_lock held(lock);
    while (wake.wait(held, stop, [&] { return isAwake; })) {
      began = Clock::now();
      isAwake = false;
    }
  });
  for (auto _ : state) {
    std::this_thread::sleep_for(std::chrono::microseconds(20));  // let the thread fall asleep
    began = Clock::time_point();
    const auto start = Clock::now();
    {
      const std::lock_guard held(lock);
      isAwake = true;
    }
    wake.notify_one();
    while (began.load() == Clock::time_point())
      continue;
    state.SetIterationTime(std::chrono::duration<double>(began.load() - start).count());
  }
}
BENCHMARK(WakeBareThread)->UseManualTime();
const Bench::RatioGoal goal("HandOverJob", "WakeBareThread", 1.5);

}  // namespace
}  // namespace Ostrel::Core::Threading
