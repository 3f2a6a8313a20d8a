/*
 * Offers other sources of assets for development and picks one by number. One provider reads
 * bundles that were built locally and passes requests for all others to the web provider, while
 * another one fails each request. Both put requests into the caller's queue, and the work happens
 * later, when the request's Loading function is called. That function carries copies of the
 * services it needs, so it doesn't refer to the provider.
 */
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

// The result must match the name of a built bundle exactly, because it is used to look the file
// up. The quality appears as its number and the platform in lower case: "castle" with quality
// value 2 gives a name that starts with "castle.quality2.".
std::string AssetBuildBundlesProvider::GenerateFileName(std::string_view name, Quality quality) {
  const std::string platform = Base::ToLower(Base::EnumName(DeviceInfo::Platform));
  return Base::Format("{0}.quality{1}.{2}.vantic3d", name, static_cast<int32_t>(quality), platform);
}

std::shared_ptr<AssetRequest> AssetBuildBundlesProvider::Enqueue(const AssetInfo& info,
                                                                 RequestQueue& queue,
                                                                 Platform::GameObject* parent) {
  // The quality is asked for at each request, so a changed setting applies from the next request
  // on.
  const std::string file =
      GenerateFileName(AssetNameRules::GetAssetBundleName(info.FileName), _graphicQuality());
  if (!_builtBundles.Has(file)) {
    _services.Logger->Info("not found asset, loading from web: " + info.ToString());
    // The web provider creates and queues its own request here, so nothing may be added to the
    // queue before this point.
    return _webAssetProvider->Enqueue(info, queue, parent);
  }
  _services.Logger->Info("loading " + file);
  auto request = std::make_shared<AssetRequest>(
      _services.Logger, info, parent,
      AssetRequest::Options{.Loading = LoadBuilt(file), .IsCachedLocally = true});
  queue.Enqueue(request);
  return request;
}

AssetRequest::Loading AssetBuildBundlesProvider::LoadBuilt(const std::string& file) const {
  return [services = _services, loaders = _loaders, files = _builtBundles, file](auto request) {
    IAssetFileLoader* const loader = loaders.GetLoader(request->AssetInfo.Type);
    // There may be no loader for this type, since the one for sound banks can be null. The request
    // then fails instead of waiting forever.
    if (!loader) return services.Fail(std::move(request));
    request->Source = AssetSource::Local;
    // The inner lambda may capture by reference, because LoadData calls it before returning. The
    // loader stays alive through `loaders`, which this function owns.
    services.LoadData(
        std::move(request), *loader, [&] { return files.Read(file); }, "cannot load file: " + file);
  };
}

std::shared_ptr<AssetRequest> AssetEditorPrefabsProvider::Enqueue(const AssetInfo& info,
                                                                  RequestQueue& queue,
                                                                  Platform::GameObject* parent) {
  // The failure goes through the dispatcher, so it is reported on the main thread, and not before
  // the queue starts the request.
  const auto fail = [services = _services](auto request) { services.Fail(std::move(request)); };
  auto request = std::make_shared<AssetRequest>(_services.Logger, info, parent,
                                                AssetRequest::Options{.Loading = fail});
  queue.Enqueue(request);
  return request;
}

// Any number other than 1 and 2 selects the web provider. With 2, it still serves the assets that
// have no built bundle, so `parts` must contain it in both cases.
std::shared_ptr<IAssetProvider> ChooseProvider(int32_t number,
                                               const AssetBuildBundlesProvider::Parts& parts) {
  const auto use = [&](std::string_view name, std::shared_ptr<IAssetProvider> provider) {
    parts.Services.Logger->Info(Base::Format("ASSET PROVIDER: {0}", name));
    return provider;
  };
  switch (number) {
    case 1:
      return use("AssetEditorPrefabsProvider",
                 std::make_shared<AssetEditorPrefabsProvider>(parts.Services));
    case 2:
      return use("AssetBuildBundlesProvider", std::make_shared<AssetBuildBundlesProvider>(parts));
    default:
      return use("AssetWebProvider", parts.WebAssetProvider);
  }
}

}  // namespace Ostrel::Vantic::Assets
