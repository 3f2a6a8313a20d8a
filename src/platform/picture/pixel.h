#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

#include "platform/effects/material.h"

namespace Platform {

// The bits of a pixel's four channels after `Spread`. The gaps between them leave room to multiply
// all channels by up to 256 at once.
constexpr uint64_t kChannels = 0x00FF00FF00FF00FF;
constexpr uint64_t kHalfOfChannels = 0x0080008000800080;

constexpr uint64_t Spread(uint32_t pixel) {
  return (pixel & 0x00FF00FFU) | static_cast<uint64_t>(pixel & 0xFF00FF00U) << 24;
}

constexpr uint32_t Pack(uint64_t channels) {
  return static_cast<uint32_t>((channels & 0x00FF00FFU) | (channels >> 24 & 0xFF00FF00U));
}

// Interpolates between two pixels: returns `a` if `part` is 0, and `b` if it is 256. The difference
// of two channels can be negative, and then borrows from the next channel. Adding `a` cancels this
// out.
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

// Applies a tint and a colour change to pixels with premultiplied alpha.
class PixelColoring {
 public:
  PixelColoring(const Color& tint, const ColorChange& change);

  bool IsPlain() const { return _kind == Kind::Plain; }  // whether pixels stay as they are
  void operator()(const uint32_t* from, int count, uint32_t* to) const;

 private:
  enum class Kind : uint8_t { Plain, Mixed, Free };
  // Both pixels consist of blue, green, red and alpha.
  TwoPixels Mix(TwoPixels two) const;
  uint32_t MixFreely(uint32_t pixel) const;

  Kind _kind;
  Color _tint;
  ColorChange _change;
  // The colours that replace white and black. 256 is a full channel.
  TwoPixels _white;
  TwoPixels _black;
};

// Draws the pixels `shown`, which have premultiplied alpha, over `pixels`.
void PutOver(const uint32_t* shown, int count, uint32_t* pixels);
void PutOver(const uint32_t* shown, int count, uint32_t* pixels, const PixelColoring& coloring);
// Draws the single pixel `shown` over each of `pixels`.
void PutOver(uint32_t shown, int count, uint32_t* pixels, const PixelColoring& coloring);

}  // namespace Platform
