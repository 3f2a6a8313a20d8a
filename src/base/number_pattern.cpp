#include "base/number_pattern.h"

#include <algorithm>

namespace Base {

namespace {

struct Pattern {
  std::string before;
  std::string after;
  int wholeDigits = 0;
  int fewestDecimals = 0;
  int mostDecimals = 0;
  bool groups = false;
  bool percent = false;
  bool hasDigits = false;
};

// Reads the first pattern in `format`, and removes it together with its semicolon.
Pattern TakePattern(std::string_view& format) {
  Pattern pattern;
  bool behindPoint = false;
  char quote = 0;
  std::size_t at = 0;
  for (; at < format.size(); ++at) {
    const char c = format[at];
    std::string& literal = pattern.hasDigits ? pattern.after : pattern.before;
    if (quote != 0) {
      if (c == quote) {
        quote = 0;
      } else {
        literal += c;
      }
    } else if (c == '\'' || c == '"') {
      quote = c;
    } else if (c == '\\' && at + 1 < format.size()) {
      literal += format[++at];
    } else if (c == ';') {
      break;
    } else if (c == '0' || c == '#') {
      pattern.hasDigits = true;
      if (behindPoint) {
        ++pattern.mostDecimals;
        if (c == '0') pattern.fewestDecimals = pattern.mostDecimals;
      } else if (c == '0' || pattern.wholeDigits > 0) {
        ++pattern.wholeDigits;
      }
    } else if (c == '.') {
      behindPoint = true;
    } else if (c == ',') {
      pattern.groups = pattern.hasDigits && !behindPoint;
    } else {
      pattern.percent |= c == '%';
      literal += c;
    }
  }
  format.remove_prefix(std::min(at + 1, format.size()));
  return pattern;
}

DecimalDigits Rounded(DecimalDigits digits, const Pattern& pattern) {
  if (pattern.percent) digits.ShiftPoint(2);
  digits.Round(pattern.mostDecimals);
  return digits;
}

}  // namespace

std::string FormatByPattern(const DecimalDigits& digits, std::string_view patterns) {
  const Pattern positive = TakePattern(patterns);
  const bool hasNegative = !patterns.empty() && patterns[0] != ';';
  const Pattern negative = TakePattern(patterns);
  const bool hasZero = !patterns.empty();
  const Pattern zero = TakePattern(patterns);

  const bool useNegative = digits.negative && hasNegative;
  const Pattern* pattern = useNegative ? &negative : &positive;
  DecimalDigits shown = Rounded(digits, *pattern);
  if (shown.IsZero() && hasZero) pattern = &zero;

  // The pattern for negative numbers contains its own sign.
  std::string text = shown.negative && !useNegative ? "-" : "";
  shown.negative = false;
  text += pattern->before;
  if (pattern->hasDigits) {
    const int decimals =
        std::clamp(shown.Decimals(), pattern->fewestDecimals, pattern->mostDecimals);
    text += shown.Text(pattern->wholeDigits, decimals, pattern->groups ? "," : "");
  }
  return text + pattern->after;
}

}  // namespace Base
