#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace Platform {

// Pixels as red, green, blue and alpha, a byte each, in rows from the top.
struct Bitmap {
  int Width = 0;
  int Height = 0;
  std::vector<uint8_t> Pixels;
  // The reservation for the pixels, if they count towards a memory limit. It ends when the bitmap
  // is destroyed.
  std::shared_ptr<const void> Memory = {};
};

// Returns nullopt if the bytes aren't a PNG image, are damaged, or hold more than 4096 x 4096
// pixels.
std::optional<Bitmap> DecodePng(std::span<const uint8_t> bytes);
// The number of bytes at the beginning of a PNG image that MeasurePng needs.
constexpr size_t kPngBeginning = 24;
// Returns only the size of the image, without pixels.
std::optional<Bitmap> MeasurePng(std::span<const uint8_t> beginning);

// Throws std::invalid_argument when the pixels don't fit the size.
std::vector<uint8_t> EncodePng(const Bitmap& image);

}  // namespace Platform
