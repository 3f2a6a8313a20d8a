#include "framework/services/assets/asset_web_provider.h"

#include "framework/core/kernel/application_controller.h"
#include "framework/services/assets/asset_bundle.h"
#include "framework/services/assets/asset_bundle_file_loader.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/assets/assets_config.h"
#include "framework/services/assets/png_file_loader.h"

namespace Ostrel::Vantic::Assets {
namespace {

// Better versions of files are downloaded after files that the device doesn't have at all.
constexpr int32_t kUpgradePriority = 2;

// Called before the better version of a file is opened. Closes the bundle of the version that is
// shown until then, because both may contain the same objects.
Platform::Routine BeforeUpdate(std::shared_ptr<AssetHandle> substitute, int64_t waitFrames) {
  const auto* const resource = substitute->GetResource<IAssetResource>();
  AssetBundleWrapper* const bundle = resource ? resource->AssetBundle() : nullptr;
  if (!bundle) co_return;
  bundle->Unload();
  co_await Platform::WaitFrames(waitFrames);
}

}  // namespace

AssetWebProvider::AssetWebProvider(const Parts& parts)
    : _services(parts.Services.WithTag("WEB_ASSETS")),
      _loaders{std::make_shared<AssetBundleFileLoader>(_services, AssetBundleFileLoader::Options()),
               std::make_shared<PngFileLoader>(_services), parts.SoundBankFileLoader},
      _streamingAssetLoader(
          std::make_shared<StreamingAssetLoader>(_services, _loaders, parts.AssetsVerifier)),
      _downloadedAssets(std::make_shared<DownloadedAssets>(_services, _loaders)),
      _waitFramesBeforeUpdate(parts.Config.WaitFramesBeforeAssetUnloadAndUpdate()),
      _reloadGame(parts.ReloadGame),
      _downloads(_services, _downloadedAssets, parts.Config.MaxConcurrentAssetsDownloading()) {
  parts.ApplicationController.AddOnApplicationQuit({this, &AssetWebProvider::OnQuit});
  parts.ApplicationController.AddOnApplicationReload({this, &AssetWebProvider::OnQuit});
}

bool AssetWebProvider::IsCachedLocally(const AssetInfo& info) {
  return _streamingAssetLoader->HasAsset(info) || _downloadedAssets->Has(info);
}

std::shared_ptr<AssetRequest> AssetWebProvider::Enqueue(const AssetInfo& info, RequestQueue& queue,
                                                        Platform::GameObject* parent) {
  const bool isHere = _downloadedAssets->Has(info) || _streamingAssetLoader->HasExactAsset(info);
  const AssetInfo substitute =
      isHere ? AssetInfo() : _streamingAssetLoader->FindSubstitute(info.ID);
  const bool isCachedLocally = isHere || substitute.ID != 0;
  auto request = std::make_shared<AssetRequest>(
      _services.Logger, info, parent,
      AssetRequest::Options{.Loading = isCachedLocally ? LoadFromDevice() : DownloadAsset(),
                            .IsCachedLocally = isCachedLocally});
  if (substitute.ID != 0) {
    request->ChangeAssetToLoad(substitute);
    request->Handle->OnCompleted({this, [this, info](AssetHandle& handle) {
                                    UpgradeQuality(handle.shared_from_this(), info);
                                  }});
  }
  // Files on the device come before those that must be downloaded.
  const auto mustWait = [&](const auto& other) {
    return isCachedLocally && !other->IsCachedLocally;
  };
  queue.EnqueueBefore(request, mustWait);
  return request;
}

AssetRequest::Loading AssetWebProvider::LoadFromDevice() const {
  return [downloaded = _downloadedAssets, shipped = _streamingAssetLoader](auto request) {
    const bool isDownloaded = downloaded->Has(request->AssetInfo);
    request->Source = isDownloaded ? AssetSource::Remote : AssetSource::Stream;
    isDownloaded ? downloaded->Load(std::move(request)) : shipped->Load(std::move(request));
  };
}

AssetRequest::Loading AssetWebProvider::DownloadAsset() {
  const Base::Callback<void(const std::shared_ptr<AssetRequest>&)> add(&_downloads,
                                                                       &AssetDownloads::Add);
  return [dispatcher = _services.Dispatcher, add](auto request) {
    request->Source = AssetSource::Remote;
    dispatcher->TryExecuteOnMainThreadAsync([add, request = std::move(request)] { add(request); });
  };
}

void AssetWebProvider::UpgradeQuality(const std::shared_ptr<AssetHandle>& substitute,
                                      const AssetInfo& wanted) {
  // Keeps the substitute's handle until the better file is loaded. Later requests for the asset
  // share this handle, and then get the better file too.
  if (!substitute->Retain()) return;
  AssetRequest::Options options{.Priority = kUpgradePriority};
  options.ExecuteBeforeBundleLoad = [substitute, frames = _waitFramesBeforeUpdate] {
    return BeforeUpdate(substitute, frames);
  };
  const auto request =
      std::make_shared<AssetRequest>(_services.Logger, wanted, nullptr, std::move(options));
  request->Source = AssetSource::Remote;
  request->Handle->OnCompleted([substitute](AssetHandle& better) {
    // If the better file is broken, the substitute stays on the screen.
    if (!better.GetResource<EmptyResource>()) substitute->UpdateResource(better);
    substitute->Release();
  });
  _downloads.Add(request);
}

void AssetWebProvider::OnDownloadError(const Brannick::Net::RequestPointer& request,
                                       std::string_view error, bool isCritical) {
  const auto& asset = dynamic_cast<const GetAssetRequest&>(*request).AssetRequest;
  // A connection error usually restarts the game. But if another address has already failed for
  // this file, the next one is tried instead, because the current address may never respond.
  if (isCritical || asset->AddressesWithout > 0) {
    const bool mustRestart = _downloads.MustRestartFor(request->Endpoint());
    if (!mustRestart && _downloads.TryElsewhere(asset)) return;
    _services.Logger->Error("unable to download graphic asset",
                            {request->Endpoint(), std::string(error)});
    _downloads.GiveUp(asset);
    if (!mustRestart) return;
  }
  _reloadGame("unable to download graphic");
}

void AssetWebProvider::ClearOldCache(std::unordered_set<std::string> currentFileNames) {
  _services.BackgroundWorker->TryExecuteOnBackgroundThread(
      [files = _downloadedAssets, names = std::move(currentFileNames)](auto&, auto&) {
        files->DeleteOthers(names);
      },
      "AssetWebProvider.ClearOldCache");
}

}  // namespace Ostrel::Vantic::Assets
