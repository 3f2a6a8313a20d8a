#include "app/panels/panels_manager.h"

#include <gmock/gmock.h>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::App {
namespace {

using testing::ElementsAre;

std::vector<std::string>& Calls() {
  static std::vector<std::string> calls;
  return calls;
}
std::vector<std::string> TakeCalls() {
  return std::exchange(Calls(), {});
}

// Screens that write down what is done with them. Their types have no screen in the game.
class LoggingPanel : public PanelBehaviour {
 public:
  using PanelBehaviour::PanelBehaviour;
  void PanelLoaded() override { Add("loaded"); }
  void OnDestroyed() override { Add("gone"); }

 protected:
  void Setup(const PanelSetupConfigPointer&) override { Add("setup"); }

 private:
  void Add(const std::string& call) const {
    Calls().push_back(std::string(Base::EnumText(PanelType())) + " " + call);
  }
};

struct MarketTestPanel : LoggingPanel {
  MarketTestPanel() : LoggingPanel(PanelType::Marketplace, {.AllowBackAction = true}) {}
};
struct EventsTestPanel : LoggingPanel {
  EventsTestPanel() : LoggingPanel(PanelType::EventsOverview) {}
};
struct TestPopup : LoggingPanel {
  TestPopup() : LoggingPanel(PanelType::Other, {.IsFullScreen = false, .AllowBackAction = true}) {}
};

const Platform::Registered<MarketTestPanel, EventsTestPanel, TestPopup> registered;

class PanelsManagerTest : public ScreenTest {
 protected:
  PanelsManagerTest() { TakeCalls(); }

  void Close(PanelType type) {
    Screens().GetVisiblePanelByType(type)->PanelBehaviour()->Close();
    Driver.Step(2);
  }
};

TEST_F(PanelsManagerTest, BeginsWithTheMainScreen) {
  EXPECT_TRUE(Screens().IsVisible(PanelType::MainScreen));
}

TEST_F(PanelsManagerTest, APopupLeavesTheScreenBelowAsItIs) {
  Open(PanelType::Marketplace);
  Open(PanelType::Other);
  EXPECT_TRUE(Screens().IsVisible(PanelType::Marketplace));
  TakeCalls();
  Close(PanelType::Other);
  EXPECT_THAT(TakeCalls(), ElementsAre("Marketplace loaded", "Marketplace loaded", "Other gone"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::Marketplace));
}

TEST_F(PanelsManagerTest, ReturnsToTheScreenBelowWithAllItsPopups) {
  const auto config = std::make_shared<PanelSetupConfig>();
  Open(PanelType::Marketplace, config);
  Open(PanelType::Other);
  Open(PanelType::EventsOverview);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Other));
  TakeCalls();
  Close(PanelType::EventsOverview);
  EXPECT_THAT(TakeCalls(), ElementsAre("Marketplace setup", "Other setup", "Marketplace loaded",
                                       "Other loaded", "EventsOverview gone"));
  EXPECT_EQ(
      Screens().GetVisiblePanelByType(PanelType::Marketplace)->PanelBehaviour()->SetupConfig(),
      config);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::Other);
  Close(PanelType::Other);
  Close(PanelType::Marketplace);
  EXPECT_TRUE(Screens().IsVisible(PanelType::MainScreen));
}

TEST_F(PanelsManagerTest, TheBackButtonClosesWhatLiesOnTop) {
  Open(PanelType::Marketplace);
  Open(PanelType::Other);
  Driver.PressBack();
  Driver.Step(3);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Other));
  Driver.PressBack();
  Driver.Step(3);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Marketplace));
}

TEST_F(PanelsManagerTest, LockedScreensSayWhatIsMissing) {
  LogIn("{Id: 1, NoCampaign: 4}");
  Open(PanelType::TowerPanel);
  EXPECT_FALSE(Screens().IsVisible(PanelType::TowerPanel));
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("level 5"));
  LogIn("{Id: 1, NoCampaign: 5}");
  EXPECT_FALSE(Screens().PanelsOpenGuard().IsPanelLocked(PanelType::TowerPanel, false));
  EXPECT_EQ(Screens().PanelsOpenGuard().GetUnlockLevel(PanelType::TowerPanel), 5);
}

}  // namespace
}  // namespace Brannick::App
