#include "platform/scene/game_object.h"

#include <gtest/gtest.h>

#include <map>

#include "platform/device/application.h"
#include "platform/device/log.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/handle.h"
#include "platform/scene/transform.h"
#include "platform/ui/canvas.h"

namespace Platform {
namespace {

// `story` lists the hooks (such as OnAwake) that were called. `plot` contains the actions that a
// test runs inside of them.
std::string story;
std::map<std::string, std::function<void()>> plot;

class Performer : public Component {
 public:
  void OnAwake() override { Tell("awake"); }
  void OnEnabled() override { Tell("on"); }
  void OnFirstFrame() override { Tell("first"); }
  void OnUpdate() override { Tell("update"); }
  void OnLateUpdate() override { Tell("late"); }
  void OnDisabled() override { Tell("off"); }
  void OnDestroyed() override { Tell("destroyed"); }
  void OnChildrenChanged() override { Tell("children"); }
  void OnParentChanged() override { Tell("parent"); }
  void OnApplicationPause(bool isPaused) override { Tell(isPaused ? "pause" : "resume"); }

 private:
  void Tell(const std::string& what) {
    const std::string line = Object().Name() + "." + what;
    story += line + " ";
    const auto planned = plot.find(line);
    if (planned == plot.end()) return;
    const auto act = std::move(planned->second);
    plot.erase(planned);
    act();
  }
};

class ObjectTest : public testing::Test {
 protected:
  ObjectTest() {
    story.clear();
    plot.clear();
  }
  static std::string Story() { return std::exchange(story, {}); }
  static GameObject& Make(std::string name, GameObject* parent = nullptr, bool isActive = true) {
    GameObject& object = GameObject::Create(std::move(name), parent, isActive);
    object.Add<Performer>();
    return object;
  }

  Runtime _runtime;
};

TEST_F(ObjectTest, HooksRunInOrder) {
  GameObject& parent = Make("a", nullptr, false);
  GameObject& child = Make("b", &parent);
  Make("never", &parent, false);
  EXPECT_EQ(Story(), "");
  parent.SetActive(true);
  EXPECT_EQ(Story(), "a.awake a.on b.awake b.on ");
  _runtime.Step(1);
  EXPECT_EQ(Story(), "a.first b.first a.update b.update a.late b.late ");
  child.Get<Performer>()->SetEnabled(false);
  parent.SetActive(false);
  parent.SetActive(true);
  _runtime.Step(1);
  EXPECT_EQ(Story(), "b.off a.off a.on a.update a.late ");
  const Handle<Performer> handle = child.Get<Performer>();
  Destroy(&parent);
  EXPECT_TRUE(handle);
  EXPECT_TRUE(parent.IsActiveInHierarchy());
  _runtime.Step(1);
  EXPECT_EQ(Story(), "a.update a.late a.off a.destroyed b.destroyed ");
  EXPECT_FALSE(handle);
  EXPECT_THROW(handle->Object(), MissingReference);
}

// Each case changes the tree inside one of the hooks that are called after "a" and its children "b"
// and "c" have been activated.
TEST_F(ObjectTest, HooksMayChangeTheTree) {
  using Object = GameObject;
  struct Case {
    std::string Hook;
    std::function<void(Object& a, Object& b, Object& c)> Act;
    std::string Story;
  };
  for (const Case& each : std::initializer_list<Case>{
           {"a.awake", [](Object&a, Object&, Object&) { a.SetActive(false); }, "a.awake "},
           {"b.awake", [](Object&, Object&b, Object&) { b.SetActive(false); },
            "a.awake a.on b.awake a.children c.awake c.on a.first c.first a.update c.update "
            "a.late c.late "},
           {"b.on", [](Object&, Object&b, Object&) { b.SetParent(nullptr); },
            "a.awake a.on b.awake b.on a.children b.parent c.awake c.on a.first b.first c.first "
            "a.update b.update c.update a.late b.late c.late "},
           {"b.on", [](Object&a, Object&, Object&) { Make("d", &a); },
            "a.awake a.on b.awake b.on a.children d.awake d.on c.awake c.on a.first b.first "
            "d.first c.first a.update b.update d.update c.update a.late b.late d.late c.late "},
           {"a.first", [](Object&a, Object&, Object&) { Make("d", &a); },
            "a.awake a.on b.awake b.on c.awake c.on a.first a.children d.awake d.on b.first "
            "c.first d.first a.update b.update c.update d.update a.late b.late c.late d.late "},
           {"a.update",
            // The new component gets its first update in the next frame.
            [](Object&, Object&b, Object&) { b.Add<Performer>(); },
            "a.awake a.on b.awake b.on c.awake c.on a.first b.first c.first a.update b.awake b.on "
            "b.update c.update a.late b.late c.late "},
           {"a.update", [](Object&, Object&, Object&c) { Destroy(&c); },
            "a.awake a.on b.awake b.on c.awake c.on a.first b.first c.first a.update a.children "
            "b.update c.update a.late b.late c.late c.off c.destroyed a.children "},
           {"b.awake", [](Object&, Object&, Object&) { throw std::runtime_error("ignored"); },
            "a.awake a.on b.awake b.on c.awake c.on a.first b.first c.first a.update b.update "
            "c.update a.late b.late c.late "},
       }) {
    const auto log =
        Log::Listen([](auto, auto, LogType type) { EXPECT_EQ(type, LogType::Exception); });
    GameObject& a = Make("a", nullptr, false);
    GameObject& b = Make("b", &a);
    GameObject& c = Make("c", &a);
    plot[each.Hook] = [&] { each.Act(a, b, c); };
    a.SetActive(true);
    _runtime.Step(1);
    EXPECT_EQ(Story(), each.Story) << each.Hook;
    for (const auto& root : _runtime.ActiveScene().Roots())
      Destroy(root.get());
    _runtime.Step(1);
    Story();
  }
}

TEST_F(ObjectTest, LastHooksMayMoveObjects) {
  GameObject& a = Make("a");
  GameObject& b = Make("b", &a);
  GameObject& saved = Make("saved", &a);
  GameObject& late = Make("late");
  const Handle<GameObject> lateHandle = &late;
  GameObject* newcomer = nullptr;
  Handle<GameObject> newcomerHandle;
  plot["a.destroyed"] = [&] { saved.SetParent(nullptr); };
  plot["b.destroyed"] = [&] {
    late.SetParent(&a);
    b.SetParent(nullptr);  // has no effect any more
    newcomer = &Make("new", &b);
    newcomerHandle = newcomer;
  };
  Story();
  Destroy(&b);
  Destroy(&a);
  _runtime.Step(0);
  EXPECT_FALSE(lateHandle);
  EXPECT_FALSE(newcomerHandle);
  ASSERT_EQ(_runtime.ActiveScene().Roots().size(), 1u);
  EXPECT_EQ(_runtime.ActiveScene().Roots()[0].get(), &saved);
  EXPECT_TRUE(saved.IsActiveInHierarchy());
  EXPECT_NE(Story().find("late.destroyed"), std::string::npos);
}

TEST_F(ObjectTest, LastHooksRunForAllObjectsInOrder) {
  GameObject& a = Make("a");
  GameObject& b = Make("b", &a);
  Make("c", &a);
  GameObject& d = Make("d", &a);
  GameObject& e = Make("e", &b);
  plot["a.off"] = [&] { e.SetParent(&a); };      // so e is destroyed before all others
  plot["c.destroyed"] = [&] { d.MakeFirst(); };  // d moves in front of destroyed children
  plot["d.destroyed"] = [&] { Copy(b).SetName("copy"); };
  Destroy(&a);
  _runtime.Step(0);
  EXPECT_EQ(story.substr(story.find("a.off")),
            "a.off b.children e.off e.destroyed b.off c.off d.off a.destroyed b.destroyed "
            "c.destroyed d.destroyed b.awake b.on ");
}

// If an object were activated again while it is removed, OnDisabled and OnDestroyed would not be
// called a second time.
TEST_F(ObjectTest, ObjectsBeingRemovedDoNotWakeAgain) {
  GameObject& top = Make("top");
  GameObject& a = Make("a", &top);
  plot["a.destroyed"] = [&] {
    Make("late", &a);
    top.SetActive(false);
    top.SetActive(true);
  };
  Destroy(&a);
  Story();
  _runtime.Step(1);
  EXPECT_EQ(
      Story(),
      "top.first a.first top.update a.update top.late a.late a.off a.destroyed top.off top.on "
      "top.children ");
}

TEST_F(ObjectTest, ComponentsCanBeAddedAndDestroyedAlone) {
  GameObject& object = Make("a");
  Story();
  Performer& second = object.Add<Performer>();
  Destroy(&second);
  Destroy(&second);
  EXPECT_EQ(object.GetAll<Performer>().size(), 2u);
  _runtime.Step(0);
  EXPECT_EQ(object.GetAll<Performer>().size(), 1u);
  EXPECT_EQ(Story(),
            "a.awake a.on a.first a.first a.update a.update a.late a.late a.off a.destroyed ");
}

TEST_F(ObjectTest, ADestroyedComponentCanBeReplacedAtOnce) {
  GameObject& object = GameObject::Create("object");
  const Handle<Canvas> old = &object.Add<Canvas>();
  Destroy(old.Get());
  EXPECT_EQ(object.Get<Canvas>(), old.Get());
  Canvas& anew = object.GetOrAdd<Canvas>();
  EXPECT_EQ(object.Get<Canvas>(), &anew);
  EXPECT_EQ(&object.GetOrAdd<Canvas>(), &anew);
  _runtime.Step(0);
  EXPECT_FALSE(old);
  EXPECT_EQ(object.Get<Canvas>(), &anew);
}

TEST_F(ObjectTest, TreesAreOrderedAndSearched) {
  GameObject& a = Make("a");
  GameObject& b = GameObject::Create("b", &a);
  GameObject& c = Make("c", &b);
  GameObject& d = Make("d", &a, false);
  GameObject& e = Make("e", &a);
  const auto names = [&] {
    std::string text;
    for (const auto& child : a.Children())
      text += child->Name();
    return text;
  };
  e.MakeFirst();
  EXPECT_EQ(names(), "ebd");
  e.SetSiblingIndex(1);
  EXPECT_EQ(names(), "bed");
  b.MakeLast();
  EXPECT_EQ(names(), "edb");
  EXPECT_EQ(b.SiblingIndex(), 2u);
  EXPECT_EQ(b.Get<Performer>(), nullptr);
  EXPECT_EQ(b.GetInChildren<Performer>(), c.Get<Performer>());
  EXPECT_EQ(b.GetInParents<Performer>(), a.Get<Performer>());
  EXPECT_EQ(d.GetInChildren<Performer>(), nullptr);
  EXPECT_EQ(a.GetAllInChildren<Performer>().size(), 3u);
  EXPECT_EQ(a.GetAllInChildren<Performer>(true)[2], d.Get<Performer>());
  EXPECT_EQ(_runtime.Find<Performer>(), a.Get<Performer>());
  EXPECT_NE(a.InstanceId(), 0);
  EXPECT_NE(a.InstanceId(), b.InstanceId());

  std::string logged;
  const auto log = Log::Listen([&](auto message, auto, LogType) { logged = message; });
  a.SetParent(&c);
  EXPECT_EQ(logged, "a can't be moved below its own descendant c");
  Destroy(&a.Transform());
  EXPECT_EQ(logged, "An object's transform can't be destroyed");
  EXPECT_EQ(a.Parent(), nullptr);
}

TEST_F(ObjectTest, WorldTransformsIncludeAllAncestors) {
  GameObject& parent = GameObject::Create("parent");
  GameObject& child = GameObject::Create("child", &parent);
  parent.Transform().SetLocalPosition({10, 20, 5});
  parent.Transform().SetLocalRotation(90);
  parent.Transform().SetLocalScale({2, 2, 1});
  child.Transform().SetLocalPosition({3, 0, 1});
  const auto expectNear = [](const Vector3& actual, const Vector3& expected) {
    EXPECT_LT((actual - expected).Length(), 1e-4f)
        << actual.X << ' ' << actual.Y << ' ' << actual.Z;
  };
  expectNear(child.Transform().Position(), {10, 26, 6});
  expectNear(child.Transform().ToLocal({10, 26, 6}), {});
  child.SetParent(nullptr);
  expectNear(child.Transform().LocalPosition(), {10, 26, 6});
  EXPECT_EQ(child.Transform().LocalRotation(), 90);
  EXPECT_EQ(child.Transform().LocalScale(), Vector3(2, 2, 1));
  child.SetParent(&parent);
  expectNear(child.Transform().LocalPosition(), {3, 0, 1});
  child.SetParent(nullptr, false);
  expectNear(child.Transform().Position(), {3, 0, 1});
  parent.Transform().SetLocalScale({0, 1, 1});
  expectNear(parent.Transform().ToLocal({1, 2, 3}), {0, 9, -2});
}

TEST_F(ObjectTest, ChildrenOfAParentScaledToZeroKeepTheirScale) {
  GameObject& parent = GameObject::Create("parent");
  parent.Transform().SetLocalScale({0, 2, 1});
  GameObject& child = GameObject::Create("child");
  child.Transform().SetLocalScale({4, 4, 4});
  child.SetParent(&parent);
  EXPECT_EQ(child.Transform().LocalScale(), Vector3(4, 2, 4));
  EXPECT_EQ(Copy(child, nullptr, true).Transform().LocalScale(), Vector3(4, 4, 4));
  child.SetParent(nullptr);
  EXPECT_EQ(child.Transform().LocalScale(), Vector3(4, 4, 4));
}

TEST_F(ObjectTest, ADestroyedComponentCannotBeCopied) {
  GameObject& object = GameObject::Create("a");
  Performer& component = object.Add<Performer>();
  Destroy(&component);
  const size_t before = object.Scene().Roots().size();
  EXPECT_THROW(Copy(component), MissingReference);
  EXPECT_EQ(object.Scene().Roots().size(), before);
}

TEST_F(ObjectTest, AComponentCannotBeCopiedWhileItIsRemoved) {
  Performer& component = *Make("a").Get<Performer>();
  bool isRefused = false;
  plot["a.destroyed"] = [&] {
    try {
      Copy(component);
    } catch (const MissingReference&) {
      isRefused = true;
    }
  };
  Destroy(&component);
  _runtime.Step(0);
  EXPECT_TRUE(isRefused);
}

TEST_F(ObjectTest, ActiveCopiesWakeInsideTheCall) {
  GameObject& original = Make("a", nullptr, false);
  Make("b", &original);
  Destroy(&Make("leaving", &original));
  original.SetLayer(4);
  EXPECT_FALSE(Copy(original).IsActive());
  EXPECT_EQ(Story(), "");
  original.SetActive(true);
  original.Transform().SetLocalPosition({1, 2});
  GameObject& parent = GameObject::Create("parent");
  parent.Transform().SetLocalPosition({10, 10});
  Story();
  GameObject& copy = Copy(original, &parent);
  EXPECT_EQ(Story(), "a.awake a.on b.awake b.on ");
  EXPECT_EQ(copy.ChildCount(), 1u);
  EXPECT_EQ(copy.Layer(), 4);
  EXPECT_EQ(copy.Transform().Position(), Vector3(11, 12));
  EXPECT_EQ(Copy(original, &parent, true).Transform().Position(), Vector3(1, 2));
}

TEST_F(ObjectTest, ScenesWakeAndLeaveAsAWhole) {
  Scene& scene = _runtime.AddScene("Main");
  GameObject& a = GameObject::Create("a", scene);
  a.Add<Performer>();
  GameObject::Create("b", scene).Add<Performer>();
  plot["a.awake"] = [&] { EXPECT_TRUE(scene.Roots()[1]->IsActiveInHierarchy()); };
  _runtime.Step(0);
  EXPECT_EQ(Story(), "");
  _runtime.SetActiveScene(scene);
  scene.Wake();
  EXPECT_EQ(Story(), "a.awake a.on b.awake b.on ");
  _runtime.KeepAcrossScenes(a);
  EXPECT_EQ(&a.Scene(), &_runtime.PersistentScene());
  // Hooks must not remove the scene that they run in.
  plot["a.first"] = [&] { EXPECT_THROW(_runtime.RemoveScene(scene), std::logic_error); };
  _runtime.Step(0);
  EXPECT_EQ(Story(), "a.first b.first a.update b.update a.late b.late ");
  // OnDestroyed moves a child out of its parent and creates an object. Both are removed all the
  // same, because their scene is gone.
  GameObject& saved = Make("saved", scene.Roots()[0].get());
  plot["b.destroyed"] = [&] {
    saved.SetParent(nullptr);
    Make("new");
  };
  Story();
  _runtime.RemoveScene(scene);
  _runtime.Step(0);
  _runtime.Step(0);
  EXPECT_EQ(Story(),
            "b.off saved.off b.destroyed saved.destroyed a.update a.late a.update a.late ");
  EXPECT_NE(&_runtime.ActiveScene(), &_runtime.PersistentScene());
}

TEST_F(ObjectTest, FramesRunInOrder) {
  std::vector<Subscription> subscriptions;
  const auto tell = [&](FramePhase phase, std::string name) {
    subscriptions.push_back(_runtime.On(phase).Subscribe([=] { story += name + " "; }));
  };
  tell(FramePhase::Drawing, "draw");
  tell(FramePhase::Layout, "layout");
  tell(FramePhase::Animators, "animate");
  tell(FramePhase::Tweens, "tween");
  tell(FramePhase::Input, "input");
  tell(FramePhase::Loading, "load");
  const auto routine = []() -> Routine {
    co_await NextFrame();
    story += "routine ";
    co_await EndOfFrame();
    story += "end ";
  };
  GameObject& object = Make("a");
  object.Get<Performer>()->StartRoutine(routine());
  Application::Current().ReportPause(true);
  plot["a.late"] = [&] { Destroy(&object); };
  _runtime.Routines().Start(routine());
  Story();
  _runtime.Step(0.5);
  EXPECT_EQ(Story(),
            "load input a.pause a.first a.update tween routine routine animate layout a.late a.off "
            "a.destroyed layout end draw ");
  EXPECT_EQ(_runtime.Time().DeltaTime, 0.5f);
}

TEST_F(ObjectTest, RoutinesEndWhenTheirObjectBecomesInactive) {
  const auto wait = [](std::shared_ptr<int>) -> Routine { co_await WaitSeconds(100); };
  const auto held = std::make_shared<int>();
  GameObject& parent = GameObject::Create("parent");
  Performer& actor = *Make("a", &parent).Get<Performer>();
  const RoutineHandle handle = actor.StartRoutine(wait(held));
  actor.SetEnabled(false);
  EXPECT_TRUE(handle.IsRunning());
  parent.SetActive(false);
  EXPECT_FALSE(handle.IsRunning());
  EXPECT_FALSE(actor.StartRoutine(wait(held)));
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(ObjectTest, OnlyActiveComponentsAreToldOfANewParent) {
  GameObject& a = Make("a");
  GameObject& b = Make("b", &a);
  GameObject& parent = GameObject::Create("parent");
  plot["a.parent"] = [&] { b.SetActive(false); };
  Story();
  a.SetParent(&parent);
  EXPECT_EQ(Story(), "a.parent b.off a.children ");
}

// Systems are destroyed one by one, the newest first. Their destructors can still use the runtime
// and other systems.
TEST(RuntimeTest, SystemsAreDestroyedWithTheRuntime) {
  struct Cache : RuntimeSystem {
    Scene Kept{"kept"};
  };
  struct Late : RuntimeSystem {
    std::string Name = "late";
  };
  struct Early : RuntimeSystem {
    ~Early() override { story += Runtime::Current().System<Late>().Name + " "; }
  };
  struct Witness : Component {
    ~Witness() override { story += Runtime::Exists() ? "kept " : "alone "; }
  };
  story.clear();
  {
    Runtime runtime;
    runtime.System<Early>();
    runtime.System<Late>();
    GameObject::Create("x", runtime.System<Cache>().Kept).Add<Witness>();
  }
  EXPECT_EQ(story, "late kept ");
}

TEST(RuntimeTest, LeavesNothingBehind) {
  class Counter : public RuntimeSystem {
   public:
    int Frames = 0;
  };
  story.clear();
  std::vector<Handle<Performer>> handles;
  for (int i = 0; i < 10; ++i) {
    Runtime runtime;
    EXPECT_THROW(Runtime(), std::logic_error);
    EXPECT_EQ(runtime.System<Counter>().Frames++, 0);
    EXPECT_EQ(runtime.Time().FrameCount, 0);
    GameObject& object = GameObject::Create("a");
    handles.push_back(&object.Add<Performer>());
    // An object that is created while the runtime is being destroyed is never activated.
    plot["a.destroyed"] = [] { GameObject::Create("b").Add<Performer>(); };
    runtime.Step(1);
    story.clear();
  }
  EXPECT_EQ(story, "a.off a.destroyed ");
  EXPECT_FALSE(Runtime::Exists());
  for (const auto& handle : handles)
    EXPECT_FALSE(handle);
  Destroy(handles[0].Get());
}

}  // namespace
}  // namespace Platform
