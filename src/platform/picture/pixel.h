#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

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

// The channels of two pixels, with room to multiply them by up to 256.
using TwoPixels [[gnu::vector_size(16)]] = uint16_t;

inline TwoPixels ReadTwo(const uint32_t* pixels) {
  using Bytes [[gnu::vector_size(8)]] = uint8_t;
  Bytes bytes;
  std::memcpy(&bytes, pixels, sizeof(bytes));
  return __builtin_convertvector(bytes, TwoPixels);
}

inline void WriteTwo(TwoPixels two, uint32_t* pixels) {
  using Bytes [[gnu::vector_size(8)]] = uint8_t;
  const Bytes bytes = __builtin_convertvector(two, Bytes);
  std::memcpy(pixels, &bytes, sizeof(bytes));
}

inline uint32_t FirstOf(TwoPixels two) {
  std::array<uint32_t, 2> pixels;
  WriteTwo(two, pixels.data());
  return pixels[0];
}

inline TwoPixels Mix(TwoPixels a, TwoPixels b, uint32_t part) {
  return (a * static_cast<uint16_t>(256 - part) + b * static_cast<uint16_t>(part) + 128) >> 8;
}

// Tints a picture's pixels and changes their colours, which are multiplied with their alpha.
class PixelColoring {
 public:
  PixelColoring(const Color& tint, const ColorChange& change);

  bool IsPlain() const { return _kind == Kind::Plain; }  // and changes nothing

  uint32_t operator()(uint32_t pixel) const {
    if (_kind == Kind::Plain) return pixel;
    if (_kind == Kind::Faded) {
      return Pack((Spread(pixel) * _alpha + kHalfOfChannels) >> 8 & kChannels);
    }
    // Blue, green, red and alpha.
    using Bytes [[gnu::vector_size(4)]] = uint8_t;
    Bytes bytes;
    std::memcpy(&bytes, &pixel, sizeof(bytes));
    Channels channels = __builtin_convertvector(bytes, Channels);
    if (_grey != 0) {
      const float grey = 0.114F * channels[0] + 0.587F * channels[1] + 0.299F * channels[2];
      channels += (Channels{grey, grey, grey, channels[3]} - channels) * _grey;
    }
    const Channels alpha = __builtin_shufflevector(channels, channels, 3, 3, 3, 3);
    const Channels most = alpha * _alphaLeft;
    Channels shown = channels * _ofItself + alpha * _ofAlpha;
    shown = shown < most ? shown : most;
    shown = shown > 0 ? shown : Channels{};
    bytes = __builtin_convertvector(__builtin_convertvector(shown + 0.5F, Integers), Bytes);
    std::memcpy(&pixel, &bytes, sizeof(bytes));
    return pixel;
  }

 private:
  using Channels [[gnu::vector_size(16)]] = float;
  using Integers [[gnu::vector_size(16)]] = int32_t;
  enum class Kind : uint8_t { Plain, Faded, Colored };

  uint64_t _alpha;  // of 256
  Kind _kind;
  float _grey;
  float _alphaLeft;
  Channels _ofItself;
  Channels _ofAlpha;
};

// Lays pixels, which are multiplied with their alpha, over others that have none.
void PutOver(const uint32_t* shown, int count, uint32_t* pixels);
void PutOver(const uint32_t* shown, int count, uint32_t* pixels, const PixelColoring& coloring);
// The same one over all.
void PutOver(uint32_t shown, int count, uint32_t* pixels, const PixelColoring& coloring);

}  // namespace Platform
