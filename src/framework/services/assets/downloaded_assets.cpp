/*
 * Keeps downloaded files in one directory and passes them to the loader for their type. Each path
 * is built from the bare file name by `PathOf`, so that name is the only key. `Add` stores the
 * bytes and then goes through `Load`, which gives the loader a path instead of the bytes.
 */
#include "framework/services/assets/downloaded_assets.h"

#include <filesystem>

#include "base/format.h"
#include "base/text.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/assets/assets_config.h"
#include "framework/services/storage/remove_file.h"

namespace Ostrel::Vantic::Assets {
namespace {

std::string PathOf(const std::string& fileName) {
  return Base::Format("{0}/{1}", AssetsConfig::ASSETS_DIR, fileName);
}

}  // namespace

bool DownloadedAssets::Has(const AssetInfo& info) const {
  // Without the first test, an empty name would ask the storage about the directory path itself.
  return !info.FileName.empty() && _services.FileStorage->FileExists(PathOf(info.FileName));
}

void DownloadedAssets::Load(std::shared_ptr<AssetRequest> request) const {
  const std::string info = request->AssetInfo.ToString();
  _services.LogSoon("loading local file: " + info);
  IAssetFileLoader* const loader = _loaders.GetLoader(request->AssetInfo.Type);
  if (!loader) {
    _services.Logger->Error("no proper asset loader found for asset type: " + info);
    return _services.Fail(std::move(request));
  }
  // Has to be set before the request is moved, because the loader finds the file through it.
  request->FullPath = _services.FileStorage->GetAbsolutePath(PathOf(request->AssetInfo.FileName));
  loader->Load(std::move(request));
}

void DownloadedAssets::Add(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) const {
  const std::string path = PathOf(request->AssetInfo.FileName);
  try {
    _services.FileStorage->SaveFile(path, data, Safety::PowerCut);
  } catch (const std::exception& error) {
    _services.Logger->Error("cannot store the file: " + path, {error.what()});
    // The bytes are still in memory, so the loader can take them without a file. If there is no
    // loader for the type, control falls through to `Load`, which logs that and fails the request.
    IAssetFileLoader* const loader = _loaders.GetLoader(request->AssetInfo.Type);
    if (loader) return loader->Load(std::move(request), std::move(data));
  }
  Load(std::move(request));
}

void DownloadedAssets::DeleteOthers(const std::unordered_set<std::string>& fileNames) const {
  std::vector<std::string> others;
  for (const std::string& path :
       _services.FileStorage->GetAllFilesInDirectory(AssetsConfig::ASSETS_DIR, false)) {
    std::string name = std::filesystem::path(path).filename();
    // Compares bare names, without the directory. With "a" and "b" on disk and only "a" in the
    // set, "b" is deleted. An empty set deletes all the files found.
    if (!fileNames.contains(name)) others.push_back(std::move(name));
  }
  if (others.empty()) return;
  _services.LogSoon(Base::Format("local files to delete (count {0}):\n{1}", others.size(),
                                 Base::Join(others, "\n")));
  // Stops at the first file that can't be deleted, because the others can't be deleted either. The
  // next run tries again.
  for (const std::string& name : others) {
    if (!TryRemoveFile(*_services.FileStorage, PathOf(name))) return;
  }
}

}  // namespace Ostrel::Vantic::Assets
