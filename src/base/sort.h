#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <ranges>
#include <type_traits>
#include <utility>
#include <vector>

namespace Base {

namespace Detail {

// Returns whether the item at position `a` belongs before the item at position `b`.
using Before = bool (*)(const void* context, std::uint32_t a, std::uint32_t b);

std::vector<std::uint32_t> SortedPositions(std::size_t count, Before before, const void* context);

}  // namespace Detail

// Sorts the items. Equal items keep their order. The comparison returns whether the first item
// belongs before the second, or a three-way result, which is negative for "before".
//
// Any comparison is safe: one that contradicts itself gives some order of the same items, and one
// that throws leaves the items as they were.
template <std::ranges::random_access_range Items, typename Compare>
void StableSort(Items&& items, Compare compare) {
  using Item = std::ranges::range_value_t<Items>;
  static_assert(std::is_lvalue_reference_v<std::ranges::range_reference_t<Items>>);
  const auto first = std::ranges::begin(items);
  const auto item = [&](std::uint32_t position) -> const Item& { return first[position]; };
  const auto before = [&](std::uint32_t a, std::uint32_t b) -> bool {
    if constexpr (std::is_same_v<std::invoke_result_t<Compare&, const Item&, const Item&>, bool>) {
      return compare(item(a), item(b));
    } else {
      return compare(item(a), item(b)) < 0;
    }
  };
  const auto count = static_cast<std::uint32_t>(std::ranges::size(items));
  std::uint32_t inOrder = 1;
  while (inOrder < count && !before(inOrder, inOrder - 1))
    ++inOrder;
  if (inOrder >= count) return;
  const std::vector<std::uint32_t> positions = Detail::SortedPositions(
      count,
      [](const void* context, std::uint32_t a, std::uint32_t b) {
        return (*static_cast<const decltype(before)*>(context))(a, b);
      },
      &before);
  std::vector<Item> sorted;
  sorted.reserve(positions.size());
  for (const std::uint32_t position : positions)
    sorted.push_back(std::move(first[position]));
  std::ranges::move(sorted, first);
}

template <std::ranges::random_access_range Items>
void StableSort(Items&& items) {
  StableSort(items, [](const auto& a, const auto& b) -> bool { return a < b; });
}

}  // namespace Base
