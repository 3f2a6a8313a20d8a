#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

#include "battle/engine/core/random.h"

namespace Brannick::Core::Battle::ListExtensions {

// Shuffles a list. The number of random draws is one less than the number of items.
template <typename Items>
void ShuffleList(Items& list, IRandom& random) {
  const auto count = static_cast<std::int32_t>(list.size());
  for (std::int32_t i = 0; i + 1 < count; ++i) {
    const std::int32_t j = random.RangeInt(i, count);
    using std::swap;
    swap(list[static_cast<std::size_t>(i)], list[static_cast<std::size_t>(j)]);
  }
}

}  // namespace Brannick::Core::Battle::ListExtensions
