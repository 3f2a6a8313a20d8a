#pragma once

#include <cstddef>
#include <mutex>
#include <vector>

namespace Ostrel::Core::Collections {

// Keeps the last `size` values: if the buffer is full, each new value replaces the oldest one. It
// can be used from any thread. If the buffer is empty, Pop, GetLast and Get return a default value.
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

  // Returns the newest value.
  T GetLast() const {
    const std::lock_guard lock(_sync);
    return _tail == _head ? T() : _buffer[Slot(_head + _size - 1)];
  }
  // Index 0 is the oldest value. The index must be less than Count().
  T Get(size_t index) const {
    const std::lock_guard lock(_sync);
    return _tail == _head ? T() : _buffer[Slot(_tail + index)];
  }
  // Returns the value in the slot that the next Push overwrites.
  T GetNext() const {
    const std::lock_guard lock(_sync);
    return _buffer[_head];
  }

  // Removes all values and destroys them.
  void Clear() {
    const std::lock_guard lock(_sync);
    for (auto&& slot : _buffer)
      slot = T();
    _head = _tail = 0;
  }
  // Removes all values, but only destroys them when their slots are reused.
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

  // Calls the action for each value, the oldest first. The action runs under the lock, so it must
  // not use the buffer.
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
  const size_t _size;  // one slot stays free, to distinguish a full buffer from an empty one
  std::vector<T> _buffer;
  size_t _head = 0;  // where the next value goes
  size_t _tail = 0;  // where the oldest value is
};

}  // namespace Ostrel::Core::Collections
