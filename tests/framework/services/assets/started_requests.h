#pragma once

#include <atomic>
#include <map>
#include <memory>

#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_request.h"
#include "platform/effects/texture.h"
#include "tests/framework/services/assets/asset_world.h"

namespace Ostrel::Vantic::Assets {

// Files are named by their ids, such as "7.png", unless the test sets other names.
struct TestFiles final : IFileIdToAssetConverter {
  AssetInfo Convert(uint64_t fileId) override {
    const auto name = Names.find(fileId);
    if (name != Names.end()) return {fileId, name->second};
    return fileId == 0 ? AssetInfo() : AssetInfo(fileId, std::to_string(fileId) + ".png");
  }
  AssetInfo Convert(std::string_view) override { return {}; }

  std::map<uint64_t, std::string> Names;
};

// Collects requests until the test completes them.
struct StartedRequests final : IAssetProvider, std::enable_shared_from_this<StartedRequests> {
  explicit StartedRequests(AssetWorld& world) : World(world) {}

  std::shared_ptr<AssetRequest> Enqueue(const AssetInfo& info, RequestQueue& queue,
                                        Platform::GameObject* parent) override {
    // The test may end while a job runs this function, so the function only has a weak reference.
    const auto start = [weak = weak_from_this()](auto request) {
      const auto self = weak.lock();
      if (!self) return;
      self->Started.Enqueue(std::move(request));
      ++self->Count;
    };
    auto request = std::make_shared<AssetRequest>(World.Logger, info, parent,
                                                  AssetRequest::Options{.Loading = start});
    queue.Enqueue(request);
    return request;
  }
  bool IsCachedLocally(const AssetInfo& info) override { return Local.contains(info.FileName); }
  void ClearOldCache(std::unordered_set<std::string>) override { ++Clears; }

  // Completes the next started request with a new sprite, and returns the sprite.
  std::shared_ptr<Platform::Sprite> CompleteNext() {
    World.StepUntil([&] { return Started.Count() > 0; });
    auto sprite = std::make_shared<Platform::Sprite>(std::make_shared<Platform::Texture>(
        Platform::Bitmap{512, 512, Bytes(512 * 512 * 4)}));  // a megabyte
    Started.Dequeue()->Complete(std::make_shared<AssetResourceSprite>(sprite));
    return sprite;
  }

  AssetWorld& World;
  RequestQueue Started;
  std::atomic<int> Count = 0;
  std::unordered_set<std::string> Local;
  int Clears = 0;
};

}  // namespace Ostrel::Vantic::Assets
