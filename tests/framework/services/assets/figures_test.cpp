// Tests the figures (animated characters) of the sample game, and saves pictures of them in the
// build folder. Look at these pictures after you have changed a figure.
#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <set>

#include "framework/services/assets/asset_bundle.h"
#include "platform/device/host.h"
#include "platform/effects/material.h"
#include "platform/effects/skeleton_data.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/effects/texture.h"
#include "platform/ui/canvas.h"
#include "tests/support/paths.h"
#include "tests/support/platform/test_driver.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Platform::SkeletonData;

struct FiguresTest : testing::Test {
  // Returns all figures whose file name begins like this, sorted by file name.
  static std::vector<std::shared_ptr<SkeletonData>> Load(const std::string& beginning) {
    std::set<std::filesystem::path> paths;
    for (const auto& file : std::filesystem::directory_iterator(BuildFolder() / "content/graphics"))
      if (file.path().filename().string().starts_with(beginning)) paths.insert(file.path());
    std::vector<std::shared_ptr<SkeletonData>> figures;
    for (const auto& path : paths) {
      std::ifstream file(path, std::ios::binary);
      AssetBundle bundle({std::istreambuf_iterator<char>(file), {}});
      figures.push_back(std::dynamic_pointer_cast<SkeletonData>(bundle.LoadAllAssets().at(0)));
    }
    return figures;
  }

  Platform::GameObject& Show(const std::shared_ptr<SkeletonData>& figure, const std::string& motion,
                             size_t index) {
    auto& graphic = Platform::GameObject::Create("Figure").Add<Platform::SkeletonGraphic>();
    graphic.Object().SetParent(&Canvas, false);
    graphic.SetData(figure);
    graphic.SetAnimation(motion, true);
    graphic.FitToBounds();
    auto& rectangle = graphic.Rectangle();
    rectangle.SetLocalScale({0.32F, 0.32F, 1});
    rectangle.SetAnchoredPosition({-225.0F + 75.0F * static_cast<float>(index % 7),
                                   320.0F - 115.0F * static_cast<float>(index / 7)});
    return graphic.Object();
  }

  // Saves pictures of all figures after some frames of a motion, 42 figures on each.
  void SavePictures(const std::vector<std::shared_ptr<SkeletonData>>& figures,
                    const std::string& motion, int frames) {
    for (size_t first = 0; first < figures.size(); first += 42) {
      std::vector<Platform::GameObject*> shown;
      for (size_t i = first; i < std::min(first + 42, figures.size()); ++i)
        shown.push_back(&Show(figures.at(i), motion, i - first));
      Driver.Step(frames);
      Driver.Picture("figures_" + motion + (first == 0 ? "" : "_more") + ".png");
      for (Platform::GameObject* const object : shown)
        object->SetActive(false);
    }
  }

  Platform::Runtime Runtime;
  Platform::TestDriver Driver{Runtime};
  Platform::GameObject& Canvas = Platform::Canvas::Create();
};

TEST_F(FiguresTest, EachFigureHasPicturesAndAllMotions) {
  const auto figures = Load("figure_");
  ASSERT_GE(figures.size(), 65);
  for (const auto& figure : figures) {
    ASSERT_TRUE(figure && figure->Materials.at(0)->MainTexture())
        << "a figure or its picture is missing";
    for (const std::string name : {"idle", "talk", "attack", "skill", "hit", "death"}) {
      const Platform::SkeletonMotion* const motion = figure->FindMotion(name);
      ASSERT_TRUE(motion) << figure->Name() << ' ' << name;
      for (const auto& track : motion->Tracks)
        EXPECT_TRUE(std::ranges::count(figure->Bones, track.Bone, &Platform::SkeletonBone::Name))
            << figure->Name() << ' ' << track.Bone;
    }
  }
  SavePictures(figures, "idle", 1);
  SavePictures(figures, "attack", 18);
  SavePictures(figures, "skill", 30);
  SavePictures(figures, "hit", 5);
  SavePictures(figures, "death", 30);
}

TEST_F(FiguresTest, AHeroMovesInAllMotions) {
  const auto figures = Load("figure_odrun");
  size_t index = 0;
  for (const char* const motion : {"idle", "talk", "attack", "skill", "hit", "death"})
    Show(figures.at(0), motion, index++);
  const auto before = Driver.Picture("motions_begin.png");
  Driver.Step(20);
  const auto after = Driver.Picture("motions.png");
  EXPECT_NE(file_size(before), file_size(after));
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
