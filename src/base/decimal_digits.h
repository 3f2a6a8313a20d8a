#pragma once

#include <string>
#include <string_view>

namespace Base {

// The decimal digits of a number, from which all number texts are written.
struct DecimalDigits {
  bool negative = false;
  std::string digits;  // no leading zeros; none at all for zero
  int point = 0;  // the point stands after so many digits, also before the first or past the end

  static DecimalDigits FromFloat(float value);    // shortest digits that read back as the value
  static DecimalDigits FromDouble(double value);  // the same

  int Decimals() const;
  bool IsZero() const { return digits.empty(); }
  void ShiftPoint(int places);  // to the right
  void Round(int decimals);     // halves away from zero

  // At least so many digits before the point, exactly so many behind it.
  std::string Text(int whole_digits, int decimals, std::string_view separator) const;
};

}  // namespace Base
