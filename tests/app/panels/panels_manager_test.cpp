#include "app/panels/panels_manager.h"

#include <gmock/gmock.h>

#include "app/screens/game_reload_panel.h"
#include "data/tables/static/game_settings.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas_group.h"
#include "tests/support/app/screen_test.h"
#include "ui/toolkit/popups/confirmation_popup.h"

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

// The base class of the test screens. It records the calls to them. The test screens use panel
// types for which the game itself has no screen.
class LoggingPanel : public PanelBehaviour {
 public:
  using PanelBehaviour::PanelBehaviour;
  void PanelLoaded() override { Add("loaded"); }
  void OnDestroyed() override { Add("gone"); }

 protected:
  void Setup() override { Add("setup"); }
  void Add(const std::string& call) const {
    Calls().push_back(std::string(Base::EnumText(PanelType())) + " " + call);
  }
};

struct MarketTestPanel : LoggingPanel {
  MarketTestPanel() : LoggingPanel(PanelType::Marketplace) {}
};
struct EventsTestPanel : LoggingPanel {
  EventsTestPanel() : LoggingPanel(PanelType::EventsOverview) {}
  void CleanupPanel() override { Add("cleaned up"); }
};
struct TestPopup : LoggingPanel {
  TestPopup() : LoggingPanel(PanelType::Other, {.IsFullScreen = false}) {}
};
struct SecondTestPopup : LoggingPanel {
  SecondTestPopup() : LoggingPanel(PanelType::BottomMenu, {.IsFullScreen = false}) {}
};
// Closes itself and opens another screen while it is being opened.
struct HastyTestPanel : LoggingPanel {
  HastyTestPanel() : LoggingPanel(PanelType::Loading) {}
  void Setup() override {
    Close();
    Open(PanelType::EventsOverview);
  }
};

struct PageTestConfig {
  static constexpr auto Screen = PanelType::Quests;
  int Page = 0;
};
struct ChapterTestConfig {
  static constexpr auto Screen = PanelType::Quests;
  std::string Chapter;
};
std::string pages;
std::string TakePages() {
  return std::exchange(pages, {});
}
struct BookTestPanel : PanelOf<PageTestConfig, ChapterTestConfig> {
  void Setup(PageTestConfig& config) override { pages += std::to_string(config.Page++) + " "; }
  void Setup(ChapterTestConfig& config) override { pages += config.Chapter + " "; }
};

const Platform::Registered<MarketTestPanel, EventsTestPanel, TestPopup, SecondTestPopup,
                           HastyTestPanel, BookTestPanel>
    registered;

class PanelsManagerTest : public ScreenTest {
 protected:
  PanelsManagerTest() { TakeCalls(); }

  void Close(PanelType type) {
    Screens().GetVisiblePanelByType(type)->PanelBehaviour()->Close();
    Driver.Advance(0.3);  // popups shrink before they close
  }
};

TEST_F(PanelsManagerTest, BeginsWithTheMainScreen) {
  EXPECT_TRUE(Screens().IsVisible(PanelType::MainScreen));
}

TEST_F(PanelsManagerTest, NothingCoversTheRestartMessage) {
  Open(GameReloadPanelConfig{.Message = "Another device has signed in"});
  Open(PanelType::EventsOverview);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::Reload);
}

TEST_F(PanelsManagerTest, APopupDoesNotChangeTheScreenBelow) {
  Open(PanelType::Marketplace);
  Open(PanelType::Other);
  EXPECT_TRUE(Screens().IsVisible(PanelType::Marketplace));
  TakeCalls();
  Close(PanelType::Other);
  EXPECT_THAT(TakeCalls(), ElementsAre("Marketplace loaded", "Marketplace loaded", "Other gone"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::Marketplace));
}

TEST_F(PanelsManagerTest, ReturnsToTheScreenBelowWithAllItsPopups) {
  Receive<Tables::GameSettings>("{PanelSwitchingMethod: 1}");
  Open(PanelType::Marketplace);
  const auto config = Screens().GetTopMostPanel()->PanelBehaviour()->SetupConfig();
  Open(PanelType::Other);
  Open(PanelType::EventsOverview);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Other));
  TakeCalls();
  Close(PanelType::EventsOverview);
  EXPECT_THAT(TakeCalls(),
              ElementsAre("Marketplace setup", "EventsOverview cleaned up", "Other setup",
                          "Marketplace loaded", "Other loaded", "EventsOverview gone"));
  EXPECT_EQ(
      Screens().GetVisiblePanelByType(PanelType::Marketplace)->PanelBehaviour()->SetupConfig(),
      config);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::Other);
  Close(PanelType::Other);
  Close(PanelType::Marketplace);
  EXPECT_TRUE(Screens().IsVisible(PanelType::MainScreen));
}

TEST_F(PanelsManagerTest, ClosingOneOfTwoOpeningsLeavesTheOlderOne) {
  Open(PanelType::Other);
  const auto first = Screens().GetTopMostPanel()->PanelBehaviour()->SetupConfig();
  Open(PanelType::BottomMenu);
  Open(PanelType::Other);
  EXPECT_NE(Screens().GetTopMostPanel()->PanelBehaviour()->SetupConfig(), first);
  Close(PanelType::Other);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::BottomMenu);
  Close(PanelType::BottomMenu);
  ASSERT_TRUE(Screens().IsVisible(PanelType::Other));
  EXPECT_EQ(Screens().GetTopMostPanel()->PanelBehaviour()->SetupConfig(), first);
}

TEST_F(PanelsManagerTest, APopupThatWasOpenedTwiceCanBeClosedTwice) {
  std::string answers;
  const auto ask = [&](const char* question) {
    Open(Ui::ConfirmationPopup::Config{
        .ResultCallback = [&, question](Ui::ConfirmationPopup::Result) { answers += question; }});
  };
  ask("first ");
  Open(PanelType::Other);
  ask("second ");
  Close(PanelType::Other);
  for (int i = 0; i < 2; ++i) {
    Driver.Advance(1);
    ASSERT_TRUE(Driver.Tap("ConfirmationPopup/Window/Right")) << Driver.Dump();
  }
  Driver.Advance(1);
  EXPECT_EQ(answers, "second first ");
  EXPECT_FALSE(Screens().IsVisible(PanelType::ConfirmationPopup));
}

TEST_F(PanelsManagerTest, KeepsTheScreensThatTheServerNames) {
  Receive<Tables::GameSettings>(
      "{PanelSwitchingMethod: 1, PreserveScreensAndroidHd: \"Marketplace\"}");
  Open(PanelType::Marketplace);
  const auto kept = Screens().GetTopMostPanel();
  Open(PanelType::EventsOverview);
  EXPECT_FALSE(kept->IsVisible());
  TakeCalls();
  Open(PanelType::Marketplace);
  EXPECT_EQ(Screens().GetTopMostPanel(), kept);
  EXPECT_THAT(TakeCalls(), ElementsAre("Marketplace setup", "EventsOverview cleaned up",
                                       "Marketplace loaded", "EventsOverview gone"));
}

TEST_F(PanelsManagerTest, ScreensMayOpenAndCloseScreensDuringSetup) {
  Open(PanelType::Marketplace);
  TakeCalls();
  Open(PanelType::Loading);
  EXPECT_TRUE(Screens().IsVisible(PanelType::EventsOverview)) << Driver.Dump();
  EXPECT_THAT(TakeCalls(), testing::Not(testing::Contains("EventsOverview cleaned up")));
  Open(PanelType::Other);
  EXPECT_TRUE(Screens().IsVisible(PanelType::Other)) << Driver.Dump();
  Close(PanelType::Other);
  Close(PanelType::EventsOverview);
  EXPECT_TRUE(Screens().IsVisible(PanelType::Marketplace)) << Driver.Dump();
}

TEST_F(PanelsManagerTest, KeptAndClosingPopupsCanBeOpenedAgain) {
  Receive<Tables::GameSettings>(
      "{PanelSwitchingMethod: 1, PreserveScreensAndroidHd: \"ConfirmationPopup\"}");
  for (const double secondsBetween : {1.0, 0.1, 0.0}) {
    Open(PanelType::ConfirmationPopup);
    Driver.Advance(1);
    ASSERT_TRUE(Driver.Tap("ConfirmationPopup/Window/Right")) << Driver.Dump();
    Driver.Advance(secondsBetween);
  }
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::ConfirmationPopup));
}

TEST_F(PanelsManagerTest, APopupFadesInWithItsBackdrop) {
  Receive<Tables::GameSettings>(
      "{PanelSwitchingMethod: 1, PreserveScreensAndroidHd: \"ConfirmationPopup\"}");
  for (const char* const time : {"first", "kept"}) {
    Screens().Open(PanelType::ConfirmationPopup);
    const auto& group =
        *Screens().GetTopMostPanel()->PanelBehaviour()->Object().Get<Platform::CanvasGroup>();
    Driver.Step();
    EXPECT_LT(group.Alpha(), 0.4) << time;
    Driver.Advance(0.1);
    EXPECT_NEAR(group.Alpha(), 0.6, 0.3) << time;
    Driver.Advance(1);
    EXPECT_EQ(group.Alpha(), 1) << time;
    Driver.PressBack();
    Driver.Advance(1);
  }
}

TEST_F(PanelsManagerTest, TheBackButtonClosesTheTopmostScreen) {
  Open(PanelType::Marketplace);
  Open(PanelType::Other);
  Driver.PressBack();
  Driver.Advance(0.3);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Other));
  Driver.PressBack();
  Driver.Advance(0.3);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Marketplace));
}

TEST_F(PanelsManagerTest, AnAnsweredQuestionDoesNotComeBack) {
  Open(PanelType::Marketplace);
  Open(Ui::ConfirmationPopup::Config{.ResultCallback = [&](Ui::ConfirmationPopup::Result) {
    Screens().Open(PanelType::EventsOverview);
  }});
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Tap("Window/Right"));
  Driver.Advance(1);
  Close(PanelType::EventsOverview);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::Marketplace);
}

TEST_F(PanelsManagerTest, AClosingPopupDoesNotComeBack) {
  Open(PanelType::Marketplace);
  Open(Ui::ConfirmationPopup::Config{});
  Driver.Advance(1);
  Driver.PressBack();
  Driver.Step(2);
  ASSERT_TRUE(Screens().IsVisible(PanelType::ConfirmationPopup)) << "the popup is still closing";
  Open(PanelType::EventsOverview);
  Driver.Advance(1);
  Close(PanelType::EventsOverview);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::Marketplace);
}

// A screen may change its config. When the player returns to the screen, it gets the changed
// config.
TEST_F(PanelsManagerTest, ScreensReceiveTheirConfig) {
  Open(PageTestConfig{.Page = 3});
  Open(PanelType::EventsOverview);
  Close(PanelType::EventsOverview);
  EXPECT_EQ(TakePages(), "3 4 ");
  Open(ChapterTestConfig{.Chapter = "Two"});
  Open(PanelType::Quests);
  EXPECT_EQ(TakePages(), "Two 0 ");
}

TEST_F(PanelsManagerTest, ATypeWithoutAScreenOpensNothing) {
  Open(PanelType::Marketplace);
  Logger->TakeLines();
  Open(PanelType::Unknown);
  EXPECT_THAT(Logger->TakeLines(), testing::Contains(testing::HasSubstr("Unknown")));
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::Marketplace);
}

TEST_F(PanelsManagerTest, LockedScreensShowTheRequiredLevel) {
  LogIn("{Id: 1, NoCampaign: 4}");
  Open(PanelType::TowerPanel);
  EXPECT_FALSE(Screens().IsVisible(PanelType::TowerPanel));
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("level 5"));
  Driver.Picture("toast.png");
  LogIn("{Id: 1, NoCampaign: 5}");
  EXPECT_FALSE(Screens().PanelsOpenGuard().IsPanelLocked(PanelType::TowerPanel, false));
  EXPECT_EQ(Screens().PanelsOpenGuard().GetUnlockLevel(PanelType::TowerPanel), 5);

  Open(PanelType::TowerPanel);
  Open(PanelType::EventsOverview);
  Receive<Tables::GameSettings>("{FeatureUnlockLevelTower: 9}");
  EXPECT_TRUE(Screens().PanelsOpenGuard().IsPanelLocked(PanelType::TowerPanel, false));
  Close(PanelType::EventsOverview);
  EXPECT_TRUE(Screens().IsVisible(PanelType::TowerPanel))
      << "closing a popup leads back even to a screen that has been locked";
  for (const int dialogues : {0, 1}) {
    Receive<Tables::GameSettings>("{FeatureDialogue: " + std::to_string(dialogues) + "}");
    EXPECT_EQ(Screens().PanelsOpenGuard().IsPanelLocked(PanelType::Dialogue, false),
              dialogues == 0);
  }
}

}  // namespace
}  // namespace Brannick::App
