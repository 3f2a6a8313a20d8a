/*
 * Runs the tutorial "Initial" on the app's screens and checks what it blocks, what it lets through
 * and how it ends. The fixture loads the scripts, gives the manager its hand, blocker and skip
 * button, and starts the tutorial, so each test begins at the greeting, step 0. From there the
 * tests tap, let time pass or stop the tutorial, and follow it through Step. PointAtHeroes leads
 * to step 1 and turns it towards a button that exists here.
 */
#include "data/tables/player/progress.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/quests.h"
#include "data/tables/static/tutorials.h"
#include "model/player/player_level_up_presenter.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/screen_test.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_views.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick {
namespace {

// Runs the sample game's own scripts on the screens that don't need a battle.
class FirstTutorialTest : public ScreenTest {
 protected:
  FirstTutorialTest() {
    ReceiveSample<Tables::GameSettings>();
    ReceiveSample<Tables::StaticTutorials>();
    ReceiveSample<Tables::StaticTutorialSteps>();
    ReceiveSample<Tables::StaticTutorialLuaScripts>();
    LogIn();
    // The manager gets its hand, blocker and skip button before it is initialized, and the
    // tutorial starts only after that.
    Services.SetTutorialManager(&Manager);
    auto& screens = Screens().RectTransform().Object();
    Manager.SetHand(*screens.GetAllInChildren<TutorialHand>(true).at(0));
    Manager.SetBlocker(*screens.GetAllInChildren<TutorialBlocker>(true).at(0));
    Manager.SetSkipButton(*screens.GetAllInChildren<TutorialSkipButton>(true).at(0));
    Manager.Initialize();
    Manager.StartTutorial("Initial", {});
    Driver.Advance(1);
  }
  // Manager is destroyed right after this body, while the services live on in the base class.
  ~FirstTutorialTest() override { Services.SetTutorialManager(nullptr); }

  // Returns -1 when no tutorial is running, whether it was stopped, skipped or ended by itself.
  int Step() const {
    const TutorialSaveData* const data = Manager.CurrentTutorialData();
    return data ? data->StepNo : -1;
  }

  // Lets the tutorial point at the button of the heroes tab. In the game, this step points at the
  // first battle on the home tab, which these tests don't have.
  void PointAtHeroes() {
    ASSERT_TRUE(Driver.Tap("TutorialTooltipWithMessage/Bubble/Button")) << Driver.Dump();
    Driver.Advance(1);
    ASSERT_EQ(Step(), 1);
    // Both tags change together, so that the hand points at the same button that the tutorial lets
    // the player tap.
    Manager.SetTutorialTag("Tab_Heroes");
    Manager.SetHandTag("Tab_Heroes");
    // Tags normally register themselves when they awake, but here the manager was created later.
    for (Ui::TutorialTag* const tag :
         Screens().RectTransform().Object().GetAllInChildren<Ui::TutorialTag>(true))
      Manager.RegisterTag(*tag);
    Driver.Advance(1);
  }

  TutorialManager Manager{Services};
};

TEST_F(FirstTutorialTest, GreetsThePlayerAndShowsWhereToTap) {
  ASSERT_EQ(Step(), 0) << Driver.Dump();
  Driver.Picture("tutorial_greeting.png");
  EXPECT_FALSE(Driver.Tap("BottomMenu/Shop")) << "all else is blocked";
  PointAtHeroes();
  Driver.Picture("tutorial_hand.png");
  // Pointing at one tab must not free the others.
  EXPECT_FALSE(Driver.Tap("BottomMenu/Shop"));
  ASSERT_TRUE(Driver.Tap("BottomMenu/Heroes")) << Driver.Dump();
  EXPECT_NE(Step(), 1) << "the next one is about the battle";
}

// While the tutorial runs, a level-up waits and the back button does nothing. Stopping it shows
// the waiting popup at once, without any time passing.
TEST_F(FirstTutorialTest, HoldsBackLevelUpsAndTheBackButton) {
  Model::PlayerLevelUpPresenter presenter(Services);
  Services.SetPlayerLevelUpPresenter(&presenter);
  // The first login sets the level to compare with, so the second one, from 2 to 3, is a level-up.
  LogIn("{Id: 1, Level: 2}");
  LogIn("{Id: 1, Level: 3, NoCampaign: 200}");
  Open(Ui::ConfirmationPopup::Config{});
  Driver.PressBack();
  Driver.Advance(0.5);
  EXPECT_TRUE(Screens().IsVisible(PanelType::ConfirmationPopup));
  EXPECT_FALSE(Screens().IsVisible(PanelType::PlayerLevelPopup));

  Manager.StopTutorial();
  EXPECT_TRUE(Screens().IsVisible(PanelType::PlayerLevelPopup));
  Driver.Advance(0.5);  // the player looks at the popup
  // Removes the upper popup, so that the back button reaches the confirmation below it.
  Screens().HidePanel(PanelType::PlayerLevelPopup);
  Driver.PressBack();
  Driver.Advance(0.5);
  EXPECT_FALSE(Screens().IsVisible(PanelType::ConfirmationPopup));
  Services.SetPlayerLevelUpPresenter(nullptr);
}

TEST_F(FirstTutorialTest, EndsWhenNothingCanBeTapped) {
  // Passes the time in steps of one second, not in a single leap.
  const auto step = [&](int seconds) {
    for (int second = 0; second < seconds; ++second)
      Runtime.Step(1);
  };
  step(125);
  EXPECT_EQ(Step(), 0) << "the player may read as long as he likes";
  PointAtHeroes();
  // Takes away the skip button, so that it doesn't count as something to tap once the tab is gone.
  Manager.SetShowSkipButton(false);
  step(125);
  EXPECT_EQ(Step(), 1) << "and think";
  // Now the button that the tutorial waits for is gone, and the same 125 seconds that changed
  // nothing before end the tutorial.
  Driver.Find("BottomMenu/Heroes")->SetActive(false);
  step(125);
  EXPECT_EQ(Step(), -1);
  EXPECT_TRUE(Driver.Tap("BottomMenu/Shop")) << "the player is free";
}

// Skipping ends the tutorial and also counts as completing it.
TEST_F(FirstTutorialTest, CanBeSkipped) {
  ASSERT_TRUE(Driver.Tap("TutorialTooltipWithMessage/Bubble/Button")) << Driver.Dump();
  Driver.Advance(1);
  ASSERT_TRUE(Driver.Tap("TutorialSkip")) << Driver.Dump();
  Driver.Advance(1);
  EXPECT_EQ(Step(), -1);
  EXPECT_TRUE(Manager.IsTutorialCompleted("Initial"));
  EXPECT_TRUE(Driver.Tap("BottomMenu/Shop")) << "the player is free";
}

}  // namespace
}  // namespace Brannick
