#include "platform/picture/moving_picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <vector>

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
  uint32_t BetweenColumns(int64_t atX, int y) const {
    const auto x = static_cast<int>(atX >> 16);
    const auto part = static_cast<uint32_t>(atX >> 8 & 0xFF);
    if (x < 0 || y < 0 || x >= Width - 1 || y >= Height) {
      return Pack(Mix(At(x, y), At(x + 1, y), part));
    }
    const TwoPixels two = ReadTwo(Row(y) + x);
    return FirstOf(Mix(two, __builtin_shufflevector(two, two, 4, 5, 6, 7, 4, 5, 6, 7), part));
  }
  uint32_t Between(int64_t atX, int64_t atY) const {
    const auto x = static_cast<int>(atX >> 16);
    const auto y = static_cast<int>(atY >> 16);
    const auto partX = static_cast<uint32_t>(atX >> 8 & 0xFF);
    const auto partY = static_cast<uint32_t>(atY >> 8 & 0xFF);
    if (x >= 0 && y >= 0 && x < Width - 1 && y < Height - 1) {
      const TwoPixels high = ReadTwo(Row(y) + x);
      const TwoPixels low = ReadTwo(Row(y + 1) + x);
      const TwoPixels left = __builtin_shufflevector(high, low, 0, 1, 2, 3, 8, 9, 10, 11);
      const TwoPixels right = __builtin_shufflevector(high, low, 4, 5, 6, 7, 12, 13, 14, 15);
      const TwoPixels both = Mix(left, right, partX);
      const TwoPixels lower = __builtin_shufflevector(both, both, 4, 5, 6, 7, 4, 5, 6, 7);
      return FirstOf(Mix(both, lower, partY));
    }
    return Pack(
        Mix(Mix(At(x, y), At(x + 1, y), partX), Mix(At(x, y + 1), At(x + 1, y + 1), partX), partY));
  }
};

// An upright picture between two of its rows. Each row is stretched once, for all that lie next to
// it.
class StretchedRows {
 public:
  StretchedRows(const Source& source, int64_t atX, int64_t stepX, size_t count)
      : _source(source), _atX(atX), _stepX(stepX) {
    for (auto& row : _rows)
      row.resize(count);
  }

  void Between(int64_t atY, std::vector<uint32_t>& shown) {
    const auto y = static_cast<int>(atY >> 16);
    const uint32_t* const high = Row(y);
    const uint32_t* const low = Row(y + 1);
    const auto part = static_cast<uint32_t>(atY >> 8 & 0xFF);
    for (size_t i = 0; i < shown.size(); i += 2)
      WriteTwo(Mix(ReadTwo(high + i), ReadTwo(low + i), part), &shown[i]);
  }

 private:
  const uint32_t* Row(int y) {
    const auto place = static_cast<size_t>(y & 1);
    if (_held[place] != y) {
      _held[place] = y;
      int64_t atX = _atX;
      for (uint32_t& pixel : _rows[place]) {
        pixel = _source.BetweenColumns(atX, y);
        atX += _stepX;
      }
    }
    return _rows[place].data();
  }

  const Source& _source;
  int64_t _atX;
  int64_t _stepX;
  std::array<std::vector<uint32_t>, 2> _rows;  // one has an even number, the other an odd one
  std::array<std::optional<int>, 2> _held;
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
  std::vector<uint32_t> shown;  // in one row, an even number of pixels
  std::optional<StretchedRows> stretched;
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
    auto* const row =
        reinterpret_cast<uint32_t*>(rows + static_cast<ptrdiff_t>(y) * stride) + column;
    const int count = end - column;
    shown.resize(static_cast<size_t>(count + count % 2));
    if (perColumn.Y == 0 && perRow.X == 0) {
      if (!stretched) stretched.emplace(source, atX, stepX, shown.size());
      stretched->Between(atY, shown);
    } else {
      for (int i = 0; i < count; ++i, atX += stepX, atY += stepY)
        shown[static_cast<size_t>(i)] = source.Between(atX, atY);
    }
    PutOver(shown.data(), count, row, coloring);
  }
}

}  // namespace Platform
