#include "base/number_pattern.h"

#include <algorithm>

namespace Base {

namespace {

struct Pattern {
  std::string before;
  std::string after;
  int whole_digits = 0;
  int fewest_decimals = 0;
  int most_decimals = 0;
  bool groups = false;
  bool percent = false;
  bool has_digits = false;
};

// Reads the first pattern in `format`, and removes it together with its semicolon.
Pattern TakePattern(std::string_view& format) {
  Pattern pattern;
  bool behind_point = false;
  char quote = 0;
  std::size_t at = 0;
  for (; at < format.size(); ++at) {
    const char c = format[at];
    std::string& literal = pattern.has_digits ? pattern.after : pattern.before;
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
      pattern.has_digits = true;
      if (behind_point) {
        ++pattern.most_decimals;
        if (c == '0') pattern.fewest_decimals = pattern.most_decimals;
      } else if (c == '0' || pattern.whole_digits > 0) {
        ++pattern.whole_digits;
      }
    } else if (c == '.') {
      behind_point = true;
    } else if (c == ',') {
      pattern.groups = pattern.has_digits && !behind_point;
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
  digits.Round(pattern.most_decimals);
  return digits;
}

}  // namespace

std::string FormatByPattern(const DecimalDigits& digits, std::string_view patterns) {
  const Pattern positive = TakePattern(patterns);
  const bool has_negative = !patterns.empty() && patterns[0] != ';';
  const Pattern negative = TakePattern(patterns);
  const bool has_zero = !patterns.empty();
  const Pattern zero = TakePattern(patterns);

  const bool use_negative = digits.negative && has_negative;
  const Pattern* pattern = use_negative ? &negative : &positive;
  DecimalDigits shown = Rounded(digits, *pattern);
  if (shown.IsZero() && has_zero) pattern = &zero;

  // The pattern for negative numbers contains its own sign.
  std::string text = shown.negative && !use_negative ? "-" : "";
  shown.negative = false;
  text += pattern->before;
  if (pattern->has_digits) {
    const int decimals =
        std::clamp(shown.Decimals(), pattern->fewest_decimals, pattern->most_decimals);
    text += shown.Text(pattern->whole_digits, decimals, pattern->groups ? "," : "");
  }
  return text + pattern->after;
}

}  // namespace Base
