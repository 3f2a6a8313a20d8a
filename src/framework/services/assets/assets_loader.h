#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "base/callback.h"
#include "base/liveness.h"
#include "framework/core/log/logger.h"
#include "framework/services/assets/asset_info.h"
#include "framework/services/assets/asset_interfaces.h"
#include "platform/frame/subscription.h"
#include "platform/scene/handle.h"

namespace Ostrel::Core::Threading {
class IBackgroundWorker;
}

namespace Ostrel::Vantic::Assets {

class AssetHandle;
class AssetLoadingProcess;

// Loads assets by file id, from memory, the device or the content server. Each run of the game has
// one loader. For the main thread only.
class AssetsLoader final : public Base::Living {
 public:
  struct Services {
    std::shared_ptr<Core::IOstrelLogger> Logger;
    std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
    std::shared_ptr<IAssetProvider> AssetProvider;
    IFileIdToAssetConverter& Converter;
    std::vector<std::unique_ptr<IAssetCache>> AssetCaches = {};  // asked in this order
    uint32_t MaxConcurrentAssetsLoading = 20;
  };

  explicit AssetsLoader(Services services);
  ~AssetsLoader();

  // Returns a handle with a reference for the caller, never null. If the file can't be loaded, the
  // handle completes without an asset.
  std::shared_ptr<AssetHandle> LoadAssetAsync(uint64_t fileId);
  std::shared_ptr<AssetHandle> LoadAssetAsync(const AssetInfo& info);
  // Makes sure that the file is on the device. Also calls `onCompleted` if the download fails.
  void PreDownload(uint64_t fileId, Base::Callback<void()> onCompleted = {});

  // Deletes all downloaded files whose names aren't in this list, but only once per run.
  void ClearOldFiles(std::unordered_set<std::string> currentFileNames);
  bool IsClearRequired() const { return _isClearRequired; }

  // Releases all assets, even those in use. Requests that are running end by themselves.
  void ShutDown();
  bool AllAssetsAreReleased() const;

  bool IsLoading() const;                // whether any request is waiting or running
  size_t LoadingCount() const;           // number of waiting requests
  bool IsCurrentlyLoadingAsset() const;  // whether any request is running
  void PauseLoading();                   // running requests continue
  void ResumeLoading();

 private:
  bool IsValid(const AssetInfo& info) const;
  std::shared_ptr<AssetHandle> LoadFromCache(const AssetInfo& info) const;
  std::shared_ptr<AssetHandle> MakeEmpty(const AssetInfo& info) const;
  void UpdateCaches(AssetHandle& updatedHandle);
  void ReleaseUnused();

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const std::shared_ptr<IAssetProvider> _assetProvider;
  IFileIdToAssetConverter& _converter;
  const std::vector<std::unique_ptr<IAssetCache>> _assetCaches;
  const Platform::Handle<Platform::GameObject> _parent;
  const std::unique_ptr<AssetLoadingProcess> _loadingProcess;
  std::unordered_map<uint64_t, std::shared_ptr<AssetHandle>> _handles;
  bool _isClearRequired = true;
  bool _isShutDown = false;  // new requests then get no asset, so that the game can end
  const Platform::Subscription _unloading;
};

}  // namespace Ostrel::Vantic::Assets
