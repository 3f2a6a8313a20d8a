#include "base/decimal_digits.h"

#include <algorithm>
#include <charconv>

namespace Base {

namespace {

template <typename Float>
DecimalDigits FromShortest(Float value) {
  char buffer[40];
  const auto end =
      std::to_chars(buffer, std::end(buffer), value, std::chars_format::scientific).ptr;
  std::string_view text(buffer, end - buffer);
  DecimalDigits result;
  result.negative = text.front() == '-';
  if (result.negative) text.remove_prefix(1);
  const std::size_t exponent = text.find('e');
  for (const char c : text.substr(0, exponent)) {
    if (c != '.') result.digits += c;
  }
  result.digits.erase(result.digits.find_last_not_of('0') + 1);
  if (result.IsZero()) return {};
  const char* first = text.data() + exponent + 1;
  std::from_chars(first + (*first == '+'), end, result.point);
  ++result.point;
  return result;
}

}  // namespace

DecimalDigits DecimalDigits::FromFloat(float value) {
  return FromShortest(value);
}
DecimalDigits DecimalDigits::FromDouble(double value) {
  return FromShortest(value);
}

int DecimalDigits::Decimals() const {
  return IsZero() ? 0 : std::max(0, static_cast<int>(digits.size()) - point);
}

void DecimalDigits::ShiftPoint(int places) {
  if (!IsZero()) point += places;
}

void DecimalDigits::Round(int decimals) {
  const int kept = point + decimals;
  if (kept >= static_cast<int>(digits.size())) return;
  const bool up = kept >= 0 && digits[kept] >= '5';
  digits.resize(std::max(kept, 0));
  if (up) {
    while (!digits.empty() && digits.back() == '9')
      digits.pop_back();
    if (digits.empty()) {
      digits.push_back('1');
      ++point;
    } else {
      ++digits.back();
    }
  }
  if (digits.find_first_not_of('0') == std::string::npos) *this = {};
}

std::string DecimalDigits::Text(int wholeDigits, int decimals, std::string_view separator) const {
  const auto digit = [this](int index) {
    return index >= 0 && index < static_cast<int>(digits.size()) ? digits[index] : '0';
  };
  std::string text(negative ? "-" : "");
  const int before = std::max({point, wholeDigits, 0});
  for (int left = before; left > 0; --left) {
    text += digit(point - left);
    if (left > 1 && left % 3 == 1) text += separator;
  }
  if (decimals > 0) text += '.';
  for (int i = 0; i < decimals; ++i)
    text += digit(point + i);
  return text;
}

}  // namespace Base
