#pragma once

#include <compare>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

namespace Base {

// An exact base-10 number of up to 28 significant digits, for prices and shares. It remembers its
// decimals: 9.90 stays 9.90 in a text, and equals 9.9.
class Decimal {
 public:
  constexpr Decimal() = default;
  template <std::integral Whole>  // no floating-point number becomes one unnoticed
  constexpr Decimal(Whole whole) : _coefficient(whole) {}

  // Reads digits with an optional sign and point; nothing when the text is no such number or has
  // more digits before the point than fit. Decimals that don't fit are rounded, halves to even.
  static std::optional<Decimal> Parse(std::string_view text);

  // The nearest number of 7 or 15 significant digits, which is what was meant by a binary value
  // such as 0.1. What is out of range or no number gives nothing.
  static std::optional<Decimal> From(float value);
  static std::optional<Decimal> From(double value);

  // The same digits with the point moved to the right, or to the left for negative places: an
  // exact product or quotient of a power of ten. Decimals past the 28th are rounded away, and a
  // number that grows past 28 digits throws std::overflow_error.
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
