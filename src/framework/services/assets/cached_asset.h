#pragma once

#include <concepts>
#include <cstdint>
#include <memory>

#include "framework/core/engine/texture_2d_extensions.h"
#include "platform/effects/texture.h"

namespace Ostrel::Vantic::Assets {

// Holds one asset for a cache.
template <std::derived_from<Platform::Asset> TAsset>
class ICachedAsset {
 public:
  virtual ~ICachedAsset() = default;

  virtual void SetCachedData(std::shared_ptr<TAsset> asset) = 0;
  // The asset that the cache hands out: the original one, or a copy that replaces it.
  virtual const std::shared_ptr<TAsset>& CachedData() const = 0;
  // The asset's size in graphics memory.
  virtual int64_t SizeInBytes() const = 0;
};

class CachedSprite final : public ICachedAsset<Platform::Sprite> {
 public:
  void SetCachedData(std::shared_ptr<Platform::Sprite> sprite) override {
    _sprite = std::move(sprite);
    _sizeInBytes = _sprite ? Texture2DExtensions::GetMemoryUsageBytes(_sprite->Texture().get()) : 0;
  }
  const std::shared_ptr<Platform::Sprite>& CachedData() const override { return _sprite; }
  int64_t SizeInBytes() const override { return _sizeInBytes; }

 private:
  std::shared_ptr<Platform::Sprite> _sprite;
  int64_t _sizeInBytes = 0;
};

}  // namespace Ostrel::Vantic::Assets
