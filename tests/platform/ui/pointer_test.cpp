/*
 * Checks which object a pointer reaches and which events its components get. Handlers write a line
 * for each event into one shared list, which a test takes and compares, so the order of events is
 * checked along with their targets. Touches are played by the fixture's driver or reported
 * straight to Input, while hit tests ask RayCasts directly. Later tests cover masks, presses and
 * releases that arrive at once, and objects that are destroyed while the pointer holds them.
 */
#include <gmock/gmock.h>

#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/input.h"
#include "platform/ui/mask.h"
#include "platform/ui/ray_casts.h"
#include "ui_fixture.h"

namespace Platform {
namespace {

using testing::ElementsAre;

std::vector<std::string> told;

// Empties the list while returning it, so each check sees just the events since the one before.
std::vector<std::string> TakeTold() {
  return std::exchange(told, {});
}

void Tell(const Component& component, std::string_view what) {
  told.push_back(component.Object().Name() + ' ' + std::string(what));
}

struct Presser : Component, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler {
  void OnPointerDown(PointerEvent&) override { Tell(*this, "down"); }
  // An up event during a drag means that the press was taken away by the drag, and no click
  // follows it. The two kinds get different words so that a test can tell them apart.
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
  // The list outlives a single test, so lines left by an earlier one must be dropped first.
  PointerTest() { told.clear(); }

  // Places are given from the middle of the screen, which is at 500, 500, just like the rectangles
  // passed to Make. An empty string means that nothing was hit.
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

  // The icon handles nothing itself, so its events climb to the card, the nearest parent with a
  // handler.
  EXPECT_TRUE(_driver.Tap("icon"));
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up", "card click"));

  ASSERT_TRUE(_driver.Press("icon"));
  _driver.MoveBy({5, 0}, 1);
  _driver.Release();
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up", "card click"))
      << "the pointer moved too little for a drag";

  ASSERT_TRUE(_driver.Press("icon"));
  _driver.MoveBy({16, 0}, 2);
  _driver.Release();
  // The first move reaches 508, which is too little for a drag, and the second reaches 516 and
  // starts it. Delta is the movement of that frame alone, 8 and not 16. The drag goes past the
  // card to the list, and the card loses its press before the first drag event.
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "list begins by 8", "card lost", "list at 516",
                                      "list ends"));

  // Without an enabled drag handler no drag starts, so the card gets a plain up even though the
  // pointer moved by 100.
  list.Get<Dragger>()->SetEnabled(false);
  ASSERT_TRUE(_driver.Press("icon"));
  _driver.MoveBy({100, 0});
  _driver.Release();
  EXPECT_THAT(TakeTold(), ElementsAre("card down", "card up"))
      << "the card was released outside, so there is no click";

  // The press now ends at the icon, and the release belongs to whoever took the press, so the card
  // hears neither. The click is looked up on its own and still finds the card.
  _driver.Find("icon")->Add<PressCounter>();
  EXPECT_TRUE(_driver.Tap("icon"));
  EXPECT_THAT(TakeTold(), ElementsAre("icon down", "card click"));
}

TEST_F(PointerTest, HitsTheTopmostGraphicThatAcceptsThePointer) {
  const Rect place{-50, -50, 100, 100};
  Graphic& below = Make<Graphic>("below", place);
  GameObject& layer = Make("layer", place);
  Graphic& above = Make<Graphic>("above", place, &layer);
  EXPECT_EQ(HitAt({0, 0}), "above");
  EXPECT_EQ(HitAt({50, 0}), "") << "the right edge is outside";

  below.Object().Add<RectTransform>();
  // Among siblings the last one is on top, so this graphic now covers the whole layer.
  below.Object().MakeLast();
  EXPECT_EQ(HitAt({0, 0}), "below");
  below.SetRayCastTarget(false);
  EXPECT_EQ(HitAt({0, 0}), "above");
  below.SetRayCastTarget(true);

  Canvas& canvas = layer.Add<Canvas>();
  // With its own sorting order of 1 the layer is above the other canvas, whatever the order of the
  // siblings.
  canvas.SetOverridesSorting(true);
  canvas.SetSortingOrder(1);
  EXPECT_EQ(HitAt({0, 0}), "below")
      << "the upper canvas has no ray caster, so the pointer passes through it";
  RayCaster& caster = layer.Add<RayCaster>();
  EXPECT_EQ(HitAt({0, 0}), "above");
  // Passing a ray caster limits the cast to the graphics of that caster, so the one below is not
  // in the result.
  EXPECT_THAT(RayCasts::Current().Cast({500, 500}, &caster), ElementsAre(&above));
  caster.SetEnabled(false);
  EXPECT_EQ(HitAt({0, 0}), "below");
  caster.SetEnabled(true);

  CanvasGroup& group = layer.Add<CanvasGroup>();
  group.SetBlocksRayCasts(false);
  EXPECT_EQ(HitAt({0, 0}), "below");
  group.SetBlocksRayCasts(true);
  layer.Transform().SetLocalScale({0, 0, 0});
  EXPECT_EQ(HitAt({0, 0}), "below") << "an object scaled to 0 can't be hit";
  layer.Transform().SetLocalScale({1, 1, 1});
  above.Object().SetActive(false);
  EXPECT_EQ(HitAt({0, 0}), "below");
}

TEST_F(PointerTest, MasksBlockThePointerUnlessACanvasOverridesSorting) {
  GameObject& window = Make("window", {0, 0, 100, 100});
  window.Add<RectMask>();
  GameObject& row = Make("row", {-300, -10, 600, 20}, &window);
  // The row is placed from the window's middle at 50, 50 and reaches from -250 to 350, far beyond
  // the window's right edge at 100. Only the mask keeps it from being hit at 110.
  row.Add<Graphic>();
  EXPECT_EQ(HitAt({60, 50}), "row");
  EXPECT_EQ(HitAt({110, 50}), "");
  row.Add<Canvas>().SetOverridesSorting(true);
  // A canvas needs its own ray caster to be hit at all, so without this line the last check would
  // fail for another reason.
  row.Add<RayCaster>();
  EXPECT_EQ(HitAt({110, 50}), "row");
}

TEST_F(PointerTest, PressAndReleaseAreNeverInTheSameFrame) {
  Input& input = Input::Current();
  // All of these arrive before the first frame. A press and a release in one frame would be missed
  // by code that asks once per frame, so they are spread: press, release, then the second press.
  // Going back doesn't conflict with a press and shares the third frame with it.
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
  // The second press ends the first one with an up but no click, so a lost release can't set off
  // the button.
  EXPECT_THAT(TakeTold(),
              ElementsAre("button down", "button up", "button down", "button up", "button click"));
}

TEST_F(PointerTest, ObjectsCanBeDestroyedWhileTheyAreHeld) {
  Button& popup = MakeButton("popup", {-50, -50, 100, 100});
  popup.Object().Add<Dragger>();
  // The button destroys its own object from inside its click, so the click has to survive the loss
  // of its target.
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
  // The object still gets the first move, which starts the drag at 520. After that it is gone, so
  // neither the later moves nor the end of the drag reach it.
  EXPECT_THAT(TakeTold(), ElementsAre("held begins by 20", "held at 520"));
}

}  // namespace
}  // namespace Platform
