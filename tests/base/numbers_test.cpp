/*
 * Checks the conversion of doubles to integers under five rounding rules, rounding to a number of
 * decimals, and integer arithmetic at the limits of its types. Results that do not fit are
 * clamped, wrapped or reported as `std::nullopt`, depending on the function.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstdint>
#include <limits>

#include "base/arithmetic.h"
#include "base/rounding.h"

namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNoNumber = std::numeric_limits<double>::quiet_NaN();
constexpr auto kMax64 = std::numeric_limits<std::int64_t>::max();
constexpr auto kMin64 = std::numeric_limits<std::int64_t>::min();

TEST(Rounding, FollowsTheDirectionInTheName) {
  struct Case {
    double value;
    int towardZero, floor, ceiling, halfToEven, halfAway;
  };
  // 0.49999999999999994 is the largest double below 0.5. Adding 0.5 and cutting off the fraction
  // would give 1, because the sum itself rounds up to 1.0.
  for (const Case& c : {Case{2.5, 2, 2, 3, 2, 3}, Case{3.5, 3, 3, 4, 4, 4},
                        Case{-2.5, -2, -3, -2, -2, -3}, Case{-0.2, 0, -1, 0, 0, 0},
                        Case{0.49999999999999994, 0, 0, 1, 0, 0}, Case{7, 7, 7, 7, 7, 7}}) {
    EXPECT_EQ(Base::TowardZero<int>(c.value), c.towardZero) << c.value;
    EXPECT_EQ(Base::Floor<int>(c.value), c.floor) << c.value;
    EXPECT_EQ(Base::Ceiling<int>(c.value), c.ceiling) << c.value;
    EXPECT_EQ(Base::HalfToEven<int>(c.value), c.halfToEven) << c.value;
    EXPECT_EQ(Base::HalfAwayFromZero<int>(c.value), c.halfAway) << c.value;
  }
}

TEST(Rounding, StaysWithinTheRangeOfTheResultType) {
  // This double is 2^63, one more than `kMax64`, so it must be clamped. The next line has the
  // largest double below it, which must be converted exactly.
  EXPECT_EQ(Base::TowardZero<std::int64_t>(9223372036854775808.0), kMax64);
  EXPECT_EQ(Base::TowardZero<std::int64_t>(9223372036854774784.0), 9223372036854774784);
  EXPECT_EQ(Base::TowardZero<std::int64_t>(-9223372036854775808.0), kMin64);
  EXPECT_EQ(Base::Floor<std::int64_t>(-kInfinity), kMin64);
  EXPECT_EQ(Base::Ceiling<std::uint64_t>(kInfinity), std::numeric_limits<std::uint64_t>::max());
  EXPECT_EQ(Base::TowardZero<std::uint32_t>(-1.0), 0u);
  EXPECT_EQ(Base::HalfToEven<std::uint8_t>(255.5), 255);
  EXPECT_EQ(Base::HalfAwayFromZero<std::int8_t>(-128.5), -128);
  EXPECT_EQ(Base::TowardZero<int>(kNoNumber), 0);
}

TEST(Rounding, RoundsToDecimals) {
  // 2.125 and 2.375 are exact in binary, so both are true halves: 212.5 goes to the even 212 and
  // 237.5 to 238.
  EXPECT_EQ(Base::HalfToEvenDecimals(2.125, 2), 2.12);
  EXPECT_EQ(Base::HalfToEvenDecimals(2.375, 2), 2.38);
  EXPECT_EQ(Base::HalfToEvenDecimals(-0.5, 0), 0.0);
  // Scaling by 10^15 would overflow to infinity, so such a large value has to come back unchanged.
  EXPECT_EQ(Base::HalfToEvenDecimals(1e300, 15), 1e300);
  EXPECT_TRUE(std::isnan(Base::HalfToEvenDecimals(kNoNumber, 2)));
}

TEST(Arithmetic, HasDefinedResultsOnOverflow) {
  EXPECT_EQ(Base::CheckedAdd(kMax64, 0), kMax64);
  EXPECT_EQ(Base::CheckedAdd(kMax64, 1), std::nullopt);
  EXPECT_EQ(Base::SaturatingAdd(kMax64, 1), kMax64);
  EXPECT_EQ(Base::SaturatingAdd(kMin64, -1), kMin64);
  EXPECT_EQ(Base::SaturatingSubtract(0u, 1), 0u);
  EXPECT_EQ(Base::SaturatingSubtract(std::int64_t{0}, kMin64), kMax64);
  // The true result -2147483649 is one below the range of int and wraps around to the maximum.
  EXPECT_EQ(Base::WrappingSubtract(-2147483647, 2), 2147483647);
}

}  // namespace
