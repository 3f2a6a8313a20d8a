#pragma once

#include <functional>
#include <map>
#include <memory>

#include "framework/core/log/logger.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"

namespace Ostrel::Vantic::Assets {

// An assets loader without files and threads. A file loads for as long as the test has not said
// what is in it, and from then on at once:
//
//   TestAssets assets;
//   image.LoadAssetAsync(assets.Loader, 7);
//   assets.Set(7, sprite);
class TestAssets {
 public:
  explicit TestAssets(std::shared_ptr<Core::IOstrelLogger> logger = nullptr);
  ~TestAssets();

  // Null for a file that can't be had. What was loaded before is replaced by it.
  void Set(uint64_t fileId, std::shared_ptr<Platform::Asset> asset);
  // The same for any resource.
  void SetResource(uint64_t fileId, std::shared_ptr<IAssetResource> resource);

  // Asked for what the test has said nothing of; null as long as it loads.
  using Finder = std::function<std::shared_ptr<Platform::Asset>(uint64_t fileId)>;
  void FindBy(Finder find);

  // How often the file had to be loaded, and how many hold it now.
  int Loads(uint64_t fileId) const;
  int References(uint64_t fileId) const;

 private:
  class Provider;
  struct Converter final : IFileIdToAssetConverter {
    AssetInfo Convert(uint64_t fileId) override;
    AssetInfo Convert(std::string_view name) override;
  };

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const std::shared_ptr<Provider> _provider;
  Converter _converter;

 public:
  AssetsLoader Loader;
};

}  // namespace Ostrel::Vantic::Assets
