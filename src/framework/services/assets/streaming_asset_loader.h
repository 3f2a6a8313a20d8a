#pragma once

#include <memory>
#include <unordered_map>
#include <unordered_set>

#include "framework/services/assets/asset_file_loaders.h"
#include "framework/services/assets/asset_services.h"
#include "framework/services/assets/included_assets.h"

namespace Ostrel::Vantic::Assets {

// Loads files that come with the game: their installed copies, or else those in the package.
class StreamingAssetLoader {
 public:
  // Reads the list of the files that come with the game. For the main thread only.
  StreamingAssetLoader(const AssetServices& services, AssetFileLoaders loaders,
                       IAssetsVerifier& verifier);

  void Load(std::shared_ptr<AssetRequest> request) const;  // can be called on any thread

  bool HasExactAsset(const AssetInfo& info) const;
  // Returns another file with the same id that can be shown for now, or an empty AssetInfo. For the
  // main thread only.
  AssetInfo FindSubstitute(uint64_t fileId) const;
  bool HasAsset(const AssetInfo& info) const {
    return HasExactAsset(info) || FindSubstitute(info.ID).ID != 0;
  }

 private:
  void LoadPacked(std::shared_ptr<AssetRequest> request, IAssetFileLoader& loader) const;

  const AssetServices _services;
  const AssetFileLoaders _loaders;
  IAssetsVerifier& _assetsVerifier;
  const Platform::PackedFiles _packedFiles;
  std::unordered_set<std::string> _includedAssetsPaths;
  std::unordered_map<uint64_t, StreamingAssetInfo> _storedAssets;
};

}  // namespace Ostrel::Vantic::Assets
