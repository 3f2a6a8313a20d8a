/*
 * Keeps colour keys sorted by time, finds the colour between two of them, and reads them from
 * text. The constructor sorts, as the binary search in Evaluate requires, so ParseField accepts
 * keys in any order. It assigns its result only after the whole text was read.
 */
#include "platform/effects/gradient.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Platform {
namespace {

void SkipSpaces(std::string_view& text) {
  // If only spaces are left, the search returns npos, and the minimum removes the whole text.
  text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
}

bool CutNumber(std::string_view& text, float& number) {
  SkipSpaces(text);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || !std::isfinite(number)) return false;
  text.remove_prefix(end - text.data());
  SkipSpaces(text);
  return true;
}

}  // namespace

Gradient::Gradient(std::vector<GradientKey> keys) : _keys(std::move(keys)) {
  std::ranges::stable_sort(_keys, {}, &GradientKey::Time);
}

Color Gradient::Evaluate(float time) const {
  if (_keys.empty()) return {};
  const auto next = std::ranges::upper_bound(_keys, time, {}, &GradientKey::Time);
  if (next == _keys.begin()) return next->Color;
  const GradientKey& last = next[-1];
  if (next == _keys.end()) return last.Color;
  // Here last.Time <= time < next->Time, so the divisor isn't 0 even if keys share a time.
  return Lerp(last.Color, next->Color, (time - last.Time) / (next->Time - last.Time));
}

bool ParseField(std::string_view text, Gradient& to) {
  std::vector<GradientKey> keys;
  SkipSpaces(text);
  while (!text.empty()) {
    if (!keys.empty()) {
      // A comma at the end fails too, as the next number is missing.
      if (text.front() != ',') return false;
      text.remove_prefix(1);
    }
    GradientKey key;
    for (float* const part : {&key.Time, &key.Color.R, &key.Color.G, &key.Color.B, &key.Color.A}) {
      if (!CutNumber(text, *part)) return false;
    }
    keys.push_back(key);
  }
  to = Gradient(std::move(keys));
  return true;
}

}  // namespace Platform
