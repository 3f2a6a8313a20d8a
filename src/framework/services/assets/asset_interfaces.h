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

// The interfaces between the asset system and its exchangeable parts, and those that higher layers
// implement for it.
namespace Ostrel::Vantic::Assets {

class AssetHandle;
class AssetRequest;

// Finds the file that currently belongs to an id.
class IFileIdToAssetConverter {
 public:
  virtual ~IFileIdToAssetConverter() = default;
  // Both functions return an empty AssetInfo if they don't know the file.
  virtual AssetInfo Convert(uint64_t fileId) = 0;
  virtual AssetInfo Convert(std::string_view name) = 0;
};

class IAssetsVerifier {
 public:
  virtual ~IAssetsVerifier() = default;
  // Whether this is the id's current file in the lowest quality.
  virtual bool IsValidForLowestQuality(uint64_t fileId, std::string_view fileName) = 0;
};

// Knows where files are, and creates the requests that load them. For the main thread only.
class IAssetProvider {
 public:
  using RequestQueue = Core::Threading::ConcurrentQueue<std::shared_ptr<AssetRequest>>;

  virtual ~IAssetProvider() = default;
  virtual std::shared_ptr<AssetRequest> Enqueue(const AssetInfo& info, RequestQueue& queue,
                                                Platform::GameObject* parent) = 0;
  virtual bool IsCachedLocally(const AssetInfo& info) = 0;
  // Deletes all downloaded files whose names aren't in this list.
  virtual void ClearOldCache(std::unordered_set<std::string> currentFileNames) = 0;
};

// Loads files of one type as resources.
class IAssetFileLoader {
 public:
  virtual ~IAssetFileLoader() = default;  // can run on any thread
  // Both functions can be called on any thread. The request ends on the main thread.
  virtual void Load(std::shared_ptr<AssetRequest> request) = 0;  // from request->FullPath
  virtual void Load(std::shared_ptr<AssetRequest> request, std::vector<uint8_t> data) = 0;
};

// Keeps assets in memory for reuse.
class IAssetCache {
 public:
  virtual ~IAssetCache() = default;
  // Returns a new handle, or null if the asset isn't cached.
  virtual std::shared_ptr<AssetHandle> GetAssetHandle(const AssetInfo& info) = 0;
  // Returns false if this cache isn't for assets of that type.
  virtual bool AddToCache(uint64_t fileId, const std::shared_ptr<Platform::Asset>& asset) = 0;
  // Replaces the cached asset of the same file. Returns false if the file isn't cached.
  virtual bool UpdateCache(AssetHandle& handle) = 0;
  // Releases assets that are no longer cached and that nobody else uses.
  virtual void ForgetUnused() = 0;
};

}  // namespace Ostrel::Vantic::Assets
