/*
 * Checks how a rectangle's size and place follow from its anchors, offsets, pivot and parents.
 * Below a root canvas the tests build small trees, set values and compare local bounds, world
 * corners or screen points with results worked out by hand. They also cover which children hear of
 * a size change, what happens to numbers that aren't finite, and how the canvas and the camera
 * follow the screen.
 */
#include "platform/ui/rect_transform.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

class SizeListener : public Component {
 public:
  void OnRectangleChanged() override { ++Count; }
  int Count = 0;
};

class RectTransformTest : public testing::Test {
 protected:
  RectTransformTest() {
    // Fixes the canvas size before the canvas is created, so the numbers in the tests don't depend
    // on the screen's default size.
    ScreenView::Current().SetCanvasSize({1080, 1920});
    _canvas = &GameObject::Create("Canvas");
    _canvas->Add<Canvas>();
  }
  static RectTransform& Make(std::string name, GameObject& parent, Vector2 size = {100, 100}) {
    RectTransform& made = *GameObject::Create(std::move(name), &parent).Transform().AsRectangle();
    made.SetSize(size);
    return made;
  }

  Runtime _runtime;
  GameObject* _canvas = nullptr;
};

TEST_F(RectTransformTest, SizeAndPlaceFollowFromAnchorsOffsetsAndPivot) {
  RectTransform& frame = Make("frame", *_canvas, {400, 200});
  RectTransform& bar = Make("bar", frame.Object());
  bar.SetAnchors({0, 0}, {0.5F, 1});
  bar.SetOffsetMin({10, 20});
  bar.SetOffsetMax({-30, -40});
  // The anchors span the left half of the frame, from -200 to 0 across and from -100 to 100
  // upwards. The offsets move these edges to -190 and -30, and to -80 and 60, which gives 160 x
  // 140.
  EXPECT_EQ(bar.Size(), Vector2(160, 140));
  EXPECT_EQ(bar.BoundsIn(frame), (Rect{-190, -80, 160, 140}));

  // Setting a size changes the offsets and leaves the anchors alone, so the bar would still
  // stretch with its frame.
  bar.SetSize({100, 50});
  EXPECT_EQ(bar.Size(), Vector2(100, 50));
  EXPECT_EQ(bar.AnchorMax(), Vector2(0.5F, 1));

  RectTransform& cell = Make("cell", frame.Object());
  cell.PlaceFromCorner(Axis::Horizontal, 10, 100);
  cell.PlaceFromCorner(Axis::Vertical, 20, 50);
  // The place is counted from the upper left corner to the pivot in the middle: 10 + 100 / 2 = 60
  // to the right and 20 + 50 / 2 = 45 down, which is negative because Y grows upwards.
  EXPECT_EQ(cell.AnchoredPosition(), Vector2(60, -45));
  EXPECT_EQ(cell.BoundsIn(frame), (Rect{-190, 30, 100, 50}));
}

TEST_F(RectTransformTest, CornersTurnAndScaleWithTheParents) {
  RectTransform& frame = Make("frame", *_canvas, {200, 200});
  frame.SetLocalScale({2, 2, 1});
  frame.SetLocalRotation(90);
  RectTransform& child = Make("child", frame.Object(), {20, 10});
  child.SetPivot({0, 0});
  child.SetLocalPosition({30, 0, 5});
  EXPECT_EQ(child.AnchoredPosition(), Vector2(30, 0));

  const auto corners = child.WorldCorners();
  // The lower left corner at 30, 0 is scaled to 60, 0 and then turned by 90 degrees to 0, 60. The
  // upper right one goes from 50, 10 to 100, 20 and ends at -20, 100.
  EXPECT_NEAR(corners[0].X, 0, 1e-3);
  EXPECT_NEAR(corners[0].Y, 60, 1e-3);
  EXPECT_NEAR(corners[2].X, -20, 1e-3);
  EXPECT_NEAR(corners[2].Y, 100, 1e-3);
  EXPECT_TRUE(child.Contains({-10, 80}));
  EXPECT_FALSE(child.Contains({10, 80}));

  // A new parent must not move the child in the world, although its local values have to change
  // for that.
  child.Object().SetParent(_canvas);
  EXPECT_NEAR(child.WorldCorners()[2].Y, 100, 1e-3);
}

TEST_F(RectTransformTest, OnlyStretchedChildrenAreNotifiedOfSizeChanges) {
  RectTransform& frame = Make("frame", *_canvas);
  RectTransform& stretched = Make("stretched", frame.Object());
  stretched.SetAnchors({0, 0}, {1, 1});
  RectTransform& fixed = Make("fixed", frame.Object());
  auto& stretchedEar = stretched.Object().Add<SizeListener>();
  auto& fixedEar = fixed.Object().Add<SizeListener>();

  // Only the first of these calls changes the size. Setting the same size again and moving the
  // frame must not notify anyone, so the count stays at 1.
  frame.SetSize({300, 300});
  frame.SetSize({300, 300});
  frame.SetAnchoredPosition({5, 5});
  EXPECT_EQ(stretchedEar.Count, 1);
  EXPECT_EQ(fixedEar.Count, 0);
}

TEST_F(RectTransformTest, ValuesThatAreNotANumberAreRejectedAndLoggedOnce) {
  RectTransform& frame = Make("frame", *_canvas);
  std::vector<std::string> lines;
  const Subscription log =
      Log::Listen([&](auto message, auto, LogType) { lines.emplace_back(message); });
  // Two different fields get a bad value, but only the first is logged for this object. The old
  // size stays in use.
  frame.SetSizeDelta({NAN, 1});
  frame.SetAnchoredPosition({INFINITY, 1});
  EXPECT_EQ(frame.Size(), Vector2(100, 100));
  ASSERT_EQ(lines.size(), 1U);
  EXPECT_EQ(lines[0], "Canvas/frame: RectTransform._sizeDelta must be a finite number");
}

TEST_F(RectTransformTest, CameraConvertsBetweenWorldAndScreen) {
  Host::Current().Device().Screen.Resize(540, 960);
  RectTransform& button = Make("button", *_canvas, {200, 100});
  button.SetAnchoredPosition({100, 50});
  Camera& camera = Camera::Main();
  // The screen has half the canvas size, so the button is at 100 / 2 + 270 = 320 and 50 / 2 + 480
  // = 505, counted from the lower left corner.
  EXPECT_EQ(camera.WorldToScreenPoint(button.Position()), Vector3(320, 505));
  EXPECT_EQ(camera.WorldToViewportPoint({}), Vector3(0.5F, 0.5F));
  EXPECT_EQ(camera.ScreenPointToLocal(button, {320, 505}), Vector2(0, 0));

  camera.Transform().SetPosition({100, 50});
  // With the camera right at the button, the button is in the middle of the 540 x 960 screen.
  EXPECT_EQ(camera.WorldToScreenPoint(button.Position()), Vector3(270, 480));
}

TEST_F(RectTransformTest, RootCanvasFollowsTheScreen) {
  RectTransform& inner = Make("inner", *_canvas);
  inner.Object().Add<Canvas>();
  // A height of 0 means that it follows from the screen's shape: 640 * 2000 / 1000 = 1280. The
  // inner canvas isn't a root, so it keeps its own size.
  ScreenView::Current().SetCanvasSize({640, 0});
  Host::Current().Device().Screen.Resize(1000, 2000);
  _runtime.Step(0.1);
  EXPECT_EQ(_canvas->Transform().AsRectangle()->Size(), Vector2(640, 1280));
  EXPECT_EQ(inner.Size(), Vector2(100, 100));
}

}  // namespace
}  // namespace Platform
