// The account on the device restores a player who has lost his settings.
#include <gtest/gtest.h>

#include "app/contract/application_controller.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/tutorial_state.h"
#include "app/contract/tutorials.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/root/player_profile.h"
#include "data/tables/player/player.h"
#include "framework/services/ports/device_account.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/storage/file_storage.h"
#include "model/player/current_player.h"
#include "platform/device/host.h"
#include "services/social/sign_in_dialog.h"
#include "services/social/social_manager.h"
#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

namespace Ports = Ostrel::Vantic::Ports;

// Signs in with a device account, wipes the local settings and checks whether the game offers the
// earlier player again. The fixture installs an account that asks through SignInDialog, and each
// test then starts the game itself. LoseSettings and Restart reload the game and wait until its
// old services are gone before they use the new ones. Answer brings a question to the front by
// closing the popups around it and taps a button, and player ids taken before and after show who
// is playing.
class SignInTest : public testing::Test {
 protected:
  explicit SignInTest(bool hasTutorials = false)
      : Game({.IsGreeted = true, .HasTutorials = hasTutorials}) {
    // Game is constructed before this body runs, so its host can already name the data folder, and
    // the account is in place before a test calls Start.
    const auto account = std::make_shared<Ports::DeviceAccount>(
        Platform::Host::Current().Device().PersistentDataFolder);
    account->Ask = SignInDialog::Ask;
    Ports::OutsideServices::Current().PlatformAccount = account;
  }

  uint64_t PlayerId() const { return Game.Services()->PlayerProfile()->PlayerID(); }
  testing::AssertionResult Restart() {
    Game.Services()->ApplicationController()->ReloadGame("", true);
    return RunUntilRestarted();
  }
  testing::AssertionResult RunUntilRestarted() {
    // Missing services mark the end of the old game. Without this wait, the main screen of the old
    // game could pass for that of the new one.
    const auto result = Game.RunUntil([&] { return !Game.Services(); });
    return result ? Game.RunUntilShown(PanelType::MainScreen) : result;
  }
  testing::AssertionResult LoseSettings() {
    // The settings are wiped before the reload, so the next start finds none and begins with
    // another player.
    Game.Services()->LocalData()->ResetAll();
    Game.Services()->ApplicationController()->ReloadGame("", true);
    const auto result = Game.RunUntil([&] { return !Game.Services(); });
    return result ? Game.Start() : result;
  }
  // Closes all popups until the question with this button is visible.
  testing::AssertionResult RunUntilAsked(std::string_view button) {
    // The condition also acts: each call that doesn't see the button closes at most one popup. It
    // looks for the button first, so that it doesn't close the question itself.
    return Game.RunUntil([&] {
      if (Game.Driver.IsSeen(button)) return true;
      const auto top = Game.Services()->PanelsManager()->GetTopMostPanel();
      if (top && top->Type() != PanelType::MainScreen) Game.Driver.PressBack();
      return false;
    });
  }
  testing::AssertionResult Answer(std::string_view button) {
    auto result = RunUntilAsked(button);
    // Waits until the question has come to rest before the tap. A failure of any step is returned
    // as it is, and the later steps are skipped.
    if (result) result = Game.Driver.RunUntilIdle();
    return result ? Game.Driver.Tap(button) : result;
  }

  RunningGame Game;
};

TEST_F(SignInTest, AnAccountThatCantBeStoredBlocksNothing) {
  const auto folder = Platform::Host::Current().Device().PersistentDataFolder;
  // No file can be written at the path of a folder, and the inner folder keeps this one from being
  // removed as an empty one.
  std::filesystem::create_directories(folder / "account" / "identifier" / "in the way");
  ASSERT_TRUE(Game.Start());
  ASSERT_TRUE(Answer("SignInDialog/Sheet/Yes"));
  // Leaves time for a failure to show up, since the checks below expect that something does not
  // happen.
  Game.Driver.Advance(2);
  EXPECT_FALSE(Game.Services()->PanelsManager()->IsVisible(PanelType::Reload));
  EXPECT_FALSE(Ports::OutsideServices::Current().PlatformAccount->IsAuthenticated());
}

class BeginnerSignInTest : public SignInTest {
 protected:
  BeginnerSignInTest() : SignInTest(true) {}
};

TEST_F(BeginnerSignInTest, AReturningPlayerIsRestoredDuringTheTutorial) {
  ASSERT_TRUE(Game.Start());
  ASSERT_TRUE(Answer("SignInDialog/Sheet/Yes"));
  // The server must know the account of this player before the settings are lost, or there would
  // be nobody to restore.
  ASSERT_TRUE(Game.RunUntil(
      [&] { return Game.Services()->DataRoot()->CurrentPlayer().Get().IsAndroidId(); }));
  EXPECT_TRUE(IsTutorialActive(*Game.Services()));
  const uint64_t first = PlayerId();
  ASSERT_TRUE(LoseSettings());
  ASSERT_TRUE(Answer("PlayerRecoveryPopup/Yes"));
  // Accepting restarts the game, so the id is only read once the new game shows its main screen.
  ASSERT_TRUE(RunUntilRestarted());
  EXPECT_EQ(PlayerId(), first);
}

TEST_F(BeginnerSignInTest, AQuestionCoveredByABattleDoesntStopTheTutorial) {
  ASSERT_TRUE(Game.Start());
  ASSERT_TRUE(Answer("SignInDialog/Sheet/Yes"));
  ASSERT_TRUE(Game.RunUntil(
      [&] { return Game.Services()->SocialManager()->HasConnectedPlatformAccount(); }));
  constexpr const char* kAccount = "unlogged/gettokenforplatformid";
  // This answer names no player, so the start after the loss of the settings doesn't raise the
  // recovery question too early.
  Game.Server.SetScript(kAccount, {.Text = "busy"});
  ASSERT_TRUE(LoseSettings());
  ASSERT_TRUE(Game.RunUntil(
      [&] { return bool(Game.Driver.Tap("TutorialTooltipWithMessage/Bubble/Button")); }));
  // The tutorial must have reached the step that points at the battle, as the test enters the
  // battle from there.
  ASSERT_TRUE(Game.RunUntil(
      [&] { return Game.Services()->TutorialManager()->HandTag() == "CampaignBattle"; }));
  Game.Driver.Advance(1);

  // The server needs a second to find the player of the device's account. Meanwhile, the player
  // opens a battle.
  Game.Server.SetScript(kAccount, {.Delay = std::chrono::seconds(1)});
  Game.JobTimeout = 0;
  auto& social = *Game.Services()->SocialManager();
  // Repeats the login by hand, now that the server gives a proper answer. The battle has to be
  // opened before that answer arrives.
  social.SocialLoginUpdate(*social.Login()->GetDefaultSocialLogin());
  ASSERT_TRUE(Game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::Battle));
  // Lets the delayed answer arrive while the battle covers the home screen.
  Game.Driver.Advance(1);
  EXPECT_TRUE(IsTutorialActive(*Game.Services()));
  // Skips the tutorial and leaves the battle, after which the covered question must still be there
  // to answer.
  ASSERT_TRUE(Game.Driver.Tap("PanelsManager/TutorialSkip"));
  Game.Driver.PressBack();
  ASSERT_TRUE(Answer("PlayerRecoveryPopup/No"));
  EXPECT_TRUE(Game.CloseAllPopups());
}

TEST_F(SignInTest, OffersToRestoreTheOldPlayer) {
  ASSERT_TRUE(Game.Start());
  // Waits for the question without answering it, so that a picture of the dialog can be taken
  // before the tap.
  ASSERT_TRUE(RunUntilAsked("SignInDialog/Sheet/Yes"));
  ASSERT_TRUE(Game.Driver.RunUntilIdle());
  Game.Driver.Picture("sign_in_dialog.png");
  ASSERT_TRUE(Game.Driver.Tap("SignInDialog/Sheet/Yes"));
  ASSERT_TRUE(Game.RunUntil(
      [&] { return Game.Services()->DataRoot()->CurrentPlayer().Get().IsAndroidId(); }));
  const uint64_t first = PlayerId();

  ASSERT_TRUE(LoseSettings());
  // Shows that the loss really led to another player. Otherwise the comparison after the recovery
  // would prove nothing.
  EXPECT_NE(PlayerId(), first);
  ASSERT_TRUE(Answer("PlayerRecoveryPopup/No"));
  const uint64_t second = PlayerId();
  ASSERT_TRUE(Restart());
  // Waits until the account is known again after the restart, because the popup's absence means
  // little before that.
  ASSERT_TRUE(Game.RunUntil(
      [&] { return Game.Services()->SocialManager()->PlatformAccount().has_value(); }));
  EXPECT_FALSE(Game.Services()->PanelsManager()->IsVisible(PanelType::PlayerRecoveryPopup))
      << "the player has declined to restore it";
  EXPECT_EQ(PlayerId(), second);

  // Declining held over a mere restart, but once the settings are lost again the question returns,
  // and the first player can still be restored.
  ASSERT_TRUE(LoseSettings());
  ASSERT_TRUE(Answer("PlayerRecoveryPopup/Yes"));
  ASSERT_TRUE(RunUntilRestarted());
  EXPECT_EQ(PlayerId(), first);

  // Logs must not contain these secrets, since anybody could use them to play as this player.
  const std::string secrets[] = {Game.Services()->LoginManager()->Token(),
                                 Ports::OutsideServices::Current().PlatformAccount->GetUserId()};
  const auto& files = *Game.Services()->FileStorage();
  const auto logs = files.GetAllFilesInDirectory("ostrel/logs", false);
  // An empty list of logs would let the loop below pass without reading anything.
  EXPECT_GT(logs.size(), 3U);
  for (const std::string& log : logs) {
    for (const std::string& secret : secrets)
      EXPECT_EQ(files.LoadText(log)->find(secret), std::string::npos) << log;
  }
}

TEST_F(SignInTest, APlayerWhoDeclinesIsNotAskedAgain) {
  ASSERT_TRUE(Game.Start());
  ASSERT_TRUE(RunUntilAsked("SignInDialog/Sheet/No"));
  ASSERT_TRUE(Restart()) << "the game restarts while the question is open";
  Game.Driver.Advance(3);
  EXPECT_TRUE(Game.Services()->PanelsManager()->InputBlocker()->IsBlocking())
      << "the back button only closes the sign-in dialog";
  // The restart left the question unanswered, so it is asked again. Only this answer settles it.
  ASSERT_TRUE(Answer("SignInDialog/Sheet/No"));
  ASSERT_TRUE(Restart());
  // Clears the way to the main screen first, so that a sign-in question waiting behind other
  // popups would have its chance to appear.
  ASSERT_TRUE(Game.CloseAllPopups());
  EXPECT_FALSE(Game.Driver.IsSeen("SignInDialog/Sheet"));
  EXPECT_FALSE(Game.Services()->SocialManager()->PlatformAccount().has_value());
}

}  // namespace
}  // namespace Brannick
