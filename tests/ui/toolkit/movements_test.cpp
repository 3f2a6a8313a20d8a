#include <gmock/gmock.h>

#include "platform/animation/animator.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/effects/material.h"
#include "platform/picture/screen_lister.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/animations/animation_event_helper.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/animations/counter_animation.h"
#include "ui/toolkit/animations/fade_behaviour.h"
#include "ui/toolkit/animations/main_screen_tween.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/looks/animator_callback_helper.h"
#include "ui/toolkit/looks/bottom_menu_hide.h"
#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;

class MovementsTest : public testing::Test {
 protected:
  template <class T>
  T& Read(const std::string& layout) {
    return *Platform::ReadObject(layout, "test").Get<T>();
  }
  void Advance(double seconds) {
    for (double time = 0; time < seconds; time += 0.05)
      _runtime.Step(0.05);
  }
  Platform::Runtime _runtime;
};

TEST_F(MovementsTest, TheAnimatorIsDisabledUntilTheLastBumpEnds) {
  auto& bump = Read<BumpBehaviour>(R"(
    object "Icon" {
      RectTransform {}
      Animator {}
      BumpBehaviour { _scale: 2 _duration: 1 _amountOfBumps: 2 _parentAnimator: "Icon" }
    })");
  const auto& animator = *bump.Object().Get<Platform::Animator>();
  const auto scale = [&] { return bump.Transform().LocalScale().X; };
  bump.Bump();
  Advance(1.5);
  bump.Bump();
  EXPECT_GT(scale(), 1.2F);
  EXPECT_FALSE(animator.IsEnabled());
  Advance(2);  // the second bump hasn't ended yet
  EXPECT_GT(scale(), 1.2F);
  Advance(1);
  EXPECT_EQ(scale(), 1);
  EXPECT_TRUE(animator.IsEnabled());
}

TEST_F(MovementsTest, CountingToTheCurrentNumberStopsTheCounter) {
  CounterAnimation counter;
  std::string ends;
  counter.Update(100, 1, {.OnComplete = [&] { ends += "first "; }});
  Advance(0.5);
  const int64_t reached = counter.CurrentAmount();
  EXPECT_GT(reached, 0);
  EXPECT_LT(reached, 100);
  counter.Update(reached, 1, {.OnComplete = [&] { ends += "second "; }});
  Advance(1);
  EXPECT_EQ(counter.CurrentAmount(), reached);

  std::vector<int64_t> shown;
  counter.Update(0, 0.1F, {.OnUpdate = [&](int64_t amount) { shown.push_back(amount); }});
  Advance(0.2);
  EXPECT_EQ(shown.back(), 0);
  counter.Update(5'000'000'000, 1, {});
  counter.Complete();
  EXPECT_EQ(counter.CurrentAmount(), 5'000'000'000);
  EXPECT_EQ(ends, "second ");
}

TEST_F(MovementsTest, AReplacedFadeDoesNotCallBack) {
  auto& fade =
      Read<FadeBehaviour>("object \"Fade\" { RectTransform {} Graphic {} FadeBehaviour {} }");
  std::string ends;
  fade.FadeOut([&] { ends += "out "; });
  Advance(0.5);
  fade.FadeIn([&] { ends += "in "; });
  Advance(1.1);
  EXPECT_EQ(ends, "in ");
  EXPECT_EQ(fade.Object().Get<Platform::Graphic>()->Alpha(), 1);
}

TEST_F(MovementsTest, BarsLimitTheirValuesAndAnimateChanges) {
  auto& bar = Read<DynamicProgressBar>(
      "object \"Bar\" { RectTransform {} DynamicProgressBar { _foregroundTransform: \"./Fill\" } "
      "object \"Fill\" { RectTransform {} } }");
  const auto& fill = *bar.Object().FindChild("Fill")->Transform().AsRectangle();
  for (const auto& [value, shown] : std::vector<std::pair<float, float>>{
           {0.25F, 0.25F}, {7, 1}, {-1, 0}, {std::numeric_limits<float>::quiet_NaN(), 0}}) {
    bar.SetValue(value);
    EXPECT_EQ(fill.AnchorMax().X, shown) << value;
  }
  int ends = 0;
  bar.SetupValue(0, 0.5F, true);
  Advance(0.5);
  EXPECT_GT(fill.AnchorMax().X, 0);
  EXPECT_LT(fill.AnchorMax().X, 0.5F);
  bar.SetupValue(1, {.OnEnd = [&] { ++ends; }});
  Advance(1.1);
  EXPECT_EQ(bar.Reading(), "100%");
  EXPECT_EQ(ends, 1);
}

TEST_F(MovementsTest, ANearlyEmptyBarHasRoomForItsRoundEnds) {
  auto& bar = Read<BasicProgressBar>(R"(
    object "Bar" {
      RectTransform { _sizeDelta: (200, 30) }
      BasicProgressBar { _foregroundTransform: "./Fill" }
      object "Fill" { RectTransform { _anchorMin: (0, 0) } Plate { _radius: 15 } }
    })");
  bar.Object().SetParent(&Platform::Canvas::Create());
  for (const auto& [value, width] :
       std::vector<std::pair<float, float>>{{0.01F, 30}, {0.5F, 100}, {1, 200}}) {
    bar.SetValue(value);
    const auto list = Platform::ScreenLister(640, 640).List();
    ASSERT_EQ(list.Items.size(), 1U);
    EXPECT_EQ(std::get<Platform::DrawnBox>(list.Items[0].What).Area.Width, width);
  }
  bar.SetValue(0);
  EXPECT_TRUE(Platform::ScreenLister(640, 640).List().Items.empty());
}

TEST_F(MovementsTest, EachLevelFillsTheBarOnce) {
  auto& bar = Read<DynamicProgressBarThresholds>(
      "object \"Bar\" { RectTransform {} DynamicProgressBarThresholds { _setBarToFullOnMaxValue: "
      "true } }");
  const auto shown = [&](DynamicProgressBarThresholds::Progress progress) {
    bar.Setup(std::move(progress), false);
    return std::pair(bar.CurrentProgressValue(), bar.Value());
  };
  using Shown = std::pair<float, float>;
  EXPECT_EQ(shown({.CurrentIndex = 1, .MaxValue = 3, .Target = 50, .Thresholds = {0, 10, 100}}),
            Shown(1.5F, 0.5F));
  EXPECT_EQ(shown({.CurrentIndex = 3, .MaxValue = 3, .Target = 50, .Thresholds = {0, 10, 100}}),
            Shown(3, 1));
  EXPECT_EQ(shown({.CurrentIndex = 0, .MaxValue = 3, .Target = 5, .Thresholds = {0, 0}}),
            Shown(0, 0));
}

TEST_F(MovementsTest, GreyObjectsGetTheirColoursBack) {
  auto& grey = Read<GreyOutOnEnableBehaviour>(R"(
    object "Card" {
      RectTransform {}
      GreyOutOnEnableBehaviour { _applyOnEnable: false }
      object "Icon" { OstrelImage {} }
      object "Name" { Label { _color: (1, 0, 0, 0.5) } }
    })");
  const auto& label = *grey.Object().GetInChildren<Platform::Label>();
  const auto& image = *grey.Object().GetInChildren<Platform::Image>();
  grey.ApplyGreyscale();
  grey.ApplyGreyscale();
  EXPECT_EQ(label.Color(), (Platform::Color{1, 1, 1, 1}));
  EXPECT_EQ(image.Material()->GetFloat("_GrayscaleEffectAmount"), 1);
  grey.RevertGreyscale();
  EXPECT_EQ(label.Color(), (Platform::Color{1, 0, 0, 0.5F}));
  EXPECT_EQ(image.Material(), nullptr);
}

TEST_F(MovementsTest, AMenuReturnsAfterInterruptedAnimations) {
  auto& hide = Read<BottomMenuHide>(R"(
    object "Menu" {
      RectTransform { _anchoredPosition: (0, 10) _sizeDelta: (100, 50) }
      BottomMenuHide {}
    })");
  const auto& place = *hide.Transform().AsRectangle();
  Advance(1);
  EXPECT_EQ(place.AnchoredPosition().Y, -40);
  hide.SetEnabled(false);
  Advance(0.2);
  hide.SetEnabled(true);
  Advance(0.2);
  hide.SetEnabled(false);
  Advance(1);
  EXPECT_EQ(place.AnchoredPosition().Y, 10);
}

TEST_F(MovementsTest, AMenuCanBeHiddenAfterTheScreenChangesItsShape) {
  auto& hide = Read<BottomMenuHide>(R"(
    object "Menu" {
      RectTransform { _anchorMin: (0.5, 0) _anchorMax: (0.5, 0) _anchoredPosition: (0, 25) _sizeDelta: (100, 50) }
      BottomMenuHide { _enabled: false }
    })");
  const auto& place = *hide.Transform().AsRectangle();
  hide.SetInstantHide(true);
  for (const int height : {1920, 1300}) {
    Platform::Host::Current().Device().Screen.Resize(1080, height);
    Advance(0.1);
    hide.SetEnabled(true);
    EXPECT_NEAR(place.AnchoredPosition().Y, -25, 0.01) << height;
    hide.SetEnabled(false);
    EXPECT_NEAR(place.AnchoredPosition().Y, 25, 0.01) << height;
  }
}

TEST_F(MovementsTest, CallbacksAddedByACallbackWaitForTheNextAnimation) {
  auto& helper =
      Read<AnimatorCallbackHelper>("object \"Chest\" { Animator {} AnimatorCallbackHelper {} }");
  std::string ends;
  const AnimatorCallbackHelper::Action open = [&] {
    ends += "open ";
    helper.SetTrigger("Open", [&] { ends += "again "; });
  };
  helper.SetTrigger("", [&] { ends += "nothing "; });
  helper.SetTrigger("Open", open);
  helper.SetTrigger("Open", open);
  EXPECT_EQ(ends, "nothing ");
  Advance(0.2);
  EXPECT_EQ(ends, "nothing open again ");
}

TEST_F(MovementsTest, ClipsCallTheOperationsBoundInTheLayout) {
  auto& helper = Read<AnimationEventHelper>(R"(
    object "Chest" {
      AnimationEventHelper { _event: ["./Text".SetText("Open")] }
      object "Text" { Label {} }
    })");
  helper.InvokeEvent();
  EXPECT_EQ(helper.Object().GetInChildren<Platform::Label>()->Text(), "Open");
}

TEST_F(MovementsTest, MainScreenMenusFollowTheTabs) {
  auto& tabs = Read<TabsViewConstantNoScroll>(R"(
    object "Main" {
      RectTransform {}
      TabsViewConstantNoScroll { _tabSet: "./Tabs" _buttonSet: "./Buttons" _tabChangedSwitch: none }
      MainScreenTween {
        _homeMenuComponentsLeft: ["./Menu"]
        _homeBackgroundComponents: ["./Background"]
        _mainScreenTabsConstant: "Main"
        _homeTab: "./Tabs/Home"
        _exploreTab: "./Tabs/Explore"
      }
      object "Menu" { RectTransform { _anchoredPosition: (5, 0) } CanvasGroup {} }
      object "Background" { RectTransform { _localScale: (2, 2, 1) } }
      object "Buttons" {
        TabViewGenericButtonSet { _buttons: ["./Shop" "./Home" "./Explore"] }
        object "Shop" { TabButtonGeneric { _index: 1 } }
        object "Home" { TabButtonGeneric { _index: 2 } }
        object "Explore" { TabButtonGeneric { _index: 3 } }
      }
      object "Tabs" {
        TabsViewGenericTabSet { _tabs: ["./Shop" "./Home" "./Explore"] }
        object "Shop" { TabInstanceGeneric { _index: 1 _visibleSwitch: none } }
        object "Home" { TabInstanceGeneric { _index: 2 _visibleSwitch: none } }
        object "Explore" { TabInstanceGeneric { _index: 3 _visibleSwitch: none } }
      }
    })");
  const auto& menu = *tabs.Object().FindChild("Menu");
  const auto& background = *tabs.Object().FindChild("Background");
  const auto go = [&](int tab, double seconds) {
    tabs.NotifyButtons(tab - 1);
    Advance(seconds);
  };
  _runtime.Step(0);
  go(1, 0.05);
  EXPECT_EQ(menu.Get<Platform::CanvasGroup>()->Alpha(), 0);
  EXPECT_LT(menu.Transform().LocalPosition().X, -100);
  go(2, 0.2);
  go(1, 0.05);
  go(2, 1);
  EXPECT_EQ(menu.Get<Platform::CanvasGroup>()->Alpha(), 1);
  EXPECT_EQ(menu.Transform().LocalPosition().X, 5);
  EXPECT_EQ(background.Transform().LocalScale().X, 2);
  go(3, 0.05);
  EXPECT_EQ(menu.Transform().LocalPosition().X, 5);
}

}  // namespace
}  // namespace Brannick::Ui
