#include "platform/picture/pixel.h"

#include <cmath>

namespace Platform {
namespace {

int Of256(float part) {
  return static_cast<int>(std::clamp(part, 0.0F, 1.0F) * 256 + 0.5F);
}

}  // namespace

PixelColoring::PixelColoring(const Color& tint, const ColorChange& change)
    : _alpha(static_cast<uint64_t>(Of256(tint.A))),
      _grey(Of256(change.Grey)),
      _kind(change != ColorChange()                     ? Kind::Changed
            : tint.R != 1 || tint.G != 1 || tint.B != 1 ? Kind::Tinted
            : _alpha != 256                             ? Kind::Faded
                                                        : Kind::Plain) {
  const auto parts = [&](float shown, float black) {
    const auto part = [&](float of) {
      return static_cast<int>(std::lround(std::clamp(of * tint.A, -16.0F, 16.0F) * kOne));
    };
    return Parts{part(shown - black), part(black)};
  };
  _red = parts(tint.R, change.Black.R);
  _green = parts(tint.G, change.Black.G);
  _blue = parts(tint.B, change.Black.B);
}

}  // namespace Platform
