#include "platform/math/hue.h"

#include <algorithm>
#include <cmath>

namespace Platform {

HueColor::HueColor(const Color& color) {
  const auto [least, most] = std::minmax({color.R, color.G, color.B});
  const float range = most - least;
  Value = most;
  if (!(range > 0)) return;
  Saturation = range / most;
  if (most == color.R) {
    Hue = (color.G - color.B) / range;
  } else if (most == color.G) {
    Hue = 2 + (color.B - color.R) / range;
  } else {
    Hue = 4 + (color.R - color.G) / range;
  }
  Hue /= 6;
  if (Hue < 0) ++Hue;
}

Color HueColor::ToColor(float alpha) const {
  const auto channel = [&](float offset) {
    const float position = std::fmod(Hue * 6 + offset, 6.0F);
    return Value * (1 - Saturation * std::clamp(std::min(position, 4 - position), 0.0F, 1.0F));
  };
  return {channel(5), channel(3), channel(1), alpha};
}

}  // namespace Platform
