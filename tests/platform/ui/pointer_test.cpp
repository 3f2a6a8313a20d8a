#include <gmock/gmock.h>

#include "platform/device/host.h"
#include "platform/picture/screen_picture.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/input.h"
#include "platform/ui/mask.h"
#include "platform/ui/ray_casts.h"
#include "ui_fixture.h"

namespace Platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> told;

std::vector<std::string> TakeTold() {
  return std::exchange(told, {});
}

void Tell(const Component& component, std::string_view what) {
  told.push_back(component.Object().Name() + ' ' + std::string(what));
}

struct Presser : Component, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler {
  void OnPointerDown(PointerEvent&) override { Tell(*this, "down"); }
  void OnPointerUp(PointerEvent& event) override { Tell(*this, event.IsDragging ? "lost" : "up"); }
  void OnPointerClick(PointerEvent&) override { Tell(*this, "click"); }
};

struct Dragger : Component, IBeginDragHandler, IDragHandler, IEndDragHandler {
  void OnBeginDrag(PointerEvent& event) override {
    Tell(*this, "begins by " + std::to_string(static_cast<int>(event.Delta.X)));
  }
  void OnDrag(PointerEvent& event) override {
    Tell(*this, "at " + std::to_string(static_cast<int>(event.Position.X)));
  }
  void OnEndDrag(PointerEvent&) override { Tell(*this, "ends"); }
};

struct PressCounter : Component, IPointerDownHandler {
  void OnPointerDown(PointerEvent&) override { Tell(*this, "down"); }
};

class PointerTest : public UiFixture {
 protected:
  PointerTest() { told.clear(); }

  std::string HitAt(Vector2 fromMiddle) const {
    const Graphic* const hit = RayCasts::Current().Topmost(fromMiddle + Vector2{500, 500});
    return hit ? hit->Object().Name() : "";
  }
};

TEST_F(PointerTest, EachEventGoesToTheNearestObjectThatHandlesIt) {
  GameObject& list = Make("list", {-200, -200, 400, 400});
  list.Add<Graphic>();
  list.Add<Dragger>();
  GameObject& card = Make("card", {-50, -50, 100, 100}, &list);
  card.Add<Presser>();
  Make<Graphic>("icon", {-20, -20, 40, 40}, &card);

  EXPECT_TRUE(_driver.Tap("icon"));
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up", "card click"));

  ASSERT_TRUE(_driver.Press("icon"));
  _driver.MoveBy({5, 0}, 1);
  _driver.Release();
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up", "card click")) << "no drag yet";

  ASSERT_TRUE(_driver.Press("icon"));
  _driver.MoveBy({16, 0}, 2);
  _driver.Release();
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "list begins by 8", "card lost", "list at 516",
                                      "list ends"));

  list.Get<Dragger>()->SetEnabled(false);
  ASSERT_TRUE(_driver.Press("icon"));
  _driver.MoveBy({100, 0});
  _driver.Release();
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up")) << "released elsewhere";

  _driver.Find("icon")->Add<PressCounter>();
  EXPECT_TRUE(_driver.Tap("icon"));
  EXPECT_THAT(TakeTold(), ElementsAre("icon down", "card click"));
}

TEST_F(PointerTest, WhoeverTapsTwiceHasSeenWhatHeTapsTheSecondTime) {
  GameObject& list = Make("list", {-200, -200, 400, 400});
  list.Add<Graphic>();
  list.Add<Dragger>();
  Make("card", {-50, -50, 100, 100}, &list).Add<Graphic>().Object().Add<Presser>();
  const Vector2 card{500, 500};
  Input::Current().LetPlayerLook();
  _driver.TapAt(card);
  _driver.TapAt(card);
  EXPECT_THAT(TakeTold(), IsEmpty());
  _driver.Advance(0.3);
  _driver.TapAt(card);
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up", "card click"));

  Input::Current().LetPlayerLook();
  Input::Current().ReportPress(card);
  _driver.Step();
  _driver.MoveBy({16, 0}, 1);
  _driver.Release();
  EXPECT_THAT(TakeTold(), ElementsAre("list begins by 16", "list at 516", "list ends"));

  Input::Current().LetPlayerLook();
  EXPECT_TRUE(_driver.Tap("card"));
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up", "card click")) << "he takes his time";
}

TEST_F(PointerTest, TheSecondOfTwoQuickTapsIsForNothingThatTheFirstHasUncovered) {
  const Rect place{-50, -50, 100, 100};
  Make("below", place).Add<Graphic>().Object().Add<Presser>();
  GameObject& above = Make("above", place);
  above.Add<Graphic>().Object().Add<Presser>();
  const Vector2 point{500, 500};
  _driver.TapAt(point);
  _driver.TapAt(point);
  EXPECT_EQ(TakeTold().size(), 6) << "nothing has changed";
  above.SetActive(false);
  _driver.TapAt(point + Vector2{5, 5});
  _driver.Advance(0.2);
  _driver.TapAt(point);
  EXPECT_THAT(TakeTold(), IsEmpty()) << "he hasn't seen it yet";
  _driver.Advance(0.4);
  _driver.TapAt(point);
  EXPECT_EQ(TakeTold().size(), 3);

  above.SetActive(true);
  _driver.TapAt(point + Vector2{49, 49});
  EXPECT_EQ(TakeTold().size(), 3) << "elsewhere";
  above.SetActive(false);
  EXPECT_TRUE(_driver.Tap("below"));
  EXPECT_EQ(TakeTold().size(), 3) << "he takes his time";

  above.SetActive(true);
  _driver.Advance(1);
  _driver.TapAt(point);
  above.SetActive(false);
  Input::Current().LetNextPressCount();
  TakeTold();
  _driver.TapAt(point);
  EXPECT_EQ(TakeTold().size(), 3) << "it was a bubble beside his finger";
}

TEST_F(PointerTest, WhoeverTapsOnPaysForNothingThatHasComeMeanwhile) {
  const Rect place{-50, -50, 100, 100};
  GameObject& price = Make("price", place);
  price.Add<Graphic>();
  price.Add<Presser>();
  Button& button = price.Add<Button>();
  button.SetLook(ButtonLook::Gold);
  GameObject& claim = Make("claim", place);
  claim.Add<Graphic>().Object().Add<Presser>();
  const auto tap = [&](double pause = 0.5) {
    _driver.Advance(pause);
    _driver.TapAt({500, 500});
    return !TakeTold().empty();
  };
  EXPECT_TRUE(tap());
  claim.SetActive(false);
  for (int i = 0; i < 5; ++i)
    EXPECT_FALSE(tap()) << i;
  EXPECT_EQ(button.State(), SelectionState::Disabled) << "he sees that it didn't count";
  _driver.Advance(0.8);
  EXPECT_EQ(button.State(), SelectionState::Normal) << "and that it would now";
  EXPECT_TRUE(tap()) << "he has stopped, and presses anew";
  EXPECT_TRUE(tap()) << "he means it";

  button.SetLook(ButtonLook::Green);
  EXPECT_TRUE(tap());
  button.SetLook(ButtonLook::Gold);
  EXPECT_FALSE(tap()) << "the next one costs something";
  EXPECT_TRUE(tap(0.8));
  Input::Current().LetPlayerLook();
  for (int i = 0; i < 3; ++i)
    EXPECT_FALSE(tap()) << "what he has paid for is there";
  EXPECT_TRUE(tap(1.6));
  Input::Current().LetPlayerStop();
  EXPECT_FALSE(tap(0.9)) << "he hasn't read the next price";
  EXPECT_TRUE(tap(0.9)) << "it is the same button that he means";
  claim.SetActive(true);
  EXPECT_TRUE(tap(1.6));
  claim.SetActive(false);
  Input::Current().LetPlayerStop();
  for (int i = 0; i < 5; ++i)
    EXPECT_FALSE(tap(0.9)) << "he taps on, and it is another one";
  EXPECT_TRUE(tap(1.6));
  Input::Current().LetPlayerStop();
  claim.SetActive(true);
  EXPECT_TRUE(tap(1.6));
  claim.SetActive(false);
  Input::Current().LetPlayerLook();
  EXPECT_FALSE(tap(0.9));
  EXPECT_TRUE(tap(0.9)) << "however often he has pressed, he has had the time to read";
  claim.SetActive(true);
  EXPECT_TRUE(tap(1.6));
  claim.SetActive(false);
  Input::Current().LetPlayerAnswer();
  for (int i = 0; i < 3; ++i)
    EXPECT_FALSE(tap(0.9)) << "he taps slowly, which answers no question";
  EXPECT_TRUE(tap(1.6));
  _driver.Advance(5);
  Input::Current().LetPlayerStop();
  EXPECT_FALSE(tap(0.9)) << "nobody reads so fast";

  Input::Current().LetPlayerStopFighting();
  for (const Vector2 elsewhere : {Vector2{100, 900}, Vector2{900, 100}}) {
    _driver.Advance(0.9);
    _driver.TapAt(elsewhere);
    EXPECT_FALSE(tap(0.9)) << "he taps all over the board";
  }
  EXPECT_TRUE(tap(1.6));
  _driver.TapAt({100, 900});
  EXPECT_TRUE(tap(0.1)) << "he has paused since";
}

TEST_F(PointerTest, WhoeverPressesWhileAnotherScreenComesMeansTheOneBefore) {
  Make("new", {-50, -50, 100, 100}).Add<Graphic>().Object().Add<Presser>();
  Input& input = Input::Current();
  input.LetScreenCome();
  _driver.Advance(0.2);
  _driver.TapAt({500, 500});
  EXPECT_THAT(TakeTold(), IsEmpty());
  input.ReportBack();
  _driver.Step();
  EXPECT_TRUE(input.WasBackPressed()) << "he may return at once";
  _driver.Advance(0.2);
  _driver.TapAt({500, 500});
  EXPECT_EQ(TakeTold().size(), 3);
  input.LetScreenCome();
  EXPECT_TRUE(_driver.Tap("new")) << "he takes his time";
}

// The game's time goes on as if each frame were short, the player's doesn't.
TEST_F(PointerTest, SlowFramesHideWhatHasChangedButProlongNoWait) {
  const Rect place{-50, -50, 100, 100};
  Make("below", place).Add<Graphic>().Object().Add<Presser>();
  GameObject& above = Make("above", place);
  above.Add<Graphic>().Object().Add<Presser>();
  const auto pass = [](double seconds) { Host::Current().ManualClock().AdvanceSeconds(seconds); };
  const auto isTaken = [&] {
    _driver.TapAt({500, 500});
    return !TakeTold().empty();
  };
  Input& input = Input::Current();
  const std::function<void()> changes[] = {[&] { input.LetScreenCome(); },
                                           [&] { input.LetPlayerLook(); }};
  for (const auto& change : changes) {
    _driver.Advance(1);
    change();
    pass(2);
    EXPECT_FALSE(isTaken()) << "pressed while the old one was still there";
    pass(0.6);
    EXPECT_TRUE(isTaken()) << "he has seen it for more than half a second";
  }

  _driver.Advance(1);
  input.LetScreenCome();
  ScreenPicture::Current().KeepOld(0.25);
  _driver.Step();
  pass(2);
  EXPECT_FALSE(isTaken()) << "its pictures were awaited";
  ScreenPicture::Current().ShowNew();
  _driver.Step();
  pass(0.4);
  EXPECT_TRUE(isTaken());

  _driver.Advance(1);
  EXPECT_TRUE(isTaken());
  _driver.Step();
  above.SetActive(false);
  pass(2);
  EXPECT_FALSE(isTaken()) << "what he tapped before has gone in a long frame";
  EXPECT_TRUE(isTaken());
}

TEST_F(PointerTest, TheSecondOfTwoQuickBacksLeavesNothing) {
  Input& input = Input::Current();
  const auto counts = [&] {
    input.ReportBack();
    _driver.Step();
    return input.WasBackPressed();
  };
  EXPECT_TRUE(counts());
  EXPECT_FALSE(counts());
  _driver.Advance(0.3);
  EXPECT_TRUE(counts());
  _driver.Advance(0.3);
  input.LetPlayerLook();
  EXPECT_FALSE(counts());
}

TEST_F(PointerTest, HitsWhatIsDrawnLastAndThereForIt) {
  const Rect place{-50, -50, 100, 100};
  Graphic& below = Make<Graphic>("below", place);
  GameObject& layer = Make("layer", place);
  Graphic& above = Make<Graphic>("above", place, &layer);
  EXPECT_EQ(HitAt({0, 0}), "above");
  EXPECT_EQ(HitAt({50, 0}), "") << "the right edge is outside";

  below.Object().Add<RectTransform>();
  below.Object().MakeLast();
  EXPECT_EQ(HitAt({0, 0}), "below");
  below.SetRayCastTarget(false);
  EXPECT_EQ(HitAt({0, 0}), "above");
  below.SetRayCastTarget(true);

  Canvas& canvas = layer.Add<Canvas>();
  canvas.SetOverridesSorting(true);
  canvas.SetSortingOrder(1);
  EXPECT_EQ(HitAt({0, 0}), "below") << "the upper canvas has no ray caster";
  RayCaster& caster = layer.Add<RayCaster>();
  EXPECT_EQ(HitAt({0, 0}), "above");
  EXPECT_THAT(RayCasts::Current().Cast({500, 500}, &caster), ElementsAre(&above));
  caster.SetEnabled(false);
  EXPECT_EQ(HitAt({0, 0}), "below");
  caster.SetEnabled(true);

  CanvasGroup& group = layer.Add<CanvasGroup>();
  group.SetBlocksRayCasts(false);
  EXPECT_EQ(HitAt({0, 0}), "below");
  group.SetBlocksRayCasts(true);
  layer.Transform().SetLocalScale({0, 0, 0});
  EXPECT_EQ(HitAt({0, 0}), "below") << "nothing is left to hit";
  layer.Transform().SetLocalScale({1, 1, 1});
  above.Object().SetActive(false);
  EXPECT_EQ(HitAt({0, 0}), "below");
}

TEST_F(PointerTest, MaskHidesWhatIsOutsideUnlessItIsDrawnOnItsOwn) {
  GameObject& window = Make("window", {0, 0, 100, 100});
  window.Add<RectMask>();
  GameObject& row = Make("row", {-300, -10, 600, 20}, &window);
  row.Add<Graphic>();
  EXPECT_EQ(HitAt({60, 50}), "row");
  EXPECT_EQ(HitAt({110, 50}), "");
  row.Add<Canvas>().SetOverridesSorting(true);
  row.Add<RayCaster>();
  EXPECT_EQ(HitAt({110, 50}), "row");
}

TEST_F(PointerTest, PressAndReleaseComeInFramesOfTheirOwn) {
  Input& input = Input::Current();
  input.ReportPress({100, 200});
  input.ReportRelease();
  input.ReportPress({300, 200});
  input.ReportBack();
  struct Frame {
    bool WasPressed, IsHeld;
    int TouchCount;
    bool WasBackPressed;
    bool operator==(const Frame&) const = default;
  };
  std::vector<Frame> frames;
  for (int i = 0; i < 4; ++i) {
    _runtime.Step(0.1);
    frames.push_back(
        {input.WasPressed(), input.IsHeld(), input.TouchCount(), input.WasBackPressed()});
  }
  EXPECT_EQ(frames, (std::vector<Frame>{{true, true, 1, false},
                                        {false, false, 0, false},
                                        {true, true, 1, true},
                                        {false, true, 1, false}}));
  EXPECT_EQ(input.PointerPosition(), (Vector2{300, 200}));
}

TEST_F(PointerTest, APressWithoutItsReleaseClicksNothing) {
  MakeButton("button", {-50, -50, 100, 100}).Object().Add<Presser>();
  EXPECT_TRUE(_driver.Press("button"));
  EXPECT_TRUE(_driver.Tap("button"));
  EXPECT_THAT(TakeTold(),
              ElementsAre("button down", "button up", "button down", "button up", "button click"));
}

TEST_F(PointerTest, ObjectsMayGoWhileTheyAreHeld) {
  Button& popup = MakeButton("popup", {-50, -50, 100, 100});
  popup.Object().Add<Dragger>();
  popup.OnClick().Add([&] { Destroy(&popup.Object()); });
  EXPECT_TRUE(_driver.Tap("popup"));
  EXPECT_EQ(_driver.Find("popup"), nullptr);

  GameObject& held = Make("held", {-50, -50, 100, 100});
  held.Add<Graphic>();
  held.Add<Dragger>();
  ASSERT_TRUE(_driver.Press("held"));
  Destroy(&held);
  _driver.MoveBy({100, 0});
  _driver.Release();
  EXPECT_THAT(TakeTold(), ElementsAre("held begins by 20", "held at 520"));
}

}  // namespace
}  // namespace Platform
