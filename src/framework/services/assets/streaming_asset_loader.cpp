/*
 * Finds out whether a file came with the game and starts loading it. The constructor builds two
 * indexes from the package's list, and later calls only read them: names for exact matches, and
 * ids for substitutes. `Load` prefers the installed copy, which the loader opens by path;
 * otherwise `LoadPacked` supplies the bytes from the package.
 */
#include "framework/services/assets/streaming_asset_loader.h"

#include "base/format.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/assets/assets_config.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic::Assets {

StreamingAssetLoader::StreamingAssetLoader(const AssetServices& services, AssetFileLoaders loaders,
                                           IAssetsVerifier& verifier)
    : _services(services.WithTag("STREAMING_ASSET")),
      _loaders(std::move(loaders)),
      _assetsVerifier(verifier),
      _packedFiles(Platform::Host::Current().Packed()) {
  const auto assets = GetAssetsPaths(_packedFiles, *_services.Logger);
  // Both indexes stay empty then, so no file counts as included.
  if (!assets) return;
  for (const StreamingAssetInfo& asset : *assets) {
    _includedAssetsPaths.insert(asset.FileName);
    // `emplace` keeps the first entry for an id. If id 7 is listed with "a" and then "b", both
    // names are exact matches, but only "a" can be a substitute.
    _storedAssets.emplace(asset.Id, asset);
  }
}

bool StreamingAssetLoader::HasExactAsset(const AssetInfo& info) const {
  return _includedAssetsPaths.contains(info.FileName);
}

AssetInfo StreamingAssetLoader::FindSubstitute(uint64_t fileId) const {
  const auto stored = _storedAssets.find(fileId);
  // The empty result has the id 0, by which `HasAsset` recognizes that there is no substitute.
  if (stored == _storedAssets.end()) return {};
  const std::string& fileName = stored->second.FileName;
  if (!_assetsVerifier.IsValidForLowestQuality(fileId, fileName)) return {};
  return {fileId, fileName};
}

void StreamingAssetLoader::Load(std::shared_ptr<AssetRequest> request) const {
  const std::string info = request->AssetInfo.ToString();
  IAssetFileLoader* const loader = _loaders.GetLoader(request->AssetInfo.Type);
  if (!loader) {
    _services.Logger->Error("binary load not supported for asset type: " + info);
    return _services.Fail(std::move(request));
  }
  // Installed copies keep the name's case from the list, whereas `GetAssetPath` lowers it for the
  // package.
  const std::string installed =
      Base::Format("{0}/{1}", AssetsConfig::INSTALLED_ASSETS_DIR, request->AssetInfo.FileName);
  if (!_services.FileStorage->FileExists(installed)) {
    return LoadPacked(std::move(request), *loader);
  }
  _services.LogSoon("loading installed asset bundle: " + info);
  request->FullPath = _services.FileStorage->GetAbsolutePath(installed);
  loader->Load(std::move(request));
}

void StreamingAssetLoader::LoadPacked(std::shared_ptr<AssetRequest> request,
                                      IAssetFileLoader& loader) const {
  // The text and the path are made before the request is moved, because both are needed in the
  // call that takes it.
  const std::string info = request->AssetInfo.ToString();
  const std::string path = GetAssetPath(request->AssetInfo.FileName);
  _services.LogSoon("loading streaming asset: " + info);
  _services.LoadData(
      std::move(request), loader, [&] { return _packedFiles.Read(path); },
      "cannot get streaming asset info: " + info);
}

}  // namespace Ostrel::Vantic::Assets
