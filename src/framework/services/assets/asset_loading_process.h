#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "base/liveness.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/assets/asset_interfaces.h"

namespace Ostrel::Vantic::Assets {

class IAssetResource;

// Starts requests on a background job, and only a limited number at a time. Loaded assets are
// offered to the caches.
class AssetLoadingProcess final : public Base::Living {
 public:
  using Caches = std::span<const std::unique_ptr<IAssetCache>>;

  // The caches are asked in this order. They must outlive this object.
  AssetLoadingProcess(Core::Threading::IBackgroundWorker& backgroundWorker,
                      IAssetProvider& assetProvider, Caches assetCaches,
                      uint32_t maxConcurrentAssets);
  ~AssetLoadingProcess();

  std::shared_ptr<AssetHandle> AddAssetRequest(const AssetInfo& info, Platform::GameObject* parent);

  size_t LoadingCount() const;           // number of waiting requests
  bool IsCurrentlyLoadingAsset() const;  // whether any request is running
  void Pause();
  void Resume();

 private:
  struct Shared;  // the state that the background job also uses

  static void CheckAssetsToLoad(Shared& shared, Core::Threading::IThreadRun& run);
  void RequestCompleted(AssetRequest& request, const std::shared_ptr<IAssetResource>& resource);
  void Wake();

  IAssetProvider& _assetProvider;
  const Caches _assetCaches;
  const std::shared_ptr<Shared> _shared;
  const std::shared_ptr<Core::Threading::IThreadRun> _threadMainRun;
};

}  // namespace Ostrel::Vantic::Assets
