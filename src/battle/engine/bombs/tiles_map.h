#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

// Finds a value by the identity of a colour tile. It is cleared and filled on every move, so it
// keeps its memory, and it holds its tiles: no other one can take their address.
template <typename Value>
class TilesMap {
 public:
  // None for a tile without a value.
  const Value* Find(const ColorItem& tile) const {
    if (_places.empty()) return nullptr;
    const Place& place = _places[IndexOf(tile)];
    return place.tile ? &place.value : nullptr;
  }
  void Set(ColorItem& tile, Value value) {
    if (2 * _count >= _places.size()) Grow();
    Place& place = _places[IndexOf(tile)];
    if (!place.tile) {
      place.tile = &tile;
      ++_count;
    }
    place.value = value;
  }
  void Clear() {
    if (_count == 0) return;
    for (Place& place : _places)
      place.tile = nullptr;
    _count = 0;
  }

 private:
  struct Place {
    Ref<ColorItem> tile;
    Value value{};
  };

  // The place of the tile, or the free one where it belongs.
  std::size_t IndexOf(const ColorItem& tile) const {
    const std::uint64_t hash = reinterpret_cast<std::uintptr_t>(&tile) * 0x9E3779B97F4A7C15u;
    std::size_t index = hash >> (64 - std::countr_zero(_places.size()));
    while (_places[index].tile && !(_places[index].tile == &tile))
      index = (index + 1) % _places.size();
    return index;
  }
  void Grow() {
    const std::vector<Place> old =
        std::exchange(_places, std::vector<Place>(std::max<std::size_t>(2 * _places.size(), 128)));
    for (const Place& place : old) {
      if (place.tile) _places[IndexOf(*place.tile)] = place;
    }
  }

  std::vector<Place> _places;  // a power of two, half of them free at least
  std::size_t _count = 0;
};

}  // namespace Brannick::Core::Battle
