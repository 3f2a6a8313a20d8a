#include "platform/picture/shrinking.h"

#include <algorithm>
#include <vector>

#include "platform/picture/pixel.h"

namespace Platform {
namespace {

using Channels [[gnu::vector_size(16)]] = float;

Channels ChannelsOf(uint32_t pixel) {
  using Bytes [[gnu::vector_size(4)]] = uint8_t;
  Bytes bytes;
  std::memcpy(&bytes, &pixel, sizeof(bytes));
  return __builtin_convertvector(bytes, Channels);
}

uint32_t PixelOf(Channels channels) {
  using Numbers [[gnu::vector_size(16)]] = int32_t;
  using Bytes [[gnu::vector_size(4)]] = uint8_t;
  const Bytes bytes =
      __builtin_convertvector(__builtin_convertvector(channels + 0.5F, Numbers), Bytes);
  uint32_t pixel = 0;
  std::memcpy(&pixel, &bytes, sizeof(pixel));
  return pixel;
}

// Divides `count` pixels into `parts` equal parts. Calls `add` for each pixel that is at least
// partly in part `i`, with the pixel's index and its share of this part.
template <class Add>
void ForEachIn(int i, int parts, int count, const Add& add) {
  const float size = static_cast<float>(count) / static_cast<float>(parts);
  const float begin = size * static_cast<float>(i);
  const float end = std::min(begin + size, static_cast<float>(count));
  for (int at = static_cast<int>(begin); at < count && static_cast<float>(at) < end; ++at) {
    const float covered =
        std::min(end, static_cast<float>(at + 1)) - std::max(begin, static_cast<float>(at));
    if (covered > 0) add(at, covered / size);
  }
}

}  // namespace

Surface Shrink(Surface picture, int width, int height) {
  const int columns = cairo_image_surface_get_width(picture.get());
  const int rows = cairo_image_surface_get_height(picture.get());
  width = std::min(width, columns);
  height = std::min(height, rows);
  if (width == columns && height == rows) return picture;
  Surface made = MakeSurface(width, height);
  std::vector<Channels> row(static_cast<size_t>(columns));
  for (int y = 0; y < height; ++y) {
    std::ranges::fill(row, Channels{});
    ForEachIn(y, height, rows, [&](int at, float weight) {
      const uint32_t* const pixels = RowOf(picture.get(), at);
      for (int x = 0; x < columns; ++x)
        row[static_cast<size_t>(x)] += ChannelsOf(pixels[x]) * weight;
    });
    uint32_t* const pixels = RowOf(made.get(), y);
    for (int x = 0; x < width; ++x) {
      Channels sum{};
      ForEachIn(x, width, columns,
                [&](int at, float weight) { sum += row[static_cast<size_t>(at)] * weight; });
      pixels[x] = PixelOf(sum);
    }
  }
  cairo_surface_mark_dirty(made.get());
  return made;
}

}  // namespace Platform
