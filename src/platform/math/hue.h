#pragma once

#include "platform/math/vector.h"

namespace Platform {

// A colour by its hue, from 0 for red over green and blue to 1 for red again, with its saturation
// and value, both from 0 to 1. Greys have the hue 0.
struct HueColor {
  float Hue = 0;
  float Saturation = 0;
  float Value = 0;

  HueColor() = default;
  HueColor(float hue, float saturation, float value)
      : Hue(hue), Saturation(saturation), Value(value) {}
  explicit HueColor(const Color& color);  // without its alpha

  Color ToColor(float alpha = 1) const;
};

}  // namespace Platform
