#include "base/number_picture.h"

#include <algorithm>

namespace Base {

namespace {

struct Picture {
  std::string before;
  std::string after;
  int whole_digits = 0;
  int fewest_decimals = 0;
  int most_decimals = 0;
  bool groups = false;
  bool percent = false;
  bool has_digits = false;
};

// Reads the first picture in `format`, and removes it together with its semicolon.
Picture TakePicture(std::string_view& format) {
  Picture picture;
  bool behind_point = false;
  char quote = 0;
  std::size_t at = 0;
  for (; at < format.size(); ++at) {
    const char c = format[at];
    std::string& literal = picture.has_digits ? picture.after : picture.before;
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
      picture.has_digits = true;
      if (behind_point) {
        ++picture.most_decimals;
        if (c == '0') picture.fewest_decimals = picture.most_decimals;
      } else if (c == '0' || picture.whole_digits > 0) {
        ++picture.whole_digits;
      }
    } else if (c == '.') {
      behind_point = true;
    } else if (c == ',') {
      picture.groups = picture.has_digits && !behind_point;
    } else {
      picture.percent |= c == '%';
      literal += c;
    }
  }
  format.remove_prefix(std::min(at + 1, format.size()));
  return picture;
}

DecimalDigits Rounded(DecimalDigits digits, const Picture& picture) {
  if (picture.percent) digits.ShiftPoint(2);
  digits.Round(picture.most_decimals);
  return digits;
}

}  // namespace

std::string FollowPicture(const DecimalDigits& digits, std::string_view pictures) {
  const Picture positive = TakePicture(pictures);
  const bool has_negative = !pictures.empty() && pictures[0] != ';';
  const Picture negative = TakePicture(pictures);
  const bool has_zero = !pictures.empty();
  const Picture zero = TakePicture(pictures);

  const bool use_negative = digits.negative && has_negative;
  const Picture* picture = use_negative ? &negative : &positive;
  DecimalDigits shown = Rounded(digits, *picture);
  if (shown.IsZero() && has_zero) picture = &zero;

  // The picture for negative numbers contains its own sign.
  std::string text = shown.negative && !use_negative ? "-" : "";
  shown.negative = false;
  text += picture->before;
  if (picture->has_digits) {
    const int decimals =
        std::clamp(shown.Decimals(), picture->fewest_decimals, picture->most_decimals);
    text += shown.Text(picture->whole_digits, decimals, picture->groups ? "," : "");
  }
  return text + picture->after;
}

}  // namespace Base
