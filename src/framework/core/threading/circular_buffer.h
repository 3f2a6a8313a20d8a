#pragma once

#include <cstddef>
#include <mutex>
#include <vector>

namespace Ostrel::Core::Collections {

// Keeps the last `size` values: a full buffer drops its oldest one for each new one. It may be used
// from any thread. What is not there comes back as the empty value of the type.
template <class T>
class CircularBuffer {
 public:
  explicit CircularBuffer(size_t size) : _size(size + 1), _buffer(_size) {}

  void Push(T element) {
    const std::lock_guard lock(_sync);
    _buffer[_head] = std::move(element);
    _head = Slot(_head + 1);
    if (_head == _tail) _tail = Slot(_tail + 1);
  }
  // Removes and returns the oldest value.
  T Pop() {
    const std::lock_guard lock(_sync);
    if (_tail == _head) return T();
    T oldest = std::move(_buffer[_tail]);
    _tail = Slot(_tail + 1);
    return oldest;
  }

  // The newest value.
  T GetLast() const {
    const std::lock_guard lock(_sync);
    return _tail == _head ? T() : _buffer[Slot(_head + _size - 1)];
  }
  // 0 is the oldest value.
  T Get(size_t index) const {
    const std::lock_guard lock(_sync);
    return _tail == _head ? T() : _buffer[Slot(_tail + index)];
  }
  // What the next value will overwrite.
  T GetNext() const {
    const std::lock_guard lock(_sync);
    return _buffer[_head];
  }

  // Forgets the values and what they hold.
  void Clear() {
    const std::lock_guard lock(_sync);
    for (auto&& slot : _buffer)
      slot = T();
    _head = _tail = 0;
  }
  // Only forgets the values; their memory is reused later.
  void Reset() {
    const std::lock_guard lock(_sync);
    _head = _tail = 0;
  }

  bool ContainsData() const { return Count() > 0; }
  bool IsFull() const { return Count() == Size(); }
  size_t Size() const { return _size - 1; }
  size_t Count() const {
    const std::lock_guard lock(_sync);
    return CountUnderLock();
  }

  // Oldest first. The action runs under the lock, so it must not use the buffer.
  template <class Action>
  void ForEach(Action action) const {
    const std::lock_guard lock(_sync);
    const size_t count = CountUnderLock();
    for (size_t i = 0; i < count; ++i)
      action(_buffer[Slot(_tail + i)]);
  }

 private:
  size_t Slot(size_t index) const { return index % _size; }
  size_t CountUnderLock() const { return Slot(_head + _size - _tail); }

  mutable std::mutex _sync;
  const size_t _size;  // one slot stays free, to tell a full buffer from an empty one
  std::vector<T> _buffer;
  size_t _head = 0;  // the next value goes there
  size_t _tail = 0;  // the oldest value
};

}  // namespace Ostrel::Core::Collections
