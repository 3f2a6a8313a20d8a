#include <gtest/gtest.h>

#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

class MultiSwitches : public testing::Test {
 protected:
  // Creates the layout, and returns the component of its first object.
  template <class T>
  T& Read(const std::string& layout) {
    return *Platform::ReadObject(layout, "test").Get<T>();
  }
  Platform::Runtime _runtime;
};

TEST_F(MultiSwitches, ShowTheObjectOfTheirState) {
  auto& shown = Read<MultiSwitchGameObjectActive>(R"(
    object "Switch" {
      MultiSwitchGameObjectActive { _defaultValueOnAwake: 0 _objects: ["./A" "./B"] }
      object "A" {}
      object "B" {}
    })");
  const auto seen = [&] {
    std::string names;
    for (const auto& child : shown.Object().Children())
      names += child->IsActive() ? child->Name() : "";
    return names;
  };
  EXPECT_EQ(seen(), "A");
  shown.SetState(true);
  EXPECT_EQ(seen(), "B");
  EXPECT_EQ(shown.Reading(), "1");
  Platform::Destroy(shown.Object().FindChild("A"));
  _runtime.Step(0);
  shown.SetState(0);
  EXPECT_EQ(seen(), "");
  shown.SetState(7);
  EXPECT_EQ(shown.State(), 7);
}

TEST_F(MultiSwitches, KeepAStateThatWasSetWhileInactive) {
  auto& alpha = Read<MultiSwitchCanvasGroupAlpha>(R"(
    object "Switch" {
      active: false
      CanvasGroup {}
      MultiSwitchCanvasGroupAlpha { _defaultValueOnAwake: 0 _values: [0.25 0.75] }
    })");
  alpha.SetState(1);
  alpha.Object().SetActive(true);
  EXPECT_EQ(alpha.State(), 1);
  EXPECT_EQ(alpha.Object().Get<Platform::CanvasGroup>()->Alpha(), 0.75F);
}

TEST_F(MultiSwitches, BroadcastsPassEveryStateOn) {
  auto& broadcast = Read<MultiSwitchBroadcast>(R"(
    object "Broadcast" {
      MultiSwitchBroadcast { _switches: ["./A" "./B"] }
      object "A" { MultiSwitchBroadcast { _switches: [] } }
      object "B" { MultiSwitchBroadcast { _switches: [] } }
    })");
  broadcast.SetState(3);
  EXPECT_EQ(broadcast.Object().FindChild("B")->Get<MultiSwitch>()->State(), 3);
}

}  // namespace
}  // namespace Brannick::Ui
