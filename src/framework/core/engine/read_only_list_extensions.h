#pragma once

#include <algorithm>
#include <ranges>

namespace Ostrel::Vantic::Extensions::IReadOnlyListExtensions {

// Returns the index of the first element for which the selector returns true, or -1.
template <std::ranges::random_access_range List, class Selector>
int IndexOf(const List& list, Selector selector) {
  const auto found = std::ranges::find_if(list, selector);
  return found == std::ranges::end(list) ? -1 : static_cast<int>(found - std::ranges::begin(list));
}

}  // namespace Ostrel::Vantic::Extensions::IReadOnlyListExtensions
