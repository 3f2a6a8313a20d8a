#include "framework/services/assets/development_providers.h"

#include <gtest/gtest.h>

#include "tests/framework/services/assets/web_assets.h"
#include "tests/framework/services/assets/written_bundle.h"

namespace Ostrel::Vantic::Assets {
namespace {

struct DevelopmentProvidersTest : testing::Test, WebAssets {
  void StartWith(std::shared_ptr<IAssetProvider> provider) {
    Loader = std::make_unique<AssetsLoader>(AssetsLoader::Services{
        .Logger = Logger,
        .BackgroundWorker = Worker,
        .AssetProvider = std::move(provider),
        .Converter = Files,
    });
  }
};

TEST_F(DevelopmentProvidersTest, LocallyBuiltBundlesComeBeforeTheWeb) {
  using enum Performance::DeviceGraphicsQuality;
  EXPECT_EQ(AssetBuildBundlesProvider::GenerateFileName("ui/home", Quality75),
            "ui/home.quality75.android.vantic3d");
  Start();
  const auto folder = DataFolder() / "built";
  WriteFile(folder / "home.quality50.android.vantic3d",
            WriteBundle({{"home.png", PictureOf(5, {})}}));
  const AssetBuildBundlesProvider::Parts parts{.Services = Services,
                                               .WebAssetProvider = Provider,
                                               .SoundBankFileLoader = nullptr,
                                               .GraphicQuality = [] { return Quality50; },
                                               .BuiltBundles = Platform::PackedFiles(folder)};
  EXPECT_EQ(ChooseProvider(0, parts), Provider);
  StartWith(ChooseProvider(2, parts));
  Files.Names = {{1, "i_1.0.0_home.vantic3d"}, {2, "other.png"}};
  const auto built = LoadToTheEnd(1);
  EXPECT_EQ(WidthOf(*built), 5);
  EXPECT_EQ(built->Source(), AssetSource::Local);
  const auto downloaded = Loader->LoadAssetAsync(2);
  Answer(PictureOf(6, {}));
  StepUntil([&] { return downloaded->IsCompleted(); });
  EXPECT_EQ(WidthOf(*downloaded), 6);
}

TEST_F(DevelopmentProvidersTest, TheGameRunsWithoutAssets) {
  StartWith(ChooseProvider(1, {.Services = Services}));
  EXPECT_FALSE(LoadToTheEnd(1)->HasAsset<Platform::Asset>());
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
