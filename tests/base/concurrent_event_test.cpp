/*
 * Checks that handlers can be subscribed, called and dropped at the same time, from inside a
 * handler or from several threads. Dropping a Subscription prevents later calls, but neither waits
 * for a running call nor destroys what that call uses.
 */
#include "base/concurrent_event.h"

#include <gtest/gtest.h>

#include <latch>
#include <thread>
#include <vector>

namespace Base {
namespace {

TEST(ConcurrentEventTest, NoCallBeginsOnceTheSubscriptionIsGone) {
  ConcurrentEvent<> event;
  int calls = 0;
  // Declared before it is assigned so that the handler can capture it and drop its own
  // subscription.
  Subscription own;
  own = event.Subscribe([&] {
    ++calls;
    own.reset();
    event();  // doesn't call this handler again, since it has just unsubscribed
  });
  event();
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(event);
}

TEST(ConcurrentEventTest, UnsubscribingDoesNotWaitForARunningCall) {
  ConcurrentEvent<> event;
  // The first latch proves that the handler is running, and the second holds it there until the
  // subscription is gone. If reset() waited for the call, the test would hang.
  std::latch inside(1), letGo(1);
  auto used = std::make_shared<int>(5);
  const std::weak_ptr<int> watched = used;
  int seen = 0;
  // The handler becomes the only owner of the number, so reading 5 shows that it outlived the
  // reset, and the expired pointer shows that it was freed afterwards.
  Subscription subscription = event.Subscribe([&, used = std::move(used)] {
    inside.count_down();
    letGo.wait();
    seen = *used;
  });
  std::thread raising([&] { event(); });
  inside.wait();
  subscription.reset();
  letGo.count_down();
  raising.join();
  EXPECT_EQ(seen, 5);
  EXPECT_TRUE(watched.expired());
}

TEST(ConcurrentEventTest, AnyThreadCanSubscribeAndUnsubscribe) {
  ConcurrentEvent<int> event;
  std::atomic<int> heard = 0;
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      for (int line = 0; line < 1000; ++line) {
        // Shared with the handler, because another thread may still be calling it when this round
        // ends.
        const auto own = std::make_shared<std::atomic<int>>(0);
        const auto subscription = event.Subscribe([&heard, own](int value) {
          *own += value;
          ++heard;
        });
        event(1);
        EXPECT_GE(*own, 1);
      }
    });
  }
  for (std::thread& thread : threads)
    thread.join();
  // Each of the 4 * 1000 raises reaches at least its own handler. Handlers of other threads may
  // add more.
  EXPECT_GE(heard, 4000);
  EXPECT_FALSE(event);
}

}  // namespace
}  // namespace Base
