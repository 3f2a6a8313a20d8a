#pragma once

#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_services.h"
#include "platform/frame/routine.h"

namespace Ostrel::Vantic::Assets {

// Takes an asset out of a bundle: the one that the file's name ends with, behind two lines, as in
// "ui__home__background.vantic3d", else the first one.
class AssetBundleFileLoader final : public IAssetFileLoader {
 public:
  struct Options {
    bool FixBundleName = false;  // the kind and the version don't count as parts of the name
  };

  AssetBundleFileLoader(const AssetServices& services, Options options)
      : _services(std::make_shared<AssetServices>(services.WithTag("BUNDLE_LOADER"))),
        _options(options) {}

  void Load(std::shared_ptr<AssetRequest> request) override;
  // For bundles that lie in the package of the game.
  void Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) override;

 private:
  using Services = std::shared_ptr<const AssetServices>;
  using Data = std::shared_ptr<const std::vector<uint8_t>>;  // null when it lies in the file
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
