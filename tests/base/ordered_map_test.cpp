/*
 * Checks a map that iterates in order of insertion, or fills freed places first when
 * `Places::Reuse` is chosen. The tests compare the keys and values met by a loop with the expected
 * order, once against a plain list after many random changes. They also change the map from inside
 * loops, callbacks and destructors, and check that entries keep their address.
 */
#include "base/ordered_map.h"

#include <gtest/gtest.h>

#include <memory>
#include <random>
#include <string>
#include <vector>

namespace {

using Base::OrderedMap;
using Base::Places;

template <typename Map>
std::vector<int> Keys(const Map& map) {
  std::vector<int> keys;
  for (const auto& [key, value] : map)
    keys.push_back(key);
  return keys;
}

TEST(OrderedMap, OverwritingKeepsThePlaceAndAddingAgainMovesToTheEnd) {
  OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
  // The overwritten "b" stays first until it is removed; the later `Set` then appends it. The
  // refused `Add` leaves the 3 of "c" untouched.
  map.Set("b", 10);
  map["a"] += 5;
  EXPECT_FALSE(map.Add("c", 99));
  EXPECT_TRUE(map.Remove("b"));
  EXPECT_FALSE(map.Remove("b"));
  map.Set("b", 4);
  std::string text;
  for (const auto& [key, value] : map)
    text += key + std::to_string(value) + " ";
  EXPECT_EQ(text, "a7 c3 b4 ");
  EXPECT_EQ(map.Find("x"), nullptr);
  EXPECT_THROW(map.Get("x"), std::out_of_range);
}

TEST(OrderedMap, NewEntriesTakeThePlaceThatWasFreedLast) {
  OrderedMap<int, int, Places::Reuse> map;
  for (int key = 0; key < 6; ++key)
    map[key] = key;
  // Freed places are used in reverse order: 10 takes the place of 4, 11 that of 1, and 12 finds
  // none left and goes to the end.
  map.Remove(1);
  map.Remove(4);
  map[10] = 0;
  map[11] = 0;
  map[12] = 0;
  EXPECT_EQ(Keys(map), (std::vector{0, 11, 2, 3, 10, 5, 12}));
  // `Clear` has to forget the freed places too, or the keys added next would not come out in the
  // order of insertion.
  map.Clear();
  for (int key = 3; key > 0; --key)
    map[key] = 0;
  EXPECT_EQ(Keys(map), (std::vector{3, 2, 1}));
}

// Random changes, checked against a plain list of pairs.
TEST(OrderedMap, AgreesWithAListOfPairs) {
  // The fixed seed repeats the same steps in every run. With only 300 keys, overwriting, removing
  // and adding again all happen often.
  std::mt19937 random(7);
  using List = std::vector<std::pair<int, std::string>>;
  OrderedMap<int, std::string> map;
  List list;
  for (int step = 0; step < 20000; ++step) {
    const int key = static_cast<int>(random() % 300);
    const auto place = std::ranges::find(list, key, &List::value_type::first);
    if (random() % 2 == 0) {
      const std::string value = std::to_string(step);
      map.Set(key, value);
      if (place == list.end()) {
        list.emplace_back(key, value);
      } else {
        place->second = value;
      }
    } else {
      const auto taken = map.Take(key);
      ASSERT_EQ(taken.has_value(), place != list.end());
      if (taken) {
        ASSERT_EQ(*taken, place->second);
        list.erase(place);
      }
    }
    // Comparing everything is slow, so the whole order is checked only at every 500th step.
    if (step % 500 == 0) {
      ASSERT_EQ(List(map.begin(), map.end()), list);
    }
  }
  const OrderedMap<int, std::string> copy = map;
  EXPECT_EQ(copy, map);
  EXPECT_EQ(List(copy.begin(), copy.end()), list);
}

TEST(OrderedMap, ALoopMayChangeTheMap) {
  OrderedMap<int, int> map;
  for (int key = 0; key < 8; ++key)
    map[key] = 0;
  std::vector<int> visited;
  for (const auto& [key, value] : map) {
    // `key` refers into the entry that is removed below, so its value is copied first.
    const int seen = key;
    visited.push_back(seen);
    if (seen == 2) {
      // The new entries 20 and 21 reuse the storage of the removed entries 2 and 3.
      map.Remove(2);
      map.Remove(3);
      map[20] = 0;
      map[21] = 0;
    }
    if (seen == 21) map.Remove(21);
  }
  // The loop skips the removed 3 and meets 20 and 21 after 7, so it follows the order of insertion
  // and not the position in storage.
  EXPECT_EQ(visited, (std::vector{0, 1, 2, 4, 5, 6, 7, 20, 21}));
  EXPECT_EQ(map.RemoveIf([](int key, int) { return key % 2 == 0; }), 4u);
  EXPECT_EQ(Keys(map), (std::vector{1, 5, 7}));
  // The callback answers true for 5 after replacing that entry itself. `RemoveIf` must neither
  // remove 50, which now occupies the storage, nor count a removal.
  const auto replaces5 = [&](int key, int) {
    if (key == 5) {
      map.Remove(5);
      map[50] = 0;  // reuses the storage of the removed entry
    }
    return key == 5;
  };
  EXPECT_EQ(map.RemoveIf(replaces5), 0u);
  EXPECT_EQ(Keys(map), (std::vector{1, 7, 50}));
  visited.clear();
  for (const auto& [key, value] : map) {
    visited.push_back(key);
    // `key` must not be read after `Clear`. The loop then goes on with the new entry 8 and never
    // reaches 7 or 50.
    if (key != 1) continue;
    map.Clear();
    map[8] = 0;
  }
  EXPECT_EQ(visited, (std::vector{1, 8}));
}

// An element whose destructor adds a new entry to the map if fewer than three are left.
struct Farewell {
  // When a constructor throws, the destructor of that object does not run, so `~Farewell` never
  // sees a null map.
  explicit Farewell(OrderedMap<int, Farewell>* map) : map(map) {
    if (!map) throw std::invalid_argument("No map");
  }
  ~Farewell() {
    // This runs while the map is removing an entry, so the map must already be consistent and its
    // size must no longer count that entry. Removing 1 from three entries leaves two, and 100 is
    // added.
    if (map->size() < 3) map->Emplace(100, map);
  }
  Farewell(const Farewell&) = delete;
  OrderedMap<int, Farewell>* map;
};

TEST(OrderedMap, ConstructorsMayThrowAndDestructorsMayUseTheMap) {
  OrderedMap<int, Farewell> map;
  for (int key = 0; key < 3; ++key)
    map.Emplace(key, &map);
  EXPECT_THROW(map.Emplace(3, nullptr), std::invalid_argument);
  EXPECT_EQ(Keys(map), (std::vector{0, 1, 2}));
  map.Remove(1);
  EXPECT_EQ(Keys(map), (std::vector{0, 2, 100}));
  for (int key = 4; key < 10; ++key)
    map.Emplace(key, &map);
  // `Farewell` can be neither copied nor moved, so the map can only grow to nine entries by
  // leaving them where they are.
  EXPECT_EQ(map.size(), 9u);
}

TEST(OrderedMap, PairsAndEnumeratorsCanBeKeys) {
  enum class Side { Left, Right };
  OrderedMap<std::pair<Side, std::string>, int> map;
  map[{Side::Right, "a"}] = 1;
  map[{Side::Left, "a"}] = 2;
  map[{Side::Right, "a"}] = 3;
  EXPECT_EQ(map.size(), 2u);
  EXPECT_EQ(map.Get({Side::Right, "a"}), 3);
  EXPECT_FALSE(map.Contains({Side::Left, "b"}));
}

TEST(OrderedMap, EntriesNeverMove) {
  OrderedMap<int, std::unique_ptr<int>> map;
  map[0] = std::make_unique<int>(5);
  const std::unique_ptr<int>* first = map.Find(0);
  for (int key = 1; key < 1000; ++key)
    map[key] = nullptr;
  EXPECT_EQ(map.Find(0), first);
  // Moving the map hands over the storage, so pointers to values stay valid; the source is left
  // empty and can still be searched.
  const auto moved = std::move(map);
  EXPECT_EQ(moved.Find(0), first);
  EXPECT_TRUE(map.empty());
  EXPECT_EQ(map.Find(0), nullptr);
}

}  // namespace
