#pragma once

#include <bit>
#include <concepts>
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

// What happens to the place of a removed entry: a new entry is appended at the end, or it takes
// over the place that was freed last.
enum class Places { Append, Reuse };

// A hash map that enumerates in the order of first insertion; overwriting a value keeps its place.
//
// Entries never move: references to keys and values stay valid until their entry is removed. A walk
// over the map may remove entries, also the current one, and it visits entries added meanwhile.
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
  // Texts are looked up without making a string of them.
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

  bool Contains(Lookup key) const { return Locate(key) != kNowhere; }

  // The value of the key, or null.
  Value* Find(Lookup key) {
    const Index at = Locate(key);
    return at == kNowhere ? nullptr : &At(at).entry->second;
  }
  const Value* Find(Lookup key) const { return const_cast<OrderedMap*>(this)->Find(key); }

  // The value of a key that must be there.
  Value& Get(Lookup key) {
    if (Value* value = Find(key)) return *value;
    throw std::out_of_range("The key is not in the map");
  }
  const Value& Get(Lookup key) const { return const_cast<OrderedMap*>(this)->Get(key); }

  // The value of the key, made first when there is none.
  Value& operator[](Lookup key) { return *Emplace(key).first; }

  // Adds the entry, or overwrites its value in place.
  template <typename V = Value>
  Value& Set(Lookup key, V&& value) {
    const auto [place, added] = Emplace(key, std::forward<V>(value));
    if (!added) *place = std::forward<V>(value);
    return *place;
  }

  // Adds the entry unless the key is there; tells whether it did.
  template <typename V = Value>
  bool Add(Lookup key, V&& value) {
    return Emplace(key, std::forward<V>(value)).second;
  }

  // The value of the key, made from the arguments when there is none, and whether it was made.
  template <typename... Arguments>
  std::pair<Value*, bool> Emplace(Lookup key, Arguments&&... arguments) {
    const std::uint32_t hash = HashOf(key);
    if (const Index at = Locate(key, hash); at != kNowhere) return {&At(at).entry->second, false};
    if (_free == kNowhere && _used == Space()) Grow();
    const bool recycled = _free != kNowhere;
    const Index at = recycled ? _free : _used;
    Slot& slot = At(at);
    slot.entry.emplace(std::piecewise_construct, std::forward_as_tuple(key),
                       std::forward_as_tuple(std::forward<Arguments>(arguments)...));
    if (recycled) {
      _free = slot.chain;
    } else {
      ++_used;
    }
    if (!recycled || places == Places::Append) LinkLast(at);
    slot.hash = hash;
    Index& bucket = BucketOf(hash);
    slot.chain = std::exchange(bucket, at);
    ++_size;
    return {&slot.entry->second, true};
  }

  bool Remove(Lookup key) {
    const Index at = Detach(key);
    if (at != kNowhere) Release(at);
    return at != kNowhere;
  }

  // Removes the entry and hands out its value.
  std::optional<Value> Take(Lookup key) {
    const Index at = Detach(key);
    if (at == kNowhere) return std::nullopt;
    std::optional<Value> value(std::move(At(at).entry->second));
    Release(at);
    return value;
  }

  // Removes every entry for which the test, given key and value, holds; returns their number.
  template <typename Test>
  std::size_t RemoveIf(Test test) {
    const std::size_t before = _size;
    for (auto& [key, value] : *this) {
      if (test(key, value)) Remove(key);
    }
    return before - _size;
  }

  void Clear() { OrderedMap().swap(*this); }

  void swap(OrderedMap& other) noexcept {
    std::swap(_chunks, other._chunks);
    std::swap(_buckets, other._buckets);
    std::swap(_first, other._first);
    std::swap(_last, other._last);
    std::swap(_free, other._free);
    std::swap(_used, other._used);
    std::swap(_added, other._added);
    std::swap(_size, other._size);
  }

  // Equal when both hold equal entries, in whatever order.
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
    if (a.size() != b.size()) return false;
    for (const auto& [key, value] : a) {
      const Value* other = b.Find(key);
      if (!other || !(*other == value)) return false;
    }
    return true;
  }

 private:
  using Index = std::uint32_t;
  static constexpr Index kNowhere = ~Index{0};
  static constexpr Index kFirstChunk = 4;  // a power of two; every further chunk doubles the space

  struct Slot {
    std::optional<value_type> entry;
    std::uint32_t hash = 0;
    Index chain = kNowhere;  // the next slot of the bucket, or the next free one
    Index before = kNowhere;
    Index after = kNowhere;    // stays when the entry goes, so that a walk finds its way on
    std::uint64_t number = 0;  // grows from entry to entry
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
    Iterator(Map* map, Index at)
        : _map(map), _at(at), _number(at == kNowhere ? 0 : map->At(at).number) {}
    operator Iterator<true>() const { return {_map, _at}; }

    reference operator*() const { return *_map->At(_at).entry; }
    pointer operator->() const { return &**this; }
    Iterator& operator++() { return *this = {_map, _map->Next(_at, _number)}; }
    Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    friend bool operator==(const Iterator& a, const Iterator& b) { return a._at == b._at; }

   private:
    Map* _map = nullptr;
    Index _at = kNowhere;
    std::uint64_t _number = 0;
  };

  static std::uint32_t HashOf(Lookup key) {
    // Standard hashes of numbers are the numbers themselves; the product spreads them.
    const std::uint64_t hash = std::hash<std::remove_cvref_t<Lookup>>{}(key);
    return static_cast<std::uint32_t>((hash * 0x9E3779B97F4A7C15u) >> 32);
  }

  Slot& At(Index index) const {
    const Index shifted = index + kFirstChunk;
    const int chunk = std::bit_width(shifted) - std::bit_width(kFirstChunk);
    return _chunks[chunk][shifted - (kFirstChunk << chunk)];
  }

  Index& BucketOf(std::uint32_t hash) { return _buckets[hash & (_buckets.size() - 1)]; }

  Index Locate(Lookup key) const { return _size == 0 ? kNowhere : Locate(key, HashOf(key)); }
  Index Locate(Lookup key, std::uint32_t hash) const {
    if (_buckets.empty()) return kNowhere;
    Index at = _buckets[hash & (_buckets.size() - 1)];
    while (at != kNowhere) {
      const Slot& slot = At(at);
      if (slot.hash == hash && slot.entry->first == key) break;
      at = slot.chain;
    }
    return at;
  }

  Index SkipFree(Index at) const {
    while (at != kNowhere && !At(at).entry)
      at = At(at).after;
    return at;
  }

  // The entry after the one that has or had this slot and number.
  Index Next(Index at, std::uint64_t number) const {
    const Index next = SkipFree(At(at).after);
    if constexpr (places == Places::Reuse) return next;
    // The way on is wrong when the entry is gone and a slot behind it has a new entry by now.
    const Index previous = next == kNowhere ? _last : At(next).before;
    if (previous == kNowhere || At(previous).number <= number) return next;
    Index found = _first;
    while (At(found).number <= number)
      found = At(found).after;
    return found;
  }

  void LinkLast(Index at) {
    Slot& slot = At(at);
    slot.number = ++_added;
    slot.before = _last;
    slot.after = kNowhere;
    (_last == kNowhere ? _first : At(_last).after) = at;
    _last = at;
  }

  void Unlink(const Slot& slot) {
    (slot.before == kNowhere ? _first : At(slot.before).after) = slot.after;
    (slot.after == kNowhere ? _last : At(slot.after).before) = slot.before;
  }

  // Takes the entry out of the map's order and index; its slot still holds it.
  Index Detach(Lookup key) {
    if (_size == 0) return kNowhere;
    const std::uint32_t hash = HashOf(key);
    const Index at = Locate(key, hash);
    if (at == kNowhere) return kNowhere;
    const Slot& slot = At(at);
    Index* link = &BucketOf(hash);
    while (*link != at)
      link = &At(*link).chain;
    *link = slot.chain;
    if constexpr (places == Places::Append) Unlink(slot);
    --_size;
    return at;
  }

  // The slot becomes free only after the entry's destructor, which may use the map.
  void Release(Index at) {
    Slot& slot = At(at);
    slot.entry.reset();
    slot.chain = std::exchange(_free, at);
  }

  std::size_t Space() const { return (kFirstChunk << _chunks.size()) - kFirstChunk; }

  void Grow() {
    _chunks.push_back(std::make_unique<Slot[]>(kFirstChunk << _chunks.size()));
    _buckets.assign(std::bit_ceil(Space()), kNowhere);
    for (Index at = 0; at < _used; ++at) {
      if (Slot& slot = At(at); slot.entry) slot.chain = std::exchange(BucketOf(slot.hash), at);
    }
  }

  std::vector<std::unique_ptr<Slot[]>> _chunks;
  std::vector<Index> _buckets;
  Index _first = kNowhere;
  Index _last = kNowhere;
  Index _free = kNowhere;
  Index _used = 0;
  std::uint64_t _added = 0;
  std::size_t _size = 0;
};

}  // namespace Base
