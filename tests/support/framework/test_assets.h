#pragma once

#include <functional>
#include <map>
#include <memory>

#include "framework/core/log/logger.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"

namespace Ostrel::Vantic::Assets {

// An assets loader without files and threads. A file keeps loading until the test sets its content.
// Later requests for it complete at once:
//
//   TestAssets assets;
//   image.LoadAssetAsync(assets.Loader, 7);
//   assets.Set(7, sprite);
class TestAssets {
 public:
  explicit TestAssets(std::shared_ptr<Core::IOstrelLogger> logger = nullptr);
  ~TestAssets();

  // Sets the content of a file. Null means that the file can't be loaded. Content that was loaded
  // before is replaced.
  void Set(uint64_t fileId, std::shared_ptr<Platform::Asset> asset);
  // Like `Set`, but for any resource.
  void SetResource(uint64_t fileId, std::shared_ptr<IAssetResource> resource);

  // Returns the content of a file that the test hasn't set, or null while the file is loading.
  using Finder = std::function<std::shared_ptr<Platform::Asset>(uint64_t fileId)>;
  void FindBy(Finder find);

  // Return how often the file was loaded, and how many references to it there are now.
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
