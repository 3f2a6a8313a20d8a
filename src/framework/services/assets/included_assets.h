#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/record.h"
#include "framework/core/log/logger.h"
#include "platform/device/packed_files.h"

namespace Ostrel::Vantic::Assets {

// An asset file that comes with the game.
struct StreamingAssetInfo {
  uint64_t Id = 0;
  int32_t Quality = 0;
  std::string FileName;

  RECORD(Id, Quality, FileName);
};

// Reads the list of the included asset files from "bundles_included.json" in the package. Returns
// nullopt if there is no valid list. The files are in the folder "bundles_included".
std::optional<std::vector<StreamingAssetInfo>> GetAssetsPaths(const Platform::PackedFiles& files,
                                                              Core::IOstrelLogger& logger);
// Returns the file's path in the package, which is in lower case.
std::string GetAssetPath(const std::string& fileName);

}  // namespace Ostrel::Vantic::Assets
