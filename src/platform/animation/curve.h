#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Platform {

struct CurveKey {
  float Time = 0;
  float Value = 0;
  // Slopes before and after the key. If a slope between two keys is infinite, the curve keeps the
  // value of the first key and jumps at the second one.
  float In = 0;
  float Out = 0;

  bool operator==(const CurveKey&) const = default;
};

// A value that changes with time: smooth between its keys, constant before the first and after the
// last key, and 0 without keys.
class Curve {
 public:
  Curve() = default;
  // Sorts the keys by time.
  explicit Curve(std::vector<CurveKey> keys);
  static Curve Constant(float value) { return Curve(std::vector<CurveKey>{{0, value}}); }
  static Curve Linear(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);
  // Starts and ends slowly.
  static Curve Smooth(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);

  const std::vector<CurveKey>& Keys() const { return _keys; }
  bool IsEmpty() const { return _keys.empty(); }
  float Evaluate(float time) const;

  // The curve between two keys, prepared to be evaluated many times.
  struct Piece {
    float Begin = 0;
    float End = -1;  // exclusive
    float Factors[4] = {};

    bool Contains(float time) const { return time >= Begin && time < End; }
    float At(float time) const {
      const float t = time - Begin;
      return Factors[0] + t * (Factors[1] + t * (Factors[2] + t * Factors[3]));
    }
  };
  Piece PieceAt(float time) const;

  bool operator==(const Curve&) const = default;

 private:
  std::vector<CurveKey> _keys;
};

// Curves are written like "0 0, 0.5 2, 1 1": the time and value of each key, joined by straight
// lines. Keys with other slopes also have the slope before and the slope after the key.
bool ParseField(std::string_view text, Curve& to);

}  // namespace Platform
