#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "framework/core/threading/concurrent_queue.h"
#include "framework/services/assets/asset_info.h"

namespace Platform {
class Asset;
class GameObject;
}  // namespace Platform

// What the asset system takes from the layers above it, and the parts of it that can be exchanged.
namespace Ostrel::Vantic::Assets {

class AssetHandle;
class AssetRequest;

// Knows which file stands for an id at present.
class IFileIdToAssetConverter {
 public:
  virtual ~IFileIdToAssetConverter() = default;
  // Both give an info without id and name for what they don't know.
  virtual AssetInfo Convert(uint64_t fileId) = 0;
  virtual AssetInfo Convert(std::string_view name) = 0;
};

class IAssetsVerifier {
 public:
  virtual ~IAssetsVerifier() = default;
  // Whether the file is the current one of its id in the lowest quality.
  virtual bool IsValidForLowestQuality(uint64_t fileId, std::string_view fileName) = 0;
};

// Knows where files are, and makes the requests that load them. For the main thread only.
class IAssetProvider {
 public:
  using RequestQueue = Core::Threading::ConcurrentQueue<std::shared_ptr<AssetRequest>>;

  virtual ~IAssetProvider() = default;
  virtual std::shared_ptr<AssetRequest> Enqueue(const AssetInfo& info, RequestQueue& queue,
                                                Platform::GameObject* parent) = 0;
  virtual bool IsCachedLocally(const AssetInfo& info) = 0;
  // Deletes the downloaded files that have none of these names.
  virtual void ClearOldCache(std::unordered_set<std::string> currentFileNames) = 0;
};

// Makes files of one type into resources.
class IAssetFileLoader {
 public:
  virtual ~IAssetFileLoader() = default;  // on any thread
  // Both on any thread. The request ends on the main thread.
  virtual void Load(std::shared_ptr<AssetRequest> request) = 0;  // from its path
  virtual void Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) = 0;
};

// Keeps assets in memory that may be wanted again.
class IAssetCache {
 public:
  virtual ~IAssetCache() = default;
  // A new handle, null when there is no such asset.
  virtual std::shared_ptr<AssetHandle> GetAssetHandle(const AssetInfo& info) = 0;
  // False when the asset is not of the cache's kind.
  virtual bool AddToCache(uint64_t fileId, const std::shared_ptr<Platform::Asset>& asset) = 0;
  // Takes the new asset of a file that it holds. False when it holds none.
  virtual bool UpdateCache(AssetHandle& handle) = 0;
  // Lets go of what it no longer keeps and nobody else holds.
  virtual void ForgetUnused() = 0;
};

}  // namespace Ostrel::Vantic::Assets
