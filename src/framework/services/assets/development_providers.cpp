#include "framework/services/assets/development_providers.h"

#include "base/format.h"
#include "base/text.h"
#include "framework/services/assets/asset_bundle_file_loader.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/assets/png_file_loader.h"
#include "framework/services/device/device_info.h"

namespace Ostrel::Vantic::Assets {

AssetBuildBundlesProvider::AssetBuildBundlesProvider(const Parts& parts)
    : _services(parts.Services.WithTag("BUNDLES_ASSETS")),
      _loaders{std::make_shared<AssetBundleFileLoader>(
                   _services, AssetBundleFileLoader::Options{.FixBundleName = true}),
               std::make_shared<PngFileLoader>(_services), parts.SoundBankFileLoader},
      _webAssetProvider(parts.WebAssetProvider),
      _graphicQuality(parts.GraphicQuality),
      _builtBundles(parts.BuiltBundles) {}

std::string AssetBuildBundlesProvider::GenerateFileName(std::string_view name, Quality quality) {
  const std::string platform = Base::ToLower(Base::EnumName(DeviceInfo::Platform));
  return Base::Format("{0}.quality{1}.{2}.vantic3d", name, static_cast<int32_t>(quality), platform);
}

std::shared_ptr<AssetRequest> AssetBuildBundlesProvider::Enqueue(const AssetInfo& info,
                                                                 RequestQueue& queue,
                                                                 Platform::GameObject* parent) {
  std::string file =
      GenerateFileName(AssetNameRules::GetAssetBundleName(info.FileName), _graphicQuality());
  auto request = std::make_shared<AssetRequest>(
      _services.Logger, info, parent,
      AssetRequest::Options{.IsCachedLocally = _builtBundles.Has(file)});
  request->FullPath = std::move(file);
  queue.Enqueue(request);
  return request;
}

void AssetBuildBundlesProvider::Load(std::shared_ptr<AssetRequest> request) {
  const std::string info = request->AssetInfo.ToString();
  if (!request->IsCachedLocally) {
    _services.LogSoon("not found asset, loading from web: " + info);
    return _webAssetProvider->Load(std::move(request));
  }
  IAssetFileLoader* const loader = _loaders.GetLoader(request->AssetInfo.Type);
  if (!loader) {
    _services.Logger->Error("no proper asset loader found for asset type: " + info);
    return _services.Fail(std::move(request));
  }
  _services.LogSoon("loading " + request->FullPath);
  request->Source = AssetSource::Local;
  const std::string path = request->FullPath;
  _services.LoadData(std::move(request), *loader, [&] { return _builtBundles.Read(path); },
                     {"cannot load file: " + path});
}

std::shared_ptr<AssetRequest> AssetEditorPrefabsProvider::Enqueue(const AssetInfo& info,
                                                                  RequestQueue& queue,
                                                                  Platform::GameObject* parent) {
  auto request =
      std::make_shared<AssetRequest>(_services.Logger, info, parent, AssetRequest::Options());
  queue.Enqueue(request);
  return request;
}

}  // namespace Ostrel::Vantic::Assets
