// Shows all of the platform's controls on one screen, and uses each one once.
#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/drop_down.h"
#include "platform/ui/label.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/slider.h"
#include "platform/ui/text_field.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/test_driver.h"

namespace Platform {
namespace {

constexpr std::string_view kGallery = R"(
object "Gallery" {
  Canvas {}
  RayCaster {}
  InvisibleGraphic {}
  object "PlayerName" { TextField {} }
  object "MusicVolume" { Slider { _value: 0.2 } }
  object "Quality" { DropDown { _options: ["Low" "Middling" "High"] } }
  object "Notifications" { Toggle {} }
  object "Vibration" { Toggle {} }
  object "Hero" { SkeletonGraphic {} }
  object "Portrait" { Image {} }
  object "Map" { RawImage {} }
  object "Hint" {
    Label { _text: "<b>Bold</b>, <i>italic</i>, <size=70%>small</size> and <sprite name=\"Gold\"> 25, <link=\"more\">a link</link>, 日本語の文章もきれいに折り返されます。" }
  }
  object "List" {
    ScrollView { _content: "./Content" }
    object "Content" {
      RectTransform { _anchorMin: (0, 1) _anchorMax: (1, 1) _pivot: (0.5, 1) _sizeDelta: (0, 900) }
      VerticalLayoutGroup { _spacing: 12 _expandsWidth: true }
    }
  }
  object "Close" { Button {} }
  object "Reset" { Button { _isInteractable: false } }
  object "Save" { Button {} }
})";

class GalleryTest : public testing::Test {
 protected:
  template <class T>
  T& Get(std::string_view name) {
    return *_driver.Find(name)->Get<T>();
  }

  Runtime _runtime;
  TestDriver _driver{_runtime};
};

TEST_F(GalleryTest, EveryControlIsVisibleAndWorks) {
  ReadObject(kGallery, "gallery");
  for (int i = 1; i <= 20; ++i) {
    GameObject& row = GameObject::Create("Row", _driver.Find("Content"));
    auto& label = row.Add<Label>();
    label.SetFontSize(22);
    label.SetText("Line " + std::to_string(i));
  }
  auto figure = std::make_shared<SkeletonData>();
  figure->SetName("Aldric");
  figure->Motions = {{"walk", 1}};
  figure->Bones = {{"head", {0, 90}}, {"hand", {35, 50}}, {"foot", {-10, 8}}};
  figure->Bounds = {-56, 0, 112, 112};
  Get<SkeletonGraphic>("Hero").SetData(figure);
  Get<SkeletonGraphic>("Hero").SetAnimation("walk", true);
  _driver.Step();

  EXPECT_TRUE(_driver.Tap("PlayerName"));
  EXPECT_TRUE(_driver.Type("Müller"));
  EXPECT_TRUE(_driver.Drag("MusicVolume", {200, 0}));
  EXPECT_GT(Get<Slider>("MusicVolume").Value(), 0.2F);
  EXPECT_TRUE(_driver.Tap("Vibration"));
  EXPECT_FALSE(_driver.IsOn("Vibration"));
  EXPECT_TRUE(_driver.Tap("Quality"));
  _driver.Step(20);
  EXPECT_EQ(FindFlaws(), "");
  _driver.Picture("gallery_open.png");
  EXPECT_TRUE(_driver.Tap("Item 1"));
  EXPECT_EQ(_driver.TextOf("Quality"), "Middling");
  EXPECT_TRUE(_driver.Drag("List", {0, 150}));
  EXPECT_LT(Get<ScrollView>("List").NormalizedPosition().Y, 0.95F);
  bool isSaved = false;
  Get<Button>("Save").OnClick().Add({&Get<Button>("Save"), [&] { isSaved = true; }});
  EXPECT_TRUE(_driver.Tap("Save"));
  EXPECT_TRUE(isSaved);
  EXPECT_TRUE(_driver.Tap("PlayerName"));
  Input::Current().ReportComposition("かな");
  _driver.Step(10);
  EXPECT_EQ(FindFlaws(), "");
  _driver.Picture("gallery.png");
}

}  // namespace
}  // namespace Platform
