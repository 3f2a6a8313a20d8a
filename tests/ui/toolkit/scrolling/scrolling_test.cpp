#include <gmock/gmock.h>

#include "platform/animation/animator.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/input.h"
#include "tests/support/platform/test_driver.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/lists/scale_items_behaviour.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/scrolling/reparent_clip.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/scrolling/scroll_snap_animation.h"
#include "ui/toolkit/scrolling/scroll_tools.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;

// Three pages side by side, each 400 wide. The first one contains a list.
class ScrollingTest : public testing::Test {
 protected:
  void SetUp() override { _driver.Step(2); }
  float Position() const { return _pages.NormalizedPosition(Platform::Axis::Horizontal); }

  Platform::Runtime _runtime;
  Platform::TestDriver _driver{_runtime};
  Platform::GameObject& _pager = Platform::ReadObject(R"(
    object "Pager" {
      RectTransform { _sizeDelta: (400, 600) }
      ScrollRectEx { _content: "./Content" _scrollsVertically: false }
      ScrollRectSnap {}
      object "Content" {
        RectTransform { _anchorMin: (0, 0) _anchorMax: (3, 1) _sizeDelta: (0, 0) }
        object "First" {
          RectTransform { _anchorMin: (0, 0) _anchorMax: (0.333333, 1) _sizeDelta: (0, 0) }
          ScrollRectEx { _content: "./Rows" _scrollsHorizontally: false }
          object "Rows" {
            RectTransform { _anchorMin: (0, 1) _anchorMax: (1, 1) _pivot: (0.5, 1) _sizeDelta: (0, 1200) }
            object "Row" { RectTransform { _anchorMin: (0.5, 0) _anchorMax: (0.5, 0) } }
          }
        }
        object "Second" {
          RectTransform { _anchorMin: (0.333333, 0) _anchorMax: (0.666667, 1) _sizeDelta: (0, 0) }
        }
        object "Third" {
          RectTransform { _anchorMin: (0.666667, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) }
        }
      }
    })",
                                                      "pager", &Platform::Canvas::Create());
  ScrollRectEx& _pages = *_pager.Get<ScrollRectEx>();
  ScrollRectSnap& _snap = *_pager.Get<ScrollRectSnap>();
  ScrollRectEx& _list = *_pager.FindChild("Content")->FindChild("First")->Get<ScrollRectEx>();
};

TEST_F(ScrollingTest, SwipesMoveByOnePageAndSlowDragsToTheNearest) {
  std::vector<int> targets;
  _snap.TargetIndexChangedEvent.Add([&](int index) { targets.push_back(index); });
  EXPECT_TRUE(_driver.Drag("Pager", {-250, 0})) << "beyond the middle of the next page";
  ASSERT_TRUE(_driver.RunUntilIdle());
  EXPECT_EQ(_snap.CurrentTarget(), 1);
  EXPECT_NEAR(Position(), 0.5F, 0.001F);
  EXPECT_TRUE(_driver.Drag("Pager", {-150, 0}, 30));
  ASSERT_TRUE(_driver.RunUntilIdle());
  EXPECT_NEAR(Position(), 0.5F, 0.001F) << "the page that was nearest";
  EXPECT_THAT(targets, ElementsAre(1));
  _snap.Snap(7, false);
  ASSERT_TRUE(_driver.RunUntilIdle());
  EXPECT_EQ(_snap.CurrentTarget(), 2) << "there are no more";
}

TEST_F(ScrollingTest, AViewWithoutPagesCanBeDragged) {
  auto& empty = Platform::ReadObject(R"(
    object "Empty" {
      RectTransform { _sizeDelta: (400, 600) }
      ScrollRectEx { _content: "./Content" _scrollsVertically: false }
      ScrollRectSnap {}
      object "Content" { RectTransform { _sizeDelta: (800, 600) } }
    })",
                                     "empty", &Platform::Canvas::Create("Other"));
  for (const int frames : {5, 30}) {
    EXPECT_TRUE(_driver.Drag("Empty", {-150, 0}, frames));
    ASSERT_TRUE(_driver.RunUntilIdle());
    EXPECT_EQ(empty.Get<ScrollRectSnap>()->CurrentTarget(), 0);
  }
}

TEST_F(ScrollingTest, TheWheelTurnsNoPages) {
  _snap.Snap(1, true);
  _driver.Step(2);
  EXPECT_TRUE(_driver.Press("Pager"));
  _driver.Release();
  for (const Platform::Vector2 way : {Platform::Vector2{0, 50}, {50, 0}}) {
    Platform::Input::Current().ReportScroll(way);
    EXPECT_TRUE(_driver.RunUntilIdle());
    EXPECT_NEAR(Position(), 0.5F, 0.001F);
  }
}

// Many cards contain a small list, on which the player may begin to swipe.
TEST_F(ScrollingTest, ListsPassSidewaysDragsToThePages) {
  EXPECT_TRUE(_driver.Press("First"));
  _driver.MoveBy({-120, 30});
  _driver.MoveBy({0, 200});
  _driver.Release();
  ASSERT_TRUE(_driver.RunUntilIdle());
  EXPECT_EQ(_snap.CurrentTarget(), 1);
  EXPECT_FLOAT_EQ(_list.NormalizedPosition(Platform::Axis::Vertical), 1) << "it stood still";
  _snap.Snap(0, true);
  _driver.Step(2);
  EXPECT_TRUE(_driver.Drag("First", {10, 300}));
  ASSERT_TRUE(_driver.RunUntilIdle());
  EXPECT_EQ(_snap.CurrentTarget(), 0);
  EXPECT_LT(_list.NormalizedPosition(Platform::Axis::Vertical), 0.6F);
  _list.SetParentScroll(nullptr);
  EXPECT_TRUE(_driver.Drag("First", {-150, 0}));
  ASSERT_TRUE(_driver.RunUntilIdle());
  EXPECT_EQ(_snap.CurrentTarget(), 0) << "the pages are to stay";
}

TEST_F(ScrollingTest, HidingEndsADrag) {
  int ends = 0;
  _snap.OnSnapEndEvent.Add([&] { ++ends; });
  EXPECT_TRUE(_driver.Press("First"));
  _driver.MoveBy({-130, 0}, 30);
  _pager.SetActive(false);
  _driver.Step();
  EXPECT_FALSE(_list.IsBeingDragged());
  _pager.SetActive(true);
  _driver.Step();
  EXPECT_EQ(ends, 1);
  EXPECT_FLOAT_EQ(Position(), 0) << "at a page";
  _driver.Release();
}

TEST_F(ScrollingTest, EachPullIsReportedOnce) {
  std::string told;
  _list.OnPullStart.Add([&] { told += "start "; });
  _list.OnPullEnd.Add([&] { told += "end "; });
  EXPECT_TRUE(_driver.Press("First"));
  _driver.MoveBy({0, -400}, 20);
  EXPECT_EQ(told, "start ");
  _driver.Release();
  ASSERT_TRUE(_driver.RunUntilIdle());
  EXPECT_EQ(told, "start end ");
}

TEST_F(ScrollingTest, FindsThePositionThatCentresAnObject) {
  const auto& row = *_list.Content()->Object().Child(0).Get<Platform::RectTransform>();
  EXPECT_FLOAT_EQ(ScrollTools::GetVerticalCenter(_list, row), 0);
  EXPECT_FLOAT_EQ(ScrollTools::GetHorizontalCenter(_list, row), 0) << "it doesn't scroll there";
  const auto& second = *_pages.Content()->Object().Child(1).Get<Platform::RectTransform>();
  EXPECT_NEAR(ScrollTools::GetHorizontalCenter(_pages, second), 0.5F, 0.001F);
}

TEST_F(ScrollingTest, ACarouselMovesUnlessItIsDragged) {
  auto& carousel = Platform::ReadObject(R"(
    object "Carousel" {
      RectTransform { _sizeDelta: (300, 200) }
      ScrollRectEx { _content: "./Cards" _scrollsVertically: false }
      ScrollSnapAnimation { _loopedContent: false }
      object "Cards" {
        RectTransform { _anchorMin: (0, 0) _anchorMax: (2, 1) _sizeDelta: (0, 0) }
        object "A" { RectTransform { _anchorMin: (0, 0) _anchorMax: (0.5, 1) _sizeDelta: (0, 0) } }
        object "B" { RectTransform { _anchorMin: (0.5, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) } }
      }
    })",
                                        "carousel", &Platform::Canvas::Create("Other"));
  const ScrollRectSnap& snap = *carousel.Get<ScrollRectSnap>();
  _driver.Advance(2.5);
  EXPECT_EQ(snap.CurrentTarget(), 1) << "it never begins with the first one";
  EXPECT_TRUE(_driver.Press("Carousel"));
  _driver.MoveBy({-20, 0});
  _driver.Advance(1);
  _driver.Release();
  _driver.Advance(2.5);
  EXPECT_EQ(snap.CurrentTarget(), 1) << "the time begins anew after a drag";
  _driver.Advance(0.6);
  EXPECT_EQ(snap.CurrentTarget(), 0) << "back from the end";
  _driver.Advance(3.1);
  EXPECT_EQ(snap.CurrentTarget(), 1);
}

TEST_F(ScrollingTest, ArrowsShowWhereATextContinues) {
  auto& text = Platform::ReadObject(R"(
    object "Text" {
      RectTransform { _sizeDelta: (300, 200) }
      ScrollRectEx { _content: "./Lines" _scrollsHorizontally: false }
      SkillDescriptionScrollbar { _scroll: "." _upIsZero: false }
      object "Lines" { RectTransform { _anchorMin: (0, 1) _anchorMax: (1, 1) _pivot: (0, 1) _sizeDelta: (0, 500) } }
    })",
                                    "text", &Platform::Canvas::Create("Other"));
  const auto arrows = [&] {
    _driver.Step();
    return text.FindChild("UpArrow")->Get<MultiSwitch>()->Reading() +
           text.FindChild("DownArrow")->Get<MultiSwitch>()->Reading();
  };
  ScrollRectEx& view = *text.Get<ScrollRectEx>();
  EXPECT_EQ(arrows(), "01");
  view.SetNormalizedPosition({0, 0.5F});
  EXPECT_EQ(arrows(), "11");
  view.SetNormalizedPosition({0, 0});
  EXPECT_EQ(arrows(), "10");
}

TEST_F(ScrollingTest, ElementsReportHowNearTheyAreToTheMiddle) {
  auto& view = Platform::ReadObject(R"(
    object "Cards" {
      RectTransform { _sizeDelta: (400, 200) }
      ScrollRectEx { _content: "./Strip" _scrollsVertically: false _movement: Unrestricted }
      object "Strip" {
        RectTransform { _sizeDelta: (1000, 200) }
        object "Card" {
          RectTransform { _anchoredPosition: (0, 80) }
          Animator {}
          ScrollRectViewportProximityDetector {}
        }
      }
    })",
                                    "cards", &Platform::Canvas::Create("Other"));
  ScrollRectEx& scroll = *view.Get<ScrollRectEx>();
  const auto nearness = [&](float x) {
    scroll.SetContentAnchoredPosition({x, 0});
    _driver.Step();
    return view.GetInChildren<Platform::Animator>()->GetFloat("NormalizedTime");
  };
  EXPECT_FLOAT_EQ(nearness(0), 1);
  EXPECT_FLOAT_EQ(nearness(-95), 0.5F);
  EXPECT_FLOAT_EQ(nearness(190), 0);
}

TEST_F(ScrollingTest, ObjectsWithMarkersFarOffTheScreenAreHidden) {
  auto& clip = *Platform::ReadObject(R"(
    object "Clip" {
      RectTransform { _anchoredPosition: (0, 0) }
      ReparentClip { _elements: [{ Movable: "./Moved" Marker: "./Marker" Group: "./Moved" }] }
      object "Marker" { RectTransform { _anchoredPosition: (200, 50) } }
      object "Moved" { RectTransform {} CanvasGroup {} }
    })",
                                     "clip", &Platform::Canvas::Create("Other"))
                    .Get<ReparentClip>();
  auto& marker = *clip.Object().FindChild("Marker")->Get<Platform::RectTransform>();
  auto& moved = *clip.Object().FindChild("Moved")->Get<Platform::RectTransform>();
  _driver.Step();
  EXPECT_EQ(moved.Position(), marker.Position());
  marker.SetAnchoredPosition({700, 0});
  _driver.Step(5);
  EXPECT_EQ(moved.Object().Get<Platform::CanvasGroup>()->Alpha(), 0);
  marker.SetAnchoredPosition({600, 0});
  _driver.Step();
  EXPECT_EQ(moved.Object().Get<Platform::CanvasGroup>()->Alpha(), 1);
  EXPECT_EQ(moved.Position(), marker.Position());
}

TEST_F(ScrollingTest, ItemsGrowOneAfterTheOther) {
  auto& list = Platform::ReadObject(R"(
    object "Items" {
      ScaleItemsBehaviour {}
      TemplateSpawner {}
      TemplateSpawnerHelper { _config: { Template: "./Item" RowsTransforms: ["./Row"] } }
      object "Item" { RectTransform { _localScale: (2, 2, 1) } }
      object "Row" {}
    })",
                                    "items", &Platform::Canvas::Create("Other"));
  auto& spawner = *list.Get<TemplateSpawnerHelper>();
  spawner.Spawn(2);
  const auto scale = [&](int i) {
    return spawner.Spawner().SpawnedObjects()[0][i]->Transform().LocalScale().X;
  };
  auto& growth = *list.Get<ScaleItemsBehaviour>();
  growth.OnAllItemsSpawned(&spawner);
  EXPECT_EQ(scale(0) + scale(1), 0);
  _driver.Advance(0.17);
  EXPECT_EQ(scale(0), 1);
  EXPECT_LT(scale(1), 1);
  _driver.Advance(0.1);
  EXPECT_EQ(scale(1), 1);
}

}  // namespace
}  // namespace Brannick::Ui
