#pragma once

#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_services.h"

namespace Ostrel::Vantic::Assets {

// Loads PNG files as sprites.
class PngFileLoader final : public IAssetFileLoader {
 public:
  explicit PngFileLoader(const AssetServices& services)
      : _services(services.WithTag("PNG_LOADER")) {}

  void Load(std::shared_ptr<AssetRequest> request) override;
  // If the data isn't a valid picture, the result is an invisible sprite.
  void Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) override;

 private:
  const AssetServices _services;
};

}  // namespace Ostrel::Vantic::Assets
