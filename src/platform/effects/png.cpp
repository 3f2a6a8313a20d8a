#include "platform/effects/png.h"

#include <png.h>

#include <algorithm>
#include <stdexcept>
#include <string_view>

namespace Platform {
namespace {

constexpr uint64_t kMaxPixels = uint64_t{4096} * 4096;
// One byte of a PNG file decompresses to at most 1032 bytes, and each of these holds at most 8
// pixels. An image that claims to have more pixels is truncated or malicious.
constexpr uint64_t kMaxPixelsAByte = 1032 * 8;

// The destructor frees libpng's memory, even after an error.
struct PngImage : png_image {
  PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
  ~PngImage() { png_image_free(this); }
  PngImage(const PngImage&) = delete;
  PngImage& operator=(const PngImage&) = delete;
};

std::optional<Bitmap> Begin(PngImage& png, std::span<const uint8_t> bytes) {
  if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) return {};
  const uint64_t pixels = uint64_t{png.width} * png.height;
  if (pixels > kMaxPixels || pixels > kMaxPixelsAByte * bytes.size()) return {};
  return Bitmap{static_cast<int>(png.width), static_cast<int>(png.height), {}};
}

}  // namespace

// Reads the width and the height from the beginning of the file. The rest of the file isn't
// checked.
std::optional<Bitmap> MeasurePng(std::span<const uint8_t> beginning) {
  constexpr std::string_view start("\x89PNG\r\n\x1A\n\0\0\0\rIHDR", 16);
  if (beginning.size() < kPngBeginning ||
      !std::equal(start.begin(), start.end(), beginning.begin(),
                  [](char a, uint8_t b) { return static_cast<uint8_t>(a) == b; })) {
    return {};
  }
  const auto number = [&](size_t at) {
    uint64_t value = 0;
    for (const uint8_t byte : beginning.subspan(at, 4))
      value = value << 8 | byte;
    return value;
  };
  const uint64_t width = number(16);
  const uint64_t height = number(20);
  if (width == 0 || height == 0 || width > kMaxPixels / height) return {};
  return Bitmap{static_cast<int>(width), static_cast<int>(height), {}};
}

std::optional<Bitmap> DecodePng(std::span<const uint8_t> bytes) {
  PngImage png;
  std::optional<Bitmap> image = Begin(png, bytes);
  if (!image) return {};
  png.format = PNG_FORMAT_RGBA;
  image->Pixels.resize(size_t{4} * png.width * png.height);
  if (!png_image_finish_read(&png, nullptr, image->Pixels.data(), 0, nullptr)) return {};
  return image;
}

std::vector<uint8_t> EncodePng(const Bitmap& image) {
  if (image.Width <= 0 || image.Height <= 0 ||
      image.Pixels.size() != size_t{4} * image.Width * image.Height) {
    throw std::invalid_argument("The number of pixels doesn't match the size of the image");
  }
  PngImage png;
  png.width = image.Width;
  png.height = image.Height;
  png.format = PNG_FORMAT_RGBA;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::vector<uint8_t> bytes(size);
  if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, image.Pixels.data(), 0, nullptr)) {
    throw std::runtime_error(std::string("Can't encode the image: ") + png.message);
  }
  bytes.resize(size);
  return bytes;
}

}  // namespace Platform
