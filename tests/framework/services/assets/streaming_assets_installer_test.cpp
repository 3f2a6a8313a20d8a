#include "framework/services/assets/streaming_assets_installer.h"

#include <gtest/gtest.h>

#include "tests/framework/services/assets/web_assets.h"

namespace Ostrel::Vantic::Assets {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct StreamingAssetsInstallerTest : testing::Test, WebAssets {
  std::vector<float> Install(const std::string& version) {
    std::vector<float> progress;
    StreamingAssetsInstaller installer({.Logger = Logger,
                                        .BackgroundWorker = Worker,
                                        .FileStorage = Services.FileStorage,
                                        .InstalledVersion = InstalledVersion},
                                       version);
    const auto routine =
        Runner.Run(installer.Install([&](float part) { progress.push_back(part); }));
    StepUntil([&] { return !routine.IsRunning(); });
    return progress;
  }
  std::filesystem::path Installed(const std::string& name) const {
    return DataFolder() / "assets_installed" / name;
  }

  PlayerPrefsLocalDataStorage Settings{Logger, "KP_", std::make_shared<Platform::SettingsStore>(),
                                       nullptr};
  LocalDataGroup Shared{Logger, "shared", Settings};
  LocalDataSetting<std::string>& InstalledVersion =
      Shared.Create<std::string>("streaming_assets_installed_version");
};

TEST_F(StreamingAssetsInstallerTest, CopiesFilesOnceForEachVersion) {
  for (int i = 1; i <= 4; ++i)
    Ship(i, "File" + std::to_string(i) + ".png", BytesOf(std::to_string(i)));
  WriteFile(Installed("old.png"), BytesOf("old"));
  EXPECT_THAT(Install("1.0"), ElementsAre(0, 0.25F, 0.5F, 0.75F, 1, 1));
  EXPECT_EQ(InstalledVersion.Get(), "1.0");
  EXPECT_EQ(Services.FileStorage->LoadFile("assets_installed/File3.png"), BytesOf("3"));
  EXPECT_FALSE(exists(Installed("old.png")));

  EXPECT_THAT(Install("1.0"), IsEmpty());
  EXPECT_THAT(Install(""), IsEmpty());
  std::filesystem::remove(Platform::Host::Current().Packed().Folder() /
                          "bundles_included/file2.png");
  EXPECT_THAT(Install("1.1"), ElementsAre(0, 0.25F, 0.5F, 0.75F, 1))
      << "a missing file counts as done";
  EXPECT_EQ(InstalledVersion.Get(), "1.1");
}

TEST_F(StreamingAssetsInstallerTest, TheGameStartsEvenIfFilesCantBeInstalled) {
  Ship(1, "a.png", PictureOf(4, {}));
  Services.FileStorage->SaveFile("assets_installed", "in the way");
  EXPECT_THAT(Install("1.0"), ElementsAre(0, 1));
  EXPECT_EQ(InstalledVersion.Get(), "") << "the next start tries to install them again";
  Start();
  Files.Names[1] = "a.png";
  EXPECT_EQ(WidthOf(*LoadToTheEnd(1)), 4) << "the file is read from the game's own folder";
}

TEST_F(StreamingAssetsInstallerTest, WithoutAListNothingIsInstalled) {
  EXPECT_THAT(Install("1.0"), IsEmpty());
  Pack("bundles_included.json", BytesOf("[{"));
  EXPECT_THAT(Install("1.0"), IsEmpty());
  EXPECT_EQ(InstalledVersion.Get(), "");
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
