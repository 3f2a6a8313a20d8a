// Tests components that change the tree at random from inside every routine and every hook, such as
// OnUpdate. Even so, hooks must be called in the right order, and the tree must stay consistent.
#include <gtest/gtest.h>

#include <random>

#include "platform/device/log.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene_loader.h"
#include "platform/scene/transform.h"

namespace Platform {
namespace {

std::mt19937 chance;
int objects = 0;

size_t Pick(size_t count) {
  return chance() % count;
}

GameObject& AnyObject() {
  const auto all = Runtime::Current().FindAll<Transform>(true);
  return all[Pick(all.size())]->Object();
}

class Troublemaker : public Component {
 public:
  Troublemaker() { ++objects; }
  ~Troublemaker() override {
    EXPECT_TRUE(_state == "new" || _state == "destroyed") << _state;
    --objects;
  }
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_friend));
  }

  void OnAwake() override { Become("new", "awake"); }
  void OnEnabled() override { Become("awake off", "on"); }
  void OnFirstFrame() override {
    EXPECT_FALSE(std::exchange(_hadFirstFrame, true));
    Become("on", "on");
  }
  void OnUpdate() override {
    EXPECT_TRUE(_hadFirstFrame);
    Become("on", "on");
  }
  void OnLateUpdate() override { Become("on", "on"); }
  void OnDisabled() override { Become("on", "off"); }
  void OnDestroyed() override { Become("awake off", "destroyed"); }
  void OnChildrenChanged() override { EXPECT_EQ(_state, "on"); }

  bool IsConsistent() const {
    return (_state == "on") == IsActiveAndEnabled() && _state != "destroyed";
  }

 private:
  void Become(std::string_view expected, std::string_view state) {
    EXPECT_NE(expected.find(_state), std::string_view::npos) << _state << " becomes " << state;
    _state = state;
    MakeTrouble();
  }

  Routine KeepMakingTrouble(std::shared_ptr<int> held) {
    for (; *held > 0; --*held) {
      EXPECT_TRUE(Object().IsActiveInHierarchy());
      MakeTrouble();
      if (Pick(2) == 0) {
        co_await NextFrame();
      } else if (Pick(2) == 0) {
        co_await EndOfFrame();
      } else {
        Routine nested = KeepMakingTrouble(std::make_shared<int>(2));
        co_await nested;
      }
    }
  }

  void MakeTrouble() {
    static int depth = 0;
    if (depth > 3 || Pick(3) > 0) return;
    ++depth;
    const std::shared_ptr<void> leaving(nullptr, [](void*) { --depth; });
    GameObject& object = AnyObject();
    switch (Pick(16)) {
      case 0:
      case 1:
        object.SetActive(!object.IsActive());
        break;
      case 2:
        SetEnabled(!IsEnabled());
        break;
      case 3:
        if (objects < 200) Copy(object, &Object());
        break;
      case 4:
        if (objects < 200) GameObject::Create("new", &object).Add<Troublemaker>()._friend = this;
        break;
      case 5:
        if (!object.IsBelow(Object())) Object().SetParent(&object);
        break;
      case 6:
        object.SetParent(nullptr);
        break;
      case 7:
        object.SetSiblingIndex(Pick(5));
        break;
      case 8:
        Destroy(&object);
        break;
      case 9:
        Destroy(_friend ? _friend.Get() : this);
        break;
      case 10:
        if (objects < 200) object.Add<Troublemaker>();
        break;
      case 11:
        Runtime::Current().KeepAcrossScenes(object);
        break;
      case 12:
        if (Pick(4) == 0) SceneLoader::Current().Load("next", SceneLoader::Mode(Pick(2)));
        break;
      case 13:
        throw std::runtime_error("trouble");
      case 14:
        if (_friend) _friend->StopRoutines();
        break;
      default:
        StartRoutine(KeepMakingTrouble(std::make_shared<int>(5)));
    }
  }

  std::string_view _state = "new";
  bool _hadFirstFrame = false;
  Handle<Troublemaker> _friend;
};

void CheckTree(const GameObject& object, bool isParentActive) {
  ASSERT_EQ(object.IsActiveInHierarchy(), isParentActive && object.IsActive());
  for (const auto* component : object.GetAll<Troublemaker>())
    ASSERT_TRUE(component->IsConsistent());
  for (const auto& child : object.Children()) {
    ASSERT_EQ(child->Parent(), &object);
    CheckTree(*child, object.IsActiveInHierarchy());
  }
}

TEST(LifeCycleTest, HooksMayChangeAnythingAtRandom) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  for (unsigned seed = 0; seed < 100; ++seed) {
    SCOPED_TRACE(seed);
    chance.seed(seed);
    {
      Runtime runtime;
      SceneLoader::Current().Register("next", [](Scene& scene) {
        for (int i = 0; i < 5; ++i)
          GameObject::Create("root", scene).Add<Troublemaker>();
      });
      for (int frame = 0; frame < 30; ++frame) {
        for (int i = 0; i < 3; ++i)
          GameObject::Create("root").Add<Troublemaker>();
        runtime.Step(0.1);
        for (const auto& scene : runtime.Scenes()) {
          for (const auto& root : scene->Roots())
            CheckTree(*root, true);
        }
        if (testing::Test::HasFailure()) return;
      }
    }
    ASSERT_EQ(objects, 0);
  }
}

}  // namespace
}  // namespace Platform
