#pragma once

#include <string>
#include <string_view>

namespace Base {

// The decimal digits of a number, for writing it as text.
struct DecimalDigits {
  bool negative = false;
  std::string digits;  // without leading zeros; empty for zero
  // The number of digits before the point. It may be negative, or exceed the number of digits.
  int point = 0;

  // The shortest digits that read back as the same value.
  static DecimalDigits FromFloat(float value);
  static DecimalDigits FromDouble(double value);

  int Decimals() const;
  bool IsZero() const { return digits.empty(); }
  void ShiftPoint(int places);  // to the right
  void Round(int decimals);     // halves are rounded away from zero

  // Writes at least `wholeDigits` digits before the point, with the separator between groups of
  // three, and exactly `decimals` digits behind it.
  std::string Text(int wholeDigits, int decimals, std::string_view separator) const;
};

}  // namespace Base
