#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <unordered_set>

#include "platform/picture/changed_area.h"
#include "platform/picture/surface.h"
#include "platform/picture/typeface.h"

namespace Platform {

template <class Key>
struct HashOfBytes {
  static_assert(std::has_unique_object_representations_v<Key>, "Keys are compared byte by byte");
  size_t operator()(const Key& key) const {
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(&key), sizeof(key)});
  }
};

struct KeptSurface {
  Surface Self;
  PixelArea Solid = {};    // the part around the middle that is opaque
  PixelArea Visible = {};  // everything outside this area is transparent
};

// A cache for things that take time to draw. The key contains everything that affects their look.
// If the cache gets too large, entries that weren't used recently are removed.
template <class Key, class Value>
class PictureCache {
 public:
  explicit PictureCache(size_t mostBytes) : _mostBytes(mostBytes) {}

  template <class Make>
  const Value& Get(const Key& key, Make&& make) {
    const auto [found, isNew] = _entries.try_emplace(key);
    Entry& entry = found->second;
    if (isNew) {
      entry.Made = make();
      entry.Bytes = SizeOf(entry.Made);
      _bytes += entry.Bytes;
    }
    entry.LastUse = _use;
    return entry.Made;
  }

  bool Has(const Key& key) const { return _entries.contains(key); }

  // Called after each frame. If the cache is too large, removes the entries that were used longest
  // ago. Entries that this frame didn't use can stay, since it may have drawn only a small part of
  // the screen.
  void Trim() {
    for (uint32_t age = 512; _bytes > _mostBytes && age > 0; age /= 2) {
      std::erase_if(_entries, [&](const auto& each) {
        const bool isOld = _use - each.second.LastUse >= age;
        if (isOld) _bytes -= each.second.Bytes;
        return isOld;
      });
    }
    ++_use;
  }

 private:
  struct Entry {
    Value Made;
    size_t Bytes = 0;
    uint32_t LastUse = 0;
  };

  static size_t SizeOf(const LetterMask& mask) { return mask.Coverage.size() + sizeof(mask); }
  static size_t SizeOf(const KeptSurface& kept) {
    return static_cast<size_t>(cairo_image_surface_get_stride(kept.Self.get())) *
           static_cast<size_t>(cairo_image_surface_get_height(kept.Self.get()));
  }

  size_t _mostBytes;
  size_t _bytes = 0;
  uint32_t _use = 0;
  std::unordered_map<Key, Entry, HashOfBytes<Key>> _entries;
};

// The keys that were added in the last frame and in the current one.
template <class Key>
class RecentKeys {
 public:
  // Returns whether the key is new in this frame.
  bool Add(const Key& key) { return _present.insert(key).second; }
  bool HadLast(const Key& key) const { return _last.contains(key); }
  void Trim() {
    _last.swap(_present);
    _present.clear();
  }

 private:
  std::unordered_set<Key, HashOfBytes<Key>> _last;
  std::unordered_set<Key, HashOfBytes<Key>> _present;
};

// A key of several numbers. Floats are compared by their bits.
template <size_t Count>
class CacheKey {
 public:
  template <class... Numbers>
  explicit CacheKey(Numbers... numbers) {
    static_assert(sizeof...(numbers) <= Count);
    size_t i = 0;
    ((_bits[i++] = BitsOf(numbers)), ...);
  }
  bool operator==(const CacheKey&) const = default;

 private:
  static uint32_t BitsOf(float number) {
    uint32_t bits = 0;
    std::memcpy(&bits, &number, sizeof(bits));
    return bits;
  }
  static uint32_t BitsOf(int32_t number) { return static_cast<uint32_t>(number); }
  static uint32_t BitsOf(uint32_t number) { return number; }

  std::array<uint32_t, Count> _bits{};
};

}  // namespace Platform
