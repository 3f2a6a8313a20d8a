/*
 * Stores a short list in a fixed array, with _size marking how many leading entries are in use.
 * Adding and erasing keep the used entries contiguous and in order, and the list itself never
 * allocates. T must be default-constructible and copy-assignable.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cassert>
#include <cstddef>
#include <initializer_list>

namespace Brannick::Core::Battle {

// A list of at most `capacity` entries, which are stored inside the object.
template <typename T, std::size_t capacity>
class InlineList {
 public:
  InlineList() = default;
  InlineList(std::initializer_list<T> items) {
    for (const T& item : items)
      push_back(item);
  }

  void push_back(const T& item) {
    // Callers must keep within the capacity, since only an assert checks it.
    assert(_size < capacity);
    _items[_size++] = item;
  }
  void erase(const T* at) {
    // `at` must point to an existing entry, not to end(). Erasing b from {a, b, c} copies c over
    // b, then resets the third entry.
    std::copy(at + 1, static_cast<const T*>(end()), begin() + (at - begin()));
    // Resetting the vacated entry drops whatever the leftover copy still holds.
    _items[--_size] = T();
  }

  T* begin() { return _items.data(); }
  T* end() { return _items.data() + _size; }
  const T* begin() const { return _items.data(); }
  const T* end() const { return _items.data() + _size; }
  std::size_t size() const { return _size; }
  bool empty() const { return _size == 0; }
  const T& front() const { return (*this)[0]; }
  const T& back() const { return (*this)[_size - 1]; }
  const T& operator[](std::size_t index) const {
    assert(index < _size);
    return _items[index];
  }

  // Compares the sizes too, and ignores unused entries.
  friend bool operator==(const InlineList& a, const InlineList& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end());
  }

 private:
  std::array<T, capacity> _items{};
  std::size_t _size = 0;
};

}  // namespace Brannick::Core::Battle
