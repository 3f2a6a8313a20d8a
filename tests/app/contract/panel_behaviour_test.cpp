#include "app/contract/panel_behaviour.h"

#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "tests/support/platform/test_driver.h"

namespace Brannick {
namespace {

class Popup : public PanelBehaviour {
 public:
  Popup() : PanelBehaviour(PanelType::Tests) {}
  void Close() override { _isClosed = true; }

  bool _isClosed = false;
};

class Toast : public PanelBehaviour {
 public:
  Toast() : PanelBehaviour(PanelType::Tests) {}
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields.Optional(FIELDS(_backdrop));
    fields.Call<PanelBehaviour, void>("Close", &PanelBehaviour::Close);
  }
};

const Platform::Registered<Popup, Toast> registered;

TEST(PanelBehaviourTest, PopupsWithoutALayoutBlockTouchesAndClose) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  Platform::GameObject& canvas = Platform::Canvas::Create();
  Platform::GameObject& below = Platform::GameObject::Create("Below", &canvas);
  below.Add<Platform::Graphic>();
  below.Add<Platform::Button>();
  Platform::Template::Load("UI/Toast")->Instantiate(&canvas);
  driver.Step();
  EXPECT_TRUE(driver.Tap("Below"));

  const auto& popup = *Platform::Template::Load("UI/Popup")->Instantiate(&canvas).Get<Popup>();
  driver.Step();
  EXPECT_STREQ(driver.Tap("Below").message(), "Below is covered by Canvas/Popup/Close");
  EXPECT_TRUE(driver.Tap("Popup/Close"));
  EXPECT_TRUE(popup._isClosed);
}

}  // namespace
}  // namespace Brannick
