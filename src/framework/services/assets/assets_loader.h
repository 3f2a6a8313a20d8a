#pragma once

#include <cstdint>
#include <memory>

namespace Ostrel::Vantic::Assets {

class AssetHandle;

class AssetsLoader {
 public:
  virtual ~AssetsLoader() = default;

  // A new reference to the file's asset. A file that can't be had completes without one.
  virtual std::shared_ptr<AssetHandle> LoadAssetAsync(uint64_t fileId) = 0;
};

}  // namespace Ostrel::Vantic::Assets
