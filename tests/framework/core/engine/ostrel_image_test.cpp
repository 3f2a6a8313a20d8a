#include "framework/core/engine/ostrel_image.h"

#include <gtest/gtest.h>

#include <map>
#include <stdexcept>

#include "base/event.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/device/log.h"
#include "platform/fields/set_field.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Vantic {
namespace {

using Platform::GameObject;
using Platform::Sprite;

class TestHandle final : public Assets::AssetHandle {
 public:
  explicit TestHandle(uint64_t id) : _info{id} {}

  const Assets::AssetInfo& Info() const override { return _info; }
  void Release() override { --References; }
  void OnCompleted(Handler handler) override {
    if (_isCompleted) return handler(*this);
    _completed.Add(std::move(handler));
  }
  void OnUpdated(Handler handler) override { _updated.Add(std::move(handler)); }
  void Unsubscribe(const Handler& handler) override {
    if (IsDeaf) return;
    _completed.Remove(handler);
    _updated.Remove(handler);
  }

  void Complete(std::shared_ptr<Platform::Asset> asset) {
    Asset = std::move(asset);
    _isCompleted = true;
    _completed(*this);
  }
  void Update(std::shared_ptr<Platform::Asset> asset) {
    Asset = std::move(asset);
    _updated(*this);
  }

  int References = 0;
  bool IsBroken = false;
  bool IsDeaf = false;  // goes on calling those who have left
  std::shared_ptr<Platform::Asset> Asset;

 protected:
  std::shared_ptr<Platform::Asset> GetAsset() override {
    if (IsBroken) throw std::runtime_error("broken file");
    return Asset;
  }

 private:
  Assets::AssetInfo _info;
  bool _isCompleted = false;
  Base::Event<AssetHandle&> _completed;
  Base::Event<AssetHandle&> _updated;
};

class TestLoader final : public Assets::AssetsLoader {
 public:
  std::shared_ptr<Assets::AssetHandle> LoadAssetAsync(uint64_t fileId) override {
    ++Requests;
    TestHandle& handle = At(fileId);
    ++handle.References;
    return _handles[fileId];
  }
  TestHandle& At(uint64_t fileId) {
    auto& handle = _handles[fileId];
    if (!handle) handle = std::make_shared<TestHandle>(fileId);
    return *handle;
  }
  int Requests = 0;

 private:
  std::map<uint64_t, std::shared_ptr<TestHandle>> _handles;
};

class OstrelImageTest : public testing::Test {
 protected:
  OstrelImageTest() { SetField(_image, "_loading", _loading); }

  Platform::Runtime _runtime;
  TestLoader _loader;
  GameObject& _loading = GameObject::Create("loading", nullptr, false);
  OstrelImage& _image = GameObject::Create("image").Add<OstrelImage>();
  const std::shared_ptr<Sprite> _sprite = std::make_shared<Sprite>();
  const std::shared_ptr<Sprite> _other = std::make_shared<Sprite>();
};

TEST_F(OstrelImageTest, ShowsOnlyTheFileThatWasAskedForLast) {
  _image.LoadAssetAsync(_loader, 1);
  _image.LoadAssetAsync(_loader, 1);
  EXPECT_EQ(_loader.Requests, 1);
  EXPECT_TRUE(_loading.IsActive());

  _loader.At(1).IsDeaf = true;
  _image.LoadAssetAsync(_loader, 2);
  EXPECT_EQ(_loader.At(1).References, 0);
  _loader.At(1).Complete(_other);
  _loader.At(1).Update(_other);
  EXPECT_EQ(_image.Sprite(), nullptr);
  EXPECT_TRUE(_loading.IsActive());

  _loader.At(2).Complete(_sprite);
  EXPECT_EQ(_image.Sprite(), _sprite);
  EXPECT_FALSE(_loading.IsActive());
  _loader.At(2).Update(_other);
  EXPECT_EQ(_image.Sprite(), _other);

  Platform::Destroy(&_image.Object());
  _runtime.Step(0.1);
  EXPECT_EQ(_loader.At(2).References, 0);
  _loader.At(2).Update(_sprite);
}

TEST_F(OstrelImageTest, ASpriteThatIsSetEndsTheLoading) {
  SetField(_image, "_fadeIn", "true");
  _image.LoadAssetAsync(_loader, 1);
  EXPECT_EQ(_image.Alpha(), 0);
  _image.SetSprite(_sprite);
  EXPECT_EQ(_loader.At(1).References, 0);
  EXPECT_EQ(_image.Alpha(), 1);
  EXPECT_FALSE(_loading.IsActive());
  _loader.At(1).Complete(_other);
  EXPECT_EQ(_image.Sprite(), _sprite);

  _image.SetAlpha(0.4F);
  _image.SetSprite(_other);
  EXPECT_EQ(_image.Alpha(), 0.4F);
}

TEST_F(OstrelImageTest, FadesIn) {
  SetField(_image, "_fadeIn", "true");
  SetField(_image, "_fadeInDurationSec", "0.4");
  SetField(_image, "_defaultAlpha", "0.8");
  _loader.At(1).Complete(_sprite);
  _image.LoadAssetAsync(_loader, 1);
  EXPECT_EQ(_image.Alpha(), 0);
  _runtime.Step(0.1);
  EXPECT_FLOAT_EQ(_image.Alpha(), 0.2F);
  _runtime.Step(0.5);
  EXPECT_EQ(_image.Alpha(), 0.8F);
  _image.SetAlpha(0.3F);
  _runtime.Step(0.5);
  EXPECT_EQ(_image.Alpha(), 0.3F);

  SetField(_image, "_fadeInDurationSec", "0");
  _loader.At(1).Update(_other);
  _runtime.Step(0);
  EXPECT_EQ(_image.Alpha(), 0.8F) << "at once, also while the game's time stands still";
}

TEST_F(OstrelImageTest, ABrokenFileIsLoggedAndGivenUp) {
  SetField(_image, "_fadeIn", "true");
  std::string lines;
  const auto log = Platform::Log::Listen([&](auto line, auto, auto) { lines += line; });
  _image.SetSprite(_other);
  _loader.At(1).IsBroken = true;
  _image.LoadAssetAsync(_loader, 1);
  _loader.At(1).Complete(_sprite);
  EXPECT_NE(lines.find("broken file"), std::string::npos);
  EXPECT_EQ(_loader.At(1).References, 0);
  EXPECT_FALSE(_loading.IsActive());
  _runtime.Step(0.1);
  EXPECT_EQ(_image.Alpha(), 0) << "the old sprite must not come back";

  _image.LoadAssetAsync(_loader, 2);
  _loader.At(2).Complete(nullptr);
  EXPECT_EQ(_image.Sprite(), nullptr);
  EXPECT_FALSE(_loading.IsActive());
}

TEST_F(OstrelImageTest, AnImageThatWasNeverShownReleasesItsFileToo) {
  GameObject& hidden = GameObject::Create("hidden", nullptr, false);
  hidden.Add<OstrelImage>().LoadAssetAsync(_loader, 1);
  Platform::Destroy(&hidden);
  _runtime.Step(0.1);
  EXPECT_EQ(_loader.At(1).References, 0);
}

}  // namespace
}  // namespace Ostrel::Vantic
