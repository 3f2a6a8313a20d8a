/*
 * Holds a loaded asset together with the bundle it came from, and supplies the shared resource
 * that stands for a failed load.
 */
#include "framework/services/assets/asset_resource.h"

#include "framework/services/assets/asset_bundle.h"

namespace Ostrel::Vantic::Assets {

AssetResourceObject::AssetResourceObject(std::shared_ptr<Platform::Asset> asset)
    : AssetResourceObject(std::move(asset), nullptr) {}

AssetResourceObject::AssetResourceObject(std::shared_ptr<Platform::Asset> asset,
                                         std::unique_ptr<AssetBundleWrapper> assetBundle)
    : _asset(std::move(asset)), _assetBundle(std::move(assetBundle)) {}

// Defined here because the header only declares AssetBundleWrapper, and `unique_ptr` needs the
// complete type to delete it.
AssetResourceObject::~AssetResourceObject() = default;

void AssetResourceObject::Release() {
  if (_assetBundle) _assetBundle->Unload();
}

const std::shared_ptr<IAssetResource>& EmptyResource::Instance() {
  // One instance can serve all failed requests, as it has no state and its Release does nothing.
  static const std::shared_ptr<IAssetResource> instance = std::make_shared<EmptyResource>();
  return instance;
}

}  // namespace Ostrel::Vantic::Assets
