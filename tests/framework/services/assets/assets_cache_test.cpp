/*
 * Checks how the cache of sprites keeps to its budget, here four megabytes, and what happens to
 * the assets it drops. The tests fill it with sprites of known size, then look at the byte count
 * and at what can still be found. A dropped asset stays within reach until ForgetUnused is called,
 * and after that only if it is still in use.
 */
#include "framework/services/assets/assets_cache.h"

#include <gtest/gtest.h>

#include "platform/frame/runtime.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Platform::Sprite;

struct AssetsCacheTest : testing::Test {
  // Adds a sprite with this many rows of 1024 pixels. 256 rows take one megabyte.
  std::shared_ptr<Sprite> Add(uint64_t id, int rows) {
    // Four bytes for each of 1024 pixels make 4096 bytes per row, so 256 rows take 1048576 bytes,
    // or 1 << 20.
    const Platform::Bitmap image{1024, rows, std::vector<uint8_t>(size_t{4096} * rows)};
    auto sprite = std::make_shared<Sprite>(std::make_shared<Platform::Texture>(image));
    EXPECT_TRUE(Cache.AddToCache(id, sprite));
    return sprite;
  }

  Platform::Runtime Runtime;
  AssetsCache<Sprite, CachedSprite> Cache{std::make_shared<Core::RecordingLogger>(), 4};
};

TEST_F(AssetsCacheTest, AFullCacheDropsItsOlderHalf) {
  for (uint64_t id = 1; id <= 3; ++id)
    Add(id, 256);
  // Looking up file 1 makes it newer than 2 and 3.
  Cache.GetFromCache(1);
  EXPECT_EQ(Cache.CurrentCacheSizeBytes(), 3 << 20);
  // The fourth megabyte fills the cache, and the oldest files go until half of the budget is left.
  // These are 2 and 3, so 1 and 4 remain.
  Add(4, 256);
  EXPECT_EQ(Cache.CurrentCacheSizeBytes(), 2 << 20);
  Cache.ForgetUnused();
  for (const uint64_t id : {1, 4})
    EXPECT_TRUE(Cache.GetFromCache(id)) << id;
  for (const uint64_t id : {2, 3})
    EXPECT_FALSE(Cache.GetFromCache(id)) << id;

  // Three megabytes on top of two exceed the budget. Without 1 and 4 there are still three, more
  // than the half that may stay, so the new file goes as well.
  Add(5, 768);
  EXPECT_EQ(Cache.CurrentCacheSizeBytes(), 0)
      << "files larger than half of the budget aren't cached";
}

TEST_F(AssetsCacheTest, DroppedAssetsAreFoundUntilUnusedOnesAreUnloaded) {
  auto held = Add(1, 512);
  Add(2, 512);
  ASSERT_EQ(Cache.CurrentCacheSizeBytes(), 2 << 20);
  Add(3, 1024);
  ASSERT_EQ(Cache.CurrentCacheSizeBytes(), 0);
  // File 2 was dropped, but is still found. Looking it up doesn't put it back, so ForgetUnused
  // removes it, while file 1 survives because the test holds it.
  EXPECT_TRUE(Cache.GetFromCache(2));
  Cache.ForgetUnused();
  EXPECT_FALSE(Cache.GetFromCache(2));
  EXPECT_EQ(Cache.GetFromCache(1), held);
  held = nullptr;
  // Giving up the last use isn't enough to lose the asset: it goes with the next ForgetUnused.
  EXPECT_TRUE(Cache.GetFromCache(1));
  Cache.ForgetUnused();
  EXPECT_FALSE(Cache.GetFromCache(1));
}

TEST_F(AssetsCacheTest, ABetterAssetAlsoReplacesADroppedOne) {
  const auto held = Add(1, 1024);
  ASSERT_EQ(Cache.CurrentCacheSizeBytes(), 0);
  AssetHandle better(std::make_shared<Core::RecordingLogger>(), {1, "a.png"});
  better.SetInstantiatedAsset(std::make_shared<Sprite>(), AssetSource::Remote);
  // The old sprite is no longer in the cache, so there is nothing to replace and the result is
  // false. It is still held, though, and would be found under its ID if the update didn't remove
  // it.
  EXPECT_FALSE(Cache.UpdateCache(better));
  EXPECT_FALSE(Cache.GetFromCache(1));
}

TEST_F(AssetsCacheTest, StoresOnlyAssetsOfItsTypeWithAnId) {
  // An ID of 0, an asset of another type and a null asset are each refused, so the cache has no
  // handle for file 1 afterwards.
  EXPECT_FALSE(Cache.AddToCache(0, std::make_shared<Sprite>()));
  EXPECT_FALSE(Cache.AddToCache(1, std::make_shared<Platform::Texture>()));
  EXPECT_FALSE(Cache.AddToCache(1, nullptr));
  EXPECT_EQ(Cache.GetAssetHandle({1, "a.png"}), nullptr);
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
