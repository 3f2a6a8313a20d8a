#pragma once

#include <memory>
#include <utility>

#include "platform/effects/asset.h"

namespace Ostrel::Vantic::Assets {

class AssetBundleWrapper;

// What became of a file, for as long as nobody has taken the asset out of it.
class IAssetResource {
 public:
  virtual ~IAssetResource() = default;

  // Null when the file is no bundle.
  virtual AssetBundleWrapper* AssetBundle() const { return nullptr; }
  // Null when it holds none.
  virtual std::shared_ptr<Platform::Asset> Get() const { return nullptr; }
  virtual void Release() {}
};

// An asset, with the bundle that it comes from if there is one. That is closed by the release; the
// asset stays good.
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

// What a file becomes that can't be had.
class EmptyResource final : public IAssetResource {
 public:
  static const std::shared_ptr<IAssetResource>& Instance();
};

}  // namespace Ostrel::Vantic::Assets
