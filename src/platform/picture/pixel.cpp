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

// Most are either full or empty.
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
  for (int i = 0; i < count;) {
    const int some = std::min(count - i, static_cast<int>(colored.size()));
    std::transform(shown + i, shown + i + some, colored.begin(), coloring);
    PutOver(colored.data(), some, pixels + i);
    i += some;
  }
}

void PutOver(uint32_t shown, int count, uint32_t* pixels, const PixelColoring& coloring) {
  shown = coloring(shown);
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
    : _alpha(static_cast<uint64_t>(std::clamp(tint.A, 0.0F, 1.0F) * 256 + 0.5F)),
      _kind(change != ColorChange() || tint.R != 1 || tint.G != 1 || tint.B != 1 ? Kind::Colored
            : _alpha != 256                                                      ? Kind::Faded
                                                                                 : Kind::Plain),
      _grey(std::clamp(change.Grey, 0.0F, 1.0F)),
      _alphaLeft(std::clamp(tint.A, 0.0F, 1.0F)) {
  const Color& black = change.Black;
  _ofItself = Channels{tint.B - black.B, tint.G - black.G, tint.R - black.R, 1} * _alphaLeft;
  _ofAlpha = Channels{black.B, black.G, black.R, 0} * _alphaLeft;
}

}  // namespace Platform
