#include "framework/core/threading/thread_pool.h"

#include <gtest/gtest.h>

#include <latch>
#include <thread>

#include "framework/core/threading/background_worker.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Core::Threading {
namespace {

using Lines = IOstrelLogger::Lines;
using JobHandle = std::shared_ptr<IThreadRun>;

class TestClock final : public ITimestampGenerator {
 public:
  double GetMillisecondsFromStartupDouble() override { return Milliseconds; }
  double GetSecondsFromStartup() override { return Milliseconds / 1000; }
  std::atomic<double> Milliseconds = 0;
};

template <class Condition>
void WaitUntil(Condition condition) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
  while (!condition()) {
    ASSERT_LT(std::chrono::steady_clock::now(), end) << "The condition was never met";
    std::this_thread::yield();
  }
}

// Lets one thread wait for another. Either thread may end first.
class Signal {
 public:
  void Give() const { _latch->count_down(); }
  void Await() const { _latch->wait(); }

 private:
  std::shared_ptr<std::latch> _latch = std::make_shared<std::latch>(1);
};

struct ThreadPoolTest : testing::Test {
  ~ThreadPoolTest() override {
    Pool->Shutdown();
    WaitUntil([&] { return !Pool->IsRunning(true); });
  }

  JobHandle Start(BackgroundAction action, std::string_view name = "job") {
    return Pool->ExecuteActionInBackground(Dispatcher, std::move(action), name);
  }
  void RunToItsEnd(BackgroundAction action, std::string_view name = "job") {
    const size_t inUse = Pool->GetThreadsInfo().ThreadsInUse.size();
    Start(std::move(action), name);
    WaitUntil([&] { return Pool->GetThreadsInfo().ThreadsInUse.size() == inUse; });
  }
  // Returns the only thread that is running a job.
  auto ThreadInUse() { return Pool->GetThreadsInfo().ThreadsInUse.at(0); }

  std::shared_ptr<RecordingLogger> Logger = std::make_shared<RecordingLogger>();
  std::shared_ptr<TestClock> Clock = std::make_shared<TestClock>();
  std::shared_ptr<DispatcherMock> Dispatcher = std::make_shared<DispatcherMock>();
  std::shared_ptr<ThreadPool> Pool = std::make_shared<ThreadPool>(true, Logger, Clock);
};

void DoNothing(const std::shared_ptr<IDispatcher>&, const JobHandle&) {}

void SleepUntilShutdown(const std::shared_ptr<IDispatcher>&, const JobHandle& run) {
  while (!run->IsShutdown())
    run->Wait("for the end");
}

TEST_F(ThreadPoolTest, ReusesTheThreadWhoseJobEndedLast) {
  const Signal endFirst;
  Start([endFirst](auto&, auto&) { endFirst.Await(); }, "first");
  RunToItsEnd(DoNothing, "");
  EXPECT_EQ(Pool->GetThreadsInfo().FreeThreads.at(0)->CurrentActionName(),
            "(finished) unnamed action");
  endFirst.Give();
  WaitUntil([&] { return Pool->GetThreadsInfo().FreeThreads.size() == 2; });
  Start(SleepUntilShutdown, "third");
  EXPECT_EQ(ThreadInUse()->ThreadName(), "Pellwick Thread Pool thread #1");
  EXPECT_EQ(ThreadInUse()->CurrentActionName(), "third");
  EXPECT_EQ(Pool->GetThreadsInfo().FreeThreads.at(0)->ThreadNumber(), 2);
}

TEST_F(ThreadPoolTest, QueuesExceptionsOfJobsForTheMainThread) {
  RunToItsEnd([](auto&, auto&) { throw std::runtime_error("broken"); });
  const std::exception_ptr error = Pool->TryPopUnhandledException();
  ASSERT_TRUE(error);
  EXPECT_THROW(std::rethrow_exception(error), std::runtime_error);
  EXPECT_FALSE(Pool->TryPopUnhandledException());
  RunToItsEnd(DoNothing);
  EXPECT_EQ(Pool->GetThreadsInfo().FreeThreads.size(), 1u);
}

TEST_F(ThreadPoolTest, WithoutTheQueueAnExceptionEndsOnlyItsThread) {
  Pool = std::make_shared<ThreadPool>(false, Logger, Clock);
  Logger->TakeLines();
  RunToItsEnd([](auto&, auto&) { throw std::runtime_error("broken"); });
  WaitUntil([&] { return !Pool->IsRunning(true); });
  EXPECT_EQ(Logger->TakeLines(),
            Lines{"Exception: broken | Exception in Pellwick Thread Pool thread #1"});
  bool isCancelled = true;
  RunToItsEnd([&](auto&, const JobHandle& run) { isCancelled = run->IsShutdown(); });
  EXPECT_FALSE(isCancelled);
}

TEST_F(ThreadPoolTest, AJobSleepsUntilItIsWoken) {
  const Signal mayWait, isAwake;
  const JobHandle run = Start([=](auto&, const JobHandle& run) {
    mayWait.Await();
    run->Wait("for work");  // returns at once, because Resume was called before
    run->Wait(1, "a moment");
    isAwake.Give();
    SleepUntilShutdown(nullptr, run);
  });
  run->Resume("early");
  mayWait.Give();
  isAwake.Await();
  WaitUntil([&] { return run->LastDebugInfo() == "Wait() : for the end"; });
  WaitUntil([&] { return ThreadInUse()->Status() == ThreadStatus::Waiting; });

  run->Shutdown();
  EXPECT_TRUE(run->IsShutdown());
  WaitUntil([&] { return !Pool->IsRunning(true); });
  EXPECT_EQ(run->LastDebugInfo(), "Resume() : shutdown");
  run->Wait("again");
  EXPECT_EQ(run->LastDebugInfo(), "Wait() : again => neglected because of shutdown");
}

TEST_F(ThreadPoolTest, MeasuresHowLongAJobHasWorked) {
  Clock->Milliseconds = 100;
  const Signal hasStarted, mayWait;
  const JobHandle run = Start([=](auto&, const JobHandle& run) {
    hasStarted.Give();
    mayWait.Await();
    SleepUntilShutdown(nullptr, run);
  });
  hasStarted.Await();
  Clock->Milliseconds = 5100;
  EXPECT_EQ(ThreadInUse()->Status(), ThreadStatus::Running);
  run->Resume("more work");  // doesn't restart the measured running time
  EXPECT_EQ(ThreadInUse()->RunningTimeMilliseconds(), 5000);
  mayWait.Give();
  WaitUntil([&] { return ThreadInUse()->Status() == ThreadStatus::Waiting; });
  EXPECT_EQ(ThreadInUse()->RunningTimeMilliseconds(), 0);
}

TEST_F(ThreadPoolTest, AShutdownDoesNotWaitForTheNetwork) {
  const Signal answer, hasAsked;
  const JobHandle run = Start([=](auto&, const JobHandle& run) {
    run->NetworkRequestWait();
    hasAsked.Give();
    answer.Await();
    run->NetworkRequestResume();
  });
  hasAsked.Await();
  run->Resume("more work");
  EXPECT_EQ(ThreadInUse()->Status(), ThreadStatus::Waiting);
  Pool->Shutdown();
  EXPECT_TRUE(Pool->IsRunning(true));
  EXPECT_FALSE(Pool->IsRunning(false));
  EXPECT_TRUE(Pool->GetThreadsInfo().ThreadsInUse.empty());
  answer.Give();  // the thread returns to a pool that has already dropped it
}

TEST_F(ThreadPoolTest, JobsAfterTheShutdownAreCancelledFromTheStart) {
  RunToItsEnd(DoNothing);
  Pool->Shutdown();
  for (int i = 0; i < 3; ++i) {
    bool isCancelled = false;
    RunToItsEnd([&](auto&, const JobHandle& run) { isCancelled = run->IsShutdown(); });
    EXPECT_TRUE(isCancelled);
  }
}

TEST_F(ThreadPoolTest, AShutdownLosesNoJobs) {
  for (int round = 0; round < 50; ++round) {
    ThreadPool pool(true, nullptr, Clock);
    std::latch allRan(20);
    std::jthread shutdown([&] { pool.Shutdown(); });
    for (int i = 0; i < 20; ++i) {
      pool.ExecuteActionInBackground(
          Dispatcher, [&](auto&, auto&) { allRan.count_down(); }, "");
    }
    allRan.wait();
    shutdown.join();
    WaitUntil([&] { return !pool.IsRunning(true); });
  }
}

TEST_F(ThreadPoolTest, TheHandleOfAFinishedJobDoesNotAffectOthers) {
  JobHandle first;
  RunToItsEnd([&](auto&, const JobHandle& run) { first = run; });
  const JobHandle next = Start(SleepUntilShutdown);
  first->Shutdown();
  EXPECT_FALSE(next->IsShutdown());
}

TEST_F(ThreadPoolTest, JobsOutliveTheirPoolAndReleaseWhatTheyUse) {
  const auto held = std::make_shared<int>(1);
  const Signal end;
  Start([held, end](auto&, auto&) { end.Await(); });
  Pool = std::make_shared<ThreadPool>(true, Logger, Clock);
  // There is one warning, because the old pool still existed when the new one was created.
  EXPECT_EQ(Logger->TakeLines().size(), 1u);
  EXPECT_EQ(held.use_count(), 2);
  end.Give();
  WaitUntil([&] { return held.use_count() == 1; });
}

TEST_F(ThreadPoolTest, WarnsIfAnotherPoolIsInUse) {
  { ThreadPool second(true, Logger, Clock); }
  EXPECT_EQ(Logger->TakeLines(),
            Lines{"Warning: one or more thread pools already exists, do you really need it?"});
  ThreadPool third(true, Logger, Clock);
  third.Shutdown();
  ThreadPool fourth(true, Logger, Clock);
  EXPECT_EQ(Logger->TakeLines(), Lines());
}

TEST_F(ThreadPoolTest, TheWorkerRejectsJobsWhileTheApplicationShutsDown) {
  BackgroundWorker worker(Pool, Dispatcher);
  EXPECT_TRUE(worker.TryExecuteOnBackgroundThread(DoNothing, "job"));
  Dispatcher->SetIsAppShuttingDown(true);
  EXPECT_FALSE(worker.TryExecuteOnBackgroundThread(DoNothing, "job"));
}

}  // namespace
}  // namespace Ostrel::Core::Threading
