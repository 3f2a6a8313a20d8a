/*
 * Evaluates curves as cubic pieces between neighbouring keys and parses them from text. PieceAt
 * finds the piece for a time and turns its keys into polynomial factors, which callers can keep
 * and reuse while the piece contains the time. Beyond the keys it returns level pieces that reach
 * practically forever. The search relies on keys sorted by time, which the constructor ensures.
 */
#include "platform/animation/curve.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace Platform {
namespace {

// Keys at the same time form a jump; a slope of 0 avoids dividing by zero there.
float Slope(const CurveKey& from, const CurveKey& to) {
  const float time = to.Time - from.Time;
  return time > 0 ? (to.Value - from.Value) / time : 0;
}

float StraightIn(const std::vector<CurveKey>& keys, size_t index) {
  return index > 0 ? Slope(keys[index - 1], keys[index]) : 0;
}

float StraightOut(const std::vector<CurveKey>& keys, size_t index) {
  return index + 1 < keys.size() ? Slope(keys[index], keys[index + 1]) : 0;
}

// Stands for infinity in the limits of pieces. It is finite, so that multiplying it by 0 gives 0.
constexpr float kEver = std::numeric_limits<float>::max();

Curve::Piece Level(float value, float begin, float end) {
  return {begin, end, {value}};
}

// Builds the cubic that meets both values and both slopes, in terms of the time since the first
// key. From 0 to 1 within one second and with flat slopes, the factors are 0, 0, 3 and -2, which
// gives 0.5 halfway. The keys must differ in time.
Curve::Piece Between(const CurveKey& from, const CurveKey& to) {
  if (std::isinf(from.Out) || std::isinf(to.In)) return Level(from.Value, from.Time, to.Time);
  const float length = to.Time - from.Time;
  const float slope = (to.Value - from.Value) / length;
  return {from.Time,
          to.Time,
          {from.Value, from.Out, (3 * slope - 2 * from.Out - to.In) / length,
           (from.Out + to.In - 2 * slope) / (length * length)}};
}

std::string_view CutPart(std::string_view& text, std::string_view separators) {
  const size_t end = std::min(text.find_first_of(separators), text.size());
  const std::string_view part = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return part;
}

// Parses two or four numbers: time, value and slopes. Only the slopes may be infinite. Returns how
// many numbers there are, or 0 if the text is invalid.
size_t ParseKey(std::string_view text, CurveKey& key) {
  float* const parts[] = {&key.Time, &key.Value, &key.In, &key.Out};
  size_t count = 0;
  while (!text.empty()) {
    const std::string_view part = CutPart(text, " \t");
    // Repeated blanks, or a blank after a comma, produce empty parts.
    if (part.empty()) continue;
    if (count == std::size(parts)) return 0;
    float& number = *parts[count++];
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    // The whole part must be a number, so "1x" is invalid.
    if (error != std::errc() || end != part.data() + part.size() || std::isnan(number)) return 0;
  }
  if (std::isinf(key.Time) || std::isinf(key.Value)) return 0;
  return count;
}

}  // namespace

Curve::Curve(std::vector<CurveKey> keys) : _keys(std::move(keys)) {
  // A stable sort keeps the order of keys at the same time, which decides the values before and
  // after a jump.
  std::ranges::stable_sort(_keys, {}, &CurveKey::Time);
}

Curve Curve::Linear(float fromTime, float from, float toTime, float to) {
  std::vector<CurveKey> keys = {{fromTime, from}, {toTime, to}};
  keys[0].Out = keys[1].In = Slope(keys[0], keys[1]);
  return Curve(std::move(keys));
}

Curve Curve::Smooth(float fromTime, float from, float toTime, float to) {
  return Curve(std::vector<CurveKey>{{fromTime, from}, {toTime, to}});
}

// A curve is constant beyond its keys, so other times are clamped to those of the keys.
float Curve::Evaluate(float time) const {
  if (_keys.empty()) return 0;
  // With the arguments in this order, a time that is NaN ends up at the first key.
  time = std::min(std::max(_keys.front().Time, time), _keys.back().Time);
  return PieceAt(time).At(time);
}

Curve::Piece Curve::PieceAt(float time) const {
  if (_keys.empty()) return {};
  const CurveKey& first = _keys.front();
  const CurveKey& last = _keys.back();
  if (time >= last.Time) return Level(last.Value, last.Time, kEver);
  if (!(time >= first.Time)) return Level(first.Value, -kEver, first.Time);
  size_t next = 1;
  // Stops before the end because the time is less than that of the last key. Among keys at the
  // same time the last one wins: with keys at 0, 1, 1 and 2, time 1 starts the piece at the third
  // key.
  while (_keys[next].Time <= time)
    ++next;
  return Between(_keys[next - 1], _keys[next]);
}

// Key times must not decrease, but may repeat to form a jump. Empty text gives an empty curve, and
// `to` is left unchanged on failure.
bool ParseField(std::string_view text, Curve& to) {
  std::vector<CurveKey> keys;
  std::vector<bool> areStraight;
  while (!text.empty()) {
    CurveKey key;
    const size_t count = ParseKey(CutPart(text, ","), key);
    if (count != 2 && count != 4) return false;
    if (!keys.empty() && key.Time < keys.back().Time) return false;
    keys.push_back(key);
    areStraight.push_back(count == 2);
  }
  // Straight slopes need the following key, hence the second pass. In "0 0, 0.5 2, 1 1" the middle
  // key gets slope 4 before and -2 after it.
  for (size_t i = 0; i < keys.size(); ++i) {
    if (!areStraight[i]) continue;
    keys[i].In = StraightIn(keys, i);
    keys[i].Out = StraightOut(keys, i);
  }
  to = Curve(std::move(keys));
  return true;
}

}  // namespace Platform
