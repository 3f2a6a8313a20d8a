#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "base/enum_names.h"
#include "platform/effects/asset.h"
#include "platform/effects/png.h"
#include "platform/math/vector.h"

namespace Platform {

// How pixels are stored in graphics memory.
enum class TextureFormat : uint8_t {
  Rgba32,
  Argb32,
  Rgb24,
  Alpha8,
  R8,
  R16,
  Rg16,
  Argb4444,
  Rgba4444,
  Rgb565,
  Yuy2,
  RHalf,
  RgHalf,
  RgbaHalf,
  RFloat,
  RgFloat,
  RgbaFloat,
  Dxt1,
  Dxt1Crunched,
  Dxt5,
  Dxt5Crunched,
  Bc4,
  Bc5,
  Bc6H,
  Bc7,
  PvrtcRgb2,
  PvrtcRgba2,
  PvrtcRgb4,
  PvrtcRgba4,
  EtcRgb4,
  EtcRgb4Crunched,
  EacR,
  EacRSigned,
  EacRg,
  EacRgSigned,
  Etc2Rgb,
  Etc2Rgba1,
  Etc2Rgba8,
  Etc2Rgba8Crunched,
  Astc4x4,
  Astc5x5,
  Astc6x6,
  Astc8x8,
  Astc10x10,
  Astc12x12,
};

constexpr auto EnumNames(TextureFormat) {
  using enum TextureFormat;
  return std::to_array<Base::EnumEntry>({{Rgba32, "Rgba32"},
                                         {Argb32, "Argb32"},
                                         {Rgb24, "Rgb24"},
                                         {Alpha8, "Alpha8"},
                                         {R8, "R8"},
                                         {R16, "R16"},
                                         {Rg16, "Rg16"},
                                         {Argb4444, "Argb4444"},
                                         {Rgba4444, "Rgba4444"},
                                         {Rgb565, "Rgb565"},
                                         {Yuy2, "Yuy2"},
                                         {RHalf, "RHalf"},
                                         {RgHalf, "RgHalf"},
                                         {RgbaHalf, "RgbaHalf"},
                                         {RFloat, "RFloat"},
                                         {RgFloat, "RgFloat"},
                                         {RgbaFloat, "RgbaFloat"},
                                         {Dxt1, "Dxt1"},
                                         {Dxt1Crunched, "Dxt1Crunched"},
                                         {Dxt5, "Dxt5"},
                                         {Dxt5Crunched, "Dxt5Crunched"},
                                         {Bc4, "Bc4"},
                                         {Bc5, "Bc5"},
                                         {Bc6H, "Bc6H"},
                                         {Bc7, "Bc7"},
                                         {PvrtcRgb2, "PvrtcRgb2"},
                                         {PvrtcRgba2, "PvrtcRgba2"},
                                         {PvrtcRgb4, "PvrtcRgb4"},
                                         {PvrtcRgba4, "PvrtcRgba4"},
                                         {EtcRgb4, "EtcRgb4"},
                                         {EtcRgb4Crunched, "EtcRgb4Crunched"},
                                         {EacR, "EacR"},
                                         {EacRSigned, "EacRSigned"},
                                         {EacRg, "EacRg"},
                                         {EacRgSigned, "EacRgSigned"},
                                         {Etc2Rgb, "Etc2Rgb"},
                                         {Etc2Rgba1, "Etc2Rgba1"},
                                         {Etc2Rgba8, "Etc2Rgba8"},
                                         {Etc2Rgba8Crunched, "Etc2Rgba8Crunched"},
                                         {Astc4x4, "Astc4x4"},
                                         {Astc5x5, "Astc5x5"},
                                         {Astc6x6, "Astc6x6"},
                                         {Astc8x8, "Astc8x8"},
                                         {Astc10x10, "Astc10x10"},
                                         {Astc12x12, "Astc12x12"}});
}

enum class FilterMode : uint8_t { Point, Bilinear, Trilinear };

class Texture : public Asset {
 public:
  Texture();
  explicit Texture(Bitmap image);
  ~Texture() override;
  // Returns null if the bytes aren't a PNG image.
  static std::shared_ptr<Texture> FromPng(std::span<const uint8_t> bytes);
  // Reads a PNG file with one of the client's own pictures. Most of these pictures are on screens
  // that aren't open, so the whole file is only read when its picture is first drawn. Until then,
  // the first bytes of the file tell the picture's size.
  using Reader = std::function<std::vector<uint8_t>()>;
  // Returns null if the file isn't a PNG image.
  static std::shared_ptr<Texture> FromPackedPng(std::span<const uint8_t> beginning, Reader read);

  int Width() const { return _image.Width; }
  int Height() const { return _image.Height; }
  TextureFormat Format() const { return _format; }
  void SetFormat(TextureFormat format) { _format = format; }
  int MipCount() const { return _mipCount; }
  void SetMipCount(int count) { _mipCount = count; }
  FilterMode Filter() const { return _filter; }
  void SetFilter(FilterMode filter) { _filter = filter; }

  // From now on, Pixels throws, as if the texture were only in graphics memory. PixelsToDraw still
  // works.
  void MakeUnreadable() { _isReadable = false; }
  const Bitmap& Pixels() const;
  const Bitmap& PixelsToDraw() const;

  // Returns all existing textures, in the order of their creation.
  static std::vector<Texture*> All();

 private:
  mutable Bitmap _image;
  mutable Reader _read;  // null after the file was read
  TextureFormat _format = TextureFormat::Rgba32;
  FilterMode _filter = FilterMode::Bilinear;
  int _mipCount = 1;
  bool _isReadable = true;
};

// A part of a texture, as images show it.
class Sprite : public Asset {
 public:
  Sprite() = default;
  // Shows the whole texture, with the pivot in its middle.
  explicit Sprite(std::shared_ptr<Platform::Texture> texture);
  Sprite(std::shared_ptr<Platform::Texture> texture, const Rect& part, Vector2 pivot,
         float pixelsPerUnit = 100);

  const std::shared_ptr<Platform::Texture>& Texture() const { return _texture; }
  const Rect& Part() const { return _part; }  // in pixels
  Vector2 Pivot() const { return _pivot; }    // relative to the size
  float PixelsPerUnit() const { return _pixelsPerUnit; }

 private:
  std::shared_ptr<Platform::Texture> _texture;
  Rect _part;
  Vector2 _pivot = {0.5F, 0.5F};
  float _pixelsPerUnit = 100;
};

}  // namespace Platform
