#include "ui/toolkit/looks/shared_material_setter.h"

#include <gtest/gtest.h>

#include "platform/content/content.h"
#include "platform/effects/renderer.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

namespace Brannick::Ui {
namespace {

TEST(SharedMaterialSetterTest, ColoursOnlyItsOwnRenderers) {
  Platform::Runtime runtime;
  const auto& object = Platform::Template::Read(R"(object "Bolt" {
    Transform {}
    SpriteRenderer {}
    SharedMaterialSetterColor { _renderers: ["."] _propertyName: "_Tint" _propertyDefaultValue: (1, 0, 0, 1) }
  })",
                                                "Bolt")
                           ->Instantiate(nullptr);
  const auto& renderer = *object.Get<Platform::Renderer>();
  EXPECT_EQ(renderer.Properties().GetColor("_Tint"), (Platform::Color{1, 0, 0, 1}));
  object.Get<SharedMaterialSetterColor>()->SetPropertyValue({0, 1, 0, 1});
  EXPECT_EQ(renderer.Properties().GetColor("_Tint"), (Platform::Color{0, 1, 0, 1}));
}

}  // namespace
}  // namespace Brannick::Ui
