#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "base/liveness.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/assets/asset_interfaces.h"

namespace Ostrel::Vantic::Assets {

class IAssetResource;

// Lets requests load on a job, never too many at a time. What is loaded is offered to
// the caches.
class AssetLoadingProcess final : public Base::Living {
 public:
  using Caches = std::span<const std::unique_ptr<IAssetCache>>;

  // The caches are asked in their order, as long as this lives.
  AssetLoadingProcess(Core::Threading::IBackgroundWorker& backgroundWorker,
                      IAssetProvider& assetProvider, Caches assetCaches,
                      uint32_t maxConcurrentAssets);
  ~AssetLoadingProcess();

  std::shared_ptr<AssetHandle> AddAssetRequest(const AssetInfo& info, Platform::GameObject* parent);

  size_t LoadingCount() const;           // how much waits
  bool IsCurrentlyLoadingAsset() const;  // something is under way
  void Pause();
  void Resume();

 private:
  struct Shared;  // with the job

  static void CheckAssetsToLoad(Shared& shared, Core::Threading::IThreadRun& run);
  void RequestCompleted(AssetRequest& request, const std::shared_ptr<IAssetResource>& resource);
  void Wake();

  IAssetProvider& _assetProvider;
  const Caches _assetCaches;
  const std::shared_ptr<Shared> _shared;
  const std::shared_ptr<Core::Threading::IThreadRun> _threadMainRun;
};

}  // namespace Ostrel::Vantic::Assets
