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

// Gives the game its assets by file id, from memory, the device or the content server. One for each
// run of the game; for the main thread only.
class AssetsLoader final : public Base::Living {
 public:
  struct Services {
    std::shared_ptr<Core::IOstrelLogger> Logger;
    std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
    std::shared_ptr<IAssetProvider> AssetProvider;
    IFileIdToAssetConverter& Converter;
    std::vector<std::unique_ptr<IAssetCache>> AssetCaches = {};  // in the order of asking
    uint32_t MaxConcurrentAssetsLoading = 20;
  };

  explicit AssetsLoader(Services services);
  ~AssetsLoader();

  // A reference to the file's asset, never null. A file that can't be had completes without one.
  std::shared_ptr<AssetHandle> LoadAssetAsync(uint64_t fileId);
  std::shared_ptr<AssetHandle> LoadAssetAsync(const AssetInfo& info);
  // Calls back once the file is on the device.
  void PreDownload(uint64_t fileId, Base::Callback<void()> onCompleted = {});

  // Deletes downloaded files with other names, once a run.
  void ClearOldFiles(std::unordered_set<std::string> currentFileNames);
  bool IsClearRequired() const { return _isClearRequired; }

  // Releases everything, whoever holds it; what is loading ends by itself.
  void ShutDown();
  bool AllAssetsAreReleased() const;

  bool IsLoading() const;                // something waits or is under way
  size_t LoadingCount() const;           // how much waits
  bool IsCurrentlyLoadingAsset() const;  // something is under way
  void PauseLoading();                   // what is under way goes on
  void ResumeLoading();

 private:
  bool IsSound(const AssetInfo& info) const;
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
  bool _isShutDown = false;  // whoever asks then gets nothing, so that the game can end
  const Platform::Subscription _unloading;
};

}  // namespace Ostrel::Vantic::Assets
