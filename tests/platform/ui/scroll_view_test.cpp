/*
 * Checks how a scroll view moves its content by code, dragging, the wheel and leftover speed. The
 * fixture puts large content into a small view, and the tests read the content's anchored position
 * after each action. Input goes through the driver or Input and takes effect with a step. The
 * remaining tests cover scaled parents, touches outside the view and a view that is read from text
 * without any content.
 */
#include "platform/ui/scroll_view.h"

#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/ui/input.h"
#include "tests/support/platform/set_field.h"
#include "ui_fixture.h"

namespace Platform {
namespace {

class ScrollViewTest : public UiFixture {
 protected:
  ScrollViewTest() {
    _content.Object().Add<Graphic>();
    // With pivot and anchors in the upper left corner, the anchored position is the scrolled
    // distance itself: 0, 0 at the start, negative X further right and positive Y further down.
    _content.SetPivot({0, 1});
    _content.SetAnchors({0, 1}, {0, 1});
    _content.SetAnchoredPosition({});
    _view.SetContent(&_content);
    _view.OnPositionChanged().Add([this](Vector2 position) { _reported.push_back(position); });
    _driver.Step();
    // Drops what the first step may have reported, so the tests see only their own changes.
    _reported.clear();
  }
  Vector2 Place() const { return _content.AnchoredPosition(); }

  // A view of 100 x 100 with content of 300 x 500.
  ScrollView& _view = Make<ScrollView>("view", {-50, -50, 100, 100});
  // Declared after _view because members are initialised in this order and the content is made as
  // a child of the view.
  RectTransform& _content =
      *Make("content", {0, 0, 300, 500}, &_view.Object()).Transform().AsRectangle();
  std::vector<Vector2> _reported;
};

TEST_F(ScrollViewTest, NormalisedPositionGoesFromTheLowerLeftToTheUpperRight) {
  EXPECT_EQ(_view.NormalizedPosition(), (Vector2{0, 1}));
  _view.SetNormalizedPosition({0.5F, 0.25F});
  // The content can move by 300 - 100 = 200 across and 500 - 100 = 400 down. Half of 200 gives
  // -100. Position 0.25 is counted from the bottom, so the content has moved by 0.75 * 400 = 300.
  EXPECT_EQ(Place(), (Vector2{-100, 300}));
  EXPECT_THAT(_reported, testing::IsEmpty());
  _driver.Step(2);
  EXPECT_THAT(_reported, testing::ElementsAre(Vector2{0.5F, 0.25F}))
      << "changes by code are also reported once";

  _view.SetNormalizedPosition(1, Axis::Horizontal);
  _content.SetSize({60, 500});
  EXPECT_EQ(_view.NormalizedPosition(Axis::Horizontal), 0)
      << "content that is smaller than the view has position 0";
  _view.SetNormalizedPosition(0.7F, Axis::Horizontal);
  EXPECT_EQ(Place().X, 0) << "small content stays at the side of its pivot";
}

TEST_F(ScrollViewTest, DragMovesTheContentAndPullsItBeyondItsEnds) {
  // Without inertia the content doesn't run on after the release, so only the pull back to the end
  // moves it.
  _view.SetInertia(false);
  ASSERT_TRUE(_driver.Press("view"));
  // This first move starts the drag and isn't passed on to the content. That is why only the
  // second move shows up in its place.
  _driver.MoveBy({-20, 0}, 1);
  _driver.MoveBy({-30, 40}, 1);
  EXPECT_TRUE(_view.IsDragged());
  EXPECT_EQ(Place(), (Vector2{-30, 40})) << "the content has moved since the start of the drag";
  // Following the pointer exactly would put the content at -30 + 130 = 100, so anything below that
  // shows the resistance.
  _driver.MoveBy({130, 0}, 1);
  EXPECT_GT(Place().X, 10);
  EXPECT_LT(Place().X, 100) << "the content moves less the further it is pulled";
  _driver.Release();
  EXPECT_FALSE(_view.IsDragged());
  EXPECT_TRUE(_driver.RunUntilIdle(3));
  EXPECT_NEAR(Place().X, 0, 1e-5F);

  _view.SetMovement(ScrollMovement::Clamped);
  _view.SetScrollsVertically(false);
  EXPECT_TRUE(_driver.Drag("view", {400, 400}));
  EXPECT_NEAR(Place().X, 0, 1e-5F);
  // Vertical scrolling is off, so the 40 from the first drag has to stay.
  EXPECT_EQ(Place().Y, 40);
}

TEST_F(ScrollViewTest, TheWheelStopsAtTheEnds) {
  const auto turn = [&](Vector2 way) {
    Input::Current().ReportScroll(way);
    _driver.Step();
  };
  turn({0, 30});
  EXPECT_EQ(Place().Y, 0) << "the pointer is outside the view";
  Input::Current().ReportMove({500, 500});
  turn({0, 30});
  EXPECT_EQ(Place(), (Vector2{0, 30}));
  turn({0, -70});
  // Turning back by 70 from 30 stops at 0. Unlike a drag, the wheel doesn't pull the content
  // beyond its end.
  EXPECT_EQ(Place().Y, 0);
  _view.SetScrollsVertically(false);
  turn({0, 30});
  EXPECT_EQ(Place(), (Vector2{-30, 0}))
      << "a view that only scrolls horizontally also follows a vertical wheel";
}

TEST_F(ScrollViewTest, SlowsDownAfterTheFingerHasLeft) {
  // The long content leaves 4900 to scroll, so the movement dies down by itself and isn't stopped
  // by the end.
  _content.SetSize({300, 5000});
  EXPECT_TRUE(_driver.Drag("view", {0, 100}, 4));
  const float left = Place().Y;
  EXPECT_GT(_view.Velocity().Y, 0);
  EXPECT_TRUE(_driver.RunUntilIdle(20));
  EXPECT_GT(Place().Y, left + 10);
  EXPECT_EQ(_view.Velocity(), Vector2{});
}

TEST_F(ScrollViewTest, KeepsItsPositionInAPopupThatGrowsFromZero) {
  _view.SetNormalizedPosition({0.5F, 0.25F});
  _driver.Step(2);
  // A scale of 0 can't be inverted, so a place calculated through world coordinates would be lost
  // there. It occurs twice to cover both the change to 0 and staying at it.
  for (const float scale : {0.0F, 0.0F, 0.01F, 0.4F, 1.0F}) {
    _canvas.Transform().SetLocalScale({scale, scale, scale});
    _driver.Step(2);
    EXPECT_EQ(Place(), (Vector2{-100, 300})) << scale;
    EXPECT_EQ(_content.BoundsIn(_view.Transform()), (Rect{-150, -150, 300, 500})) << scale;
  }
}

TEST_F(ScrollViewTest, ContentCanOnlyBeTouchedInsideTheView) {
  MakeButton("row", {0, 0, 50, 50}, &_content.Object());
  RectTransform& row = *_driver.Find("row")->Transform().AsRectangle();
  row.SetAnchors({0, 1}, {0, 1});
  row.SetAnchoredPosition({50, -300});
  EXPECT_FALSE(_driver.Tap("row"));
  // The row's middle is 300 below the content's top, while the view first shows 0 to 100. Position
  // 0.4 scrolls by 0.6 * 400 = 240, so 240 to 340 is shown and the row, from 275 to 325, is
  // inside.
  _view.SetNormalizedPosition(0.4F, Axis::Vertical);
  EXPECT_TRUE(_driver.Tap("row"));
}

TEST_F(ScrollViewTest, UnplacedContentFillsTheView) {
  // The text names neither content nor viewport, so the view has to come up with both by itself.
  GameObject& object = ReadObject("object \"List\" { ScrollView {} }", "test", &_canvas);
  const ScrollView& list = *object.Get<ScrollView>();
  EXPECT_EQ(list.Content()->Parent(), &list.Viewport());
  EXPECT_EQ(list.Content()->BoundsIn(list.Viewport()), list.ViewBounds());
}

}  // namespace
}  // namespace Platform
