/*
 * Estimates how much graphics memory a texture takes from its size, format and mip count. The
 * format is first mapped to either a number of bits per pixel or a square block of fixed byte
 * size, which decides how the largest level is computed. The smaller levels are then derived from
 * that one by division.
 */
#include "framework/core/engine/texture_2d_extensions.h"

#include "platform/effects/texture.h"

namespace Ostrel::Vantic {
namespace {

// Either `BitsPerPixel` or the two block fields are set; the others stay 0.
struct Storage {
  int BitsPerPixel = 0;
  int BlockDimension = 0;  // 0 if the texture is not stored in blocks
  int BytesPerBlock = 0;
};

constexpr Storage Pixels(int bits) {
  return {.BitsPerPixel = bits};
}
constexpr Storage Blocks(int dimension, int bytes) {
  return {.BlockDimension = dimension, .BytesPerBlock = bytes};
}

Storage StorageOf(Platform::TextureFormat format) {
  using enum Platform::TextureFormat;
  switch (format) {
    case PvrtcRgb2:
    case PvrtcRgba2:
      return Pixels(2);
    case Dxt1:
    case Dxt1Crunched:
    case PvrtcRgb4:
    case PvrtcRgba4:
    case EtcRgb4:
    case EtcRgb4Crunched:
    case EacR:
    case EacRSigned:
    case Etc2Rgb:
    case Etc2Rgba1:
      return Pixels(4);
    case Alpha8:
    case R8:
    case Dxt5:
    case Dxt5Crunched:
    case EacRg:
    case EacRgSigned:
    case Etc2Rgba8:
    case Etc2Rgba8Crunched:
      return Pixels(8);
    case Argb4444:
    case Rgb565:
    case R16:
    case Rgba4444:
    case RHalf:
    case Yuy2:
    case Rg16:
      return Pixels(16);
    case RgbaHalf:
    case RgFloat:
      return Pixels(64);
    case RgbaFloat:
      return Pixels(128);
    case Bc4:
      return Blocks(4, 8);
    case Bc5:
    case Bc6H:
    case Bc7:
    case Astc4x4:
      return Blocks(4, 16);
    case Astc5x5:
      return Blocks(5, 16);
    case Astc6x6:
      return Blocks(6, 16);
    case Astc8x8:
      return Blocks(8, 16);
    case Astc10x10:
      return Blocks(10, 16);
    case Astc12x12:
      return Blocks(12, 16);
    // A format without a case above counts as 32 bits per pixel, so one with another size needs
    // its own case.
    default:
      return Pixels(32);
  }
}

}  // namespace

int64_t Texture2DExtensions::GetMemoryUsageBytes(const Platform::Texture* texture) {
  if (!texture) return 0;
  const int width = texture->Width();
  const int height = texture->Height();
  const Storage storage = StorageOf(texture->Format());
  int64_t level =
      storage.BlockDimension > 0
          ? GetSizeForBlockCompressed(width, height, storage.BlockDimension, storage.BytesPerBlock)
          : int64_t{width} * height * storage.BitsPerPixel / 8;
  int64_t total = 0;
  // Each further level is taken as a quarter of the one before, since width and height halve. A
  // 256x256 Bc7 texture with 9 levels adds up from 65536, 16384 and so on down to 1, which makes
  // 87381.
  for (int i = 0; i < texture->MipCount(); ++i) {
    total += level;
    level /= 4;
  }
  return total;
}

int64_t Texture2DExtensions::GetSizeForBlockCompressed(int texWidth, int texHeight,
                                                       int blockDimension, int bytesPerBlock) {
  // Rounds up: 10 pixels in blocks of 4 give (10 + 3) / 4 = 3 blocks. The int64_t result also
  // keeps the product below from overflowing an int.
  const auto blocks = [&](int64_t size) { return (size + blockDimension - 1) / blockDimension; };
  return bytesPerBlock * blocks(texWidth) * blocks(texHeight);
}

}  // namespace Ostrel::Vantic
