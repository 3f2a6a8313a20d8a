/*
 * Paints small parallelograms straight into the bytes of a cairo image, without building a path.
 * IsSplinter decides whether a shape qualifies, and DrawSplinter relies on that answer, since it
 * derives the middle and both half-widths from the corners without checking them. For each pixel
 * near the shape, it turns the distance to the nearest side into a share of fill and rim and
 * blends both over what is there.
 */
#include "platform/picture/splinter.h"

#include <algorithm>
#include <cmath>

namespace Platform {

bool IsSplinter(const DrawnShape& shape) {
  constexpr float largest = 32;  // pixels
  const std::vector<Vector2>& corners = shape.Corners;
  // Both diagonals must share their midpoint: (0,0), (4,0), (5,3), (1,3) passes, as both sums are
  // (5,3).
  return corners.size() == 4 && (corners[2] - corners[0]).Length() < largest &&
         (corners[3] - corners[1]).Length() < largest &&
         (corners[0] + corners[2] - corners[1] - corners[3]).Length() < 0.01F;
}

// Each pixel shows as much of it as it lies deep within the sides.
void DrawSplinter(const DrawnShape& shape, cairo_surface_t* target, const PixelArea& window) {
  const Vector2 middle = (shape.Corners[0] + shape.Corners[2]) / 2;
  const auto distance = [](Vector2 point, Vector2 across) {
    return std::abs(point.X * across.X + point.Y * across.Y);
  };
  const auto acrossSide = [&](size_t corner) {
    const Vector2 side = shape.Corners[corner + 1] - shape.Corners[corner];
    // The lower bound avoids a division by zero when two corners coincide.
    return Vector2{-side.Y, side.X} / std::max(side.Length(), 0.01F);
  };
  const Vector2 first = acrossSide(0);
  const Vector2 second = acrossSide(1);
  const float toFirst = distance(shape.Corners[0] - middle, first);
  const float toSecond = distance(shape.Corners[1] - middle, second);
  // For a 6 by 8 rectangle the half-widths add up to 7, more than its half diagonal of 5, so the
  // square encloses it at any angle.
  const float reach = toFirst + toSecond + shape.RimWidth + 1;
  const PixelArea area =
      PixelArea{static_cast<int>(middle.X - reach), static_cast<int>(middle.Y - reach),
                static_cast<int>(middle.X + reach) + 1, static_cast<int>(middle.Y + reach) + 1}
          .Within(window);
  const float fill[] = {shape.Fill.B * 255, shape.Fill.G * 255, shape.Fill.R * 255};
  const float rim[] = {shape.Rim.B * 255, shape.Rim.G * 255, shape.Rim.R * 255};
  // Cairo must finish pending drawing before the bytes are touched, and must be told afterwards
  // that they changed.
  cairo_surface_flush(target);
  uint8_t* const rows = cairo_image_surface_get_data(target);
  const int stride = cairo_image_surface_get_stride(target);
  for (int y = area.Top; y < area.Bottom; ++y) {
    uint8_t* pixel = rows + static_cast<ptrdiff_t>(y) * stride + ptrdiff_t{4} * area.Left;
    for (int x = area.Left; x < area.Right; ++x, pixel += 4) {
      const Vector2 at =
          Vector2{static_cast<float>(x) + 0.5F, static_cast<float>(y) + 0.5F} - middle;
      // Positive inside, 0 on a side, negative outside. The absolute distances handle opposite
      // sides together.
      const float depth = std::min(toFirst - distance(at, first), toSecond - distance(at, second));
      const float inside = std::clamp(depth + 0.5F, 0.0F, 1.0F) * shape.Fill.A;
      // The rim straddles the side: with a width of 2 it is full up to 0.5 pixels either way and
      // gone at 1.5.
      const float onRim =
          shape.RimWidth > 0
              ? std::clamp(shape.RimWidth / 2 + 0.5F - std::abs(depth), 0.0F, 1.0F) * shape.Rim.A
              : 0;
      if (inside <= 0 && onRim <= 0) continue;
      for (int i = 0; i < 3; ++i) {
        const float filled = Lerp(static_cast<float>(pixel[i]), fill[i], inside);
        pixel[i] =
            static_cast<uint8_t>(std::clamp(Lerp(filled, rim[i], onRim), 0.0F, 255.0F) + 0.5F);
      }
    }
  }
  cairo_surface_mark_dirty(target);
}

}  // namespace Platform
