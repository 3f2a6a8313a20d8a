#include "base/decimal.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace Base {

namespace {

__extension__ using Wide = __int128;

constexpr int kMaxDigits = 28;

constexpr Wide PowerOfTen(int exponent) {
  Wide power = 1;
  while (exponent-- > 0)
    power *= 10;
  return power;
}

constexpr Wide kLimit = PowerOfTen(kMaxDigits);

Wide Magnitude(Wide value) {
  return value < 0 ? -value : value;
}

// Drops the last `count` digits and rounds, halves to even.
Wide DropDigits(Wide value, int count) {
  if (count > kMaxDigits) return 0;
  const Wide unit = PowerOfTen(count);
  const Wide rest = Magnitude(value % unit);
  const Wide kept = value / unit;
  const bool up = rest * 2 > unit || (rest * 2 == unit && kept % 2 != 0);
  return up ? kept + (value < 0 ? -1 : 1) : kept;
}

std::optional<Decimal> FromDigits(double value, int significant) {
  if (!std::isfinite(value) || std::abs(value) >= 1e28) return std::nullopt;
  char buffer[400];
  // Scientific notation rounds to significant digits. The exponent is applied afterwards.
  const auto rounded = std::to_chars(buffer, std::end(buffer), value, std::chars_format::scientific,
                                     significant - 1);
  std::string_view text(buffer, rounded.ptr - buffer);
  const std::size_t mark = text.find('e');
  int exponent = 0;
  const char* first = text.data() + mark + 1;
  std::from_chars(first + (*first == '+'), rounded.ptr, exponent);
  text = text.substr(0, mark);
  if (text.find('.') != text.npos) text = text.substr(0, text.find_last_not_of('0') + 1);
  const std::optional<Decimal> digits = Decimal::Parse(text);
  return digits ? std::optional(digits->ShiftPoint(exponent)) : std::nullopt;
}

}  // namespace

std::optional<Decimal> Decimal::Parse(std::string_view text) {
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  Decimal result;
  bool any = false;
  bool behindPoint = false;
  std::string_view dropped;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const char c = text[at];
    if (c == '.' && !behindPoint) {
      behindPoint = true;
      continue;
    }
    if (c < '0' || c > '9') return std::nullopt;
    any = true;
    if (!dropped.empty()) continue;
    const Wide longer = result._coefficient * 10 + (c - '0');
    if (longer >= kLimit || result._decimals == kMaxDigits) {
      if (!behindPoint) return std::nullopt;
      dropped = text.substr(at);
      continue;
    }
    result._coefficient = longer;
    result._decimals += behindPoint;
  }
  if (!any) return std::nullopt;
  if (!dropped.empty()) {
    const bool pastHalf = dropped[0] > '5' ||
                          (dropped[0] == '5' && dropped.find_first_not_of('0', 1) != dropped.npos);
    const bool half = dropped[0] == '5' && !pastHalf;
    if (pastHalf || (half && result._coefficient % 2 != 0)) ++result._coefficient;
  }
  if (negative) result._coefficient = -result._coefficient;
  return result;
}

std::optional<Decimal> Decimal::From(float value) {
  return FromDigits(value, 7);
}
std::optional<Decimal> Decimal::From(double value) {
  return FromDigits(value, 15);
}

Decimal Decimal::ShiftPoint(int places) const {
  Decimal result(_coefficient, _decimals - places);
  while (result._decimals < 0 && Magnitude(result._coefficient) < kLimit / 10) {
    result._coefficient *= 10;
    ++result._decimals;
  }
  if (result._decimals < 0) throw std::overflow_error("The decimal number is too large");
  if (result._decimals > kMaxDigits) {
    result._coefficient = DropDigits(result._coefficient, result._decimals - kMaxDigits);
    result._decimals = kMaxDigits;
  }
  return result;
}

double Decimal::ToDouble() const {
  const std::string text = ToText();
  double value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

std::string Decimal::ToText() const {
  std::string text;
  Wide rest = Magnitude(_coefficient);
  for (int position = 0; rest != 0 || position <= _decimals; ++position) {
    if (position == _decimals && position > 0) text += '.';
    text += static_cast<char>('0' + static_cast<int>(rest % 10));
    rest /= 10;
  }
  if (_coefficient < 0) text += '-';
  std::reverse(text.begin(), text.end());
  return text;
}

std::strong_ordering operator<=>(const Decimal& a, const Decimal& b) {
  // Compare the whole parts first. Bringing both numbers to the same number of decimals could
  // overflow.
  const Wide unitA = PowerOfTen(a._decimals);
  const Wide unitB = PowerOfTen(b._decimals);
  const Wide wholeA = a._coefficient / unitA;
  const Wide wholeB = b._coefficient / unitB;
  if (wholeA != wholeB)
    return wholeA < wholeB ? std::strong_ordering::less : std::strong_ordering::greater;
  const Wide restA = a._coefficient % unitA * PowerOfTen(kMaxDigits - a._decimals);
  const Wide restB = b._coefficient % unitB * PowerOfTen(kMaxDigits - b._decimals);
  if (restA == restB) return std::strong_ordering::equal;
  return restA < restB ? std::strong_ordering::less : std::strong_ordering::greater;
}

}  // namespace Base
