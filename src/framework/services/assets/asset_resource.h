#pragma once

#include <memory>
#include <utility>

#include "platform/effects/asset.h"

namespace Ostrel::Vantic::Assets {

class AssetBundleWrapper;

// A loaded file. It holds the asset until somebody takes it out.
class IAssetResource {
 public:
  virtual ~IAssetResource() = default;

  // Null if the file isn't a bundle.
  virtual AssetBundleWrapper* AssetBundle() const { return nullptr; }
  // Null if there is no asset.
  virtual std::shared_ptr<Platform::Asset> Get() const { return nullptr; }
  virtual void Release() {}
};

// An asset, and the bundle that contains it, if there is one. Release closes the bundle, but the
// asset stays valid.
class AssetResourceObject final : public IAssetResource {
 public:
  explicit AssetResourceObject(std::shared_ptr<Platform::Asset> asset);
  AssetResourceObject(std::shared_ptr<Platform::Asset> asset,
                      std::unique_ptr<AssetBundleWrapper> assetBundle);
  ~AssetResourceObject() override;

  AssetBundleWrapper* AssetBundle() const override { return _assetBundle.get(); }
  std::shared_ptr<Platform::Asset> Get() const override { return _asset; }
  void Release() override;

 private:
  const std::shared_ptr<Platform::Asset> _asset;
  const std::unique_ptr<AssetBundleWrapper> _assetBundle;
};

using AssetResourceSprite = AssetResourceObject;

// The resource of a file that couldn't be loaded.
class EmptyResource final : public IAssetResource {
 public:
  static const std::shared_ptr<IAssetResource>& Instance();
};

}  // namespace Ostrel::Vantic::Assets
