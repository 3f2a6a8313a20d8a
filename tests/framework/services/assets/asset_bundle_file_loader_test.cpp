#include <gtest/gtest.h>

#include "platform/scene/game_object.h"
#include "tests/framework/services/assets/web_assets.h"
#include "tests/framework/services/assets/written_bundle.h"
#include "tests/support/framework/held_jobs.h"

namespace Ostrel::Vantic::Assets {
namespace {

struct AssetBundleFileLoaderTest : testing::Test, WebAssets {
  AssetBundleFileLoaderTest() { Start(); }

  void Store(uint64_t id, const std::string& name) {
    Files.Names[id] = name;
    WriteFile(DataFolder() / "assets" / name, Bundle);
  }

  const Bytes Bundle = WriteBundle({{"small.png", PictureOf(2, {})},
                                    {"large.png", PictureOf(9, {})},
                                    {"Card.tree", "object \"Card\" {}"}});
};

TEST_F(AssetBundleFileLoaderTest, TheFileNameDeterminesTheAsset) {
  Store(1, "ui.vantic3d");
  Store(2, "ui__home__large_0123456789abcdef0123456789abcdef.vantic3d");
  Store(3, "ui__Card.vantic3d");
  Store(4, "ui__missing.vantic3d");
  EXPECT_EQ(WidthOf(*LoadToTheEnd(1)), 2) << "the first asset of the bundle";
  EXPECT_EQ(WidthOf(*LoadToTheEnd(2)), 9);
  EXPECT_EQ(LoadToTheEnd(3)->GetAsset<Platform::GameObject>()->Name(), "Card");
  EXPECT_FALSE(LoadToTheEnd(4)->HasAsset<Platform::Asset>());

  const auto handle = Loader->LoadAssetAsync(1);
  EXPECT_THAT(handle->GetAllAssets<Platform::Sprite>(), testing::IsEmpty())
      << "no assets are left, since one was taken";
}

TEST_F(AssetBundleFileLoaderTest, ReturnsAllAssetsUntilOneIsTaken) {
  Store(1, "ui.vantic3d");
  const auto handle = LoadToTheEnd(1);
  const auto all = handle->GetAllAssets<Platform::Sprite>();
  ASSERT_EQ(all.size(), 3);
  EXPECT_EQ(all[1]->Texture()->Width(), 9);
  EXPECT_EQ(all[2], nullptr) << "this asset is not a sprite";
  handle->GetAsset<Platform::Sprite>();
  EXPECT_THAT(handle->GetAllAssets<Platform::Sprite>(), testing::IsEmpty());
}

TEST_F(AssetBundleFileLoaderTest, AssetsReleasedDuringLoadingAreDropped) {
  // Holds the loading job back, which could otherwise end before the loader is shut down.
  const auto jobs = std::make_shared<Core::Threading::HeldJobs>();
  Services.BackgroundWorker = jobs;
  Start();
  Store(1, "ui.vantic3d");
  const auto handle = Loader->LoadAssetAsync(1);
  StepUntil([&] { return handle->IsLoading(); });
  Loader->ShutDown();
  EXPECT_FALSE(Loader->AllAssetsAreReleased());
  jobs->RunAll();
  StepUntil([&] { return Loader->AllAssetsAreReleased(); });
  EXPECT_FALSE(handle->HasAsset<Platform::Asset>());
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
