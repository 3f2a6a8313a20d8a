#pragma once

#include <algorithm>
#include <cstddef>
#include <deque>
#include <stdexcept>
#include <vector>

#include "framework/core/threading/locked_object.h"

namespace Ostrel::Core::Threading {

// A queue that several threads can use. Each operation holds the lock, even while it runs the
// caller's function. Dequeue and the searches return a default value if they find nothing.
template <class T>
class ConcurrentQueue {
 public:
  size_t Count() const {
    return _queue.Get([](const auto& queue) { return queue.size(); });
  }

  void Enqueue(T item) {
    _queue.Invoke([&](auto& queue) { queue.push_back(std::move(item)); });
  }
  void EnqueueFirst(T item) {
    _queue.Invoke([&](auto& queue) { queue.push_front(std::move(item)); });
  }
  // Puts the item before the first one for which the predicate holds, or else at the end.
  template <class Predicate>
  void EnqueueBefore(T item, Predicate predicate) {
    _queue.Invoke([&](auto& queue) {
      queue.insert(std::ranges::find_if(queue, predicate), std::move(item));
    });
  }

  T Dequeue() {
    return _queue.Invoke([](auto& queue) {
      if (queue.empty()) return T();
      T head = std::move(queue.front());
      queue.pop_front();
      return head;
    });
  }
  // Removes and returns all elements at once.
  std::deque<T> DequeueAll() {
    return _queue.Invoke([](auto& queue) { return std::exchange(queue, {}); });
  }

  // Returns the first element. Throws std::logic_error if the queue is empty.
  T Peek() const {
    return _queue.Get([](const auto& queue) {
      if (queue.empty()) throw std::logic_error("The queue is empty");
      return queue.front();
    });
  }
  // Returns the first element for which the predicate holds.
  template <class Predicate>
  T Peek(Predicate predicate) const {
    return _queue.Get([&](const auto& queue) {
      const auto found = std::ranges::find_if(queue, predicate);
      return found == queue.end() ? T() : *found;
    });
  }
  template <class Predicate>
  T FirstOrDefault(Predicate predicate) const {
    return Peek(std::move(predicate));
  }

  void Clear() { DequeueAll(); }

  std::vector<T> CopyToArray() const {
    return _queue.Get([](const auto& queue) { return std::vector<T>(queue.begin(), queue.end()); });
  }
  template <class Action>
  void ExecuteForEach(Action action) const {
    _queue.Get([&](const auto& queue) {
      for (const T& item : queue)
        action(item);
    });
  }

 private:
  LockedObject<std::deque<T>> _queue;
};

}  // namespace Ostrel::Core::Threading
