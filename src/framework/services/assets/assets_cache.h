/*
 * Holds assets in two ways: strong pointers in a list ordered by last use, and weak pointers by
 * file id, which also find assets that have left the list. Adding an asset can push older ones out
 * of the list into a second list of strong pointers, which keeps them alive until ForgetUnused. A
 * lookup tries the ordered list first and then the weak pointers.
 */
#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <memory>
#include <numeric>
#include <unordered_map>
#include <vector>

#include "framework/core/log/logger.h"
#include "framework/core/utils/string_formatter.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/cached_asset.h"

namespace Ostrel::Vantic::Assets {

// Keeps the most recently used assets of one type, up to a total size. When that is reached, only
// the newer half is kept. A removed asset can still be found as long as somebody uses it, and in
// any case until unused assets are unloaded next time.
template <std::derived_from<Platform::Asset> TAsset,
          std::derived_from<ICachedAsset<TAsset>> TCached>
class AssetsCache final : public IAssetCache {
 public:
  // The limit is given in megabytes and kept in bytes: 100 becomes 104,857,600.
  AssetsCache(std::shared_ptr<Core::IOstrelLogger> logger, int64_t maxCacheSizeMB)
      : _logger(std::move(logger)), _maxCacheSizeBytes(maxCacheSizeMB << 20) {
    _logger->Info("cache size (MB): " + ToText(_maxCacheSizeBytes));
  }

  std::shared_ptr<AssetHandle> GetAssetHandle(const AssetInfo& info) override {
    auto asset = GetFromCache(info.ID);
    if (!asset) return nullptr;
    _logger->Info("getting asset handle for: " + info.ToString());
    auto handle = std::make_shared<AssetHandle>(_logger, info);
    handle->SetInstantiatedAsset(std::move(asset), AssetSource::Cache);
    return handle;
  }

  // Returning false for an asset of another type lets a caller offer the asset to several caches
  // in turn.
  bool AddToCache(uint64_t fileId, const std::shared_ptr<Platform::Asset>& asset) override {
    const auto fitting = std::dynamic_pointer_cast<TAsset>(asset);
    if (fileId == 0 || !fitting) return false;
    if (const auto present = Find(fileId); present != _cache.end()) {
      _references[fileId] = fitting;
      return true;
    }
    TCached cached;
    cached.SetCachedData(fitting);
    // Refers to the asset that TCached hands out, which may be a copy of the original. This must
    // be read before `cached` is moved into the list.
    _references[fileId] = cached.CachedData();
    _cache.push_back({fileId, std::move(cached)});
    ReleaseOldest();
    return true;
  }

  // Drops the old asset and its weak pointer, so that later lookups can't return the outdated
  // version. The result is false if the asset wasn't in the list, and the caller can then ask the
  // next cache. A released handle has nothing to add, but still counts as handled.
  bool UpdateCache(AssetHandle& handle) override {
    const uint64_t fileId = handle.Info().ID;
    _references.erase(fileId);
    if (std::erase_if(_cache, [&](const Entry& e) { return e.FileId == fileId; }) == 0)
      return false;
    return handle.IsReleased() || AddToCache(fileId, handle.GetAsset<TAsset>());
  }

  void ForgetUnused() override {
    // A use count of 1 means that only this list holds the asset. This step comes first, because
    // removing the last strong pointer makes the weak pointer expire, and the next line then
    // removes that too.
    std::erase_if(_evicted, [](const auto& asset) { return asset.use_count() == 1; });
    std::erase_if(_references, [](const auto& each) { return each.second.expired(); });
  }

  // Returns null if the asset isn't found.
  std::shared_ptr<TAsset> GetFromCache(uint64_t fileId) {
    if (const auto present = Find(fileId); present != _cache.end()) {
      // Moves the found entry to the end and keeps the order of the others: A B C D becomes A C D
      // B when B is used.
      std::rotate(present, present + 1, _cache.end());
      return _cache.back().Asset.CachedData();
    }
    const auto known = _references.find(fileId);
    // An asset found this way isn't put back into the list. The result is null if it has been
    // destroyed in the meantime.
    return known == _references.end() ? nullptr : known->second.lock();
  }

  int64_t CurrentCacheSizeBytes() const {
    return std::accumulate(_cache.begin(), _cache.end(), int64_t{0},
                           [](int64_t sum, const Entry& entry) { return sum + SizeOf(entry); });
  }

 private:
  struct Entry {
    uint64_t FileId;
    TCached Asset;
  };
  using Entries = std::vector<Entry>;

  static std::string ToText(int64_t bytes) {
    return Core::Utils::StringFormatter::BytesToHumanReadable(bytes, 2);
  }
  static int64_t SizeOf(const Entry& entry) {
    // A negative size counts as 0, so that it can't offset the sizes of other entries.
    return std::max<int64_t>(entry.Asset.SizeInBytes(), 0);
  }
  typename Entries::iterator Find(uint64_t fileId) {
    return std::ranges::find(_cache, fileId, &Entry::FileId);
  }

  // Walks from the newest entry to the older ones and stops at the first that would exceed half of
  // the limit. With a limit of 100 and sizes 40, 30, 20, 10 from oldest to newest, the total
  // reaches the limit, 10 and 20 are kept, and 30 would make 60, so 30 and 40 are removed.
  void ReleaseOldest() {
    const int64_t size = CurrentCacheSizeBytes();
    _logger->Info("current size: " + ToText(size));
    if (size < _maxCacheSizeBytes) return;
    int64_t kept = 0;
    auto oldest = _cache.end();
    while (oldest != _cache.begin() &&
           kept + SizeOf(*std::prev(oldest)) <= _maxCacheSizeBytes / 2) {
      kept += SizeOf(*--oldest);
    }
    // Must come before the erase, which could otherwise destroy assets that nobody uses at the
    // moment.
    for (auto evicted = _cache.begin(); evicted != oldest; ++evicted)
      _evicted.push_back(evicted->Asset.CachedData());
    _cache.erase(_cache.begin(), oldest);
    _logger->Info("releasing cache size, prev size: " + ToText(size) +
                  " current size: " + ToText(kept));
  }

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const int64_t _maxCacheSizeBytes;
  Entries _cache;  // the most recently used one is last
  std::unordered_map<uint64_t, std::weak_ptr<TAsset>> _references;
  std::vector<std::shared_ptr<TAsset>> _evicted;  // removed since unused assets were last unloaded
};

}  // namespace Ostrel::Vantic::Assets
