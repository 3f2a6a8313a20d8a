/*
 * Feeds queued requests to their loading functions from one background job, up to a limit of
 * requests at a time. AddAssetRequest fills the queue and wakes the job, which sleeps while the
 * queue is empty, the limit is reached or loading is paused. When a request ends, RequestCompleted
 * frees its place, wakes the job again and offers the asset to the caches. The job and the main
 * thread meet in Shared, which both of them own.
 */
#include "framework/services/assets/asset_loading_process.h"

#include <atomic>
#include <unordered_set>

#include "framework/core/threading/locked_object.h"
#include "framework/services/assets/asset_request.h"

namespace Ostrel::Vantic::Assets {

using Core::Threading::IThreadRun;

struct AssetLoadingProcess::Shared {
  using Requests = std::unordered_set<const AssetRequest*>;

  size_t CountInProgress() const {
    return RequestsInProgress.Get([](const Requests& requests) { return requests.size(); });
  }
  bool MayStart() const {
    return !IsPaused && Queue.Count() > 0 && CountInProgress() < MaxConcurrentAssets;
  }

  const uint32_t MaxConcurrentAssets;
  IAssetProvider::RequestQueue Queue = {};
  Core::Threading::LockedObject<Requests> RequestsInProgress = {};
  std::atomic<bool> IsPaused = false;
};

// The job gets its own reference to the shared state and none to this object, so it can still
// finish its loop after this object is gone. `_shared` must be declared before `_threadMainRun`,
// whose initializer copies it.
AssetLoadingProcess::AssetLoadingProcess(Core::Threading::IBackgroundWorker& backgroundWorker,
                                         IAssetProvider& assetProvider, Caches assetCaches,
                                         uint32_t maxConcurrentAssets)
    : _assetProvider(assetProvider),
      _assetCaches(assetCaches),
      _shared(new Shared{maxConcurrentAssets}),
      _threadMainRun(backgroundWorker.TryExecuteOnBackgroundThread(
          [shared = _shared](auto&, const auto& run) { CheckAssetsToLoad(*shared, *run); },
          "AssetLoadingProcess.CheckAssetsToLoad")) {}

AssetLoadingProcess::~AssetLoadingProcess() {
  if (_threadMainRun) _threadMainRun->Shutdown();
}

std::shared_ptr<AssetHandle> AssetLoadingProcess::AddAssetRequest(const AssetInfo& info,
                                                                  Platform::GameObject* parent) {
  const auto request = _assetProvider.Enqueue(info, _shared->Queue, parent);
  // The job may already have started the request, but requests end on the main thread, so this
  // subscription is still in time.
  request->OnCompleted.Add({this, &AssetLoadingProcess::RequestCompleted});
  Wake();
  return request->Handle;
}

void AssetLoadingProcess::CheckAssetsToLoad(Shared& shared, IThreadRun& run) {
  while (!run.IsShutdown()) {
    if (!shared.MayStart()) {
      run.Wait("for assets to load");
      continue;
    }
    auto request = shared.Queue.Dequeue();
    // Nobody wants this file any more, so it is dropped without taking up a place.
    if (request->Handle->IsReleased()) continue;
    // Must come before Load: if the request ended first, its entry would be added after
    // RequestCompleted had tried to erase it, and would take up a place for good.
    shared.RequestsInProgress.Invoke([&](auto& requests) { requests.insert(request.get()); });
    AssetRequest::Load(std::move(request));
  }
}

void AssetLoadingProcess::RequestCompleted(AssetRequest& request,
                                           const std::shared_ptr<IAssetResource>& resource) {
  _shared->RequestsInProgress.Invoke([&](auto& requests) { requests.erase(&request); });
  Wake();
  for (const auto& cache : _assetCaches) {
    if (cache->AddToCache(request.AssetInfo.ID, resource->Get())) return;
  }
}

size_t AssetLoadingProcess::LoadingCount() const {
  return _shared->Queue.Count();
}

bool AssetLoadingProcess::IsCurrentlyLoadingAsset() const {
  return _shared->CountInProgress() > 0;
}

// Stops new starts only; requests that are already running continue.
void AssetLoadingProcess::Pause() {
  _shared->IsPaused = true;
}

void AssetLoadingProcess::Resume() {
  _shared->IsPaused = false;
  Wake();
}

void AssetLoadingProcess::Wake() {
  if (_threadMainRun) _threadMainRun->Resume("assets to load");
}

}  // namespace Ostrel::Vantic::Assets
