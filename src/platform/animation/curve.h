#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Platform {

struct CurveKey {
  float Time = 0;
  float Value = 0;
  // Slopes on the way to the key and away from it. With an infinite one the curve keeps the value
  // of the key before and jumps.
  float In = 0;
  float Out = 0;

  bool operator==(const CurveKey&) const = default;
};

// A value that changes with time: smooth between its keys, constant before the first and after the
// last one, 0 without any.
class Curve {
 public:
  Curve() = default;
  // Ordered by time.
  explicit Curve(std::vector<CurveKey> keys);
  static Curve Constant(float value) { return Curve(std::vector<CurveKey>{{0, value}}); }
  static Curve Linear(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);
  // Sets off and arrives gently.
  static Curve Smooth(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);

  const std::vector<CurveKey>& Keys() const { return _keys; }
  bool IsEmpty() const { return _keys.empty(); }
  float Evaluate(float time) const;

  // What lies between two keys, worked out for being asked many times over.
  struct Piece {
    float Begin = 0;
    float End = -1;  // holds from the begin up to, but without, the end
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

// "0 0, 0.5 2, 1 1": time and value of each key, joined by straight lines. Keys of other slopes add
// the one on the way in and the one on the way out.
bool ParseField(std::string_view text, Curve& to);
std::string PrintField(const Curve& curve);

}  // namespace Platform
