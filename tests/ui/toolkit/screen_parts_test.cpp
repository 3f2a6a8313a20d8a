#include <gmock/gmock.h>

#include "data/tables/static/game_settings.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/picture/drawing.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "platform/ui/layout.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/model/model_services.h"
#include "tests/support/platform/test_driver.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/labels/curved_text.h"
#include "ui/toolkit/layout/max_size_layout_element_extension.h"
#include "ui/toolkit/looks/plate.h"
#include "ui/toolkit/popups/volatile_popup.h"
#include "ui/toolkit/screen/safe_area.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"

namespace Brannick::Ui {
namespace {

class ScreenPartsTest : public testing::Test, protected ModelServices {
 protected:
  ScreenPartsTest() { TestGameMaster::Use(Services); }
  template <class T>
  T& Read(const std::string& layout) {
    return *Platform::ReadObject(layout, "test", &_canvas).Get<T>();
  }
  Platform::GameObject& _canvas = Platform::Canvas::Create();
  Platform::TestDriver _driver{Runtime};
};

TEST_F(ScreenPartsTest, SafeAreaOffsetsOnlyApplyWhereTheDeviceReportsAMargin) {
  auto& screen = Platform::Host::Current().Device().Screen;
  screen.Resize(1080, 2400);
  screen.SafeArea.Height = 2400 - 80;
  Read<SafeAreaManager>(R"(
    object "Manager" { SafeAreaManager { _topMarginOffset: 20 _bottomMarginOffset: 50 } })");
  const auto& safe = *Read<SafeArea>(R"(
    object "Safe" { SafeArea {} object "Background" { RectTransform {} ScreenArea {} } })")
                          .Transform()
                          .AsRectangle();
  _driver.Step();
  EXPECT_EQ(safe.AnchorMin(), (Platform::Vector2{0, 0}));
  EXPECT_EQ(safe.AnchorMax(), (Platform::Vector2{1, 2300.0F / 2400}));
  const auto& background = *safe.Object().FindChild("Background")->Transform().AsRectangle();
  const Platform::Rect covered = background.BoundsIn(_canvas.Transform());
  const Platform::Rect whole = _canvas.Transform().AsRectangle()->Rect();
  EXPECT_NEAR(covered.Y, whole.Y - 1, 0.01);
  EXPECT_NEAR(covered.Top(), whole.Top() + 1, 0.01);
}

TEST_F(ScreenPartsTest, AShadeReplacesTheLookOfAPlate) {
  auto& plate = Read<Plate>("object \"Plate\" { Plate { _look: Green } }");
  const auto middle = [&] {
    Platform::DisplayList list;
    Platform::Drawing drawing(list);
    plate.Draw(drawing);
    return drawing.Ground().Color;
  };
  const Platform::Shade& green = Platform::Theme::Current().Green;
  EXPECT_EQ(middle(), Lerp(green.Top, green.Bottom, 0.5F));
  const Platform::HexColor white{{1, 1, 1, 1}};
  plate.SetShade({white, white});
  EXPECT_EQ(middle(), white);
}

TEST_F(ScreenPartsTest, TheServerSetsBattleSpeedsOnceARun) {
  auto& speeds = Read<BattleSpeedConfig>("object \"Config\" { BattleSpeedConfig {} }");
  speeds.SubscribeToDataRoot(DataRoot);
  EXPECT_EQ(speeds.DelayEnemyDeath(), -1);
  Receive<Tables::GameSettings>("{BattleGridGravitySpeed: 2, DelayEnemyDeath: 0.5}");
  Receive<Tables::GameSettings>("{BattleGridGravitySpeed: 3}");
  EXPECT_EQ(speeds.BattleGridGravitySpeed(), 2);
  EXPECT_EQ(speeds.BattleSkillsAnimationsSpeed(), 1);  // the default, as no setting changes it
  EXPECT_EQ(speeds.DelayEnemyDeath(), 0.5F);
}

TEST_F(ScreenPartsTest, TextsAboveTheMaximumSizeScroll) {
  auto& text = Read<MaxSizeTextExtension>(R"(
    object "Frame" {
      RectTransform {}
      MaxSizeTextExtension { _element: "./Scroll/Text" _scroll: "./Scroll" _hasMaxHeight: true _maxHeight: 200 }
      SizeFitter { _verticalFit: PreferredSize }
      object "Scroll" {
        RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) }
        ScrollRectEx { _content: "./Text" }
        object "Text" { Label { _text: "Short" } }
      }
    })");
  auto& scroll = *text.Object().GetInChildren<ScrollRectEx>(true);
  const auto& rectangle = *text.Transform().AsRectangle();
  _driver.Step();
  EXPECT_LT(rectangle.Height(), 200);
  EXPECT_FALSE(scroll.IsEnabled());
  std::string lines;
  for (int i = 0; i < 20; ++i)
    lines += "line\n";
  text.Object().GetInChildren<Platform::Label>()->SetText(lines);
  Platform::Layout::Current().Rebuild(*text.Transform().AsRectangle());
  EXPECT_EQ(rectangle.Height(), 200);
  EXPECT_TRUE(scroll.IsEnabled());
  EXPECT_TRUE(scroll.ScrollsVertically());
  EXPECT_FALSE(scroll.ScrollsHorizontally());
}

TEST_F(ScreenPartsTest, LettersOfACurvedTextLeanOutwards) {
  auto& text = *Read<CurvedTextOnACircle>(R"(
    object "Title" {
      RectTransform { _sizeDelta: (400, 100) }
      Label { _text: "AVAVAVAVA" }
      CurvedTextOnACircle { _radius: 200 }
    })")
                    .Object()
                    .Get<Platform::Label>();
  const auto lean = [&](size_t letter) {
    const auto& corners = text.Characters()[letter].Corners;
    return corners[1].X - corners[0].X;
  };
  _driver.Step();
  EXPECT_LT(lean(0), -5);
  EXPECT_NEAR(lean(4), 0, 0.5F);
  EXPECT_GT(lean(8), 5);
  EXPECT_NEAR(text.Characters()[4].Corners[0].Y, 200, 15);
  text.SetText("VAVAVAVAV");
  _driver.Step();
  EXPECT_LT(lean(0), -5);
}

TEST_F(ScreenPartsTest, APopupClosesWhenSomethingElseIsTouched) {
  auto& popup = Read<VolatilePopup>(R"(
    object "Popup" {
      RectTransform { _sizeDelta: (300, 300) }
      Canvas {}
      RayCaster {}
      Graphic {}
      VolatilePopup { _objectsToIgnore: ["./Button"] }
      object "Button" { RectTransform {} Button {} object "Name" { Graphic {} } }
    })");
  const auto isOpen = [&] { return popup.Object().IsActive(); };
  _driver.Step();
  EXPECT_TRUE(_driver.Tap("Popup/Button"));
  EXPECT_TRUE(isOpen());
  _driver.TapAt({1, 1});
  EXPECT_FALSE(isOpen());

  popup.Object().SetActive(true);
  _driver.TapAt({1, 1});
  EXPECT_TRUE(isOpen()) << "the touch that has opened it";
  _driver.TapAt({1, 1});
  EXPECT_FALSE(isOpen());
}

}  // namespace
}  // namespace Brannick::Ui
