#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "tests/support/app/screen_test.h"
#include "ui/toolkit/screen/panel_openers.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using PanelOpenersTest = ScreenTest;

TEST_F(PanelOpenersTest, AvailabilitySwitchesFollowThePlayerWithoutAlerts) {
  LogIn("{Id: 1, NoCampaign: 4}");
  const auto& tower =
      *Platform::ReadObject("object \"Tower\" { AvailablePanelSwitch { _panel: TowerPanel } }",
                            "test")
           .GetInChildren<MultiSwitch>();
  Driver.Step();
  EXPECT_EQ(tower.State(), 0);
  EXPECT_THAT(Driver.Dump(), testing::Not(testing::HasSubstr("level 5")));
  LogIn("{Id: 1, NoCampaign: 5}");
  EXPECT_EQ(tower.State(), 1);

  const auto& opener =
      *Platform::ReadObject("object \"Door\" { PanelOpener { _panelToOpen: TowerPanel } }", "test")
           .Get<PanelOpener>();
  opener.OpenPanel();
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::TowerPanel));
}

}  // namespace
}  // namespace Brannick::Ui
