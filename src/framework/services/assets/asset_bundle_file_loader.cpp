#include "framework/services/assets/asset_bundle_file_loader.h"

#include "framework/services/assets/asset_bundle.h"
#include "framework/services/assets/asset_request.h"
#include "platform/frame/async_operation.h"

namespace Ostrel::Vantic::Assets {
namespace {

// The unload helper treats all bundles from the game's package as one file with this name.
constexpr const char* kPackageName = "base.apk";

std::shared_ptr<Platform::Asset> TakeAsset(const AssetBundleWrapper& bundle,
                                           const std::string& bundleName) {
  if (const size_t lines = bundleName.rfind("__"); lines != bundleName.npos) {
    return bundle.LoadAsset(std::string_view(bundleName).substr(lines + 2));
  }
  const auto all = bundle.LoadAllAssets();
  return all.empty() ? nullptr : all.front();
}

}  // namespace

// The opening of a bundle on a background job.
class AssetBundleFileLoader::Opening final : public Platform::AsyncOperation {
 public:
  using AsyncOperation::Complete;

  std::unique_ptr<AssetBundle> Bundle;
  std::string Reason;  // why the bundle couldn't be opened
};

void AssetBundleFileLoader::Load(std::shared_ptr<AssetRequest> request) {
  Start(std::move(request), nullptr);
}

void AssetBundleFileLoader::Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) {
  Start(std::move(request), std::make_shared<std::vector<uint8_t>>(std::move(data)));
}

void AssetBundleFileLoader::Start(std::shared_ptr<AssetRequest> request, Data data) const {
  _services->Dispatcher->TryExecuteOnMainThreadAsync(
      [services = _services, options = _options, request = std::move(request), data] {
        services->CoroutineRunner->Run(Load(services, options, request, data));
      });
}

std::shared_ptr<AssetBundleFileLoader::Opening> AssetBundleFileLoader::Open(
    const AssetServices& services, const AssetRequest& request, const Data& data) {
  auto opening = std::make_shared<Opening>();
  const auto read = [opening, data, files = services.FileStorage, path = request.FullPath](
                        const auto& dispatcher, auto&) {
    try {
      opening->Bundle = std::make_unique<AssetBundle>(data ? *data : files->LoadFile(path));
    } catch (const std::exception& error) {
      opening->Reason = error.what();
    }
    dispatcher->TryExecuteOnMainThreadAsync([opening] { opening->Complete(); });
  };
  services.BackgroundWorker->TryExecuteOnBackgroundThread(read, "AssetBundleFileLoader.Open");
  return opening;
}

Platform::Routine AssetBundleFileLoader::Load(Services services, Options options,
                                              std::shared_ptr<AssetRequest> request, Data data) {
  const std::string fileName = data ? kPackageName : request->AssetInfo.FileName;
  const std::string info = request->AssetInfo.ToString();
  const AssetHandle& handle = *request->Handle;

  if (handle.IsReleased()) co_return request->Fail();
  Platform::Routine rest = services->BundleUnloadHelper->WaitForBundleToLoad(fileName);
  co_await rest;
  if (handle.IsReleased()) co_return request->Fail();
  Platform::Routine preparation = request->WaitBeforeBundleLoad();
  co_await preparation;
  if (handle.IsReleased()) co_return request->Fail();

  request->Handle->StartLoading();
  const std::shared_ptr<Opening> opening = Open(*services, *request, data);
  co_await opening;
  if (!opening->Bundle) {
    services->Logger->Error("loaded data buffer is not asset bundle: " + info, {opening->Reason});
    services->DeleteIfDamaged(*request);
    co_return request->Fail();
  }
  auto bundle = std::make_unique<AssetBundleWrapper>(services->BundleUnloadHelper.Get(),
                                                     std::move(opening->Bundle), fileName);
  if (handle.IsReleased()) co_return request->Fail();

  std::shared_ptr<Platform::Asset> asset;
  try {
    asset = TakeAsset(*bundle,
                      options.FixBundleName
                          ? AssetNameRules::GetAssetBundleName(request->AssetInfo.FileName)
                          : AssetNameRules::RemoveHashAndBundleSuffix(request->AssetInfo.FileName));
    if (!asset) services->Logger->Error("wrong amount of game objects in bundle " + info);
  } catch (const std::exception& error) {
    services->Logger->Error("exception loading " + info, {error.what()});
  }
  if (!asset) {
    services->DeleteIfDamaged(*request);
    co_return request->Fail();
  }
  const auto resource = std::make_shared<AssetResourceObject>(std::move(asset), std::move(bundle));
  services->AfterDelay([request, resource] { request->Complete(resource); });
}

}  // namespace Ostrel::Vantic::Assets
