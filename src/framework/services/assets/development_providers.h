#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/callback.h"
#include "framework/services/assets/asset_file_loaders.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/assets/asset_services.h"
#include "framework/services/performance/device_memory_profile.h"
#include "platform/device/packed_files.h"

// What developers put in front of the provider of the shipped game.
namespace Ostrel::Vantic::Assets {

// Loads the bundles that were built on the developer's machine, and the others from the web.
class AssetBuildBundlesProvider final : public IAssetProvider {
 public:
  using Quality = Performance::DeviceGraphicsQuality;

  struct Parts {
    const AssetServices& Services;
    std::shared_ptr<IAssetProvider> WebAssetProvider;
    std::shared_ptr<IAssetFileLoader> SoundBankFileLoader;  // may be null
    Base::Callback<Quality()> GraphicQuality;
    Platform::PackedFiles BuiltBundles{"."};
  };

  explicit AssetBuildBundlesProvider(const Parts& parts);

  static std::string GenerateFileName(std::string_view name, Quality quality);

  std::shared_ptr<AssetRequest> Enqueue(const AssetInfo& info, RequestQueue& queue,
                                        Platform::GameObject* parent) override;
  bool IsCachedLocally(const AssetInfo&) override { return true; }
  void ClearOldCache(std::unordered_set<std::string>) override {}

 private:
  AssetRequest::Loading LoadBuilt(const std::string& file) const;

  const AssetServices _services;
  const AssetFileLoaders _loaders;
  const std::shared_ptr<IAssetProvider> _webAssetProvider;
  const Base::Callback<Quality()> _graphicQuality;
  const Platform::PackedFiles _builtBundles;
};

// For a game that runs without any asset.
class AssetEditorPrefabsProvider final : public IAssetProvider {
 public:
  explicit AssetEditorPrefabsProvider(const AssetServices& services)
      : _services(services.WithTag("EDITOR_ASSETS")) {}

  std::shared_ptr<AssetRequest> Enqueue(const AssetInfo& info, RequestQueue& queue,
                                        Platform::GameObject* parent) override;
  bool IsCachedLocally(const AssetInfo&) override { return true; }
  void ClearOldCache(std::unordered_set<std::string>) override {}

 private:
  const AssetServices _services;
};

// The setting by which developers choose a provider, from the next start on.
inline constexpr std::string_view PREFABS_PROVIDER_TAG = "editor_asset_loader_provider";

// The provider that developers have chosen by its number: 1 for the game without assets, 2 for the
// bundles built here. It is the web provider for any other number.
std::shared_ptr<IAssetProvider> ChooseProvider(int32_t number,
                                               const AssetBuildBundlesProvider::Parts& parts);

}  // namespace Ostrel::Vantic::Assets
