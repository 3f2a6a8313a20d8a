#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>

#include "data/root/data_cache.h"
#include "data/tables/player/files.h"
#include "framework/services/assets/asset_interfaces.h"

namespace Brannick::Data {

// One downloadable file, in the quality of the device.
class GraphicFile {
 public:
  void UpdateData(DataRoot& /*dataRoot*/, const Tables::FileWithQuality& row) { _data = row; }
  const Tables::FileWithQuality& Data() const { return _data; }

 private:
  Tables::FileWithQuality _data;
};

// Finds files by their ids or names.
class GraphicFilesCache final
    : public ArrayDataCache<Tables::FilesWithQuality, GraphicFile, &Tables::FileWithQuality::Id>,
      public Ostrel::Vantic::Assets::IFileIdToAssetConverter {
 public:
  using AssetInfo = Ostrel::Vantic::Assets::AssetInfo;
  using ArrayDataCache::ArrayDataCache;

  // Finds a file by its short name. Null if there is none.
  std::shared_ptr<GraphicFile> GetOrDefault(std::string_view shortName);

  std::unordered_set<std::string> GetCurrentFileNames();

  // The result has no name if there is no such file.
  AssetInfo Convert(uint64_t fileId) override;
  AssetInfo Convert(std::string_view name) override;
};

}  // namespace Brannick::Data
