#include "framework/core/engine/follow_behaviour.h"

#include <gtest/gtest.h>

#include "framework/core/engine/extended_follow_behaviour.h"
#include "framework/core/engine/keep_in_screen_behaviour.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"
#include "tests/support/platform/set_field.h"

namespace Ostrel::Vantic {
namespace {

using Platform::GameObject;
using Platform::RectTransform;
using Platform::SetField;
using Platform::Vector2;
using RectTransformExtensions::ModifiedAxis;

// A canvas with one unit per pixel. The centre of the screen (1080 x 1920) is at 0, 0.
class ScreenTest : public testing::Test {
 protected:
  ScreenTest() {
    Platform::ScreenView::Current().SetCanvasSize({1080, 0});
    _canvas.Add<Platform::Canvas>();
    _runtime.Step(0.1);
  }

  RectTransform& Make(std::string name, Vector2 position, Vector2 size) {
    GameObject& object = GameObject::Create(std::move(name), &_canvas);
    RectTransform& rectangle = *object.Transform().AsRectangle();
    rectangle.SetSizeDelta(size);
    rectangle.SetAnchoredPosition(position);
    return rectangle;
  }

  Platform::Runtime _runtime;
  GameObject& _canvas = GameObject::Create("canvas");
};

using FollowBehaviourTest = ScreenTest;

TEST_F(FollowBehaviourTest, StaysAtTheEdgeOfItsTarget) {
  RectTransform& item = Make("item", {100, 200}, {50, 80});
  RectTransform& tip = Make("tip", {0, 0}, {10, 10});
  auto& follower = tip.Object().Add<FollowBehaviour>();
  SetField(follower, "_localOffset", "1, 2, 0");
  follower.SetTarget(&item);
  EXPECT_EQ(tip.AnchoredPosition(), Vector2(0, 0)) << "the follower follows on no axis by default";

  follower.SetFollowX(true);
  follower.SetTarget(&item);
  EXPECT_EQ(tip.AnchoredPosition(), Vector2(101, 0));
  follower.SetFollowY(true);
  follower.SetFollowTopEdge(true);
  EXPECT_EQ(tip.AnchoredPosition(), Vector2(101, 242));
  follower.SetFollowTopEdge(false);
  follower.SetFollowBottomEdge(true);
  EXPECT_EQ(tip.AnchoredPosition(), Vector2(101, 162));

  item.SetAnchoredPosition({-100, 200});
  _runtime.Step(0.1);
  EXPECT_EQ(tip.AnchoredPosition(), Vector2(-99, 162));
  Platform::Destroy(&item.Object());
  _runtime.Step(0.1);
  _runtime.Step(0.1);
  EXPECT_EQ(tip.AnchoredPosition(), Vector2(-99, 162));
}

TEST_F(FollowBehaviourTest, CanCopySizeAnchorsAndPivotJustOnce) {
  RectTransform& item = Make("item", {0, 0}, {50, 80});
  item.SetAnchors({0.5F, 0.5F}, {1, 0.5F});
  item.SetPivot({0, 1});
  RectTransform& tip = Make("tip", {7, 7}, {10, 10});
  auto& follower = tip.Object().Add<FollowBehaviour>();
  for (const char* field :
       {"_followSizeDelta", "_followAnchorMinMax", "_followPivot", "_setPositionOnlyOnce"})
    SetField(follower, field, "true");
  follower.SetTarget(&item);
  EXPECT_EQ(tip.Size(), item.Size());
  EXPECT_EQ(tip.AnchorMax(), item.AnchorMax());
  EXPECT_EQ(tip.Pivot(), item.Pivot());

  item.SetPivot({0.5F, 0.5F});
  _runtime.Step(0.1);
  EXPECT_EQ(tip.Pivot(), Vector2(0, 1));
}

TEST_F(FollowBehaviourTest, FollowsTheTargetOfTheNearMarker) {
  RectTransform& tip = Make("tip", {5, 6}, {10, 10});
  RectTransform& left = Make("left", {-300, 0}, {10, 10});
  RectTransform& right = Make("right", {300, 10}, {10, 10});
  auto& follower = tip.Object().Add<FollowBehaviour>();
  SetField(follower, "_useUpdate", "false");
  SetField(follower, "_useLateUpdate", "true");

  GameObject& owner = Make("switch", {5, 6}, {10, 10}).Object();
  owner.SetActive(false);
  auto& extended = owner.Add<ExtendedFollowBehaviour>();
  SetField(extended, "_followBehaviour", follower);
  const Platform::Description& fields = extended.Description();
  auto& markers = *static_cast<std::vector<Platform::Handle<RectTransform>>*>(
      fields.FindField("_markers")->In(static_cast<Platform::Component*>(&extended)));
  auto& configs = *static_cast<std::vector<ExtendedFollowBehaviour::FollowConfig>*>(
      fields.FindField("_configs")->In(static_cast<Platform::Component*>(&extended)));
  markers = {&left, &right};
  configs = {{&left, &left, true, true}, {&right, &right, true, false}};
  owner.SetActive(true);
  EXPECT_EQ(ExtendedFollowBehaviour::GetScreenWidthBounds(), Vector2(-539, 1619));

  _runtime.Step(0.1);
  EXPECT_EQ(follower.Target(), &right);
  EXPECT_FALSE(follower.FollowY());
  right.SetAnchoredPosition({1079, 0});
  _runtime.Step(0.1);
  EXPECT_EQ(follower.Target(), &left);
  left.SetAnchoredPosition({-1079, 0});
  owner.Transform().AsRectangle()->SetAnchoredPosition({0, 0});
  _runtime.Step(0.1);
  EXPECT_EQ(follower.Target(), nullptr);
  EXPECT_FALSE(follower.FollowX());
  EXPECT_EQ(owner.Transform().AsRectangle()->AnchoredPosition(), Vector2(5, 6));
}

class KeepInScreenTest : public ScreenTest {
 protected:
  struct Listener : Base::Living {
    void OnMoved(const KeepInScreenBehaviour::PositionChangedEventArgs& args) {
      Modified = args.ModifiedAxis;
    }
    ModifiedAxis Modified = ModifiedAxis::None;
  };

  KeepInScreenTest() {
    SetField(_behaviour, "_rectTransform", _rectangle);
    _behaviour.PositionChangedEvent.SubscribeOnceAsWeak({&_listener, &Listener::OnMoved});
  }

  // Puts the rectangle at this position. Returns the axes on which it was then moved back onto
  // the screen.
  ModifiedAxis PutAt(Vector2 position) {
    _behaviour.SetOriginalPosition(position);
    _listener.Modified = ModifiedAxis::None;
    _runtime.Step(0.1);
    return _listener.Modified;
  }

  Listener _listener;
  RectTransform& _rectangle = Make("tip", {0, 0}, {200, 100});
  KeepInScreenBehaviour& _behaviour = _rectangle.Object().Add<KeepInScreenBehaviour>();
};

TEST_F(KeepInScreenTest, PushesTheRectangleBackOntoTheScreen) {
  struct Case {
    Vector2 From;
    Vector2 To;
    ModifiedAxis Modified;
  };
  const Case cases[] = {
      {{10, 20}, {10, 20}, ModifiedAxis::None},
      {{-490, 20}, {-440, 20}, ModifiedAxis::Horizontal},
      {{490, 20}, {440, 20}, ModifiedAxis::Horizontal},
      {{0, 2000}, {0, 910}, ModifiedAxis::Vertical},
      {{-490, -950}, {-440, -910}, ModifiedAxis::Horizontal | ModifiedAxis::Vertical},
  };
  for (const Case& each : cases) {
    EXPECT_EQ(PutAt(each.From), each.Modified) << each.From.X;
    EXPECT_EQ(_rectangle.AnchoredPosition(), each.To) << each.From.X;
  }

  _rectangle.SetPivot({0, 1});
  PutAt({-600, 2000});
  EXPECT_EQ(_rectangle.AnchoredPosition(), Vector2(-540, 960));
}

TEST_F(KeepInScreenTest, KeepsTheRectangleInsideTheContainmentRectangle) {
  _behaviour.SetContainmentRect(&Make("frame", {0, 0}, {1000, 1840}));
  EXPECT_EQ(PutAt({-490, 1000}), ModifiedAxis::Horizontal | ModifiedAxis::Vertical);
  EXPECT_EQ(_rectangle.AnchoredPosition(), Vector2(-400, 870));
}

TEST_F(KeepInScreenTest, MeasuresOnlyDynamicRectanglesAgain) {
  PutAt({490, 0});
  _rectangle.SetSizeDelta({300, 100});
  PutAt({490, 0});
  EXPECT_EQ(_rectangle.AnchoredPosition().X, 440);
  SetField(_behaviour, "_isDynamicRect", "true");
  PutAt({490, 0});
  EXPECT_EQ(_rectangle.AnchoredPosition().X, 390);
}

using RectTransformExtensionsTest = ScreenTest;

TEST_F(RectTransformExtensionsTest, ComparesRectanglesInTheWorld) {
  using namespace RectTransformExtensions;
  RectTransform& a = Make("a", {0, 0}, {100, 100});
  RectTransform& inner = Make("inner", {10, 0}, {50, 50});
  RectTransform& beside = Make("beside", {100, 0}, {100, 100});
  EXPECT_EQ(WorldRect(inner), (Platform::Rect{-15, -25, 50, 50}));
  EXPECT_TRUE(Contains(a, inner));
  EXPECT_FALSE(Contains(a, a));
  EXPECT_TRUE(Overlaps(a, inner));
  EXPECT_FALSE(Overlaps(a, beside));

  inner.SetLocalScale({-1, 1, 1});
  EXPECT_EQ(WorldRect(inner).Width, -50);
  beside.SetLocalScale({-1.5F, 1, 1});
  EXPECT_FALSE(Overlaps(inner, beside));
  beside.SetLocalScale({-3, 1, 1});
  EXPECT_TRUE(Overlaps(inner, beside, true));
}

}  // namespace
}  // namespace Ostrel::Vantic
