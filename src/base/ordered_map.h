#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Base {

// Where a new entry goes: always to the end, or into the place that was freed last.
enum class Places { Append, Reuse };

namespace Detail {

// std::hash, extended to pairs.
template <typename Key>
struct KeyHash : std::hash<Key> {};
template <typename First, typename Second>
struct KeyHash<std::pair<First, Second>> {
  std::size_t operator()(const std::pair<First, Second>& key) const {
    return KeyHash<First>()(key.first) * 0x9E3779B97F4A7C15u + KeyHash<Second>()(key.second);
  }
};

}  // namespace Detail

// A hash map that iterates in insertion order. Overwriting a value doesn't move its entry.
//
// References to keys and values stay valid until their entry is removed. A loop over the map may
// remove entries, even the current one, and also visits entries that are appended meanwhile.
template <typename Key, typename Value, Places places = Places::Append>
class OrderedMap {
  static constexpr bool kTextKey = std::is_same_v<Key, std::string>;

  template <bool constant>
  class Iterator;

 public:
  using key_type = Key;
  using mapped_type = Value;
  using value_type = std::pair<const Key, Value>;
  using iterator = Iterator<false>;
  using const_iterator = Iterator<true>;
  // String keys are looked up by std::string_view, which avoids a copy.
  using Lookup = std::conditional_t<kTextKey, std::string_view, const Key&>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& [key, value] : entries)
      Set(key, value);
  }
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other)
      Add(key, value);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  ~OrderedMap() = default;

  std::size_t size() const { return _size; }
  bool empty() const { return _size == 0; }

  iterator begin() { return {this, SkipFree(_first)}; }
  iterator end() { return {}; }
  const_iterator begin() const { return {this, SkipFree(_first)}; }
  const_iterator end() const { return {}; }

  bool Contains(Lookup key) const { return Locate(key) != nullptr; }

  // The value of the key, or null.
  Value* Find(Lookup key) {
    Slot* slot = Locate(key);
    return slot ? &slot->entry->second : nullptr;
  }
  const Value* Find(Lookup key) const { return const_cast<OrderedMap*>(this)->Find(key); }

  // Throws std::out_of_range if the key is missing.
  Value& Get(Lookup key) {
    if (Value* value = Find(key)) return *value;
    throw std::out_of_range("The key is not in the map");
  }
  const Value& Get(Lookup key) const { return const_cast<OrderedMap*>(this)->Get(key); }

  // Adds a default value if the key is missing.
  Value& operator[](Lookup key) { return *Emplace(key).first; }

  // Adds the entry, or overwrites its value in place.
  template <typename V = Value>
  Value& Set(Lookup key, V&& value) {
    const auto [place, added] = Emplace(key, std::forward<V>(value));
    if (!added) *place = std::forward<V>(value);
    return *place;
  }

  // Does nothing if the key exists. Returns whether the entry was added.
  template <typename V = Value>
  bool Add(Lookup key, V&& value) {
    return Emplace(key, std::forward<V>(value)).second;
  }

  // Returns the key's value, and true if the entry is new. If the key already exists, the arguments
  // are ignored.
  template <typename... Arguments>
  std::pair<Value*, bool> Emplace(Lookup key, Arguments&&... arguments) {
    const std::uint32_t hash = HashOf(key);
    if (Slot* slot = Locate(key, hash)) return {&slot->entry->second, false};
    Slot* slot = TakeSlot();
    slot->entry.emplace(std::piecewise_construct, std::forward_as_tuple(key),
                        std::forward_as_tuple(std::forward<Arguments>(arguments)...));
    if (places == Places::Append || slot->number == 0) LinkLast(slot);
    slot->hash = hash;
    slot->chain = std::exchange(BucketOf(hash), slot);
    ++_size;
    return {&slot->entry->second, true};
  }

  bool Remove(Lookup key) {
    Slot* slot = Detach(key);
    if (slot) Release(slot);
    return slot != nullptr;
  }

  // Removes the entry and hands out its value.
  std::optional<Value> Take(Lookup key) {
    Slot* slot = Detach(key);
    if (!slot) return std::nullopt;
    std::optional<Value> value(std::move(slot->entry->second));
    Release(slot);
    return value;
  }

  // Removes every entry for which test(key, value) is true, and returns how many it removed. The
  // test itself may change the map.
  template <typename Test>
  std::size_t RemoveIf(Test test) {
    std::size_t removed = 0;
    for (auto& [key, value] : *this) {
      const Key tested = key;  // a copy, since the test may put another entry into this slot
      if (test(tested, value)) removed += Remove(tested);
    }
    return removed;
  }

  // May be called during a loop over the map. With Places::Append, entries that are added by the
  // destructors of removed ones stay.
  void Clear() {
    if constexpr (places == Places::Append) {
      const std::uint64_t newest = _added;
      while (_first && _first->number <= newest)
        Remove(_first->entry->first);
    } else {
      for (Slot* slot = _first; slot; slot = slot->after) {
        if (slot->entry) Remove(slot->entry->first);
      }
      if (_size == 0) ForgetPlaces();
    }
  }

  void swap(OrderedMap& other) noexcept {
    std::swap(_chunks, other._chunks);
    std::swap(_buckets, other._buckets);
    std::swap(_first, other._first);
    std::swap(_last, other._last);
    std::swap(_free, other._free);
    std::swap(_fresh, other._fresh);
    std::swap(_freshEnd, other._freshEnd);
    std::swap(_added, other._added);
    std::swap(_size, other._size);
  }

  // The order of the entries doesn't matter.
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
    if (a.size() != b.size()) return false;
    for (const auto& [key, value] : a) {
      const Value* other = b.Find(key);
      if (!other || !(*other == value)) return false;
    }
    return true;
  }

 private:
  struct Slot {
    std::optional<value_type> entry;
    std::uint32_t hash = 0;
    Slot* chain = nullptr;  // the next slot of the bucket, or the next free one
    Slot* before = nullptr;
    Slot* after = nullptr;     // kept after removal, so that a loop can go on from here
    std::uint64_t number = 0;  // increases from slot to slot along the list
  };

  template <bool constant>
  class Iterator {
    using Map = std::conditional_t<constant, const OrderedMap, OrderedMap>;

   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = OrderedMap::value_type;
    using difference_type = std::ptrdiff_t;
    using reference = std::conditional_t<constant, const value_type&, value_type&>;
    using pointer = std::remove_reference_t<reference>*;

    Iterator() = default;
    Iterator(Map* map, Slot* slot) : _map(map), _slot(slot), _number(slot ? slot->number : 0) {}
    operator Iterator<true>() const { return {_map, _slot}; }

    reference operator*() const { return *_slot->entry; }
    pointer operator->() const { return &**this; }
    Iterator& operator++() { return *this = {_map, _map->Next(_slot, _number)}; }
    Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    friend bool operator==(const Iterator& a, const Iterator& b) { return a._slot == b._slot; }

   private:
    Map* _map = nullptr;
    Slot* _slot = nullptr;
    std::uint64_t _number = 0;
  };

  static std::uint32_t HashOf(Lookup key) {
    // std::hash may return numbers unchanged. The multiplication spreads them over the buckets.
    const std::uint64_t hash = Detail::KeyHash<std::remove_cvref_t<Lookup>>{}(key);
    return static_cast<std::uint32_t>((hash * 0x9E3779B97F4A7C15u) >> 32);
  }

  Slot*& BucketOf(std::uint32_t hash) { return _buckets[hash & (_buckets.size() - 1)]; }

  Slot* Locate(Lookup key) const { return _size == 0 ? nullptr : Locate(key, HashOf(key)); }
  Slot* Locate(Lookup key, std::uint32_t hash) const {
    if (_buckets.empty()) return nullptr;
    Slot* slot = _buckets[hash & (_buckets.size() - 1)];
    while (slot && !(slot->hash == hash && slot->entry->first == key))
      slot = slot->chain;
    return slot;
  }

  static Slot* SkipFree(Slot* slot) {
    while (slot && !slot->entry)
      slot = slot->after;
    return slot;
  }

  // Returns the next entry's slot. `slot` and `number` are those of the current entry, which may
  // have been removed.
  Slot* Next(Slot* slot, std::uint64_t number) const {
    if (places == Places::Reuse) return SkipFree(slot->after);
    if (slot->entry && slot->number == number) return slot->after;
    // The slot of the removed entry, or one after it, may now hold a newer entry at the end of the
    // list. Continuing there would skip entries, so in this case search from the start.
    Slot* next = SkipFree(slot->after);
    const Slot* previous = next ? next->before : _last;
    if (previous && previous->number > number) {
      for (next = _first; next->number <= number;)
        next = next->after;
    }
    return next;
  }

  // Reserves a slot before its entry is constructed, since the constructor may use the map, or
  // throw.
  Slot* TakeSlot() {
    if (_free) return std::exchange(_free, _free->chain);
    if (_fresh == _freshEnd) Grow();
    return _fresh++;
  }

  void LinkLast(Slot* slot) {
    slot->number = ++_added;
    slot->before = _last;
    slot->after = nullptr;
    (_last ? _last->after : _first) = slot;
    _last = slot;
  }

  // Makes an empty map forget the places of its removed entries, so that new entries are in
  // insertion order.
  void ForgetPlaces() {
    for (Slot* slot = std::exchange(_first, nullptr); slot; slot = slot->after)
      slot->number = 0;
    _last = nullptr;
  }

  // Takes the entry out of its bucket and, with Places::Append, out of the list. The slot keeps it
  // until Release.
  Slot* Detach(Lookup key) {
    if (_size == 0) return nullptr;
    const std::uint32_t hash = HashOf(key);
    Slot* slot = Locate(key, hash);
    if (!slot) return nullptr;
    Slot** link = &BucketOf(hash);
    while (*link != slot)
      link = &(*link)->chain;
    *link = slot->chain;
    if (places == Places::Append) {
      (slot->before ? slot->before->after : _first) = slot->after;
      (slot->after ? slot->after->before : _last) = slot->before;
    }
    --_size;
    return slot;
  }

  // The slot becomes free only after the entry's destructor, which may use the map.
  void Release(Slot* slot) {
    slot->entry.reset();
    slot->chain = std::exchange(_free, slot);
  }

  // Each chunk has twice as many slots as the one before.
  void Grow() {
    const std::size_t space = std::size_t{4} << _chunks.size();
    _chunks.push_back(std::make_unique<Slot[]>(space));
    _fresh = _chunks.back().get();
    _freshEnd = _fresh + space;
    _buckets.assign(2 * space, nullptr);
    for (Slot* slot = _first; slot; slot = slot->after) {
      if (slot->entry) slot->chain = std::exchange(BucketOf(slot->hash), slot);
    }
  }

  std::vector<std::unique_ptr<Slot[]>> _chunks;
  std::vector<Slot*> _buckets;  // their number is a power of two
  Slot* _first = nullptr;
  Slot* _last = nullptr;
  Slot* _free = nullptr;
  Slot* _fresh = nullptr;  // the next unused slot of the last chunk
  Slot* _freshEnd = nullptr;
  std::uint64_t _added = 0;
  std::size_t _size = 0;
};

}  // namespace Base
