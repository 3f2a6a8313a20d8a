#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/math/vector.h"

namespace Platform {

struct GradientKey {
  float Time = 0;
  Platform::Color Color;

  bool operator==(const GradientKey&) const = default;
};

// A colour that changes while the time runs from 0 to 1. Between its keys, it is interpolated
// linearly. Without keys, it is white.
class Gradient {
 public:
  Gradient() = default;
  explicit Gradient(const Color& color) : Gradient({{0, color}}) {}
  Gradient(std::initializer_list<GradientKey> keys) : Gradient(std::vector(keys)) {}
  explicit Gradient(std::vector<GradientKey> keys);

  const std::vector<GradientKey>& Keys() const { return _keys; }
  Color Evaluate(float time) const;

  bool operator==(const Gradient&) const = default;

 private:
  std::vector<GradientKey> _keys;
};

// Reads text such as "0 1 1 1 1, 1 1 1 1 0": time, red, green, blue and alpha of each key.
bool ParseField(std::string_view text, Gradient& to);

}  // namespace Platform
