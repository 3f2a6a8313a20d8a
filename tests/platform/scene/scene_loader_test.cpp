#include "platform/scene/scene_loader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/scene/unused_assets.h"

namespace Platform {
namespace {

using testing::ElementsAre;

std::vector<std::string> happened;

struct Witness : Component {
  void OnAwake() override { happened.push_back(Object().Name() + " awake"); }
  void OnDestroyed() override { happened.push_back(Object().Name() + " gone"); }
};

class SceneLoaderTest : public testing::Test {
 protected:
  SceneLoaderTest() {
    happened.clear();
    for (const char* name : {"One", "Two"}) {
      _scenes.Register(name,
                       [name](Scene& scene) { GameObject::Create(name, scene).Add<Witness>(); });
    }
    _scenes.Register("Broken", [](Scene& scene) {
      GameObject::Create("Broken", scene).Add<Witness>();
      throw std::runtime_error("broken");
    });
  }

  Runtime _runtime;
  SceneLoader& _scenes = SceneLoader::Current();
};

TEST_F(SceneLoaderTest, ReplacesTheSceneInTheNextFrame) {
  _scenes.Load("One");
  EXPECT_THAT(happened, ElementsAre());
  _runtime.Step(0);
  const auto loading = _scenes.LoadAsync("Two");
  _runtime.Step(0);
  EXPECT_TRUE(loading->IsDone());
  EXPECT_THAT(happened, ElementsAre("One awake", "One gone", "Two awake"));
  EXPECT_EQ(_runtime.ActiveScene().Name(), "Two");

  _scenes.Load("One", SceneLoader::Mode::Add);
  _runtime.Step(0);
  EXPECT_EQ(_runtime.Scenes().size(), 3u) << "the persistent scene counts, too";
}

TEST_F(SceneLoaderTest, AFailedLoadKeepsTheOldScene) {
  std::vector<LogType> logged;
  const auto log = Log::Listen([&](auto, auto, LogType type) { logged.push_back(type); });
  _scenes.Load("One");
  _runtime.Step(0);
  for (const char* name : {"", "Unknown", "Broken"}) {
    const auto loading = _scenes.LoadAsync(name);
    _runtime.Step(0);
    EXPECT_TRUE(loading->IsDone());
    EXPECT_EQ(_runtime.ActiveScene().Name(), "One");
  }
  EXPECT_THAT(happened, ElementsAre("One awake"));
  EXPECT_THAT(logged, ElementsAre(LogType::Error, LogType::Error, LogType::Exception));
}

TEST_F(SceneLoaderTest, UnloadingAssetsNotifiesCaches) {
  int unloadings = 0;
  const Subscription cache = UnusedAssets::Current().Unloading.Subscribe([&] { ++unloadings; });
  const auto unload = UnusedAssets::Current().UnloadAsync();
  EXPECT_FALSE(unload->IsDone());
  _runtime.Step(0);
  _runtime.Step(0);
  EXPECT_TRUE(unload->IsDone());
  EXPECT_EQ(unloadings, 1);
}

}  // namespace
}  // namespace Platform
