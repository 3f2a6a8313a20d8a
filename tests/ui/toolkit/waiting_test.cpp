#include <gmock/gmock.h>

#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/prefabs_pools.h"
#include "framework/core/engine/resource_manager.h"
#include "platform/content/content.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/framework/test_assets.h"
#include "tests/support/model/model_services.h"
#include "tests/support/paths.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/test_driver.h"
#include "ui/toolkit/loading/interface_loader.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/waiting/delayed_behaviours.h"
#include "ui/toolkit/waiting/input_blocker.h"

namespace Brannick::Ui {
namespace {

class WaitingTest : public testing::Test, protected ModelServices {
 protected:
  WaitingTest() : _pools(Logger, std::make_shared<Ostrel::Vantic::ResourceManager>()) {
    Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
    TestGameMaster::Use(Services);
    Services.SetPrefabsPools(&_pools);
    Services.SetAssetsLoader(&_assets.Loader);
  }
  template <class T>
  T& Read(const std::string& layout) {
    return *Platform::ReadObject(layout, "test", &_canvas).Get<T>();
  }

  Ostrel::Vantic::PrefabsPools _pools;
  Ostrel::Vantic::Assets::TestAssets _assets;
  Platform::GameObject& _canvas = Platform::Canvas::Create();
  Platform::TestDriver _driver{Runtime};
};

struct Holder : Base::Living {};

TEST_F(WaitingTest, ABlockEndsWithItsHolder) {
  auto& blocker =
      *Platform::Template::Load("Parts/InputBlocker")->Instantiate(&_canvas).Get<InputBlocker>();
  {
    const Holder screen;
    blocker.Block(InputBlockReason::WaitingForAnimation, screen);
    EXPECT_TRUE(blocker.IsBlocking());
  }
  _driver.Step();
  EXPECT_FALSE(blocker.IsBlocking());
}

TEST_F(WaitingTest, OnlyASingleLongWaitRestartsTheGame) {
  Receive<Tables::GameSettings>(
      "{NetworkWaitingReloadInfoDelay: 4000, NetworkWaitingAutoReloadDelay: 3000}");
  auto& blocker =
      *Platform::Template::Load("Parts/InputBlocker")->Instantiate(&_canvas).Get<InputBlocker>();
  const Holder first;
  const Holder second;
  for (int i = 0; i < 4; ++i) {  // the two holders take turns, so one of them is always waiting
    blocker.BlockNetwork(i % 2 ? first : second);
    _driver.Advance(1);
    blocker.BlockNetwork(i % 2 ? second : first);
    blocker.Unblock(i % 2 ? first : second);
    _driver.Advance(1);
  }
  for (int i = 0; i < 3; ++i) {  // each call begins a new wait, as if the request was sent again
    blocker.BlockNetwork(second);
    _driver.Advance(2);
  }
  EXPECT_THAT(Application.Reloads, testing::IsEmpty());
  EXPECT_TRUE(blocker.IsWaitingForServerResponseVisible());
  EXPECT_TRUE(_driver.IsSeen("Restart/Watch/Hint")) << "the player has waited all the time";
  _driver.Picture("input_blocker.png");
  auto& device = Platform::Application::Current();
  device.ReportPause(true);
  Platform::Host::Current().ManualClock().AdvanceSeconds(60);
  device.ReportPause(false);
  _driver.Advance(2);
  EXPECT_THAT(Application.Reloads, testing::IsEmpty()) << "the game was away";
  _driver.Advance(2);
  EXPECT_THAT(Application.Reloads, testing::ElementsAre(" (forced)"));
}

TEST_F(WaitingTest, AHintWaitsAgainEachTimeItIsEnabled) {
  auto& hint = Read<EnableWithDelay>(
      R"(object "Hint" { EnableWithDelay { _target: "./Text" _delaySeconds: 3 } object "Text" {} })");
  const auto& text = *hint.Object().FindChild("Text");
  _driver.Advance(1.5);
  hint.Object().SetActive(false);
  _driver.Advance(4);
  hint.Object().SetActive(true);
  _driver.Advance(1.5);
  EXPECT_FALSE(text.IsActive());
  _driver.Advance(3);
  EXPECT_TRUE(text.IsActive());
}

TEST_F(WaitingTest, ServerMessagesRiseAndDisappear) {
  auto& alerts = Read<AlertManager>(R"(object "Alerts" {
    AlertManager {}
    object "AlertSlot" { RectTransform { _sizeDelta: (560, 92) } }
  })");
  Receive<Tables::Alert>("{Msg: \"Maintenance soon\"}");
  alerts.Show({"Maintenance soon"});
  const auto shown = [&] {
    std::string texts;
    for (const auto* const label : _canvas.GetAllInChildren<Platform::Label>())
      texts += label->Text() + ";";
    return texts;
  };
  EXPECT_EQ(shown(), "Maintenance soon;");
  alerts.Show({"Saved"});
  EXPECT_EQ(shown(), "Maintenance soon;Saved;");
  _driver.Step();
  EXPECT_EQ(FindFlaws(), "") << "the older one makes room";
  _driver.Advance(1.2);
  alerts.Show({"Maintenance soon"});
  EXPECT_EQ(shown(), "Maintenance soon;Saved;Maintenance soon;");
  _driver.Step();
  EXPECT_EQ(FindFlaws(), "");
  _driver.Advance(5);
  EXPECT_EQ(shown(), "");
  alerts.Show({"Saved"});
  EXPECT_EQ(shown(), "Saved;");
}

TEST_F(WaitingTest, AMessageHiddenWithItsParentStillDisappears) {
  auto& alerts = Read<AlertManager>("object \"Alerts\" { AlertManager {} }");
  alerts.Show({"Saved"});
  _driver.Advance(0.5);
  alerts.Object().SetActive(false);
  _driver.Advance(5);
  alerts.Object().SetActive(true);
  _driver.Advance(1.5);
  EXPECT_EQ(_canvas.GetAllInChildren<Platform::Label>().size(), 0);
}

TEST_F(WaitingTest, InterfacePartsAreCreatedOnceAndOneAFrame) {
  auto& loader = Read<InterfaceLoader>(
      "object \"Loader\" { InterfaceLoader { _objectsToLoad: [\"Parts/HeroStar\" "
      "\"Parts/HeroStar\"] _targetParent: \"Loader\" _loadOneObjectPerFrame: true } }");
  loader.Load();
  loader.Load();
  EXPECT_EQ(loader.Object().ChildCount(), 0);
  _driver.Step();
  EXPECT_EQ(loader.Object().ChildCount(), 1);
  _driver.Step(3);
  EXPECT_EQ(loader.Object().ChildCount(), 2);
}

}  // namespace
}  // namespace Brannick::Ui
