#pragma once

#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_services.h"

namespace Ostrel::Vantic::Assets {

// Makes pictures into sprites.
class PngFileLoader final : public IAssetFileLoader {
 public:
  explicit PngFileLoader(const AssetServices& services)
      : _services(services.WithTag("PNG_LOADER")) {}

  void Load(std::shared_ptr<AssetRequest> request) override;
  // What is no picture becomes an invisible sprite.
  void Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) override;

 private:
  const AssetServices _services;
};

}  // namespace Ostrel::Vantic::Assets
