#include "platform/picture/shape_painter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

#include "platform/picture/pixel.h"

namespace Platform {
namespace {

constexpr int kRows = 16;  // rows that are computed together, few enough for the fastest CPU cache

uint32_t Parts(float part) {
  return static_cast<uint32_t>(std::clamp(part, 0.0F, 1.0F) * 256 + 0.5F);
}

uint64_t SpreadColor(const Color& color) {
  const auto channel = [](float part) {
    return static_cast<uint32_t>(std::clamp(part, 0.0F, 1.0F) * 255 + 0.5F);
  };
  return Spread(0xFF000000U | channel(color.R) << 16 | channel(color.G) << 8 | channel(color.B));
}

// Returns the index of the first value at or after `x` that isn't 0, or `width` if there is none.
int NextChange(const float* changes, int x, int width) {
  for (; x + 8 <= width; x += 8) {
    std::array<uint64_t, 4> eight;
    std::memcpy(eight.data(), changes + x, sizeof(eight));
    if ((eight[0] | eight[1] | eight[2] | eight[3]) != 0) break;
  }
  while (x < width && changes[x] == 0)
    ++x;
  return x;
}

// Pixels next to each other that are covered to the same degree.
struct Run {
  uint32_t* Pixels;
  int Count;
  float Covered;
  int X;  // of the first pixel
  int Y;
};

class PlainPaint {
 public:
  explicit PlainPaint(const Color& color) : _color(SpreadColor(color)), _alpha(color.A) {}

  void operator()(const Run& run) const {
    const uint32_t part = Parts(run.Covered * _alpha);
    if (part == 0) return;
    const uint64_t added = _color * part + kHalfOfChannels;
    int i = 0;
    if (run.Count >= 8) {
      using Bytes [[gnu::vector_size(8)]] = uint8_t;
      using Words [[gnu::vector_size(16)]] = uint16_t;
      const auto word = [&](int shift) { return static_cast<uint16_t>(added >> shift); };
      const Words twice{word(0), word(32), word(16), word(48),
                        word(0), word(32), word(16), word(48)};
      const auto left = static_cast<uint16_t>(256 - part);
      for (; i + 2 <= run.Count; i += 2) {
        Bytes two;
        std::memcpy(&two, run.Pixels + i, sizeof(two));
        two = __builtin_convertvector((__builtin_convertvector(two, Words) * left + twice) >> 8,
                                      Bytes);
        std::memcpy(run.Pixels + i, &two, sizeof(two));
      }
    }
    for (; i < run.Count; ++i)
      run.Pixels[i] = Pack((Spread(run.Pixels[i]) * (256 - part) + added) >> 8 & kChannels);
  }

 private:
  uint64_t _color;
  float _alpha;
};

// Fades out from the centre of a circle to its edge. `place` maps the unit circle to pixels.
class FadingPaint {
 public:
  FadingPaint(const Color& color, const Affine& place)
      : _color(SpreadColor(color)), _alpha(color.A), _middle(place.Origin) {
    const std::array<uint32_t, 2> pixels{Pack(_color), Pack(_color)};
    _twice = ReadTwo(pixels.data());
    const float size = place.X.X * place.Y.Y - place.X.Y * place.Y.X;
    if (!(std::abs(size) > 1e-9F)) {
      _alpha = 0;
      return;
    }
    _perColumn = Vector2{place.Y.Y, -place.X.Y} / size;
    _perRow = Vector2{-place.Y.X, place.X.X} / size;
    _alike = std::clamp(static_cast<int>(1 / (kSteps * _perColumn.Length())), 1, 8);
  }

  void operator()(const Run& run) const {
    const float alpha = run.Covered * _alpha;
    const Vector2 row = _perRow * (static_cast<float>(run.Y) + 0.5F - _middle.Y);
    const float middle = static_cast<float>(_alike) / 2 - _middle.X;
    for (int i = 0; i < run.Count;) {
      // A group of pixels with the same alpha always starts at the same column, whichever part of
      // the row is drawn.
      const int first = (run.X + i) / _alike * _alike;
      const int end = std::min(first + _alike - run.X, run.Count);
      const Vector2 at = row + _perColumn * (static_cast<float>(first) + middle);
      const uint32_t part = Parts(alpha * (1 - std::sqrt(at.X * at.X + at.Y * at.Y)));
      for (; i + 2 <= end; i += 2)
        WriteTwo(Mix(ReadTwo(run.Pixels + i), _twice, part), run.Pixels + i);
      if (i < end) run.Pixels[i] = Pack(Mix(Spread(run.Pixels[i]), _color, part));
      i = end;
    }
  }

 private:
  // The number of different alphas from the centre to the edge.
  static constexpr float kSteps = 200;

  uint64_t _color;
  TwoPixels _twice;
  float _alpha;
  Vector2 _middle;
  Vector2 _perColumn;
  Vector2 _perRow;
  int _alike = 1;  // number of neighbours in a row that get the same alpha
};

}  // namespace

void ShapePainter::Draw(const DrawnShape& shape, cairo_surface_t* target, const PixelArea& window) {
  AddOutline(shape.Corners);
  if (shape.Fades) {
    Fill(target, window, FadingPaint(shape.Fill, *shape.Fades));
  } else {
    Fill(target, window, PlainPaint(shape.Fill));
  }
  if (shape.RimWidth <= 0) return;
  AddRim(shape.Corners, shape.RimWidth);
  Fill(target, window, PlainPaint(shape.Rim));
}

void ShapePainter::AddOutline(std::span<const Vector2> corners) {
  for (size_t i = 0; i < corners.size(); ++i) {
    const Vector2 from = corners[i];
    const Vector2 to = corners[i + 1 == corners.size() ? 0 : i + 1];
    if (from.Y < to.Y) _edges.push_back({from, to, 1});
    if (from.Y > to.Y) _edges.push_back({to, from, -1});
  }
}

// Adds a bar along each side, and a round joint at the outer side of each corner. Their outlines
// all run in the same direction, since overlapping areas would otherwise cancel each other out.
void ShapePainter::AddRim(std::span<const Vector2> corners, float width) {
  constexpr float kStep = 0.6F;  // largest angle between two corners of a joint, in radians
  std::vector<Vector2> ways;     // for each side: from its centre line to an edge of its bar
  std::vector<Vector2> ends;
  for (size_t i = 0; i < corners.size(); ++i) {
    const Vector2 from = corners[i];
    const Vector2 side = corners[i + 1 == corners.size() ? 0 : i + 1] - from;
    if (!(side.Length() > 1e-4F)) continue;
    ways.push_back(Vector2{-side.Y, side.X} * (width / 2 / side.Length()));
    ends.push_back(from + side);
    const Vector2 way = ways.back();
    AddOutline(std::array{from + way, ends.back() + way, ends.back() - way, from - way});
  }
  for (size_t i = 0; i < ways.size(); ++i) {
    const Vector2 next = ways[i + 1 == ways.size() ? 0 : i + 1];
    const float turn = std::atan2(ways[i].X * next.Y - ways[i].Y * next.X,
                                  ways[i].X * next.X + ways[i].Y * next.Y);
    // The joint is an arc around the outside of the corner. All arcs must run in the same
    // direction, so the sign of the angle decides at which of the two sides this one starts.
    const Vector2 first = turn > 0 ? next * -1 : ways[i];
    const int steps = static_cast<int>(std::abs(turn) / kStep) + 1;
    std::vector<Vector2> joint{ends[i]};
    for (int step = 0; step <= steps; ++step) {
      const float angle = -std::abs(turn) * static_cast<float>(step) / static_cast<float>(steps);
      joint.push_back(ends[i] + first * std::cos(angle) +
                      Vector2{-first.Y, first.X} * std::sin(angle));
    }
    AddOutline(joint);
  }
}

// Draws the area that the edges enclose, and removes the edges.
template <class Paint>
void ShapePainter::Fill(cairo_surface_t* target, const PixelArea& window, const Paint& paint) {
  Vector2 low{1e6F, 1e6F};
  Vector2 high;
  for (const Edge& edge : _edges) {
    low = {std::min({low.X, edge.High.X, edge.Low.X}), std::min(low.Y, edge.High.Y)};
    high = {std::max({high.X, edge.High.X, edge.Low.X}), std::max(high.Y, edge.Low.Y)};
  }
  const auto pixel = [](float at) { return static_cast<int>(std::clamp(at, 0.0F, 1e6F)); };
  const PixelArea area =
      PixelArea{pixel(low.X), pixel(low.Y), pixel(high.X) + 1, pixel(high.Y) + 1}.Within(
          {0, window.Top, window.Right, window.Bottom});
  _left = area.Left;
  _width = area.Width();
  const int first = std::max(window.Left - _left, 0);
  if (!area.IsEmpty() && first < _width) {
    const auto size = static_cast<size_t>(kRows * (_width + 1));
    if (_changes.size() < size) _changes.resize(size);  // Sweep has reset the existing values to 0
    for (int y = area.Top; y < area.Bottom; y += kRows) {
      const int end = std::min(y + kRows, area.Bottom);
      for (const Edge& edge : _edges)
        Cover(edge, y, end);
      for (int row = y; row < end; ++row)
        Sweep(target, row, first, &_changes[static_cast<size_t>((row - y) * (_width + 1))], paint);
    }
  }
  _edges.clear();
}

template <class Paint>
void ShapePainter::Sweep(cairo_surface_t* target, int y, int first, float* changes,
                         const Paint& paint) {
  auto* const pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(target) +
                                                   static_cast<ptrdiff_t>(y) *
                                                       cairo_image_surface_get_stride(target)) +
                       _left;
  float covered = 0;
  for (int x = 0, next = 0; x < _width; x = next) {
    covered += changes[x];
    next = NextChange(changes, x + 1, _width);
    const int from = std::max(x, first);
    if (from < next) {
      paint({pixels + from, next - from, std::min(std::abs(covered), 1.0F), _left + from, y});
    }
  }
  std::fill_n(changes, _width + 1, 0.0F);
}

// Adds the coverage of an edge to the rows from `top` to `bottom`.
void ShapePainter::Cover(const Edge& edge, int top, int bottom) {
  const float end = std::min(edge.Low.Y, static_cast<float>(bottom));
  float y = std::max(edge.High.Y, static_cast<float>(top));
  if (!(y < end)) return;
  const Vector2 way = edge.Low - edge.High;
  const auto at = [&](float row) {
    return edge.High.X + way.X * ((row - edge.High.Y) / way.Y) - static_cast<float>(_left);
  };
  float x = at(y);
  for (int row = static_cast<int>(y); y < end; ++row) {
    const float nextY = std::min(static_cast<float>(row + 1), end);
    const float nextX = at(nextY);
    CoverInRow(&_changes[static_cast<size_t>((row - top) * (_width + 1))], std::min(x, nextX),
               std::max(x, nextX), (nextY - y) * edge.Side);
    x = nextX;
    y = nextY;
  }
}

// Adds the coverage of an edge in one row. Everything to the right of the edge is covered. `height`
// is the part of the row's height that the edge passes through, multiplied by Edge::Side.
void ShapePainter::CoverInRow(float* changes, float low, float high, float height) const {
  if (low < 0) {
    const float outside = high <= 0 ? height : height * -low / (high - low);
    changes[0] += outside;
    height -= outside;
    if (high <= 0) return;
    low = 0;
  }
  if (low >= static_cast<float>(_width)) return;
  const int first = static_cast<int>(low);
  const int last = static_cast<int>(high);
  if (first == last) {
    const float right = static_cast<float>(first + 1) - (low + high) / 2;
    changes[first] += height * right;
    changes[first + 1] += height * (1 - right);
    return;
  }
  const float perColumn = height / (high - low);
  float covered = 0;  // of the previous pixel
  for (int x = first; x <= last && x < _width; ++x) {
    const float begin = std::max(static_cast<float>(x) - low, 0.0F);
    const float end = std::min(static_cast<float>(x + 1), high) - low;
    const float beyond = static_cast<float>(x + 1) - std::min(static_cast<float>(x + 1), high);
    const float now = perColumn * ((end * end - begin * begin) / 2 + beyond * (high - low));
    changes[x] += now - covered;
    covered = now;
  }
  if (last < _width) changes[last + 1] += height - covered;
}

}  // namespace Platform
