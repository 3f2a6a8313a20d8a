/*
 * Checks that a bundle, a zip archive of text assets and pictures, becomes a set of linked
 * objects, that damaged archives fail in one known way, and that a bundle isn't opened again too
 * early. The first two tests write archives in memory and read them back. The last one drives the
 * unload helper frame by frame through the fixture's Runtime.
 */
#include "framework/services/assets/asset_bundle.h"

#include <gtest/gtest.h>

#include "platform/content/content.h"
#include "platform/effects/material.h"
#include "platform/effects/skeleton_data.h"
#include "platform/ui/image.h"
#include "tests/framework/services/assets/asset_world.h"
#include "tests/framework/services/assets/written_bundle.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Platform::Image;
using Platform::SkeletonData;
using Platform::Sprite;
using Platform::Template;

struct AssetBundleTest : testing::Test {
  Platform::Runtime Runtime;
};

TEST_F(AssetBundleTest, AssetsReferToEachOther) {
  AssetBundle bundle(WriteBundle({
      {"Card.tree", "object \"Card\" { Image { _sprite: \"Frame\" } }"},
      {"Hero.skeleton",
       "{ Motions: [{ Name: \"Idle\" Duration: 1.5 }] Materials: [\"Frame\" \"Other\"] }"},
      {"readme.txt", "for people"},
      {"Frame.png", PictureOf(3, {255, 0, 0, 255})},
  }));
  // Four files give three assets, in the order of the list, because readme.txt is skipped. The
  // card and the hero refer to a picture that is listed after them, so links mustn't depend on the
  // order of the files.
  const auto all = bundle.LoadAllAssets();
  ASSERT_EQ(all.size(), 3);
  const auto card = std::dynamic_pointer_cast<Template>(all[0]);
  const auto hero = std::dynamic_pointer_cast<SkeletonData>(all[1]);
  const auto frame = std::dynamic_pointer_cast<Sprite>(all[2]);
  ASSERT_TRUE(card && hero && frame);
  EXPECT_EQ(frame->Texture()->Width(), 3);
  EXPECT_EQ(card->Object().Get<Image>()->Sprite(), frame);
  EXPECT_EQ(hero->FindMotion("Idle")->Duration, 1.5F);
  EXPECT_EQ(hero->Materials[0]->MainTexture(), frame->Texture());
  // No file is called Other. The material keeps its place in the list, but has no texture.
  EXPECT_EQ(hero->Materials[1]->MainTexture(), nullptr);
  EXPECT_EQ(bundle.LoadAsset("Frame"), frame);
  EXPECT_EQ(bundle.LoadAsset("frame"), nullptr);
}

TEST_F(AssetBundleTest, DamagedFilesAreRejected) {
  EXPECT_THROW(AssetBundle(BytesOf("no zip file")), std::runtime_error);
  // A broken picture is found by the constructor already, while broken text shows up in
  // LoadAllAssets, as at the end of this test.
  EXPECT_THROW(AssetBundle(WriteBundle({{"a.png", "no picture"}})), std::runtime_error);

  const Bytes sound = WriteBundle({{"Card.tree", "object \"Card\" {}"}});
  // Changes one byte at a time. The damaged archive may still load, but if it fails, it must throw
  // std::runtime_error: another exception would leave the loop and fail the test.
  for (size_t i = 0; i < sound.size(); ++i) {
    Bytes damaged = sound;
    damaged[i] ^= 0x41;
    try {
      AssetBundle(damaged).LoadAllAssets();
    } catch (const std::runtime_error&) {
      continue;
    }
  }
  AssetBundle badText(WriteBundle({{"Card.tree", "object"}}));
  EXPECT_THROW(badText.LoadAllAssets(), std::runtime_error);
}

TEST_F(AssetBundleTest, AFileIsOpenedAgainOnlyAfterTwoFrames) {
  auto& helper = Platform::GameObject::Create("configs").Add<AssetBundleUnloadHelper>();
  const auto framesUntilOpened = [&](const std::string& name) {
    // A routine that needn't wait is over before the first step, which gives 0.
    const auto waiting = helper.StartRoutine(helper.WaitForBundleToLoad(name));
    int frames = 0;
    for (; waiting.IsRunning(); ++frames)
      Runtime.Step(0.1);
    return frames;
  };
  EXPECT_EQ(framesUntilOpened("a"), 0);
  // The wrapper is a temporary, so it is destroyed at the end of this statement, and the wait for
  // "a" begins. Asking for "b" takes no step, so both frames are still to come.
  AssetBundleWrapper(&helper, std::make_unique<AssetBundle>(WriteBundle({{"a.tree", ""}})), "a");
  EXPECT_EQ(framesUntilOpened("b"), 0);
  EXPECT_EQ(framesUntilOpened("a"), 2);
  EXPECT_EQ(framesUntilOpened("a"), 0);
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
