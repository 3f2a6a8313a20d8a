#pragma once

#include <algorithm>
#include <cstdint>

#include "platform/effects/material.h"

namespace Platform {

// A pixel's four channels, with room between them to multiply all at once by up to 256.
constexpr uint64_t kChannels = 0x00FF00FF00FF00FF;
constexpr uint64_t kHalfOfChannels = 0x0080008000800080;

constexpr uint64_t Spread(uint32_t pixel) {
  return (pixel & 0x00FF00FFU) | static_cast<uint64_t>(pixel & 0xFF00FF00U) << 24;
}

constexpr uint32_t Pack(uint64_t channels) {
  return static_cast<uint32_t>((channels & 0x00FF00FFU) | (channels >> 24 & 0xFF00FF00U));
}

// `part` counts up to 256. What a channel borrows from its neighbour, it gives back at once.
constexpr uint64_t Mix(uint64_t a, uint64_t b, uint32_t part) {
  return ((a << 8) + (b - a) * part + kHalfOfChannels) >> 8 & kChannels;
}

// Tints a picture's pixels and changes their colours, which are multiplied with their alpha.
class PixelColoring {
 public:
  PixelColoring(const Color& tint, const ColorChange& change);

  uint64_t operator()(uint64_t channels) const {
    if (_kind == Kind::Plain) return channels;
    if (_kind == Kind::Faded) return (channels * _alpha + kHalfOfChannels) >> 8 & kChannels;
    auto blue = static_cast<int>(channels & 0xFF);
    auto red = static_cast<int>(channels >> 16 & 0xFF);
    auto green = static_cast<int>(channels >> 32 & 0xFF);
    const auto alpha = static_cast<int>(channels >> 48);
    const int shown = alpha * static_cast<int>(_alpha) >> 8;
    if (_kind == Kind::Tinted) {
      const auto part = [](int channel, const Parts& parts) {
        return static_cast<uint64_t>((channel * parts.OfItself + kOne / 2) >> 16);
      };
      return part(blue, _blue) | part(red, _red) << 16 | part(green, _green) << 32 |
             static_cast<uint64_t>(shown) << 48;
    }
    if (_grey != 0) {
      const int grey = (77 * red + 150 * green + 29 * blue + 128) >> 8;
      blue += (grey - blue) * _grey / 256;
      red += (grey - red) * _grey / 256;
      green += (grey - green) * _grey / 256;
    }
    const auto mix = [&](int channel, const Parts& parts) {
      const int sum = parts.OfItself * channel + parts.OfAlpha * alpha + kOne / 2;
      return static_cast<uint64_t>(std::clamp(sum >> 16, 0, shown));
    };
    return mix(blue, _blue) | mix(red, _red) << 16 | mix(green, _green) << 32 |
           static_cast<uint64_t>(shown) << 48;
  }

 private:
  static constexpr int kOne = 1 << 16;
  enum class Kind : uint8_t { Plain, Faded, Tinted, Changed };
  struct Parts {
    int OfItself;
    int OfAlpha;
  };

  uint64_t _alpha;  // of 256
  int _grey;        // of 256
  Kind _kind;
  Parts _red;
  Parts _green;
  Parts _blue;
};

}  // namespace Platform
