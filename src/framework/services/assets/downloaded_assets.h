#pragma once

#include <cstdint>
#include <string>
#include <unordered_set>
#include <vector>

#include "framework/services/assets/asset_file_loaders.h"
#include "framework/services/assets/asset_services.h"

namespace Ostrel::Vantic::Assets {

// The files that were downloaded from the content server. Can be used on any thread.
class DownloadedAssets {
 public:
  DownloadedAssets(AssetServices services, AssetFileLoaders loaders)
      : _services(std::move(services)), _loaders(std::move(loaders)) {}

  bool Has(const AssetInfo& info) const;
  void Load(std::shared_ptr<AssetRequest> request) const;
  // Stores the file and loads it. If it can't be stored, it is loaded anyway.
  void Add(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) const;
  void DeleteOthers(const std::unordered_set<std::string>& fileNames) const;

 private:
  const AssetServices _services;
  const AssetFileLoaders _loaders;
};

}  // namespace Ostrel::Vantic::Assets
