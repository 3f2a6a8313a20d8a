/*
 * Checks the random number generator against a second implementation and fixes how many draws each
 * kind of range uses, since one extra draw would shift all later numbers of a battle. All
 * instances of Random share the generator of the one created last. The helper Draws creates an
 * instance too, so a test has to compute its expected numbers before it creates the Random that it
 * examines. The last test checks shuffling with a source that records what it is asked for.
 */
#include "battle/engine/core/random.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>
#include <stdexcept>
#include <vector>

#include "battle/engine/core/list_extensions.h"

namespace Brannick::Core::Battle {
namespace {

constexpr std::int32_t kMin = std::numeric_limits<std::int32_t>::min();
constexpr std::int32_t kMax = std::numeric_limits<std::int32_t>::max();

// Returns the first `count` random numbers for this seed. Since the range is the largest one, these
// are the generator's own numbers, apart from rounding.
std::vector<std::int32_t> Draws(std::int32_t seed, int count) {
  Random random(seed);
  std::vector<std::int32_t> draws;
  for (int i = 0; i < count; ++i)
    draws.push_back(random.Range(0, kMax));
  return draws;
}

// An independent implementation of the generator, with 64-bit numbers.
std::vector<std::int32_t> ReferenceDraws(std::int32_t seed, int count) {
  // Cuts a number down to 32 bits with its sign, as an overflowing 32-bit subtraction would.
  const auto wrap = [](std::int64_t value) {
    return std::int64_t{static_cast<std::int32_t>(value)};
  };
  // Subtracts and adds kMax to a negative result, which brings it back into the range of the
  // generator.
  const auto minus = [&](std::int64_t a, std::int64_t b) {
    const std::int64_t difference = wrap(a - b);
    return difference < 0 ? difference + kMax : difference;
  };
  std::array<std::int64_t, 56> table{};
  // The lowest seed has no positive counterpart in 32 bits, so kMax takes its place. That is why
  // kMin and kMax give the same sequence.
  std::int64_t mj = 161803398 - (seed == kMin ? std::int64_t{kMax} : std::abs(std::int64_t{seed}));
  std::int64_t mk = 1;
  table[55] = mj;
  for (std::size_t i = 1; i <= 54; ++i) {
    // 21 and 55 have no common factor, so the loop fills each of the entries 1 to 54 once. Entry
    // 55 is already set, and entry 0 stays unused.
    const std::size_t ii = (21 * i) % 55;
    table[ii] = mk;
    mk = minus(mj, mk);
    mj = table[ii];
  }
  for (int round = 0; round < 4; ++round) {
    for (std::size_t i = 1; i <= 55; ++i)
      table[i] = minus(table[i], table[1 + (i + 30) % 55]);
  }
  std::vector<std::int32_t> draws;
  for (std::size_t next = 1, nextp = 22; count > 0; --count) {
    std::int64_t r = wrap(table[next] - table[nextp]);
    // A number has to stay below kMax, so that the fraction made from it stays below 1.
    if (r == kMax) --r;
    if (r < 0) r += kMax;
    table[next] = r;
    // The detour through a fraction repeats the rounding of Range(0, kMax), which can lower a
    // number by one.
    draws.push_back(static_cast<std::int32_t>(static_cast<double>(r) * (1.0 / kMax) * kMax));
    next = next == 55 ? 1 : next + 1;
    nextp = nextp == 55 ? 1 : nextp + 1;
  }
  return draws;
}

TEST(RandomTest, DrawsTheSequenceOfItsSeed) {
  EXPECT_EQ(Draws(0, 3), (std::vector<std::int32_t>{1559595546, 1755192844, 1649316166}));
  // From 161803399 on, the start value of the table is negative: 161803398 - 161803399 = -1.
  for (const std::int32_t seed : {1, 42, 161803399, 1999999999, kMax, kMin, -7})
    EXPECT_EQ(Draws(seed, 500), ReferenceDraws(seed, 500)) << seed;
  EXPECT_EQ(Draws(5, 20), Draws(-5, 20));
  EXPECT_EQ(Draws(kMax, 20), Draws(kMin, 20));
}

TEST(RandomTest, AllInstancesDrawFromTheLatestGenerator) {
  const std::vector<std::int32_t> expected = Draws(2, 4);
  Random first(1);
  // Creating the second instance replaces the generator for the first one too. The two then take
  // turns in the sequence of seed 2, although the first still reports its own seed.
  Random second(2);
  std::vector<std::int32_t> drawn;
  for (int i = 0; i < 2; ++i) {
    drawn.push_back(first.Range(0, kMax));
    drawn.push_back(second.Range(0, kMax));
  }
  EXPECT_EQ(drawn, expected);
  EXPECT_EQ(first.Seed(), 1);
}

TEST(RandomTest, RangesKeepTheirEndsAndUseOneDraw) {
  const std::vector<std::int32_t> draws = Draws(9, 5);
  Random random(9);
  // Each of these four calls has only one possible result but still uses a draw, so the next call
  // gets the fifth number. The upper end of a range of whole numbers is excluded unless both ends
  // are equal.
  EXPECT_EQ(random.Range(0, 1), 0);
  EXPECT_EQ(random.Range(4, 4), 4);
  EXPECT_EQ(random.Range(0.5f, 0.5f), 0.5f);
  EXPECT_EQ(random.Range(0.5, 0.5), 0.5);
  EXPECT_EQ(random.Range(0, kMax), draws[4]);
  EXPECT_THROW(random.Range(2, 1), std::invalid_argument);

  bool isLowest = false;
  bool isHighest = false;
  for (int i = 0; i < 2000; ++i) {
    // For doubles the upper end is included. Both ends have to turn up within 2000 draws, which
    // needs values that come in coarse steps.
    const double value = random.Range(0.0, 0.0005);
    ASSERT_GE(value, 0.0);
    ASSERT_LE(value, 0.0005);
    isLowest |= value == 0.0;
    isHighest |= value == 0.0005;
    ASSERT_LT(random.Range(0, 3), 3);
  }
  EXPECT_TRUE(isLowest && isHighest);
}

TEST(RandomTest, LargeRangesUseTwoDraws) {
  const std::vector<std::int32_t> draws = Draws(3, 3);
  Random random(3);
  // The second draw only decides the sign: an even number makes the first one negative.
  const double first = draws[1] % 2 == 0 ? -1.0 * draws[0] : draws[0];
  // Adding kMax - 1 moves the lowest possible number to 0, and the division makes a fraction below
  // 1. It is then stretched over the 4294967295 steps between kMin and kMax.
  const double fraction = (first + (kMax - 1)) / (2.0 * kMax - 1.0);
  const std::int64_t expected = kMin + static_cast<std::int64_t>(fraction * 4294967295.0);
  EXPECT_EQ(random.Range(kMin, kMax), expected);
  EXPECT_EQ(random.Range(0, kMax), draws[2]);
}

// Returns the highest whole number of each range, and records the ranges.
class AskedRandom final : public IRandom {
 public:
  float RangeFloat(float min, float) override { return min; }
  double RangeDouble(double min, double) override { return min; }
  std::int32_t RangeInt(std::int32_t min, std::int32_t max) override {
    asked.push_back({min, max});
    return max - 1;
  }

  std::vector<std::pair<std::int32_t, std::int32_t>> asked;
};

TEST(RandomTest, ShufflesWithOneDrawFewerThanItems) {
  AskedRandom random;
  std::vector<int> items = {1, 2, 3};
  ListExtensions::ShuffleList(items, random);
  // The source always picks the last index. First 1 and 3 change places, which gives 3, 2, 1, and
  // then 2 and 1 do. The last item has nothing left to change places with and needs no draw.
  EXPECT_EQ(items, (std::vector<int>{3, 1, 2}));
  EXPECT_EQ(random.asked, (std::vector<std::pair<std::int32_t, std::int32_t>>{{0, 3}, {1, 3}}));

  std::vector<int> one = {1};
  ListExtensions::ShuffleList(one, random);
  EXPECT_EQ(random.asked.size(), 2u);
}

}  // namespace
}  // namespace Brannick::Core::Battle
