#include "ui/toolkit/pools/prefab_values_tracker.h"

#include <gtest/gtest.h>

#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

TEST(PrefabValuesTrackerTest, ResetsAUsedCopy) {
  Platform::Runtime runtime;
  Platform::GameObject& copy = Platform::ReadObject(R"(
    object "Copy" {
      PrefabValuesTracker {}
      object "Icon" {
        RectTransform { _anchoredPosition: (3, 4) }
        Image { _color: (1, 0, 0, 1) }
      }
    })",
                                                    "test");
  Platform::GameObject& icon = *copy.FindChild("Icon");
  icon.SetActive(false);
  icon.Get<Platform::RectTransform>()->SetAnchoredPosition({50, 60});
  icon.Get<Platform::Image>()->SetColor({0, 1, 0, 1});
  icon.Get<Platform::Image>()->SetEnabled(false);
  copy.Get<PrefabValuesTracker>()->ResetPrefab();
  EXPECT_TRUE(icon.IsActive());
  EXPECT_TRUE(icon.Get<Platform::Image>()->IsEnabled());
  EXPECT_EQ(icon.Get<Platform::RectTransform>()->AnchoredPosition(), Platform::Vector2(3, 4));
  EXPECT_EQ(icon.Get<Platform::Image>()->Color(), Platform::Color(1, 0, 0, 1));
}

}  // namespace
}  // namespace Brannick::Ui
