#include "platform/ui/canvas.h"

#include <gtest/gtest.h>

#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas_group.h"
#include "tests/support/platform/set_field.h"

namespace Platform {
namespace {

TEST(CanvasTest, IsDrawnWithItsParentUnlessItOverridesSorting) {
  Runtime runtime;
  GameObject& root = GameObject::Create("root");
  Canvas& outer = root.Add<Canvas>();
  outer.SetSortingLayerName("UI-2");
  GameObject& child = GameObject::Create("child", &root);
  Canvas& inner = child.Add<Canvas>();
  inner.SetSortingLayerName("Tutorial");
  inner.SetSortingOrder(-1);

  EXPECT_EQ(&inner.RootCanvas(), &outer);
  EXPECT_EQ(Canvas::Of(GameObject::Create("leaf", &child)), &inner);
  EXPECT_EQ(inner.DrawnPlace(), outer.OwnPlace());
  inner.SetOverridesSorting(true);
  EXPECT_GT(inner.DrawnPlace(), outer.DrawnPlace());
  EXPECT_EQ(inner.SortingLayerId(), SortingLayers::Current().IdOf("Tutorial"));
  EXPECT_EQ(SortingLayers::Current().IdOf("UI-99"), 0);

  Destroy(&outer);
  EXPECT_TRUE(inner.IsRoot());
}

TEST(CanvasTest, OpenScreensFollowTheSizeOfTheWindow) {
  Runtime runtime;
  Screen& screen = Host::Current().Device().Screen;
  screen.Resize(640, 1200);
  GameObject& canvas = GameObject::Create("canvas");
  canvas.Add<Canvas>();
  const std::string_view text = "object \"Shop\" { Selectable {} }";
  const GameObject& shop = ReadObject(text, "shop", &canvas);
  const GameObject& alone = ReadObject(text, "alone");
  for (const int height : {1200, 1400, 1300}) {
    screen.Resize(640, height);
    runtime.Step(0);
    const Rect expected{-320, height / -2.0F, 640, static_cast<float>(height)};
    EXPECT_EQ(shop.Transform().AsRectangle()->BoundsIn(Camera::Main().Transform()), expected);
    EXPECT_EQ(alone.Transform().AsRectangle()->BoundsIn(Camera::Main().Transform()), expected);
  }
}

TEST(CanvasGroupTest, NestedGroupsAreCombinedUnlessParentsAreIgnored) {
  Runtime runtime;
  GameObject& root = GameObject::Create("root");
  GameObject& middle = GameObject::Create("middle", &root);
  GameObject& leaf = GameObject::Create("leaf", &middle);
  CanvasGroup& outer = root.Add<CanvasGroup>();
  CanvasGroup& inner = middle.Add<CanvasGroup>();
  outer.SetAlpha(0.5F);
  outer.SetInteractable(false);
  inner.SetAlpha(0.5F);
  inner.SetBlocksRayCasts(false);

  CanvasGroup::Effect effect = CanvasGroup::On(leaf);
  EXPECT_EQ(effect.Alpha, 0.25F);
  EXPECT_FALSE(effect.IsInteractable);
  EXPECT_FALSE(effect.BlocksRayCasts);

  SetField(inner, "_ignoresParentGroups", "true");
  EXPECT_TRUE(CanvasGroup::On(leaf).IsInteractable);
  inner.SetEnabled(false);
  EXPECT_TRUE(CanvasGroup::On(leaf).BlocksRayCasts);
}

}  // namespace
}  // namespace Platform
