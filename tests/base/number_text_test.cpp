/*
 * Checks conversion between numbers and text in both directions, and the exact arithmetic of
 * `Decimal`. Most tests walk a table of inputs and expected texts. Input that cannot be formatted
 * or read gives `std::nullopt`, whereas moving the point of a `Decimal` past its range throws.
 */
#include "base/number_text.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

using Base::Decimal;
using Base::Number;

TEST(NumberText, WritesAllDigitsWithoutExponent) {
  // Each literal keeps its own type inside `Number`. That is why 0.1f gives "0.1" and not the
  // longer digits it would have as a double. A negative zero loses its sign, and a `Decimal` keeps
  // its trailing zero.
  const std::pair<Number, const char*> cases[] = {
      {0, "0"},
      {std::numeric_limits<std::int64_t>::min(), "-9223372036854775808"},
      {std::numeric_limits<std::uint64_t>::max(), "18446744073709551615"},
      {0.1f, "0.1"},
      {0.1, "0.1"},
      {-12.5, "-12.5"},
      {1e21, "1000000000000000000000"},
      {1.5e-7, "0.00000015"},
      {-0.0, "0"},
      {16777216.0f, "16777216"},
      {std::numeric_limits<double>::quiet_NaN(), "NaN"},
      {-std::numeric_limits<float>::infinity(), "-Infinity"},
      {*Decimal::Parse("9.90"), "9.90"},
  };
  for (const auto& [number, text] : cases)
    EXPECT_EQ(Base::ToText(number), text);
}

TEST(NumberText, FollowsFormats) {
  struct Case {
    Number number;
    const char* format;
    const char* text;
  };
  // Halves round away from zero and are judged by the decimal digits: the double 1.005 lies
  // slightly below 1.005, yet gives 1.01. The hexadecimal width follows the type, so -1 has 8
  // digits as an int and 16 as an int64. With three sections, 0.2 rounds to zero and therefore
  // takes the third.
  const Case cases[] = {
      {12.5f, "F2", "12.50"},
      {2.5, "F0", "3"},
      {-2.5, "f0", "-3"},
      {1.005, "F2", "1.01"},
      {999.96, "F1", "1000.0"},
      {-0.004, "F2", "0.00"},
      {0.0, "F1", "0.0"},
      {1234567, "N0", "1,234,567"},
      {-999, "N0", "-999"},
      {1234.56, "N1", "1,234.6"},
      {1234.5, "N", "1,234.50"},
      {0.125, "P", "12.50 %"},
      {*Decimal::Parse("0.0725"), "P1", "7.3 %"},
      {-7, "D3", "-007"},
      {10, "X4", "000A"},
      {-1, "x", "ffffffff"},
      {std::int64_t{-1}, "X", "FFFFFFFFFFFFFFFF"},
      {0.000052, "G15", "5.2E-05"},
      {1.0 / 3, "G15", "0.333333333333333"},
      {59.75, "G", "59.75"},
      {2.0, "0.##", "2"},
      {2.345, "0.##", "2.35"},
      {*Decimal::Parse("2.50"), "0.0##", "2.5"},
      {1234567.8, "#,##0", "1,234,568"},
      {7, "000", "007"},
      {0.5, "#.#", ".5"},
      {0.256, "0.0%", "25.6%"},
      {0, "0%", "0%"},
      {-3, "0 'points'", "-3 points"},
      {-3, "+0;(0);none", "(3)"},
      {3, "+0;(0);none", "+3"},
      {0.2, "+0;(0);none", "none"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(Base::FormatNumber(c.number, c.format), c.text) << c.format;
  }
  EXPECT_EQ(Base::FormatNumber(1, "Q"), std::nullopt);
  EXPECT_EQ(Base::FormatNumber(1.5, "X2"), std::nullopt);
  EXPECT_EQ(Base::FormatNumber(1, "N1000"), std::nullopt);
  EXPECT_EQ(Base::GroupedText(-1234567, 0, " "), "-1 234 567");
}

TEST(NumberText, ReadsNumbers) {
  EXPECT_EQ(Base::ParseWhole<int>(" +42\n"), 42);
  // The digits 2147483648 fit only together with the minus sign; without it they are refused in
  // the list below.
  EXPECT_EQ(Base::ParseWhole<int>("-2147483648"), std::numeric_limits<int>::min());
  for (const char* text : {"", " ", "2147483648", "1.0", "0x10", "+-1", "1 2"}) {
    EXPECT_EQ(Base::ParseWhole<int>(text), std::nullopt) << text;
  }
  EXPECT_EQ(Base::ParseWhole<std::uint8_t>("-1"), std::nullopt);
  EXPECT_EQ(Base::ParseDouble(" 1.25e2"), 125.0);
  for (const char* text : {"1,5", "nan", "-inf"})
    EXPECT_EQ(Base::ParseDouble(text), std::nullopt) << text;
}

TEST(Decimal, IsExact) {
  const Decimal price = *Decimal::Parse("9.90");
  // Equality compares values and ignores the trailing zero that `ToText` preserves.
  EXPECT_EQ(price, *Decimal::Parse("9.9"));
  EXPECT_LT(*Decimal::Parse("-10"), price);
  EXPECT_LT(price, *Decimal::Parse("9.9000000000000000000000001"));
  EXPECT_GT(Decimal(std::numeric_limits<std::int64_t>::max()), price);
  EXPECT_EQ(price.ToDouble(), 9.9);
  EXPECT_EQ(price.ShiftPoint(2).ToText(), "990");
  EXPECT_EQ(price.ShiftPoint(3).ToText(), "9900");
  EXPECT_EQ(Decimal::From(12.5f)->ShiftPoint(-2).ToText(), "0.125");
  EXPECT_EQ(Decimal::From(0.1f)->ToText(), "0.1");
  // A float contributes seven significant digits, so the noise of its binary form does not reach
  // the decimal.
  EXPECT_EQ(Decimal::From(33.333333333f)->ToText(), "33.33333");
  EXPECT_EQ(Decimal::From(1e27)->ToText(), "1" + std::string(27, '0'));
  // The limit is 28 digits. 1e27 just fits, 1e28 does not, and a value too small for the decimals
  // becomes zero.
  EXPECT_EQ(Decimal::From(-1e-300), Decimal(0));
  EXPECT_EQ(Decimal::From(1e28), std::nullopt);
  EXPECT_THROW(Decimal::From(1e27)->ShiftPoint(1), std::overflow_error);
}

TEST(Decimal, ReadsOnlyNumbers) {
  const std::string nines(28, '9');
  EXPECT_EQ(Decimal::Parse("-" + nines)->ToText(), "-" + nines);
  EXPECT_EQ(Decimal::Parse(nines + "0"), std::nullopt);
  // Surplus decimals are rounded instead of refused: the 29th digit is an exact half after an even
  // 8, so the 8 stays.
  EXPECT_EQ(Decimal::Parse("0.12345678901234567890123456785")->ToText(),
            "0.1234567890123456789012345678");
  for (const char* text : {"", "-", ".", "1.2.3", "1,2", "1e5", " 1"}) {
    EXPECT_EQ(Decimal::Parse(text), std::nullopt) << text;
  }
}

}  // namespace
