#include "platform/picture/moving_picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <span>
#include <vector>

#include "platform/picture/pixel.h"

namespace Platform {
namespace {

// Positions in the source are fixed-point numbers with 16 fractional bits.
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
  // Whether the pixel at this position and its neighbours to the right and below are inside the
  // picture.
  bool HasFour(int64_t atX, int64_t atY) const {
    const int64_t x = atX >> 16;
    const int64_t y = atY >> 16;
    return x >= 0 && y >= 0 && x < Width - 1 && y < Height - 1;
  }
  uint32_t Between(int64_t atX, int64_t atY) const {
    const auto x = static_cast<int>(atX >> 16);
    const auto y = static_cast<int>(atY >> 16);
    const uint32_t part = Part(atX);
    return Pack(Mix(Mix(At(x, y), At(x + 1, y), part), Mix(At(x, y + 1), At(x + 1, y + 1), part),
                    Part(atY)));
  }
  uint32_t BetweenFour(int64_t atX, int64_t atY) const {
    const uint32_t* const pixel = Row(static_cast<int>(atY >> 16)) + (atX >> 16);
    const TwoPixels high = ReadTwo(pixel);
    const TwoPixels low = ReadTwo(pixel + Stride / 4);
    const TwoPixels left = __builtin_shufflevector(high, low, 0, 1, 2, 3, 8, 9, 10, 11);
    const TwoPixels right = __builtin_shufflevector(high, low, 4, 5, 6, 7, 12, 13, 14, 15);
    const TwoPixels both = Mix(left, right, Part(atX));
    const TwoPixels lower = __builtin_shufflevector(both, both, 4, 5, 6, 7, 4, 5, 6, 7);
    return FirstOf(Mix(both, lower, Part(atY)));
  }
  static uint32_t Part(int64_t at) { return static_cast<uint32_t>(at >> 8 & 0xFF); }
};

// The positions in the source that belong to the pixels of one target row.
struct SourcePositions {
  int64_t X;
  int64_t Y;
  int64_t StepX;
  int64_t StepY;

  int64_t XAt(int i) const { return X + i * StepX; }
  int64_t YAt(int i) const { return Y + i * StepY; }
};

// Reads the source at each position: with `readInside` if the four nearest pixels are all inside
// the picture, otherwise with `readAny`. Only the first and the last positions of a row can be
// outside.
template <class ReadAny, class ReadInside>
void Read(const Source& source, const SourcePositions& positions, std::span<uint32_t> shown,
          const ReadAny& readAny, const ReadInside& readInside) {
  int first = 0;
  int end = static_cast<int>(shown.size());
  const auto isInside = [&](int i) { return source.HasFour(positions.XAt(i), positions.YAt(i)); };
  for (; first < end && !isInside(first); ++first)
    shown[static_cast<size_t>(first)] = readAny(positions.XAt(first), positions.YAt(first));
  for (; first < end && !isInside(end - 1); --end)
    shown[static_cast<size_t>(end - 1)] = readAny(positions.XAt(end - 1), positions.YAt(end - 1));
  int64_t atX = positions.XAt(first);
  int64_t atY = positions.YAt(first);
  for (uint32_t* pixel = shown.data() + first; first < end; ++first, ++pixel) {
    *pixel = readInside(atX, atY);
    atX += positions.StepX;
    atY += positions.StepY;
  }
}

// Interpolates between the rows of an upright picture. Each source row is stretched only once,
// although several target rows use it.
class StretchedRows {
 public:
  StretchedRows(const Source& source, const SourcePositions& positions, size_t count)
      : _source(source), _positions(positions) {
    for (auto& row : _rows)
      row.resize(count);
  }

  void Between(int64_t atY, std::vector<uint32_t>& shown) {
    const auto y = static_cast<int>(atY >> 16);
    const uint32_t* const high = Row(y);
    const uint32_t* const low = Row(y + 1);
    for (size_t i = 0; i < shown.size(); i += 2)
      WriteTwo(Mix(ReadTwo(high + i), ReadTwo(low + i), Source::Part(atY)), &shown[i]);
  }

 private:
  const uint32_t* Row(int y) {
    const auto place = static_cast<size_t>(y & 1);
    if (_held[place] == y) return _rows[place].data();
    _held[place] = y;
    _positions.Y = int64_t{y} << 16;
    Read(
        _source, _positions, _rows[place],
        [this](int64_t atX, int64_t atY) { return _source.Between(atX, atY); },
        [pixels = _source.Row(std::clamp(y, 0, _source.Height - 1))](int64_t atX, int64_t) {
          const TwoPixels two = ReadTwo(pixels + (atX >> 16));
          const TwoPixels right = __builtin_shufflevector(two, two, 4, 5, 6, 7, 4, 5, 6, 7);
          return FirstOf(Mix(two, right, Source::Part(atX)));
        });
    return _rows[place].data();
  }

  const Source& _source;
  SourcePositions _positions;
  std::array<std::vector<uint32_t>, 2> _rows;  // the last stretched even row and odd row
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

void Draw(const MovingPicture& picture, cairo_surface_t* target, const PixelArea& window,
          const PixelArea& area) {
  const Affine& place = picture.Place;
  const float size = place.X.X * place.Y.Y - place.X.Y * place.Y.X;
  if (!(std::abs(size) > 1e-9F)) return;
  const Source source{cairo_image_surface_get_data(picture.Source),
                      cairo_image_surface_get_stride(picture.Source),
                      cairo_image_surface_get_width(picture.Source),
                      cairo_image_surface_get_height(picture.Source), picture.HasSharpEdges};
  // The offsets in the source from one column or row of the target to the next.
  const Vector2 perColumn{place.Y.Y / size, -place.X.Y / size};
  const Vector2 perRow{-place.Y.X / size, place.X.X / size};
  // What the source shows, with soft edges. At the source's own edges, they may be sharp.
  const float edge = picture.HasSharpEdges ? 0 : 0.5F;
  const PixelArea& visible = picture.Visible;
  const float left = std::max(static_cast<float>(visible.Left) - 0.5F, -edge);
  const float right =
      std::min(static_cast<float>(visible.Right) + 0.5F, static_cast<float>(source.Width) + edge);
  const float high = std::max(static_cast<float>(visible.Top) - 0.5F, -edge);
  const float low =
      std::min(static_cast<float>(visible.Bottom) + 0.5F, static_cast<float>(source.Height) + edge);
  const PixelColoring coloring(picture.Tint, picture.Change);
  uint8_t* const rows = cairo_image_surface_get_data(target);
  const int stride = cairo_image_surface_get_stride(target);
  const auto corner = [&](float x, float y) { return place({x, y}).Y; };
  const auto [top, bottom] =
      std::minmax({corner(left, high), corner(right, high), corner(left, low), corner(right, low)});
  const int firstRow = std::max(area.Top, static_cast<int>(std::max(top - 1, -1.0F)));
  const int endRow = std::min(area.Bottom, static_cast<int>(std::min(bottom + 1, 1e6F)));
  std::vector<uint32_t> shown;  // one row, padded to an even number of pixels
  std::optional<StretchedRows> stretched;
  for (int y = firstRow; y < endRow; ++y) {
    // The position in the source that column 0 of this target row shows.
    const Vector2 start = perColumn * (0.5F - place.Origin.X) +
                          perRow * (static_cast<float>(y) + 0.5F - place.Origin.Y);
    auto first = static_cast<float>(window.Left);
    auto last = static_cast<float>(window.Right);
    Narrow(start.X, perColumn.X, left, right, first, last);
    Narrow(start.Y, perColumn.Y, high, low, first, last);
    if (!(first < last)) continue;
    const int begin = static_cast<int>(std::ceil(first));
    const int column = std::max(begin, area.Left);
    const int end = std::min(static_cast<int>(std::floor(last)) + 1, area.Right);
    if (column >= end) continue;
    const Vector2 at = start + perColumn * static_cast<float>(begin) - Vector2{0.5F, 0.5F};
    SourcePositions positions{static_cast<int64_t>(std::floor(at.X * kOne)),
                              static_cast<int64_t>(std::floor(at.Y * kOne)),
                              static_cast<int64_t>(std::lround(perColumn.X * kOne)),
                              static_cast<int64_t>(std::lround(perColumn.Y * kOne))};
    positions.X = positions.XAt(column - begin);
    positions.Y = positions.YAt(column - begin);
    auto* const row =
        reinterpret_cast<uint32_t*>(rows + static_cast<ptrdiff_t>(y) * stride) + column;
    const int count = end - column;
    shown.resize(static_cast<size_t>(count + count % 2));
    if (perColumn.Y == 0 && perRow.X == 0) {
      if (!stretched) stretched.emplace(source, positions, shown.size());
      stretched->Between(positions.Y, shown);
    } else {
      Read(
          source, positions, shown,
          [&](int64_t atX, int64_t atY) { return source.Between(atX, atY); },
          [&](int64_t atX, int64_t atY) { return source.BetweenFour(atX, atY); });
    }
    PutOver(shown.data(), count, row, coloring);
  }
}

}  // namespace Platform
