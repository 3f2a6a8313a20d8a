#pragma once

#include <algorithm>
#include <cstddef>
#include <stdexcept>
#include <vector>

#include "framework/core/threading/locked_object.h"

namespace Ostrel::Core::Threading {

// A list that several threads can use: each operation takes the lock. To iterate over the elements,
// use a copy: `for (auto& item : list.Clone())`.
template <class T>
class ConcurrentList {
 public:
  ConcurrentList() = default;
  explicit ConcurrentList(std::vector<T> elements) : _object(std::move(elements)) {}

  // Get, Set, Insert and RemoveAt throw std::out_of_range if the index is outside the list.
  T Get(size_t index) const {
    return _object.Get([&](const auto& list) { return list.at(index); });
  }
  void Set(size_t index, T value) {
    _object.Invoke([&](auto& list) { list.at(index) = std::move(value); });
  }
  void Insert(size_t index, T item) {
    _object.Invoke([&](auto& list) {
      CheckRange(index <= list.size());
      list.insert(list.begin() + index, std::move(item));
    });
  }
  void RemoveAt(size_t index) {
    _object.Invoke([&](auto& list) {
      CheckRange(index < list.size());
      list.erase(list.begin() + index);
    });
  }

  // Returns false and removes nothing if the range isn't completely inside the list.
  bool RemoveRange(size_t startIndex, size_t length) {
    return _object.Invoke([&](auto& list) {
      if (startIndex > list.size() || length > list.size() - startIndex) return false;
      const auto first = list.begin() + startIndex;
      list.erase(first, first + length);
      return true;
    });
  }

  void Add(T item) {
    _object.Invoke([&](auto& list) { list.push_back(std::move(item)); });
  }
  // Removes the first equal element. Returns whether there was one.
  bool Remove(const T& item) {
    return _object.Invoke([&](auto& list) {
      const auto found = std::ranges::find(list, item);
      if (found == list.end()) return false;
      list.erase(found);
      return true;
    });
  }
  void Clear() {
    _object.Invoke([](auto& list) { list.clear(); });
  }

  // Returns -1 if the list doesn't contain the item.
  ptrdiff_t IndexOf(const T& item) const {
    return _object.Get([&](const auto& list) -> ptrdiff_t {
      const auto found = std::ranges::find(list, item);
      return found == list.end() ? -1 : found - list.begin();
    });
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }
  size_t Count() const {
    return _object.Get([](const auto& list) { return list.size(); });
  }

  std::vector<T> Clone() const {
    return _object.Get([](const auto& list) { return list; });
  }

 private:
  static void CheckRange(bool isInside) {
    if (!isInside) throw std::out_of_range("The index is outside the list");
  }

  LockedObject<std::vector<T>> _object;
};

}  // namespace Ostrel::Core::Threading
