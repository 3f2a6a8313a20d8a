#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>

#include "base/enum_names.h"
#include "base/number_text.h"

// Formats strings with numbered placeholders: "{0}/{1}", "{0:N1}", "{0,5}", "{0,-5:X2}". "{{" and
// "}}" stand for single braces. Placeholders may repeat and come in any order.
namespace Base {

// A value for a placeholder. It owns a copy of the value, so lists of arguments can be stored.
class FormatArgument {
 public:
  FormatArgument() = default;  // an empty string
  FormatArgument(std::nullptr_t) {}
  FormatArgument(std::string text) : _value(std::move(text)) {}
  FormatArgument(std::string_view text) : _value(std::string(text)) {}
  FormatArgument(const char* text) : _value(std::string(text ? text : "")) {}
  FormatArgument(char character) : _value(std::string(1, character)) {}
  template <std::same_as<bool> Flag>
  FormatArgument(Flag flag) : _value(std::string(flag ? "True" : "False")) {}
  template <NamedEnum Enum>
  FormatArgument(Enum value) : _value(EnumText(value)) {}
  template <std::convertible_to<Number> Value>
  FormatArgument(const Value& number) : _value(Number(number)) {}

  // `format` is a number format, which strings ignore. Returns nullopt if it doesn't fit the
  // number.
  std::optional<std::string> Text(std::string_view format = {}) const;

 private:
  std::variant<std::string, Number> _value;
};

struct FormatResult {
  std::string text;
  std::string error;  // what is wrong with the format; empty on success

  explicit operator bool() const { return error.empty(); }
};

// Fills a format that comes from outside, such as a translated text. On failure the result has an
// error and no text.
FormatResult TryFormat(std::string_view format, std::span<const FormatArgument> arguments);

namespace Detail {

// A part of a format: plain text up to the next brace, or a placeholder.
struct FormatPiece {
  std::string_view text;  // plain text, or the number format of a placeholder
  std::size_t index = 0;
  int width = 0;  // minimum number of characters; negative for left-aligned text
  bool isPlaceholder = false;
};

// Limits indexes and widths, so that a short format from outside can't produce a huge text.
constexpr std::size_t kMaxFormatNumber = 999;

constexpr bool TakeFormatNumber(std::string_view& rest, std::size_t& number) {
  if (rest.empty() || rest[0] < '0' || rest[0] > '9') return false;
  for (number = 0; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; rest.remove_prefix(1)) {
    number = number * 10 + static_cast<std::size_t>(rest[0] - '0');
    if (number > kMaxFormatNumber) return false;
  }
  while (rest.starts_with(' '))
    rest.remove_prefix(1);
  return true;
}

// Removes the next piece from `rest`, which must not be empty. Returns false if the format is
// invalid there.
constexpr bool TakeFormatPiece(std::string_view& rest, FormatPiece& piece) {
  piece = {};
  const std::size_t brace = rest.find_first_of("{}");
  if (brace != 0) {
    piece.text = rest.substr(0, brace);
    rest.remove_prefix(piece.text.size());
    return true;
  }
  if (rest.size() > 1 && rest[1] == rest[0]) {
    piece.text = rest.substr(0, 1);
    rest.remove_prefix(2);
    return true;
  }
  if (rest[0] == '}') return false;
  rest.remove_prefix(1);
  piece.isPlaceholder = true;
  if (!TakeFormatNumber(rest, piece.index)) return false;
  if (rest.starts_with(',')) {
    rest.remove_prefix(1);
    while (rest.starts_with(' '))
      rest.remove_prefix(1);
    const bool left = rest.starts_with('-');
    if (left) rest.remove_prefix(1);
    std::size_t width = 0;
    if (!TakeFormatNumber(rest, width)) return false;
    piece.width = left ? -static_cast<int>(width) : static_cast<int>(width);
  }
  if (rest.starts_with(':')) {
    piece.text = rest.substr(1, rest.find('}') - 1);
    rest.remove_prefix(1 + piece.text.size());
  }
  if (!rest.starts_with('}')) return false;
  rest.remove_prefix(1);
  return true;
}

// The kinds of arguments that the check of a constant format distinguishes.
enum class FormatKind { Text, Whole, Fraction };

template <typename T>
constexpr FormatKind FormatKindOf() {
  using Plain = std::remove_cvref_t<T>;
  if constexpr (WholeNumber<Plain>) {
    return FormatKind::Whole;
  } else if constexpr (std::convertible_to<Plain, Number> && !std::is_same_v<Plain, bool> &&
                       !std::is_enum_v<Plain>) {
    return FormatKind::Fraction;
  } else {
    return FormatKind::Text;
  }
}

// Deliberately not constexpr: if the check of a constant format calls this function, the compiler
// reports an error.
inline void TheFormatDoesNotFitItsArguments() {}

template <typename... Arguments>
struct CheckedFormat {
  template <std::convertible_to<std::string_view> Text>
  consteval CheckedFormat(const Text& format) : text(format) {
    constexpr std::array<FormatKind, sizeof...(Arguments)> kinds = {FormatKindOf<Arguments>()...};
    FormatPiece piece;
    for (std::string_view rest = text; !rest.empty();) {
      if (!TakeFormatPiece(rest, piece)) TheFormatDoesNotFitItsArguments();
      if (!piece.isPlaceholder) continue;
      if (piece.index >= kinds.size()) TheFormatDoesNotFitItsArguments();
      const FormatKind kind = kinds[piece.index];
      if (kind != FormatKind::Text && !IsNumberFormat(piece.text, kind == FormatKind::Whole)) {
        TheFormatDoesNotFitItsArguments();
      }
    }
  }

  std::string_view text;
};

}  // namespace Detail

// Fills a format that is a constant in the code. The compiler checks it against the arguments.
template <typename... Arguments>
std::string Format(Detail::CheckedFormat<std::type_identity_t<Arguments>...> format,
                   const Arguments&... arguments) {
  const std::array<FormatArgument, sizeof...(Arguments)> list = {FormatArgument(arguments)...};
  return TryFormat(format.text, list).text;
}

}  // namespace Base
