/*
 * Checks how other threads hand actions to the test's thread, which runs them by pumping the
 * queue. A blocking call returns when its action has run or thrown, or when the dispatcher shuts
 * down, and its result tells whether the dispatcher still accepts work. Story records the order in
 * which actions ran.
 */
#include "framework/core/kernel/main_thread_dispatcher.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/device/log.h"

namespace Ostrel::Core::Threading {
namespace {

struct MainThreadDispatcherTest : testing::Test {
  // Runs queued actions until `hasEnded` is set by the other thread.
  void RunUntilEnd(std::atomic<bool>& hasEnded) {
    // The other thread may be blocked until its action has run, so waiting without pumping would
    // never end.
    while (!hasEnded)
      Dispatcher.RunQueuedActions();
  }
  MainThreadDispatcher Dispatcher;
  std::string Story;
};

TEST_F(MainThreadDispatcherTest, RunsActionsInOrderOnTheMainThread) {
  std::atomic<bool> hasEnded = false;
  std::jthread other([&] {
    EXPECT_FALSE(Dispatcher.AmIOnTheMainThread());
    EXPECT_TRUE(Dispatcher.TryExecuteOnMainThreadAsync([&] { Story += "a"; }));
    EXPECT_TRUE(Dispatcher.TryExecuteOnMainThread([&] {
      EXPECT_TRUE(Dispatcher.AmIOnTheMainThread());
      Story += "b";
      // Queued from the main thread, this action waits its turn, while the blocking call after it
      // runs at once. So "c" comes before "d" although it was requested later.
      Dispatcher.TryExecuteOnMainThreadAsync([&] { Story += "d"; });
      Dispatcher.TryExecuteOnMainThread([&] { Story += "c"; });
    }));
    hasEnded = true;
  });
  RunUntilEnd(hasEnded);
  // The flag can be set before "d" has run, so the queue is run once more.
  Dispatcher.RunQueuedActions();
  EXPECT_EQ(Story, "abcd");
}

TEST_F(MainThreadDispatcherTest, AnActionThatThrowsReleasesItsCaller) {
  std::atomic<bool> hasEnded = false;
  std::jthread other([&] {
    // The exception comes out of RunQueuedActions on the main thread. The waiting caller must
    // still be released, or the join below would hang.
    Dispatcher.TryExecuteOnMainThread([] { throw std::runtime_error("broken"); });
    hasEnded = true;
  });
  EXPECT_THROW(RunUntilEnd(hasEnded), std::runtime_error);
  other.join();
  Dispatcher.TryExecuteOnMainThreadAsync([&] { Story += "next"; });
  Dispatcher.RunQueuedActions();
  EXPECT_EQ(Story, "next");
}

TEST_F(MainThreadDispatcherTest, AShutdownReleasesAllWaitingThreads) {
  std::vector<std::string> errors;
  const auto listener = Platform::Log::Listen(
      [&](std::string_view message, auto, auto) { errors.emplace_back(message); });
  int ran = 0;
  std::atomic<int> refused = 0;
  const auto run = [&] {
    // The counter needs no atomic because the main thread alone runs this action. The hundredth
    // run leaves a throwing action in the queue and then shuts down; its exception is logged,
    // which gives the single error expected below.
    if (++ran != 100) return;
    Dispatcher.TryExecuteOnMainThreadAsync([] { throw std::runtime_error("broken"); });
    Dispatcher.ShutDown();
  };
  {
    // The vector's end joins all eight threads, so `refused` is final when it is compared. Each
    // thread adds one to it after its first refused call.
    std::vector<std::jthread> others;
    for (int i = 0; i < 8; ++i) {
      others.emplace_back([&] {
        while (Dispatcher.TryExecuteOnMainThread(run))
          continue;
        ++refused;
      });
    }
    while (!Dispatcher.IsAppShuttingDown())
      Dispatcher.RunQueuedActions();
  }
  EXPECT_EQ(refused, 8);
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_TRUE(Dispatcher.IsAppShuttingDown());
}

}  // namespace
}  // namespace Ostrel::Core::Threading
