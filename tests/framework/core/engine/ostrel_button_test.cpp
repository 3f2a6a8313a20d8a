#include "framework/core/engine/ostrel_button.h"

#include <gtest/gtest.h>

#include "framework/core/engine/ostrel_transition.h"
#include "platform/animation/animator.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/platform/set_field.h"

namespace Ostrel::Vantic {
namespace {

using Platform::GameObject;
using Platform::SelectionState;

class OstrelButtonTest : public testing::Test {
 protected:
  // Presses and releases the button, as a pointer does.
  void Hold(HoldableOstrelButton& button, int frames) {
    Platform::PointerEvent event;
    button.OnPointerDown(event);
    for (int i = 0; i < frames; ++i)
      _runtime.Step(0.1);
    button.OnPointerUp(event);
    button.OnPointerClick(event);
  }

  Platform::Runtime _runtime;
  GameObject& _object = GameObject::Create("button", nullptr, false);
};

TEST_F(OstrelButtonTest, ALongPressHoldsAndDoesNotClick) {
  auto& button = _object.Add<HoldableOstrelButton>();
  SetField(button, "_tapTimeThreshold", "0.45");
  _object.SetActive(true);
  std::string events;
  button.OnClick().Add([&] { events += "click;"; });
  button.HoldBeginEvent().Add([&] { events += "begin;"; });
  button.HoldEndEvent().Add([&] { events += "end;"; });

  Hold(button, 3);
  EXPECT_EQ(events, "click;");
  Hold(button, 8);
  EXPECT_EQ(events, "click;begin;end;");
  button.SetInteractable(false);
  Hold(button, 3);
  Hold(button, 8);
  button.SetInteractable(true);
  EXPECT_EQ(events, "click;begin;end;");

  Platform::PointerEvent event;
  button.OnPointerDown(event);
  _object.SetActive(false);
  _object.SetActive(true);
  for (int i = 0; i < 8; ++i)
    _runtime.Step(0.1);
  EXPECT_EQ(events, "click;begin;end;") << "the press ended when the button was hidden";

  button.SetOnlyClickedAction([&] { events = "only"; });
  Hold(button, 1);
  EXPECT_EQ(events, "only");
}

TEST_F(OstrelButtonTest, TintsAllGraphicsOfItsTransition) {
  auto& first = GameObject::Create("first", &_object).Add<Platform::Graphic>();
  auto& second = GameObject::Create("second", &_object).Add<Platform::Graphic>();
  auto& targets = _object.Add<MultiImageTargetGraphicsGetter>();
  SetField(targets, "_transform", _object.Add<Platform::RectTransform>());
  _object.Add<ColorTintTransition>();
  auto& button = _object.Add<OstrelButton>();
  SetField(button, "_transition", "None");
  Platform::SelectionColors colors;
  colors.Disabled = {0.5F, 0.4F, 0.2F, 1};
  colors.Multiplier = 2;
  colors.FadeDuration = 0;
  button.SetColors(colors);
  _object.SetActive(true);
  button.SetInteractable(false);
  EXPECT_EQ(first.Tint(), (Platform::Color{1, 0.8F, 0.4F, 2}));
  EXPECT_EQ(second.Tint(), first.Tint());
}

TEST_F(OstrelButtonTest, SetsTheTriggerOfItsStateOnTheCustomAnimator) {
  GameObject& figure = GameObject::Create("figure");
  auto& animator = figure.Add<Platform::Animator>();
  animator.SetTable(
      {.Clips = {{.Name = "off", .Duration = 1}, {.Name = "on", .Duration = 1}},
       .Rules = {{.Name = "Disabled", .Clip = "off"}, {.Name = "Normal", .Clip = "on"}}});
  SetField(_object.Add<CustomAnimatorProvider>(), "_animator", animator);
  _object.Add<AnimationTransition>();
  auto& toggle = _object.Add<OstrelToggle>();
  _object.SetActive(true);
  toggle.SetInteractable(false);
  _runtime.Step(0.1);
  ASSERT_TRUE(animator.CurrentClip());
  EXPECT_EQ(animator.CurrentClip().Clip->Name, "off")
      << "the trigger of the earlier state was reset";
}

TEST_F(OstrelButtonTest, ReturnsToNormalWhenAParentGroupIsEnabledAgain) {
  GameObject& panel = GameObject::Create("panel");
  auto& group = panel.Add<Platform::CanvasGroup>();
  _object.SetParent(&panel);
  auto& button = _object.Add<OstrelButton>();
  _object.SetActive(true);
  Platform::PointerEvent event;
  button.OnPointerDown(event);
  EXPECT_EQ(button.State(), SelectionState::Pressed);
  group.SetInteractable(false);
  EXPECT_EQ(button.State(), SelectionState::Disabled);
  group.SetInteractable(true);
  EXPECT_EQ(button.State(), SelectionState::Normal);
}

}  // namespace
}  // namespace Ostrel::Vantic
