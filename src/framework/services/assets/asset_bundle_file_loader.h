#pragma once

#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_services.h"
#include "platform/frame/routine.h"

namespace Ostrel::Vantic::Assets {

// Loads one asset from a bundle. The part of the file name after the last double underscore is the
// asset's name, such as "background" in "ui__home__background.vantic3d". Without a double
// underscore, the first asset is loaded.
class AssetBundleFileLoader final : public IAssetFileLoader {
 public:
  struct Options {
    bool FixBundleName = false;  // whether to ignore a prefix such as "i_1.0.0.4_" in the file name
  };

  AssetBundleFileLoader(const AssetServices& services, Options options)
      : _services(std::make_shared<AssetServices>(services.WithTag("BUNDLE_LOADER"))),
        _options(options) {}

  void Load(std::shared_ptr<AssetRequest> request) override;
  // For bundles that are already in memory, such as those from the game's package.
  void Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) override;

 private:
  using Services = std::shared_ptr<const AssetServices>;
  // Null if the data must be read from the file.
  using Data = std::shared_ptr<const std::vector<uint8_t>>;
  class Opening;

  void Start(std::shared_ptr<AssetRequest> request, Data data) const;
  static Platform::Routine Load(Services services, Options options,
                                std::shared_ptr<AssetRequest> request, Data data);
  static std::shared_ptr<Opening> Open(const AssetServices& services, const AssetRequest& request,
                                       const Data& data);

  const Services _services;
  const Options _options;
};

}  // namespace Ostrel::Vantic::Assets
