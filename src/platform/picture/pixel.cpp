#include "platform/picture/pixel.h"

namespace Platform {
namespace {

constexpr uint64_t kTwoAlphas = 0xFF000000FF000000;

TwoPixels Over(TwoPixels shown, TwoPixels below) {
  const TwoPixels alpha = __builtin_shufflevector(shown, shown, 3, 3, 3, 3, 7, 7, 7, 7);
  const TwoPixels left = 256 - (alpha + (alpha >> 7));
  return shown + ((below * left + 128) >> 8);
}

}  // namespace

// Most pixels are either opaque or fully transparent, so these are handled first.
void PutOver(const uint32_t* shown, int count, uint32_t* pixels) {
  int i = 0;
  for (; i + 2 <= count; i += 2) {
    uint64_t two = 0;
    std::memcpy(&two, shown + i, sizeof(two));
    if ((two & kTwoAlphas) == kTwoAlphas) {
      std::memcpy(pixels + i, &two, sizeof(two));
    } else if (two != 0) {
      WriteTwo(Over(ReadTwo(shown + i), ReadTwo(pixels + i)), pixels + i);
    }
  }
  if (i == count) return;
  const std::array last{shown[i], pixels[i]};
  const TwoPixels both = ReadTwo(last.data());
  pixels[i] = FirstOf(Over(both, __builtin_shufflevector(both, both, 4, 5, 6, 7, 4, 5, 6, 7)));
}

void PutOver(const uint32_t* shown, int count, uint32_t* pixels, const PixelColoring& coloring) {
  if (coloring.IsPlain()) return PutOver(shown, count, pixels);
  std::array<uint32_t, 128> colored;
  for (int i = 0; i < count; i += static_cast<int>(colored.size())) {
    const int some = std::min(count - i, static_cast<int>(colored.size()));
    coloring(shown + i, some, colored.data());
    PutOver(colored.data(), some, pixels + i);
  }
}

void PutOver(uint32_t shown, int count, uint32_t* pixels, const PixelColoring& coloring) {
  coloring(&shown, 1, &shown);
  if (shown >> 24 == 0xFF) {
    std::fill_n(pixels, count, shown);
    return;
  }
  std::array<uint32_t, 128> same;
  same.fill(shown);
  for (int i = 0; i < count; i += static_cast<int>(same.size()))
    PutOver(same.data(), std::min(count - i, static_cast<int>(same.size())), pixels + i);
}

PixelColoring::PixelColoring(const Color& tint, const ColorChange& change)
    : _tint(tint), _change(change) {
  const Color& black = change.Black;
  const auto isPart = [](const Color& color) {
    return std::max({color.R, color.G, color.B}) <= 1 && std::min({color.R, color.G, color.B}) >= 0;
  };
  const bool isPlain = tint == Color{1, 1, 1, 1} && change == ColorChange();
  const bool isMixed = change.Grey == 0 && isPart(tint) && isPart(black);
  _kind = isPlain ? Kind::Plain : isMixed ? Kind::Mixed : Kind::Free;
  const auto part = [&](float of) {
    return static_cast<uint16_t>(std::clamp(of * tint.A, 0.0F, 1.0F) * 256 + 0.5F);
  };
  const auto twice = [](uint16_t blue, uint16_t green, uint16_t red, uint16_t alpha) {
    return TwoPixels{blue, green, red, alpha, blue, green, red, alpha};
  };
  _white = twice(part(tint.B), part(tint.G), part(tint.R), part(1));
  _black = twice(part(black.B), part(black.G), part(black.R), 0);
}

void PixelColoring::operator()(const uint32_t* from, int count, uint32_t* to) const {
  if (_kind == Kind::Plain) {
    std::copy_n(from, count, to);
  } else if (_kind == Kind::Free) {
    std::transform(from, from + count, to, [this](uint32_t pixel) { return MixFreely(pixel); });
  } else {
    int i = 0;
    for (; i + 2 <= count; i += 2)
      WriteTwo(Mix(ReadTwo(from + i)), to + i);
    if (i < count) to[i] = FirstOf(Mix(ReadTwo(std::array{from[i], 0U}.data())));
  }
}

TwoPixels PixelColoring::Mix(TwoPixels two) const {
  const TwoPixels alpha = __builtin_shufflevector(two, two, 3, 3, 3, 3, 7, 7, 7, 7);
  return (two * _white + (alpha - two) * _black + 128) >> 8;
}

// Used for greyscale, and for tints and colours outside the range from 0 to 1.
uint32_t PixelColoring::MixFreely(uint32_t pixel) const {
  const auto channel = [&](int shift) { return static_cast<float>(pixel >> shift & 0xFF); };
  const float grey = 0.299F * channel(16) + 0.587F * channel(8) + 0.114F * channel(0);
  const float visible = std::clamp(_tint.A, 0.0F, 1.0F);
  const float alpha = channel(24);
  const auto mix = [&](int shift, float white, float black) {
    const float own = channel(shift) + (grey - channel(shift)) * _change.Grey;
    const float shown = (own * white + (alpha - own) * black) * visible;
    return static_cast<uint32_t>(std::clamp(shown, 0.0F, alpha * visible) + 0.5F) << shift;
  };
  return mix(0, _tint.B, _change.Black.B) | mix(8, _tint.G, _change.Black.G) |
         mix(16, _tint.R, _change.Black.R) | static_cast<uint32_t>(alpha * visible + 0.5F) << 24;
}

}  // namespace Platform
