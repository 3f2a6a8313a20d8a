/*
 * Answers lookups over the cached files, which are keyed by id. Lookups by id use that key, while
 * lookups by name go through the files one by one.
 */
#include "data/root/graphic_files_cache.h"

#include "base/format.h"
#include "services/log/glog.h"

namespace Brannick::Data {
namespace {

const RegisteredObject<GraphicFilesCache> registered;

}  // namespace

std::shared_ptr<GraphicFile> GraphicFilesCache::GetOrDefault(std::string_view shortName) {
  for (const auto& [id, file] : Data()) {
    if (file->Data().ShortName() == shortName) return file;
  }
  return nullptr;
}

std::unordered_set<std::string> GraphicFilesCache::GetCurrentFileNames() {
  std::unordered_set<std::string> names;
  // A file without a name adds an empty string to the set.
  for (const auto& [id, file] : Data())
    names.insert(file->Data().Name().value_or(""));
  return names;
}

GraphicFilesCache::AssetInfo GraphicFilesCache::Convert(uint64_t fileId) {
  // Id 0 and a list that is still empty give an empty result silently. An error is logged only if
  // there is a list but it has no name for the id.
  if (fileId == 0 || Data().empty()) return {};
  const auto file = Find(fileId);
  const std::string name = file ? file->Data().Name().value_or("") : "";
  if (!name.empty()) return {fileId, name};
  GLog::Error(Base::Format("cannot convert file id {0} to file name", fileId));
  return {};
}

GraphicFilesCache::AssetInfo GraphicFilesCache::Convert(std::string_view name) {
  const auto file = GetOrDefault(name);
  return file ? AssetInfo(file->Data().Id(), file->Data().Name().value_or("")) : AssetInfo();
}

}  // namespace Brannick::Data
