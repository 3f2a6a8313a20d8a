#include "platform/effects/texture.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include "platform/device/log.h"
#include "platform/scene/handle.h"

namespace Platform {
namespace {

class TextureList : public RuntimeSystem {
 public:
  std::vector<Handle<Texture>> Textures;

  void Add(Texture& texture) {
    if (Textures.size() >= _limit) {
      std::erase(Textures, nullptr);
      _limit = std::max(Textures.size() * 2, _limit);
    }
    Textures.emplace_back(&texture);
  }

 private:
  size_t _limit = 64;
};

}  // namespace

Texture::Texture() : Texture(Bitmap()) {}

Texture::Texture(Bitmap image) : _image(std::move(image)) {
  if (Runtime::Exists()) Runtime::Current().System<TextureList>().Add(*this);
}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::FromPng(std::span<const uint8_t> bytes) {
  std::optional<Bitmap> image = DecodePng(bytes);
  return image ? std::make_shared<Texture>(std::move(*image)) : nullptr;
}

std::shared_ptr<Texture> Texture::FromPackedPng(std::span<const uint8_t> beginning, Reader read) {
  std::optional<Bitmap> size = MeasurePng(beginning);
  if (!size) return nullptr;
  auto texture = std::make_shared<Texture>(std::move(*size));
  texture->_read = std::move(read);
  return texture;
}

const Bitmap& Texture::Pixels() const {
  if (!_isReadable) throw std::logic_error("The texture \"" + Name() + "\" can't be read");
  return PixelsToDraw();
}

// A picture that is damaged or missing becomes transparent.
const Bitmap& Texture::PixelsToDraw() const {
  if (!_read) return _image;
  std::optional<Bitmap> image;
  try {
    image = DecodePng(std::exchange(_read, {})());
  } catch (const std::filesystem::filesystem_error& error) {
    Log::Warning(error.what());
  }
  if (image && image->Width == Width() && image->Height == Height()) {
    _image = std::move(*image);
  } else {
    _image.Pixels.resize(size_t{4} * static_cast<size_t>(Width()) * static_cast<size_t>(Height()));
  }
  return _image;
}

std::vector<Texture*> Texture::All() {
  std::vector<Texture*> all;
  for (const Handle<Texture>& texture : Runtime::Current().System<TextureList>().Textures) {
    if (texture) all.push_back(texture.Get());
  }
  return all;
}

Sprite::Sprite(std::shared_ptr<Platform::Texture> texture) : _texture(std::move(texture)) {
  if (!_texture) return;
  _part = {0, 0, static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
}

Sprite::Sprite(std::shared_ptr<Platform::Texture> texture, const Rect& part, Vector2 pivot,
               float pixelsPerUnit)
    : _texture(std::move(texture)), _part(part), _pivot(pivot), _pixelsPerUnit(pixelsPerUnit) {}

}  // namespace Platform
