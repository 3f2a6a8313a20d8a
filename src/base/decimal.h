#pragma once

#include <compare>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

namespace Base {

// An exact decimal number of up to 28 significant digits, for prices and probabilities. It keeps
// trailing zeros: 9.90 is written as 9.90, but equals 9.9.
class Decimal {
 public:
  constexpr Decimal() = default;
  template <std::integral Whole>  // prevents implicit conversion of floating-point numbers
  constexpr Decimal(Whole whole) : _coefficient(whole) {}

  // Reads digits with an optional sign and point. Returns nullopt if the text is anything else or
  // has too many digits before the point. Decimals that don't fit are rounded, halves to even.
  static std::optional<Decimal> Parse(std::string_view text);

  // Rounds to 7 significant digits, or to 15 for a double, so that the binary value of 0.1 becomes
  // exactly 0.1. Returns nullopt if the value is out of range or not a number.
  static std::optional<Decimal> From(float value);
  static std::optional<Decimal> From(double value);

  // Moves the point to the right, or to the left if `places` is negative. This multiplies or
  // divides by a power of ten. Decimals past the 28th are rounded away. Throws std::overflow_error
  // if the number grows past 28 digits.
  Decimal ShiftPoint(int places) const;

  double ToDouble() const;
  std::string ToText() const;

  friend std::strong_ordering operator<=>(const Decimal& a, const Decimal& b);
  friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

 private:
  __extension__ using Coefficient = __int128;

  constexpr Decimal(Coefficient coefficient, int decimals)
      : _coefficient(coefficient), _decimals(decimals) {}

  Coefficient _coefficient = 0;
  int _decimals = 0;  // 0 to 28
};

}  // namespace Base
