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

// Asset providers for developers, which replace the provider of the shipped game.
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

// Runs the game without any assets: all requests fail.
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

// The setting with the number of the provider that a developer has chosen. It takes effect at the
// next start.
inline constexpr std::string_view PREFABS_PROVIDER_TAG = "editor_asset_loader_provider";

// Returns the provider with this number: 1 for a game without assets, 2 for locally built bundles,
// and any other number for the web provider.
std::shared_ptr<IAssetProvider> ChooseProvider(int32_t number,
                                               const AssetBuildBundlesProvider::Parts& parts);

}  // namespace Ostrel::Vantic::Assets
