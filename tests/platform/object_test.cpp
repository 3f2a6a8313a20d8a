#include <gtest/gtest.h>

#include "platform/fields.h"
#include "platform/game_object.h"
#include "platform/handle.h"
#include "platform/log.h"
#include "platform/runtime.h"
#include "platform/scene_event.h"
#include "platform/transform.h"

namespace Platform {
namespace {

class Label;

std::string story;

// Writes down which of its hooks were called.
class Storyteller : public Component {
 public:
  void OnAwake() override { Tell("awake"); }
  void OnEnabled() override { Tell("enabled"); }
  void OnFirstFrame() override { Tell("first"); }
  void OnUpdate() override { Tell("update"); }
  void OnLateUpdate() override { Tell("late"); }
  void OnDisabled() override { Tell("disabled"); }
  void OnDestroyed() override { Tell("destroyed"); }

 private:
  void Tell(std::string_view what) { story += Object().Name() + "." + std::string(what) + " "; }
};

class ObjectTest : public testing::Test {
 protected:
  ObjectTest() { story.clear(); }
  std::string Story() { return std::exchange(story, {}); }
  Runtime _runtime;
};

TEST_F(ObjectTest, HooksComeInOrder) {
  GameObject& parent = GameObject::Create("a", nullptr, false);
  GameObject& child = GameObject::Create("b", &parent);
  parent.Add<Storyteller>();
  Handle<Storyteller> last = &child.Add<Storyteller>();
  EXPECT_EQ(Story(), "");
  parent.SetActive(true);
  EXPECT_EQ(Story(), "a.awake a.enabled b.awake b.enabled ");
  _runtime.Step(1);
  EXPECT_EQ(Story(), "a.first b.first a.update b.update a.late b.late ");
  parent.SetActive(false);
  EXPECT_EQ(Story(), "a.disabled b.disabled ");
  parent.SetActive(true);
  Destroy(&parent);
  EXPECT_TRUE(last);
  EXPECT_EQ(Story(), "a.enabled b.enabled ");
  _runtime.Step(1);
  EXPECT_EQ(Story(),
            "a.update b.update a.late b.late a.disabled b.disabled a.destroyed b.destroyed ");
  EXPECT_FALSE(last);
}

}  // namespace
}  // namespace Platform
