/*
 * Loads skeletons by file id and keeps a copy of each for later requests. A hero request is first
 * turned into the id of the hero's body file. A known id is answered from the map, while an
 * unknown one goes to the assets loader and ends in Keep.
 */
#include "ui/toolkit/assets/skeleton_data_asset_cache.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "framework/core/engine/texture_2d_extensions.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "model/heroes/hero_template.h"
#include "platform/effects/material.h"
#include "services/log/glog.h"

namespace Brannick::Ui {

void CachedSkeletonDataAsset::SetCachedData(std::shared_ptr<Platform::SkeletonData> data) {
  if (!data) GLog::Warning("Assigning null skeletonData in CachedSkeletonDataAsset");
  _asset = data ? data->Copy() : nullptr;
  // Reset first, so that new data doesn't add to the old total and null data leaves a size of 0.
  _sizeInBytes = 0;
  if (!_asset) return;
  for (const auto& material : _asset->Materials) {
    if (!material) continue;
    _sizeInBytes +=
        Ostrel::Vantic::Texture2DExtensions::GetMemoryUsageBytes(material->MainTexture().get());
  }
}

void SkeletonDataAssetCache::LoadAndGetHeroSkeletonAnimation(uint16_t heroId, Handler onSuccess) {
  const auto hero = _serviceLocator.DataRoot()->HeroesTemplates().GetOrDefault(heroId, true);
  LoadAndGetSkeletonAnimation(hero->Data().BodyFile(), std::move(onSuccess));
}

void SkeletonDataAssetCache::LoadAndGetSkeletonAnimation(uint64_t fileId, Handler onSuccess) {
  const auto known = _skeletonDataAssets.find(fileId);
  if (known != _skeletonDataAssets.end()) {
    if (onSuccess) onSuccess(known->second);
    return;
  }
  using Ostrel::Vantic::Assets::AssetHandle;
  // The map is filled only on completion, so two requests made before that both go to the loader.
  _serviceLocator.AssetsLoader()->LoadAssetAsync(fileId)->OnCompleted(
      {this,
       [this, onSuccess = std::move(onSuccess)](AssetHandle& handle) { Keep(handle, onSuccess); }});
}

void SkeletonDataAssetCache::Keep(Ostrel::Vantic::Assets::AssetHandle& handle,
                                  const Handler& onSuccess) {
  const uint64_t fileId = handle.Info().ID;
  const auto loaded = handle.GetAsset<Platform::SkeletonData>();
  if (loaded) {
    // The map holds a copy because the handle is released below. A file without a skeleton isn't
    // stored, so the next request for it tries again.
    _skeletonDataAssets[fileId] = loaded->Copy();
  } else {
    GLog::Warning(
        Base::Format("Trying to load skeleton animation for id {0}, but no asset present", fileId));
  }
  if (onSuccess) onSuccess(loaded);
  // Released last, since the handler above still receives the loaded asset.
  handle.Release();
}

}  // namespace Brannick::Ui
