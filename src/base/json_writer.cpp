#include "base/json_writer.h"

#include <charconv>
#include <cmath>

#include "base/number_text.h"
#include "base/text.h"

namespace Base {

namespace {

constexpr std::string_view kHexadecimal = "0123456789abcdef";

void AppendUnit(std::string& text, std::uint32_t unit) {
  text += "\\u";
  for (int shift = 12; shift >= 0; shift -= 4)
    text += kHexadecimal[(unit >> shift) & 15];
}

void AppendEscaped(std::string& text, char32_t codePoint) {
  if (codePoint >= 0x10000) {
    AppendUnit(text, 0xD7C0 + (codePoint >> 10));
    codePoint = 0xDC00 + (codePoint & 0x3FF);
  }
  AppendUnit(text, codePoint);
}

void AppendControl(std::string& text, char control) {
  constexpr std::string_view controls = "\b\t\n\f\r\"\\";
  constexpr std::string_view letters = "btnfr\"\\";
  const std::size_t index = controls.find(control);
  if (index == controls.npos) return AppendUnit(text, static_cast<unsigned char>(control));
  text += '\\';
  text += letters[index];
}

bool IsPlain(char character) {
  const auto byte = static_cast<std::int8_t>(character);  // negative if the character isn't ASCII
  return byte >= ' ' && byte != '"' && byte != '\\';
}

template <typename Value, typename... Format>
std::string_view Digits(std::span<char> buffer, Value value, Format... format) {
  const auto [end, error] =
      std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, format...);
  return {buffer.data(), end};
}

// Writes infinity and NaN as null, since JSON has no numbers for them.
template <typename Value>
std::string_view FractionDigits(std::span<char> buffer, Value value) {
  if (!std::isfinite(value)) return "null";
  const Value size = std::abs(value);
  const bool isShort = value == 0 || (size >= Value(1e-5) && size < Value(1e17));
  return Digits(buffer, value, isShort ? std::chars_format::fixed : std::chars_format::scientific);
}

}  // namespace

void JsonWriter::Name(std::string_view name) {
  BeginValue();
  Quote(name);
  _text += ':';
  if (_format.Indented) _text += ' ';
  _place = Place::AfterName;
}

void JsonWriter::Text(std::string_view text) {
  BeginValue();
  Quote(text);
}

void JsonWriter::Token(std::string_view token) {
  BeginValue();
  _text += token;
}

void JsonWriter::Begin(char bracket) {
  if (_depth == kMaxJsonDepth) throw JsonError({}, "the value is nested too deeply");
  BeginValue();
  _text += bracket;
  _place = Place::First;
  ++_depth;
}

void JsonWriter::End(char bracket) {
  --_depth;
  if (_place != Place::First) BeginLine();
  _text += bracket;
  _place = Place::Next;
}

void JsonWriter::BeginValue() {
  if (_place == Place::Next) _text += ',';
  if (_place != Place::AfterName && _depth > 0) BeginLine();
  _place = Place::Next;
}

void JsonWriter::BeginLine() {
  if (_format.Indented) _text.append(1, '\n').append(2 * static_cast<std::size_t>(_depth), ' ');
}

void JsonWriter::Quote(std::string_view text) {
  _text += '"';
  while (true) {
    const auto plainEnd = std::ranges::find_if_not(text, IsPlain);
    _text.append(text.begin(), plainEnd);
    text.remove_prefix(static_cast<std::size_t>(plainEnd - text.begin()));
    if (text.empty()) break;
    if (static_cast<unsigned char>(text[0]) < 0x80) {
      AppendControl(_text, text[0]);
      text.remove_prefix(1);
      continue;
    }
    const std::string_view rest = text;
    bool isValid = true;
    const char32_t codePoint = TakeCodePoint(text, &isValid);
    if (!isValid && !_format.AllBytes) continue;
    if (_format.OnlyAscii) {
      AppendEscaped(_text, codePoint);
    } else {
      _text += rest.substr(0, rest.size() - text.size());
    }
  }
  _text += '"';
}

void JsonWriter::Whole(std::int64_t value) {
  std::array<char, 24> buffer;
  Token(Digits(buffer, value));
}

void JsonWriter::Whole(std::uint64_t value) {
  std::array<char, 24> buffer;
  Token(Digits(buffer, value));
}

void JsonWriter::Fraction(float value) {
  std::array<char, 32> buffer;
  if (_format.FloatDecimals >= 0 && std::isfinite(value)) {
    Token(FixedText(value, _format.FloatDecimals));
  } else {
    Token(FractionDigits(buffer, value));
  }
}

void JsonWriter::Fraction(double value) {
  std::array<char, 32> buffer;
  Token(FractionDigits(buffer, value));
}

}  // namespace Base
