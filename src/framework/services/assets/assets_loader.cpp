/*
 * Gives out one shared handle per asset id. A request first looks for a known handle that can
 * still be retained, then asks the caches, and only then starts the loading process, which gets
 * the file through the provider. The handles stay in a map until unused assets are unloaded, and
 * that event also makes the caches forget what nobody uses. After ShutDown, new requests get empty
 * handles.
 */
#include "framework/services/assets/assets_loader.h"

#include "base/format.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/asset_loading_process.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/unused_assets.h"

namespace Ostrel::Vantic::Assets {
namespace {

// Creates an inactive parent. Its children stay inactive until somebody moves them elsewhere.
Platform::GameObject* MakeHolder() {
  auto& holder = Platform::GameObject::Create("AssetsLoader", nullptr, false);
  // The holder must outlive scene changes, because the loader uses it as a parent until its own
  // destructor destroys it.
  Platform::Runtime::Current().KeepAcrossScenes(holder);
  return &holder;
}

// A released handle whose request is still loading isn't done, so it stays in the map until the
// request ends.
bool IsDone(const AssetHandle& handle) {
  return handle.IsReleased() && (handle.IsCompleted() || !handle.IsLoading());
}

}  // namespace

// The members are initialized in the order of their declaration. The provider and the caches must
// therefore come before the loading process, which gets references to them, and the subscription
// comes last, because its callback uses the other members.
AssetsLoader::AssetsLoader(Services services)
    : _logger(std::move(services.Logger)),
      _assetProvider(std::move(services.AssetProvider)),
      _converter(services.Converter),
      _assetCaches(std::move(services.AssetCaches)),
      _parent(MakeHolder()),
      _loadingProcess(std::make_unique<AssetLoadingProcess>(*services.BackgroundWorker,
                                                            *_assetProvider, _assetCaches,
                                                            services.MaxConcurrentAssetsLoading)),
      _unloading(
          Platform::UnusedAssets::Current().Unloading.Subscribe([this] { ReleaseUnused(); })) {}

AssetsLoader::~AssetsLoader() {
  Platform::Destroy(_parent.Get());
}

std::shared_ptr<AssetHandle> AssetsLoader::LoadAssetAsync(uint64_t fileId) {
  return LoadAssetAsync(_converter.Convert(fileId));
}

std::shared_ptr<AssetHandle> AssetsLoader::LoadAssetAsync(const AssetInfo& info) {
  if (_isShutDown) return MakeEmpty(info);
  if (const auto known = _handles.find(info.ID); known != _handles.end()) {
    if (known->second->Retain()) return known->second;
    // The handle can't be used again. The entry must go, because emplace below wouldn't replace
    // it.
    _handles.erase(known);
  }
  if (!IsValid(info)) return MakeEmpty(info);
  auto handle = LoadFromCache(info);
  if (!handle) handle = _loadingProcess->AddAssetRequest(info, _parent.Get());
  handle->OnCacheUpdate({this, &AssetsLoader::UpdateCaches});
  _handles.emplace(info.ID, handle);
  return handle;
}

// The file name comes from the server and becomes part of a path, so it must be checked.
bool AssetsLoader::IsValid(const AssetInfo& info) const {
  if (info.ID == 0 || info.FileName.empty()) return false;
  if (AssetNameRules::IsPlainFileName(info.FileName)) return true;
  _logger->Error("invalid name of an asset file", {info.ToString()});
  return false;
}

// Adds a second reference to the handle, which keeps the asset until unused assets are unloaded.
std::shared_ptr<AssetHandle> AssetsLoader::LoadFromCache(const AssetInfo& info) const {
  for (const auto& cache : _assetCaches) {
    const auto handle = cache->GetAssetHandle(info);
    if (!handle || !handle->Retain()) continue;
    handle->SetParent(_parent.Get());
    return handle;
  }
  return nullptr;
}

// Such a handle isn't added to _handles, so a later request for the same id is checked anew.
std::shared_ptr<AssetHandle> AssetsLoader::MakeEmpty(const AssetInfo& info) const {
  auto handle = std::make_shared<AssetHandle>(_logger, info, _parent.Get());
  handle->SetResource(EmptyResource::Instance(), AssetSource::Unknown);
  handle->Release();
  return handle;
}

void AssetsLoader::UpdateCaches(AssetHandle& updatedHandle) {
  _logger->Info(Base::Format("updating resource in cache: {0}", updatedHandle.Info().ID));
  for (const auto& cache : _assetCaches) {
    // Stops at the first cache that held the asset.
    if (cache->UpdateCache(updatedHandle)) return;
  }
}

// If the file is already on the device, `onCompleted` runs before this method returns. Otherwise
// the file is loaded like any other asset, and the reference is given back on completion, because
// only the file is wanted.
void AssetsLoader::PreDownload(uint64_t fileId, Base::Callback<void()> onCompleted) {
  const AssetInfo info = _converter.Convert(fileId);
  if (IsValid(info) && _assetProvider->IsCachedLocally(info)) return onCompleted();
  LoadAssetAsync(info)->OnCompleted([onCompleted](AssetHandle& handle) {
    handle.Release();
    onCompleted();
  });
}

void AssetsLoader::ClearOldFiles(std::unordered_set<std::string> currentFileNames) {
  // An empty list would mark every file as old. It is ignored and doesn't use up the one cleanup
  // of this run.
  if (currentFileNames.empty() || !_isClearRequired) return;
  _isClearRequired = false;
  _assetProvider->ClearOldCache(std::move(currentFileNames));
}

void AssetsLoader::ShutDown() {
  _isShutDown = true;
  // Loops over a copy, so that the loop stays valid even if a release leads to a change of
  // _handles. The flag is set before, so that no new asset is loaded in the meantime.
  const auto handles = _handles;
  for (const auto& [id, handle] : handles)
    handle->ForceRelease();
}

bool AssetsLoader::AllAssetsAreReleased() const {
  return std::ranges::all_of(_handles, [](const auto& each) { return IsDone(*each.second); });
}

bool AssetsLoader::IsLoading() const {
  return LoadingCount() > 0 || IsCurrentlyLoadingAsset();
}

size_t AssetsLoader::LoadingCount() const {
  return _loadingProcess->LoadingCount();
}

bool AssetsLoader::IsCurrentlyLoadingAsset() const {
  return _loadingProcess->IsCurrentlyLoadingAsset();
}

void AssetsLoader::PauseLoading() {
  _loadingProcess->Pause();
}

void AssetsLoader::ResumeLoading() {
  _loadingProcess->Resume();
}

void AssetsLoader::ReleaseUnused() {
  for (const auto& [id, handle] : _handles) {
    // A count of 1 on a handle from a cache is the extra reference from LoadFromCache. With two
    // users the count is 3, and it falls to 1 when both have released it.
    const bool isOnlyKept = handle->Source() == AssetSource::Cache && handle->ReferenceCount() == 1;
    if (isOnlyKept) handle->Release();
  }
  std::erase_if(_handles, [](const auto& each) { return IsDone(*each.second); });
  // Comes after the handles are removed, because they share ownership of cached assets, and a
  // cache only drops an evicted asset that nobody else holds.
  for (const auto& cache : _assetCaches)
    cache->ForgetUnused();
}

}  // namespace Ostrel::Vantic::Assets
