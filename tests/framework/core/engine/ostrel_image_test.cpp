#include "framework/core/engine/ostrel_image.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "platform/device/log.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/test_assets.h"
#include "tests/support/platform/set_field.h"

namespace Ostrel::Vantic {
namespace {

using Platform::GameObject;
using Platform::Sprite;

// A broken file: reading its content throws an exception.
struct BrokenResource final : Assets::IAssetResource {
  std::shared_ptr<Platform::Asset> Get() const override { throw std::runtime_error("broken file"); }
};

class OstrelImageTest : public testing::Test {
 protected:
  OstrelImageTest() { SetField(_image, "_loading", _loading); }

  Platform::Runtime _runtime;
  Assets::TestAssets _assets;
  GameObject& _loading = GameObject::Create("loading", nullptr, false);
  OstrelImage& _image = GameObject::Create("image").Add<OstrelImage>();
  const std::shared_ptr<Sprite> _sprite = std::make_shared<Sprite>();
  const std::shared_ptr<Sprite> _other = std::make_shared<Sprite>();
};

TEST_F(OstrelImageTest, ShowsOnlyTheFileThatWasRequestedLast) {
  _image.LoadAssetAsync(_assets.Loader, 1);
  _image.LoadAssetAsync(_assets.Loader, 1);
  EXPECT_EQ(_assets.Loads(1), 1);
  EXPECT_TRUE(_loading.IsActive());

  _image.LoadAssetAsync(_assets.Loader, 2);
  EXPECT_EQ(_assets.References(1), 0);
  _assets.Set(1, _other);
  _assets.Set(1, _other);
  EXPECT_EQ(_image.Sprite(), nullptr);
  EXPECT_TRUE(_loading.IsActive());

  _assets.Set(2, _sprite);
  EXPECT_EQ(_image.Sprite(), _sprite);
  EXPECT_FALSE(_loading.IsActive());
  _assets.Set(2, _other);
  EXPECT_EQ(_image.Sprite(), _other);
  _image.LoadAssetAsync(_assets.Loader, 3);
  EXPECT_EQ(_image.Sprite(), _other) << "the old sprite stays until the next one is loaded";
  _image.LoadAssetAsync(_assets.Loader, 2);

  Platform::Destroy(&_image.Object());
  _runtime.Step(0.1);
  EXPECT_EQ(_assets.References(2), 0);
  _assets.Set(2, _sprite);
}

TEST_F(OstrelImageTest, SettingASpriteEndsTheLoading) {
  SetField(_image, "_fadeIn", "true");
  _image.LoadAssetAsync(_assets.Loader, 1);
  EXPECT_EQ(_image.Alpha(), 0);
  _image.SetSprite(_sprite);
  EXPECT_EQ(_assets.References(1), 0);
  EXPECT_EQ(_image.Alpha(), 1);
  EXPECT_FALSE(_loading.IsActive());
  _assets.Set(1, _other);
  EXPECT_EQ(_image.Sprite(), _sprite);

  _image.SetAlpha(0.4F);
  _image.SetSprite(_other);
  EXPECT_EQ(_image.Alpha(), 0.4F);
}

TEST_F(OstrelImageTest, FadesIn) {
  SetField(_image, "_fadeIn", "true");
  SetField(_image, "_fadeInDurationSec", "0.4");
  SetField(_image, "_defaultAlpha", "0.8");
  _assets.Set(1, _sprite);
  _image.LoadAssetAsync(_assets.Loader, 1);
  EXPECT_EQ(_image.Alpha(), 0);
  _runtime.Step(0.1);
  EXPECT_FLOAT_EQ(_image.Alpha(), 0.2F);
  _runtime.Step(0.5);
  EXPECT_EQ(_image.Alpha(), 0.8F);
  _image.SetAlpha(0.3F);
  _runtime.Step(0.5);
  EXPECT_EQ(_image.Alpha(), 0.3F);

  SetField(_image, "_fadeInDurationSec", "0");
  _assets.Set(1, _other);
  _runtime.Step(0);
  EXPECT_EQ(_image.Alpha(), 0.8F) << "a fade of 0 seconds also ends while the time stands still";
}

TEST_F(OstrelImageTest, ABrokenFileIsLoggedAndReleased) {
  SetField(_image, "_fadeIn", "true");
  std::string lines;
  const auto log = Platform::Log::Listen([&](auto line, auto, auto) { lines += line; });
  _image.SetSprite(_other);
  _image.LoadAssetAsync(_assets.Loader, 1);
  _assets.SetResource(1, std::make_shared<BrokenResource>());
  EXPECT_NE(lines.find("broken file"), std::string::npos);
  EXPECT_EQ(_assets.References(1), 0);
  EXPECT_FALSE(_loading.IsActive());
  _runtime.Step(0.1);
  EXPECT_EQ(_image.Alpha(), 0) << "the old sprite must not come back";

  _image.LoadAssetAsync(_assets.Loader, 2);
  _assets.Set(2, nullptr);
  EXPECT_EQ(_image.Sprite(), nullptr);
  EXPECT_FALSE(_loading.IsActive());
}

TEST_F(OstrelImageTest, AnImageThatWasNeverShownReleasesItsFileToo) {
  GameObject& hidden = GameObject::Create("hidden", nullptr, false);
  hidden.Add<OstrelImage>().LoadAssetAsync(_assets.Loader, 1);
  Platform::Destroy(&hidden);
  _runtime.Step(0.1);
  EXPECT_EQ(_assets.References(1), 0);
}

}  // namespace
}  // namespace Ostrel::Vantic
