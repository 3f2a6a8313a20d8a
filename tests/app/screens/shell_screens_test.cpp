// Tests the screens in src/app/screens, such as the main screen.
#include <gmock/gmock.h>

#include "app/contract/input_blocker.h"
#include "app/contract/main_screen.h"
#include "app/contract/opening_configs.h"
#include "app/screens/game_reload_panel.h"
#include "app/screens/test_levels_button.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/items.h"
#include "framework/core/engine/rect_transform_extensions.h"
#include "framework/core/kernel/code_statics.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::App {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct ShellScreensTest : ScreenTest {
  // Waits until the screen is idle, so that Tab reads the state after the opening has finished.
  void OpenMainScreen(PanelOpening opening) {
    Open(std::move(opening));
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
  // The main screen must be visible, since its panel is used without a check. Having no current
  // tab is reported as Unknown.
  MainScreenType Tab() const {
    const auto tab =
        Screens().GetVisiblePanelByType(PanelType::MainScreen)->PanelBehaviour()->CurrentTab();
    return tab ? tab->As<MainScreenType>() : MainScreenType::Unknown;
  }
};

TEST_F(ShellScreensTest, TheMainScreenOpensOnTheRequestedTab) {
  using enum MainScreenType;
  OpenMainScreen(MainScreenTabToOpenSetupConfig{Heroes});
  EXPECT_EQ(Tab(), Heroes);
  // Unknown requests no particular tab, so the one opened before is kept.
  OpenMainScreen(MainScreenFirstVisitConfig{Unknown});
  EXPECT_EQ(Tab(), Heroes) << "it stays there";
  OpenMainScreen(NavigateToQuestPlaceConfig{Summon, Tables::QuestPlace::SummonDaily});
  EXPECT_EQ(Tab(), Summon);
  ASSERT_TRUE(Driver.Tap("BottomMenu/Home"));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Tab(), Home);
  // This config names no tab, but the gems section belongs to the shop, so the Shop tab is
  // expected.
  OpenMainScreen(NavigateToGemsShopSectionConfig{});
  EXPECT_EQ(Tab(), Shop);
  Driver.PressBack();
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Tab(), Home);
}

TEST_F(ShellScreensTest, CurrenciesHaveTooltips) {
  ReceiveSample<Tables::StaticItems>();
  Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 2, Amount: 1234}");
  OpenMainScreen(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
  // Returns the horizontal centre in world coordinates, which makes objects with different parents
  // comparable.
  const auto middle = [this](const std::string& object) {
    const auto& place = *Driver.Find(object)->Transform().AsRectangle();
    return Ostrel::Vantic::RectTransformExtensions::WorldRect(place).Center().X;
  };
  // Each name serves twice: as the object below TopMenu and as the title expected in the tooltip.
  // The second tap closes the tooltip, so the next currency starts without one.
  for (const std::string currency : {"Energy", "Gold", "Elixir", "Gems"}) {
    const std::string bar = "TopMenu/" + currency;
    ASSERT_TRUE(Driver.Tap(bar));
    Driver.Advance(0.5);
    Driver.Picture("currency.png");
    EXPECT_EQ(Driver.TextOf("ItemTooltipPopup/Name"), currency);
    // The arrow has to point at the tapped bar, give or take 5 units.
    EXPECT_NEAR(middle("ItemTooltipPopup/TopArrow"), middle(bar + "/Ground"), 5);
    ASSERT_TRUE(Driver.Tap(bar));
    Driver.Advance(0.5);
    EXPECT_FALSE(Screens().IsVisible(PanelType::ItemTooltip));
  }
}

TEST_F(ShellScreensTest, ErrorsAreShownAboveTheInputBlocker) {
  // While the block is on, the bottom menu can't be tapped, but the button of the reload panel
  // opened afterwards can.
  Screens().InputBlocker()->Block(InputBlockReason::GeneralLoading, Application.Paused);
  Driver.Advance(3);
  Driver.Picture("input_blocker.png");
  EXPECT_FALSE(Driver.Tap("BottomMenu/Shop"));
  Open(GameReloadPanelConfig{"no luck"});
  Driver.Advance(0.3);
  ASSERT_TRUE(Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
  EXPECT_THAT(Application.Reloads, ElementsAre("no luck (forced)"));
  // The recorded entry is the message followed by " (forced)", so an empty message leaves just
  // that suffix with its leading space. Reloads isn't cleared in between, hence both entries in
  // the list.
  Open(GameReloadPanelConfig{});
  EXPECT_THAT(Application.Reloads, ElementsAre("no luck (forced)", " (forced)"))
      << "without a message, the game reloads at once";
  // Lifts the block first, so that the back button is tried on the panel without it.
  Screens().InputBlocker()->ForceUnblockAll();
  Driver.PressBack();
  Driver.Advance(0.3);
  EXPECT_TRUE(Screens().IsVisible(PanelType::Reload)) << "the back button doesn't close this panel";
}

TEST_F(ShellScreensTest, TheIntroCanBeSkipped) {
  // A counter instead of a flag, so that a callback that runs twice fails the test.
  int ends = 0;
  Open(IntroPanelConfig{[&] { ++ends; }});
  // The story moves on with time: its beginning is expected after 1 second and a later passage
  // after 5 in total.
  Driver.Advance(1);
  EXPECT_THAT(Driver.TextOf("IntroPanel/Story"), HasSubstr("Six peoples"));
  Driver.Advance(4);
  Driver.Picture("intro.png");
  EXPECT_THAT(Driver.TextOf("IntroPanel/Story"), HasSubstr("the gates fell silent"));
  ASSERT_TRUE(Driver.Tap("IntroPanel/Skip"));
  Driver.Step(5);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Intro));
}

TEST_F(ShellScreensTest, MaintenanceIsAnnounced) {
  // Despite its name, StartInSeconds takes a point in server time, not a duration: now + 90 is
  // announced as 1 min 30 s.
  const auto now = static_cast<int64_t>(Services.ProjectedServerTime()->Now());
  Receive<Tables::UpcomingMaintenance>("{StartInSeconds: " + std::to_string(now + 90) + "}");
  Driver.Step(2);
  Driver.Picture("upcoming_maintenance.png");
  EXPECT_EQ(Driver.TextOf("UpcomingMaintenance"), "Maintenance starts in 1 min 30 s");
  // The answer is registered before time passes the start. Advancing by 91 seconds goes beyond the
  // 90, after which exactly one request is expected and the notice is gone.
  Server.On("api/player/void");
  Driver.Advance(91);
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/player/void")));
  EXPECT_FALSE(Driver.IsSeen("UpcomingMaintenance/Notice/Sign"));
}

TEST_F(ShellScreensTest, PlayersSeeNoTestLevels) {
  auto& button = Platform::GameObject::Create("TestLevels");
  button.Add<TestLevelsButton>();
  Driver.Step();
  // The expectation follows the kind of build, so the test holds in development builds, where the
  // button stays active, and in others, where it is hidden.
  EXPECT_EQ(button.IsActive(), Ostrel::Core::CodeStatics::IsDevelopmentBuild());
}

}  // namespace
}  // namespace Brannick::App
