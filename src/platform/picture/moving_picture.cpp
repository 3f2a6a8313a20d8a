#include "platform/picture/moving_picture.h"

#include <algorithm>
#include <cmath>

#include "platform/picture/pixel.h"

namespace Platform {
namespace {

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
  const PixelColoring coloring(picture.Tint, picture.Change);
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
      const uint64_t found = source.Between(atX, atY);
      if (found >> 48 == 0) continue;
      const uint64_t shown = coloring(found);
      const uint64_t alpha = shown >> 48;
      const uint64_t left = 256 - (alpha + (alpha >> 7));
      *pixel = Pack(shown + ((Spread(*pixel) * left + kHalfOfChannels) >> 8 & kChannels));
    }
  }
}

}  // namespace Platform
