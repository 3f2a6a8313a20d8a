/*
 * Checks that `StableSort` keeps equal items in order, and that it loses no item when the
 * comparison is inconsistent or throws.
 */
#include "base/sort.h"

#include <gtest/gtest.h>

#include <memory>
#include <random>
#include <stdexcept>
#include <vector>

namespace {

TEST(StableSort, KeepsTheOrderOfEqualItems) {
  std::mt19937 random(3);
  for (const int count : {0, 1, 2, 8, 9, 35, 64, 1000}) {
    std::vector<std::pair<int, int>> items;
    for (int index = 0; index < count; ++index) {
      // The index makes each pair unique, so plain `std::sort` on whole pairs yields exactly the
      // stable order by the first number.
      items.emplace_back(static_cast<int>(random() % 10), index);
    }
    auto expected = items;
    std::sort(expected.begin(), expected.end());
    auto byDifference = items;
    Base::StableSort(items, [](const auto& a, const auto& b) { return a.first < b.first; });
    // A comparison may return a signed difference instead of a bool.
    Base::StableSort(byDifference, [](const auto& a, const auto& b) { return a.first - b.first; });
    EXPECT_EQ(items, expected) << count;
    EXPECT_EQ(byDifference, expected) << count;
  }
}

TEST(StableSort, SurvivesAnyComparison) {
  std::mt19937 random(3);
  std::vector<std::unique_ptr<int>> items;
  for (int value = 0; value < 500; ++value)
    items.push_back(std::make_unique<int>(value));
  const auto sum = [&] {
    int total = 0;
    for (const auto& item : items)
      total += *item;
    return total;
  };
  Base::StableSort(items, [](const auto&, const auto&) { return true; });
  // 0 + 1 + ... + 499 is 124750. Any order is accepted, but a lost item would change the sum.
  EXPECT_EQ(sum(), 124750);
  Base::StableSort(items, [&](const auto&, const auto&) { return random() % 2 == 0; });
  EXPECT_EQ(sum(), 124750);
  int calls = 0;
  const auto throws = [&](const auto&, const auto&) {
    if (++calls == 1000) throw std::runtime_error("tired");
    return calls % 3 == 0;
  };
  // The exception comes in the middle of the sort. An item held outside the vector at that moment
  // must be put back, or `sum` would dereference a null pointer.
  EXPECT_THROW(Base::StableSort(items, throws), std::runtime_error);
  EXPECT_EQ(sum(), 124750);
}

}  // namespace
