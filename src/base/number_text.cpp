#include "base/number_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/decimal_digits.h"
#include "base/number_pattern.h"
#include "base/text.h"

namespace Base {

namespace {

DecimalDigits FromText(std::string_view text) {
  DecimalDigits result;
  result.negative = text.starts_with('-');
  if (result.negative) text.remove_prefix(1);
  const std::size_t point = text.find('.');
  const std::string_view whole = text.substr(0, point);
  result.digits = whole;
  if (point != text.npos) result.digits += text.substr(point + 1);
  result.point = static_cast<int>(whole.size());
  const std::size_t zeros = result.digits.find_first_not_of('0');
  if (zeros == std::string::npos) return {};
  result.digits.erase(0, zeros);
  result.digits.erase(result.digits.find_last_not_of('0') + 1);
  result.point -= static_cast<int>(zeros);
  return result;
}

DecimalDigits DigitsOf(const Number& number) {
  return std::visit(
      [](auto value) -> DecimalDigits {
        using T = decltype(value);
        if constexpr (std::is_same_v<T, Decimal>) {
          return FromText(value.ToText());
        } else if constexpr (std::is_same_v<T, float>) {
          return DecimalDigits::FromFloat(value);
        } else if constexpr (std::is_same_v<T, double>) {
          return DecimalDigits::FromDouble(value);
        } else {
          return FromText(std::to_string(value));
        }
      },
      number.Get());
}

// The text for NaN and infinity; empty for all other values.
std::string_view SpecialText(const Number& number) {
  const auto name = [](auto value) -> std::string_view {
    if constexpr (std::is_floating_point_v<decltype(value)>) {
      if (std::isnan(value)) return "NaN";
      if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    }
    return {};
  };
  return std::visit(name, number.Get());
}

bool IsWhole(const Number& number) {
  return number.Get().index() < 3;
}

std::string Fixed(DecimalDigits digits, int decimals, std::string_view separator) {
  digits.Round(decimals);
  return digits.Text(1, decimals, separator);
}

std::string Hexadecimal(const Number& number, bool capitals) {
  const auto bitsOf = [](auto value) -> std::uint64_t {
    using T = decltype(value);
    if constexpr (std::is_same_v<T, std::int32_t>) return static_cast<std::uint32_t>(value);
    if constexpr (std::is_integral_v<T>) return static_cast<std::uint64_t>(value);
    return 0;
  };
  std::uint64_t bits = std::visit(bitsOf, number.Get());
  const char* const digits = capitals ? "0123456789ABCDEF" : "0123456789abcdef";
  std::string text;
  for (; bits != 0 || text.empty(); bits /= 16)
    text += digits[bits % 16];
  std::reverse(text.begin(), text.end());
  return text;
}

std::string Significant(const Number& number, int digits) {
  const double value = std::visit(
      [](auto value) {
        if constexpr (std::is_same_v<decltype(value), Decimal>) {
          return value.ToDouble();
        } else {
          return static_cast<double>(value);
        }
      },
      number.Get());
  char buffer[128];
  const auto end =
      std::to_chars(buffer, std::end(buffer), value, std::chars_format::general, digits).ptr;
  std::replace(buffer, end, 'e', 'E');
  return {buffer, end};
}

std::string PadWithZeros(std::string text, int width) {
  const std::size_t sign = text.starts_with('-') ? 1 : 0;
  const int missing = width - static_cast<int>(text.size() - sign);
  if (missing > 0) text.insert(sign, missing, '0');
  return text;
}

template <typename T>
std::optional<T> Parse(std::string_view text) {
  text = Trim(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value{};
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, value);
  if (error != std::errc() || stop != end) return std::nullopt;
  return value;
}

}  // namespace

std::string ToText(const Number& value) {
  const auto text = [&value](auto number) {
    using T = decltype(number);
    if constexpr (std::is_same_v<T, Decimal>) {
      return number.ToText();
    } else if constexpr (std::is_floating_point_v<T>) {
      if (const auto special = SpecialText(value); !special.empty()) return std::string(special);
      const DecimalDigits digits = DigitsOf(value);
      return digits.Text(1, digits.Decimals(), "");
    } else {
      return std::to_string(number);
    }
  };
  return std::visit(text, value.Get());
}

std::string FixedText(const Number& value, int decimals) {
  return GroupedText(value, decimals, "");
}

std::string GroupedText(const Number& value, int decimals, std::string_view separator) {
  if (const auto special = SpecialText(value); !special.empty()) return std::string(special);
  return Fixed(DigitsOf(value), decimals, separator);
}

std::optional<std::string> FormatNumber(const Number& value, std::string_view format) {
  if (!IsNumberFormat(format, IsWhole(value))) return std::nullopt;
  if (format.empty()) return ToText(value);
  if (const auto special = SpecialText(value); !special.empty()) return std::string(special);

  if (IsNumberPattern(format)) return FormatByPattern(DigitsOf(value), format);
  const std::string_view count = format.substr(1);
  const int digits = count.empty() ? -1 : *Parse<int>(count);
  const int decimals = digits < 0 ? 2 : digits;
  switch (format[0] | 0x20) {
    case 'f':
      return FixedText(value, decimals);
    case 'n':
      return GroupedText(value, decimals);
    case 'p': {
      DecimalDigits hundredfold = DigitsOf(value);
      hundredfold.ShiftPoint(2);
      return Fixed(std::move(hundredfold), decimals, ",") + " %";
    }
    case 'd':
      return PadWithZeros(ToText(value), digits);
    case 'x':
      return PadWithZeros(Hexadecimal(value, format[0] == 'X'), digits);
    default:  // 'g' and 'r'
      return digits > 0 ? Significant(value, digits) : ToText(value);
  }
}

template <WholeNumber T>
std::optional<T> ParseWhole(std::string_view text) {
  return Parse<T>(text);
}

template std::optional<signed char> ParseWhole(std::string_view);
template std::optional<unsigned char> ParseWhole(std::string_view);
template std::optional<short> ParseWhole(std::string_view);
template std::optional<unsigned short> ParseWhole(std::string_view);
template std::optional<int> ParseWhole(std::string_view);
template std::optional<unsigned> ParseWhole(std::string_view);
template std::optional<long> ParseWhole(std::string_view);
template std::optional<unsigned long> ParseWhole(std::string_view);
template std::optional<long long> ParseWhole(std::string_view);
template std::optional<unsigned long long> ParseWhole(std::string_view);

std::optional<double> ParseDouble(std::string_view text) {
  const std::optional<double> value = Parse<double>(text);
  return value && std::isfinite(*value) ? value : std::nullopt;  // refuses "inf" and "nan"
}

}  // namespace Base
