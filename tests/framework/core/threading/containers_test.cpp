/*
 * Checks the lock-protected containers and the ring buffer, mainly at their edges: empty, full,
 * out of range, or with a predicate that throws. Taking from an empty queue or buffer gives a
 * default value, whereas peeking into an empty queue or using a bad list index throws. One test
 * lets several threads change the same list at once.
 */
#include <gtest/gtest.h>

#include <thread>

#include "framework/core/threading/circular_buffer.h"
#include "framework/core/threading/concurrent_list.h"
#include "framework/core/threading/concurrent_queue.h"
#include "framework/core/threading/thread_safe_values.h"

namespace Ostrel::Core::Threading {
namespace {

using Texts = std::vector<std::string>;

void Fill(ConcurrentQueue<std::string>& queue, const Texts& items) {
  for (const std::string& item : items)
    queue.Enqueue(item);
}

TEST(ConcurrentQueueTest, PutsItemsBeforeTheFirstMatch) {
  const struct {
    Texts Items;
    // Works as a set of letters, since every item is a single letter. With "BC", both B and C
    // match, and X goes before B, the first of them. An empty set matches nothing, so X goes to
    // the end.
    std::string Matches;
    Texts Result;
  } cases[] = {
      {{"A", "B", "C"}, "BC", {"A", "X", "B", "C"}},
      {{"A", "B", "C"}, "A", {"X", "A", "B", "C"}},
      {{"A", "B", "C"}, "", {"A", "B", "C", "X"}},
      {{}, "A", {"X"}},
  };
  for (const auto& [items, matches, result] : cases) {
    ConcurrentQueue<std::string> queue;
    Fill(queue, items);
    queue.EnqueueBefore("X", [&](const auto& item) { return matches.find(item) != matches.npos; });
    EXPECT_EQ(queue.CopyToArray(), result);
  }
}

TEST(ConcurrentQueueTest, SurvivesAPredicateThatThrows) {
  ConcurrentQueue<std::string> queue;
  Fill(queue, {"A", "B"});
  const auto fails = [](const auto&) -> bool { throw std::runtime_error("no"); };
  EXPECT_THROW(queue.EnqueueBefore("X", fails), std::runtime_error);
  EXPECT_THROW(queue.Peek(fails), std::runtime_error);
  EXPECT_EQ(queue.CopyToArray(), (Texts{"A", "B"}));  // works, because the lock has been released
}

TEST(ConcurrentQueueTest, ReturnsADefaultValueIfNothingIsFound) {
  ConcurrentQueue<std::string> queue;
  EXPECT_EQ(queue.Dequeue(), "");
  // Unlike Dequeue, Peek without a predicate throws on an empty queue.
  EXPECT_THROW(queue.Peek(), std::logic_error);
  queue.EnqueueFirst("B");
  queue.EnqueueFirst("A");
  EXPECT_EQ(queue.FirstOrDefault([](const auto& item) { return item == "C"; }), "");
  EXPECT_EQ(queue.FirstOrDefault([](const auto& item) { return item > "A"; }), "B");
  EXPECT_EQ(queue.Peek(), "A");
  // Peek left "A" in the queue and this call removes it, so one item remains.
  EXPECT_EQ(queue.Dequeue(), "A");
  EXPECT_EQ(queue.Count(), 1u);
}

TEST(ConcurrentListTest, CanBeUsedByManyThreads) {
  ConcurrentList<int> list;
  std::vector<std::jthread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([&, thread] {
      for (int i = 0; i < 500; ++i) {
        // Each thread adds and removes just its own number, so its Remove has to succeed whatever
        // the others do. The loop below runs over a copy, which the other threads can't change.
        list.Add(thread);
        EXPECT_TRUE(list.Remove(thread));
        for (const int item : list.Clone())
          ASSERT_LT(item, 4);
      }
    });
  }
  // Destroying the threads joins them, so the count is read after the last change.
  threads.clear();
  EXPECT_EQ(list.Count(), 0u);
}

TEST(ConcurrentListTest, RejectsIndexesOutsideTheList) {
  ConcurrentList<int> list({1, 2, 3});
  EXPECT_THROW(list.Get(3), std::out_of_range);
  EXPECT_THROW(list.RemoveAt(3), std::out_of_range);
  EXPECT_THROW(list.Insert(4, 0), std::out_of_range);
  EXPECT_FALSE(list.RemoveRange(2, 2));
  // 1 + SIZE_MAX wraps around to 0, so a check that compares the sum with the size would wrongly
  // accept this range. Refused calls leave the list as it was.
  EXPECT_FALSE(list.RemoveRange(1, SIZE_MAX));
  // An index equal to the count is allowed and appends, which gives 1, 2, 3, 4. Removing two items
  // from index 1 then leaves 1 and 4.
  list.Insert(3, 4);
  EXPECT_TRUE(list.RemoveRange(1, 2));
  EXPECT_EQ(list.Clone(), (std::vector{1, 4}));
  EXPECT_EQ(list.IndexOf(4), 1);
  EXPECT_EQ(list.IndexOf(2), -1);
}

TEST(ThreadSafeValuesTest, ReturnTheLastValue) {
  ThreadSafeBool flag;
  flag.SetValue(true);
  flag.SetValue(true);
  EXPECT_TRUE(flag.Value());
  flag.SetValue(false);
  EXPECT_FALSE(flag.Value());
  ThreadSafeLong number;
  number.SetValue(10);
  EXPECT_EQ(number.Add(5), 15);
}

TEST(CircularBufferTest, DropsTheOldestValueWhenFull) {
  Collections::CircularBuffer<int> buffer(3);
  // Four values for three places: the 1 is dropped, and index 0 then means the oldest value left,
  // which is 2.
  for (int value : {1, 2, 3, 4})
    buffer.Push(value);
  EXPECT_TRUE(buffer.IsFull());
  EXPECT_EQ(buffer.Get(0), 2);
  EXPECT_EQ(buffer.GetLast(), 4);
  std::vector<int> seen;
  buffer.ForEach([&](int value) { seen.push_back(value); });
  EXPECT_EQ(seen, (std::vector{2, 3, 4}));
  EXPECT_EQ(buffer.Pop(), 2);
  EXPECT_EQ(buffer.Count(), 2u);

  buffer.Reset();
  EXPECT_FALSE(buffer.ContainsData());
  EXPECT_NE(buffer.GetNext(), 0);  // Reset leaves the old values in the buffer
  buffer.Clear();
  EXPECT_EQ(buffer.GetNext(), 0);
  // Pop, GetLast and Get all return 0 on the empty buffer instead of failing.
  EXPECT_EQ(buffer.Pop() + buffer.GetLast() + buffer.Get(1), 0);
}

TEST(CircularBufferTest, ABufferWithoutRoomDropsEverything) {
  Collections::CircularBuffer<int> buffer(0);
  buffer.Push(1);
  EXPECT_EQ(buffer.Count(), 0u);
  EXPECT_EQ(buffer.Pop(), 0);
}

}  // namespace
}  // namespace Ostrel::Core::Threading
