#include "platform/picture/moving_picture.h"

#include <algorithm>
#include <cmath>

namespace Platform {
namespace {

// A pixel's four channels, with room between them to multiply all at once by up to 256.
constexpr uint64_t kChannels = 0x00FF00FF00FF00FF;
constexpr uint64_t kHalf = 0x0080008000800080;

uint64_t Spread(uint32_t pixel) {
  return (pixel & 0x00FF00FFU) | static_cast<uint64_t>(pixel & 0xFF00FF00U) << 24;
}

uint32_t Pack(uint64_t channels) {
  return static_cast<uint32_t>((channels & 0x00FF00FFU) | (channels >> 24 & 0xFF00FF00U));
}

uint64_t Mix(uint64_t a, uint64_t b, uint32_t part) {
  return (a * (256 - part) + b * part + kHalf) >> 8 & kChannels;
}

// Sixteen bits stand behind the point.
constexpr float kOne = 65536;

struct Source {
  const uint8_t* Rows;
  int Stride;
  int Width;
  int Height;
  bool HasSharpEdges;

  const uint32_t* Row(int y) const {
    return reinterpret_cast<const uint32_t*>(Rows + static_cast<ptrdiff_t>(y) * Stride);
  }
  uint64_t At(int x, int y) const {
    if (HasSharpEdges) {
      x = std::clamp(x, 0, Width - 1);
      y = std::clamp(y, 0, Height - 1);
    } else if (x < 0 || y < 0 || x >= Width || y >= Height) {
      return 0;
    }
    return Spread(Row(y)[x]);
  }
  uint64_t Between(int64_t atX, int64_t atY) const {
    const auto x = static_cast<int>(atX >> 16);
    const auto y = static_cast<int>(atY >> 16);
    const auto partX = static_cast<uint32_t>(atX >> 8 & 0xFF);
    const auto partY = static_cast<uint32_t>(atY >> 8 & 0xFF);
    if (x >= 0 && y >= 0 && x < Width - 1 && y < Height - 1) {
      const uint32_t* const high = Row(y) + x;
      const uint32_t* const low = Row(y + 1) + x;
      return Mix(Mix(Spread(high[0]), Spread(high[1]), partX),
                 Mix(Spread(low[0]), Spread(low[1]), partX), partY);
    }
    return Mix(Mix(At(x, y), At(x + 1, y), partX), Mix(At(x, y + 1), At(x + 1, y + 1), partX),
               partY);
  }
};

// Of 256, for each channel where `Spread` puts it.
struct Tint {
  explicit Tint(const Color& color) {
    const auto part = [&](float channel) {
      return static_cast<uint64_t>(std::clamp(channel, 0.0F, 1.0F) * 256 + 0.5F);
    };
    Alpha = part(color.A);
    Red = part(color.R * color.A);
    Green = part(color.G * color.A);
    Blue = part(color.B * color.A);
    IsColored = Red != Alpha || Green != Alpha || Blue != Alpha;
  }

  uint64_t operator()(uint64_t pixel) const {
    if (!IsColored) return Alpha == 256 ? pixel : (pixel * Alpha + kHalf) >> 8 & kChannels;
    return ((pixel & 0xFF) * Blue >> 8) | ((pixel >> 16 & 0xFF) * Red >> 8) << 16 |
           ((pixel >> 32 & 0xFF) * Green >> 8) << 32 | ((pixel >> 48) * Alpha >> 8) << 48;
  }

  uint64_t Alpha, Red, Green, Blue;
  bool IsColored;
};

// Narrows the columns to those where start + step * column lies between low and high.
void Narrow(float start, float step, float low, float high, float& first, float& last) {
  if (std::abs(step) < 1e-9F) {
    if (start < low || start > high) last = first;
    return;
  }
  const auto [near, far] = std::minmax({(low - start) / step, (high - start) / step});
  first = std::max(first, near);
  last = std::min(last, far);
}

}  // namespace

void Draw(const MovingPicture& picture, cairo_surface_t* target, const PixelArea& window) {
  const Affine& place = picture.Place;
  const float size = place.X.X * place.Y.Y - place.X.Y * place.Y.X;
  if (!(std::abs(size) > 1e-9F)) return;
  const Source source{cairo_image_surface_get_data(picture.Source),
                      cairo_image_surface_get_stride(picture.Source),
                      cairo_image_surface_get_width(picture.Source),
                      cairo_image_surface_get_height(picture.Source), picture.HasSharpEdges};
  // From the target's pixels to the source's.
  const Vector2 perColumn{place.Y.Y / size, -place.X.Y / size};
  const Vector2 perRow{-place.Y.X / size, place.X.X / size};
  const float edge = picture.HasSharpEdges ? 0 : 0.5F;
  const auto width = static_cast<float>(source.Width);
  const auto height = static_cast<float>(source.Height);
  const Tint tint(picture.Tint);
  uint8_t* const rows = cairo_image_surface_get_data(target);
  const int stride = cairo_image_surface_get_stride(target);
  const auto corner = [&](float x, float y) { return place({x, y}).Y; };
  const auto [top, bottom] =
      std::minmax({corner(-edge, -edge), corner(width + edge, -edge), corner(-edge, height + edge),
                   corner(width + edge, height + edge)});
  const int firstRow = std::max(window.Top, static_cast<int>(std::max(top - 1, -1.0F)));
  const int endRow = std::min(window.Bottom, static_cast<int>(std::min(bottom + 1, 1e6F)));
  for (int y = firstRow; y < endRow; ++y) {
    // The middle of the row's pixel in column 0.
    const Vector2 start = perColumn * (0.5F - place.Origin.X) +
                          perRow * (static_cast<float>(y) + 0.5F - place.Origin.Y);
    auto first = static_cast<float>(window.Left);
    auto last = static_cast<float>(window.Right);
    Narrow(start.X, perColumn.X, -edge, width + edge, first, last);
    Narrow(start.Y, perColumn.Y, -edge, height + edge, first, last);
    if (!(first < last)) continue;
    const int column = static_cast<int>(std::ceil(first));
    const int end = std::min(static_cast<int>(std::floor(last)) + 1, window.Right);
    const Vector2 at = start + perColumn * static_cast<float>(column) - Vector2{0.5F, 0.5F};
    auto atX = static_cast<int64_t>(std::floor(at.X * kOne));
    auto atY = static_cast<int64_t>(std::floor(at.Y * kOne));
    const auto stepX = static_cast<int64_t>(std::lround(perColumn.X * kOne));
    const auto stepY = static_cast<int64_t>(std::lround(perColumn.Y * kOne));
    auto* pixel = reinterpret_cast<uint32_t*>(rows + static_cast<ptrdiff_t>(y) * stride) + column;
    for (int x = column; x < end; ++x, ++pixel, atX += stepX, atY += stepY) {
      const uint64_t shown = tint(source.Between(atX, atY));
      const uint64_t alpha = shown >> 48;
      if (alpha == 0) continue;
      const uint64_t left = 256 - (alpha + (alpha >> 7));
      *pixel = Pack(shown + ((Spread(*pixel) * left + kHalf) >> 8 & kChannels));
    }
  }
}

}  // namespace Platform
