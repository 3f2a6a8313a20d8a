#pragma once

#include <cstdint>
#include <string>
#include <unordered_set>
#include <vector>

#include "framework/services/assets/asset_file_loaders.h"
#include "framework/services/assets/asset_services.h"

namespace Ostrel::Vantic::Assets {

// The files that the content server has sent, each under its own name. For all threads.
class DownloadedAssets {
 public:
  DownloadedAssets(AssetServices services, AssetFileLoaders loaders)
      : _services(std::move(services)), _loaders(std::move(loaders)) {}

  bool Has(const AssetInfo& info) const;
  void Load(std::shared_ptr<AssetRequest> request) const;
  // Keeps the file and loads it. When it can't be kept, it is loaded all the same.
  void Add(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) const;
  void DeleteOthers(const std::unordered_set<std::string>& fileNames) const;

 private:
  const AssetServices _services;
  const AssetFileLoaders _loaders;
};

}  // namespace Ostrel::Vantic::Assets
