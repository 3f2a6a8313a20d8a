#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "framework/services/assets/cached_asset.h"
#include "platform/effects/skeleton_data.h"

namespace Ostrel::Vantic::Assets {
class AssetHandle;
}

namespace Brannick::Ui {

// An entry in the asset loader's cache that holds its own copy of a skeleton.
class CachedSkeletonDataAsset final
    : public Ostrel::Vantic::Assets::ICachedAsset<Platform::SkeletonData> {
 public:
  void SetCachedData(std::shared_ptr<Platform::SkeletonData> data) override;
  const std::shared_ptr<Platform::SkeletonData>& CachedData() const override { return _asset; }
  // Returns the total size of the skeleton's textures.
  int64_t SizeInBytes() const override { return _sizeInBytes; }

 private:
  std::shared_ptr<Platform::SkeletonData> _asset;
  int64_t _sizeInBytes = 0;
};

// Keeps the skeletons of dialogues and skills.
class SkeletonDataAssetCache final : public Base::Living {
 public:
  // Called with null if the file has no skeleton.
  using Handler = Base::Callback<void(const std::shared_ptr<Platform::SkeletonData>&)>;

  explicit SkeletonDataAssetCache(ServiceLocator& serviceLocator)
      : _serviceLocator(serviceLocator) {}

  void LoadAndGetHeroSkeletonAnimation(uint16_t heroId, Handler onSuccess);
  // Calls back at once if the skeleton was loaded before.
  void LoadAndGetSkeletonAnimation(uint64_t fileId, Handler onSuccess);

 private:
  void Keep(Ostrel::Vantic::Assets::AssetHandle& handle, const Handler& onSuccess);

  ServiceLocator& _serviceLocator;
  std::unordered_map<uint64_t, std::shared_ptr<Platform::SkeletonData>> _skeletonDataAssets;
};

}  // namespace Brannick::Ui
