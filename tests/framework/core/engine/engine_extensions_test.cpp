#include <gtest/gtest.h>

#include "framework/core/engine/color_extensions.h"
#include "framework/core/engine/game_object_extensions.h"
#include "framework/core/engine/png_helper.h"
#include "framework/core/engine/read_only_list_extensions.h"
#include "framework/core/engine/texture_2d_extensions.h"
#include "framework/core/engine/vantic_serialized_dictionary.h"
#include "platform/effects/texture.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "tests/support/platform/set_field.h"

namespace Ostrel::Vantic {
namespace {

using Platform::GameObject;
using Platform::Texture;
using Platform::TextureFormat;

TEST(GameObjectExtensionsTest, IgnoresDestroyedObjects) {
  Platform::Runtime runtime;
  GameObject& root = GameObject::Create("R");
  const Platform::Handle<GameObject> child = &GameObject::Create("B", &root);
  EXPECT_EQ(GameObjectExtensions::GetHierarchy(child.Get()), "R.B");
  EXPECT_EQ(GameObjectExtensions::GetHierarchy(&root), "R");
  EXPECT_EQ(GameObjectExtensions::GetHierarchy(nullptr), "");

  GameObjectExtensions::ChangeActive(child, false);
  EXPECT_FALSE(child->IsActive());
  EXPECT_FALSE(GameObjectExtensions::DestroyedOrNull(child));

  Platform::Destroy(child.Get());
  EXPECT_TRUE(GameObjectExtensions::DestroyedOrNull(child));
  runtime.Step(0.1);
  EXPECT_TRUE(GameObjectExtensions::DestroyedOrNull(child));
  GameObjectExtensions::ChangeActive(child, true);
  GameObjectExtensions::ChangeActive(nullptr, true);
}

TEST(Texture2DExtensionsTest, CountsAllLevelsOfEveryFormat) {
  struct Case {
    TextureFormat Format;
    int Size;
    int MipCount;
    int64_t Bytes;
  };
  const Case cases[] = {
      {TextureFormat::Rgba32, 1024, 11, 5592404}, {TextureFormat::Etc2Rgba8, 1024, 11, 1398101},
      {TextureFormat::Astc6x6, 100, 1, 4624},     {TextureFormat::Bc4, 10, 1, 72},
      {TextureFormat::PvrtcRgb2, 64, 1, 1024},    {TextureFormat::Dxt1, 64, 1, 2048},
      {TextureFormat::Rgb565, 64, 2, 10240},      {TextureFormat::RgbaFloat, 16, 0, 0},
      {TextureFormat::RgbaFloat, 64, 1, 65536},   {TextureFormat::Rgb24, 64, 1, 16384},
  };
  Platform::Runtime runtime;
  for (const Case& each : cases) {
    Texture texture({each.Size, each.Size, {}});
    texture.SetFormat(each.Format);
    texture.SetMipCount(each.MipCount);
    EXPECT_EQ(Texture2DExtensions::GetMemoryUsageBytes(&texture), each.Bytes)
        << static_cast<int>(each.Format);
  }
  Texture large({16384, 16384, {}});
  large.SetFormat(TextureFormat::RgbaFloat);
  EXPECT_EQ(Texture2DExtensions::GetMemoryUsageBytes(&large), int64_t{1} << 32);
  EXPECT_EQ(Texture2DExtensions::GetMemoryUsageBytes(nullptr), 0);
  EXPECT_EQ(Texture2DExtensions::GetSizeForBlockCompressed(10, 10, 4, 16), 144);
}

TEST(PngHelperTest, AlsoEncodesTexturesInGraphicsMemory) {
  Platform::Runtime runtime;
  const std::vector<uint8_t> pixels{1, 2, 3, 255, 5, 6, 7, 8};
  Texture texture({2, 1, pixels});
  texture.MakeUnreadable();
  const auto png = Utils::PngHelper::GeneratePngFromTexture(texture);
  ASSERT_TRUE(png);
  EXPECT_EQ(Texture::FromPng(*png)->Pixels().Pixels, pixels);

  std::vector<std::string> lines;
  const auto log = Platform::Log::Listen([&](auto line, auto, auto) { lines.emplace_back(line); });
  EXPECT_FALSE(Utils::PngHelper::GeneratePngFromTexture(Texture({2, 2, {}})));
  ASSERT_EQ(lines.size(), 1);
  EXPECT_TRUE(lines[0].starts_with("cannot copy icon texture\n"));
}

TEST(ColorExtensionsTest, ConvertsToBytesAndClampsValues) {
  EXPECT_EQ(ColorExtensions::ToRGBHex({1, 0.5F, 0, 0.2F}), "#FF7F00");
  EXPECT_EQ(ColorExtensions::ToRGBHex({7, -1, std::nanf(""), 1}), "#FF0000");
}

TEST(ReadOnlyListExtensionsTest, FindsTheFirstMatch) {
  using Extensions::IReadOnlyListExtensions::IndexOf;
  const std::vector<int> list{3, 5, 8, 5};
  EXPECT_EQ(IndexOf(list, [](int each) { return each == 5; }), 1);
  EXPECT_EQ(IndexOf(list, [](int each) { return each > 8; }), -1);
}

class Prices : public VanticSerializedDictionary<std::string, int> {};

class Shop : public Platform::Component {
 public:
  void Describe(Platform::Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_prices));
  }
  void OnAwake() override { _prices.AfterLoading(); }

  Prices _prices;
};

TEST(VanticSerializedDictionaryTest, IsCopiedWithItsComponent) {
  Platform::Runtime runtime;
  Shop& shop = GameObject::Create("shop").Add<Shop>();
  shop._prices.Set("sword", 20);
  shop._prices.Set("bow", 12);
  shop._prices.BeforeSaving();
  Shop& copy = Platform::Copy(shop);
  ASSERT_EQ(copy._prices.size(), 2);
  EXPECT_EQ(copy._prices.begin()->first, "sword");
  EXPECT_EQ(copy._prices.Get("bow"), 12);
}

TEST(VanticSerializedDictionaryTest, IgnoresKeysWithoutAValue) {
  Platform::Description description;
  Prices prices;
  Platform::Fields fields(description, &prices);
  prices.Describe(fields);
  *static_cast<std::vector<std::string>*>(description.FindField("_keyData")->In(&prices)) = {
      "bow", "sword", "shield"};
  *static_cast<std::vector<int>*>(description.FindField("_valueData")->In(&prices)) = {1, 2};
  prices.AfterLoading();
  EXPECT_EQ(prices.size(), 2);
  EXPECT_FALSE(prices.Contains("shield"));
}

}  // namespace
}  // namespace Ostrel::Vantic
