#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "base/decimal.h"

// Converts numbers to text and back, whatever the locale. Decimals follow a point, and there is no
// exponent unless a format asks for significant digits.
namespace Base {

template <typename T>
concept WholeNumber = std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char> &&
                      !std::same_as<T, char8_t> && !std::same_as<T, char16_t> &&
                      !std::same_as<T, char32_t> && !std::same_as<T, wchar_t>;

// A parameter type that accepts any number.
class Number {
 public:
  template <WholeNumber T>
  constexpr Number(T value) : _value(static_cast<Stored<T>>(value)) {}
  constexpr Number(float value) : _value(value) {}
  constexpr Number(double value) : _value(value) {}
  constexpr Number(const Decimal& value) : _value(value) {}

  using Value = std::variant<std::int32_t, std::int64_t, std::uint64_t, float, double, Decimal>;
  const Value& Get() const { return _value; }

 private:
  template <typename T>
  using Stored = std::conditional_t<
      std::unsigned_integral<T>, std::uint64_t,
      std::conditional_t<sizeof(T) <= sizeof(std::int32_t), std::int32_t, std::int64_t>>;

  Value _value;
};

// Writes all digits of the number and no more: 1234.5. Floating-point values become the shortest
// text that reads back as the same value.
std::string ToText(const Number& value);

// Writes a fixed number of decimals, with halves rounded away from zero: 1234.50.
std::string FixedText(const Number& value, int decimals);

// Like FixedText, but with the digits before the point in groups of three: 1,234.50.
std::string GroupedText(const Number& value, int decimals = 0, std::string_view separator = ",");

// Writes the number in a format. Returns nullopt if the format is unknown or doesn't suit the
// number's type.
//   F2 1234.50   N1 1,234.5   D6 001234   X4 04D2   P0 123,450 %   G15 significant digits
//   0.## 1234.5  #,##0 1,235  00 07       "0.0;(0.0);none" for positive, negative and zero
std::optional<std::string> FormatNumber(const Number& value, std::string_view format);

// Whether a format is a pattern of digits, such as "0.##", instead of a letter and a count.
constexpr bool IsNumberPattern(std::string_view format) {
  if (format.empty()) return false;
  const char first = format[0] | 0x20;
  return first < 'a' || first > 'z' || format.find_first_not_of("0123456789", 1) != format.npos;
}

// Whether FormatNumber supports the format for whole numbers or, if `whole` is false, for
// fractions.
constexpr bool IsNumberFormat(std::string_view format, bool whole) {
  if (format.empty() || IsNumberPattern(format)) return true;
  if (format.size() > 3) return false;
  return std::string_view(whole ? "fgnprdx" : "fgnpr").find(format[0] | 0x20) != format.npos;
}

// Reads a whole decimal number, with an optional sign and white space around it. Returns nullopt if
// the text is anything else or the type can't hold the number.
template <WholeNumber T>
std::optional<T> ParseWhole(std::string_view text);

// Like ParseWhole, but also reads a point and an exponent.
std::optional<double> ParseDouble(std::string_view text);

}  // namespace Base
