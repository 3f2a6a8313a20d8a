#include "framework/services/assets/assets_loader.h"

#include <gtest/gtest.h>

#include "framework/services/assets/assets_cache.h"
#include "platform/effects/texture.h"
#include "platform/scene/unused_assets.h"
#include "tests/framework/services/assets/started_requests.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Platform::Sprite;
using SpriteCache = AssetsCache<Sprite, CachedSprite>;

struct AssetsLoaderTest : testing::Test, AssetWorld {
  void StepSome() {
    for (int i = 0; i < 20; ++i) {
      Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  std::vector<std::unique_ptr<IAssetCache>> MakeCaches() {
    std::vector<std::unique_ptr<IAssetCache>> caches;
    caches.push_back(std::make_unique<SpriteCache>(Logger, 10));
    return caches;
  }
  void UnloadUnused() {
    const auto unloading = Platform::UnusedAssets::Current().UnloadAsync();
    StepUntil([&] { return unloading->IsDone(); });
  }

  TestFiles Files;
  const std::shared_ptr<StartedRequests> Provider = std::make_shared<StartedRequests>(*this);
  AssetsLoader Loader{{.Logger = Logger,
                       .BackgroundWorker = Worker,
                       .AssetProvider = Provider,
                       .Converter = Files,
                       .AssetCaches = MakeCaches(),
                       .MaxConcurrentAssetsLoading = 2}};
};

TEST_F(AssetsLoaderTest, EachFileIsLoadedOnlyOnce) {
  const auto first = Loader.LoadAssetAsync(1);
  EXPECT_EQ(Loader.LoadAssetAsync(1), first);
  EXPECT_EQ(first->ReferenceCount(), 2);
  const auto sprite = Provider->CompleteNext();
  EXPECT_EQ(first->GetAsset<Sprite>(), sprite);
  EXPECT_EQ(Provider->Count, 1);
  first->Release();
  first->Release();
  EXPECT_NE(Loader.LoadAssetAsync(1), first) << "a released handle isn't reused";
}

TEST_F(AssetsLoaderTest, InvalidFilesCompleteWithoutAnAsset) {
  Files.Names = {{5, ""}, {6, "../perf/a.png"}};
  for (const uint64_t id : {0, 5, 6}) {
    const auto handle = Loader.LoadAssetAsync(id);
    EXPECT_TRUE(handle->IsCompleted());
    EXPECT_TRUE(handle->IsReleased());
    EXPECT_EQ(handle->ReferenceCount(), 0);
    EXPECT_FALSE(handle->HasAsset<Sprite>());
  }
  EXPECT_THAT(Logger->TakeLines(),
              testing::Contains(testing::StartsWith("Error: invalid name of an asset file")));
  EXPECT_EQ(Loader.LoadingCount(), 0);
}

TEST_F(AssetsLoaderTest, LimitsSimultaneousRequests) {
  Loader.PauseLoading();
  for (uint64_t id = 1; id <= 4; ++id)
    Loader.LoadAssetAsync(id);
  StepSome();
  EXPECT_EQ(Provider->Count, 0);
  EXPECT_EQ(Loader.LoadingCount(), 4);
  Loader.LoadAssetAsync(2)->ForceRelease();  // this request isn't needed any more

  Loader.ResumeLoading();
  StepUntil([&] { return Provider->Count == 2; });
  StepSome();
  EXPECT_EQ(Provider->Count, 2);
  EXPECT_TRUE(Loader.IsCurrentlyLoadingAsset());
  Provider->CompleteNext();
  StepUntil([&] { return Provider->Count == 3; });
  Provider->CompleteNext();
  EXPECT_EQ(Provider->Started.Peek()->AssetInfo.ID, 4);
  Provider->CompleteNext();
  EXPECT_FALSE(Loader.IsLoading());
}

TEST_F(AssetsLoaderTest, TheCacheReturnsReleasedAssets) {
  const auto first = Loader.LoadAssetAsync(1);
  const auto sprite = Provider->CompleteNext();
  first->Release();
  const auto again = Loader.LoadAssetAsync(1);
  EXPECT_EQ(again->GetAsset<Sprite>(), sprite);
  EXPECT_EQ(again->Source(), AssetSource::Cache);
  EXPECT_EQ(again->ReferenceCount(), 2);
  again->Release();
  EXPECT_EQ(Loader.LoadAssetAsync(1), again);
  UnloadUnused();
  EXPECT_FALSE(again->IsReleased());

  again->Release();
  UnloadUnused();
  EXPECT_TRUE(again->IsReleased()) << "otherwise the cache could exceed its limit";
  EXPECT_EQ(Provider->Count, 1);
}

TEST_F(AssetsLoaderTest, TheCacheReturnsTheBetterFile) {
  const auto handle = Loader.LoadAssetAsync(1);
  Provider->CompleteNext();
  const auto better = std::make_shared<Sprite>();
  const auto updated = std::make_shared<AssetHandle>(Logger, handle->Info());
  updated->SetResource(std::make_shared<AssetResourceSprite>(better), AssetSource::Remote);
  handle->UpdateResource(*updated);
  EXPECT_EQ(handle->GetAsset<Sprite>(), better);
  handle->Release();
  EXPECT_EQ(Loader.LoadAssetAsync(1)->GetAsset<Sprite>(), better);
}

TEST_F(AssetsLoaderTest, PreDownloadsOnlyMissingFiles) {
  Provider->Local = {"1.png"};
  int calls = 0;
  const Base::Callback<void()> count([&] { ++calls; });
  Loader.PreDownload(1, count);
  EXPECT_EQ(calls, 1);
  Loader.PreDownload(2, count);
  EXPECT_EQ(calls, 1);
  Provider->CompleteNext();
  EXPECT_EQ(calls, 2);
  EXPECT_TRUE(Loader.AllAssetsAreReleased());
}

TEST_F(AssetsLoaderTest, OldFilesAreDeletedOncePerRun) {
  Loader.ClearOldFiles({});
  EXPECT_TRUE(Loader.IsClearRequired());
  Loader.ClearOldFiles({"a"});
  Loader.ClearOldFiles({"b"});
  EXPECT_EQ(Provider->Clears, 1);
}

TEST_F(AssetsLoaderTest, AShutdownWaitsOnlyForFilesThatAreBeingRead) {
  const auto loaded = Loader.LoadAssetAsync(1);
  Provider->CompleteNext();
  const auto opening = Loader.LoadAssetAsync(2);
  StepUntil([&] { return Provider->Count == 2; });
  opening->StartLoading();
  Loader.LoadAssetAsync(3);
  EXPECT_FALSE(Loader.AllAssetsAreReleased());
  Loader.ShutDown();
  EXPECT_TRUE(loaded->IsReleased());
  EXPECT_FALSE(Loader.AllAssetsAreReleased());
  Provider->CompleteNext();
  EXPECT_TRUE(Loader.AllAssetsAreReleased());
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
