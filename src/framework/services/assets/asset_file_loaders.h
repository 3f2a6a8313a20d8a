#pragma once

#include <memory>

#include "framework/services/assets/asset_info.h"
#include "framework/services/assets/asset_interfaces.h"

namespace Ostrel::Vantic::Assets {

// The loaders for all file types.
struct AssetFileLoaders {
  // Null for an unknown type.
  IAssetFileLoader* GetLoader(AssetInfo::AssetType type) const {
    switch (type) {
      case AssetInfo::AssetType::Bundle:
        return Bundle.get();
      case AssetInfo::AssetType::Png:
        return Png.get();
      case AssetInfo::AssetType::SoundBank:
        return SoundBank.get();
      case AssetInfo::AssetType::Unknown:
        break;
    }
    return nullptr;
  }

  std::shared_ptr<IAssetFileLoader> Bundle;
  std::shared_ptr<IAssetFileLoader> Png;
  std::shared_ptr<IAssetFileLoader> SoundBank;  // may be null
};

}  // namespace Ostrel::Vantic::Assets
