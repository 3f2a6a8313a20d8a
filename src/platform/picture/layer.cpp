#include "platform/picture/layer.h"

#include <algorithm>
#include <cmath>

#include "platform/picture/pixel.h"

namespace Platform {
namespace {

int Channel(float part) {
  return static_cast<int>(std::clamp(part, 0.0F, 1.0F) * 255 + 0.5F);
}

void Put(const RestingPicture& picture, cairo_surface_t* target, const PixelArea& window) {
  const int left = picture.Place.Left;
  const int end = picture.Place.Right;
  const PixelArea seen = picture.Place.Within(window);
  const int columns = cairo_image_surface_get_width(picture.Source);
  const int middle = columns / 2;
  const int right = end - (columns - middle);  // where the right half of the source begins
  const PixelColoring fading({1, 1, 1, picture.Alpha}, {});
  for (int y = seen.Top; y < seen.Bottom; ++y) {
    const uint32_t* const shown = RowOf(picture.Source, y - picture.Place.Top);
    uint32_t* const pixels = RowOf(target, y);
    const auto put = [&](int from, int to, int first) {
      from = std::max(from, seen.Left);
      to = std::min(to, seen.Right);
      if (from < to) PutOver(shown + (from - first), to - from, pixels + from, fading);
    };
    put(left, left + middle, left);
    const int from = std::max(left + middle, seen.Left);
    const int to = std::min(right, seen.Right);
    if (from < to) PutOver(shown[middle], to - from, pixels + from, fading);
    put(std::max(right, left + middle), end, end - columns);
  }
}

void Put(const PlainArea& plain, cairo_surface_t* target, const PixelArea& window) {
  const PixelArea place = plain.Place.Within(window);
  const PixelColoring coloring(plain.Color, {});
  for (int y = place.Top; y < place.Bottom && place.Left < place.Right; ++y)
    PutOver(0xFFFFFFFF, place.Width(), RowOf(target, y) + place.Left, coloring);
}

void Put(const PlacedLetter& letter, cairo_surface_t* target, const PixelArea& window) {
  const LetterMask& mask = *letter.Mask;
  const PixelArea place =
      PixelArea{letter.Left, letter.Top, letter.Left + mask.Width, letter.Top + mask.Height}.Within(
          window);
  const Color& color = letter.Color;
  const int colors[] = {Channel(color.B), Channel(color.G), Channel(color.R), 255};
  const int alpha = Channel(color.A) + 1;  // 256 is opaque
  for (int y = place.Top; y < place.Bottom; ++y) {
    const uint8_t* covered =
        &mask.Coverage[static_cast<size_t>(y - letter.Top) * static_cast<size_t>(mask.Width) +
                       static_cast<size_t>(place.Left - letter.Left)];
    auto* pixel = reinterpret_cast<uint8_t*>(RowOf(target, y) + place.Left);
    for (int x = place.Left; x < place.Right; ++x, ++covered, pixel += 4) {
      if (*covered == 0) continue;
      const int part = (*covered + (*covered >> 7)) * alpha;
      for (int i = 0; i < 4; ++i)
        pixel[i] = static_cast<uint8_t>(pixel[i] + (((colors[i] - pixel[i]) * part + 32768) >> 16));
    }
  }
}

}  // namespace

PixelArea Layer::Solid() const {
  if (const auto* const plain = std::get_if<PlainArea>(&What)) {
    return plain->Color.A >= 1 ? plain->Place.Within(Window) : PixelArea{};
  }
  const auto* const picture = std::get_if<RestingPicture>(&What);
  return picture && picture->Alpha >= 1 ? picture->Solid.Within(Window) : PixelArea{};
}

void LayerPainter::Draw(const Layer& layer, cairo_surface_t* target, const PixelArea& area) {
  const PixelArea window = layer.Window.Within(area);
  if (window.IsEmpty()) return;
  if (const auto* const shape = std::get_if<const DrawnShape*>(&layer.What)) {
    _shapes.Draw(**shape, target, window);
  } else if (const auto* const moving = std::get_if<MovingPicture>(&layer.What)) {
    Platform::Draw(*moving, target, layer.Window, window);
  } else if (const auto* const resting = std::get_if<RestingPicture>(&layer.What)) {
    Put(*resting, target, window);
  } else if (const auto* const plain = std::get_if<PlainArea>(&layer.What)) {
    Put(*plain, target, window);
  } else {
    Put(std::get<PlacedLetter>(layer.What), target, window);
  }
}

}  // namespace Platform
