// The player's name, picture, mail and friends, with a real server behind them.
#include <gmock/gmock.h>

#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "framework/core/kernel/clocks.h"
#include "framework/services/device/social_login_manager.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/ports/recording_services.h"
#include "model/mail/messages.h"
#include "model/player/current_player.h"
#include "net/requests/start_requests.h"
#include "platform/device/host.h"
#include "services/social/social_manager.h"
#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

class AccountTest : public testing::Test {
 protected:
  // If the game doesn't start, the failed ASSERT here keeps the test's body from running.
  void SetUp() override { ASSERT_TRUE(Game.Start()); }
  // Taps a button, and waits for the screen that it opens.
  void Reach(PanelType screen, std::string_view button) {
    ASSERT_TRUE(Game.Driver.RunUntilIdle());
    ASSERT_TRUE(Game.Driver.Tap(button)) << Game.Driver.Dump();
    ASSERT_TRUE(Game.RunUntilShown(screen)) << button;
    ASSERT_TRUE(Game.Driver.RunUntilIdle());
  }
  // The back button takes no target, so `screen` must be the topmost one. Screens opened from one
  // another are therefore left in reverse order.
  void Leave(PanelType screen) {
    Game.Driver.PressBack();
    ASSERT_TRUE(Game.RunUntil([&] { return !Screens().IsVisible(screen); }));
    ASSERT_TRUE(Game.Driver.RunUntilIdle());
  }
  IPanelsManager& Screens() const { return *Game.Services()->PanelsManager(); }
  const Tables::Player& Player() const {
    return Game.Services()->DataRoot()->CurrentPlayer().Get();
  }

  RunningGame Game{{.IsVeteran = true}};
};

TEST_F(AccountTest, ScreensOpenByTappingAndCloseByTheBackButton) {
  Reach(PanelType::Settings, "TopMenu/PlayerAvatar/Picture");
  const std::pair<PanelType, std::string_view> ways[] = {
      {PanelType::ChooseLanguage, "SettingsPanel/Language"},
      {PanelType::AccountManagement, "SettingsPanel/Account"},
      {PanelType::EditPlayerAvatar, "SettingsPanel/Avatar"},
      {PanelType::HeroCreation, "SettingsPanel/EditName"}};
  // All four are opened from the settings, which must be in front again after each Leave for the
  // next button to be found.
  for (const auto& [screen, button] : ways) {
    Reach(screen, button);
    Leave(screen);
  }
  Leave(PanelType::Settings);
  Reach(PanelType::FriendsList, "FriendsButton");
  Reach(PanelType::FriendsInvite, "FriendsListPopup/Invite");
  Leave(PanelType::FriendsInvite);
  Leave(PanelType::FriendsList);
  Reach(PanelType::MailBox, "HomeScreenPanel/Right/MailBox");
  Reach(PanelType::MailBoxMessagePopup, "MessageSlotBehaviour[0]");
  Leave(PanelType::MailBoxMessagePopup);
  Leave(PanelType::MailBox);
}

TEST_F(AccountTest, ANewNameAndPictureAppearAtOnce) {
  Reach(PanelType::HeroCreation, "TopMenu/EditName");
  ASSERT_TRUE(Game.Driver.Tap("HeroProfileCreationPanelBehaviour/Field"));
  ASSERT_TRUE(Game.Driver.Type("Odruna"));
  // The name has to be accepted before Change is tapped, so the test waits for the mark that says
  // so.
  const auto isAccepted = [&] {
    return Game.Driver.IsSeen("HeroProfileCreationPanelBehaviour/Info/Correct");
  };
  ASSERT_TRUE(Game.RunUntil(isAccepted)) << Game.Driver.Dump();
  ASSERT_TRUE(Game.Driver.Tap("HeroProfileCreationPanelBehaviour/Change"));
  ASSERT_TRUE(Game.RunUntil([&] { return !Screens().IsVisible(PanelType::HeroCreation); }));
  EXPECT_EQ(Game.Driver.TextOf("TopMenu/PlayerAvatar/Name"), "Odruna");

  // Copied before the change, to be compared with the player's picture afterwards. The slot chosen
  // below must not hold the picture he already has.
  const uint64_t before = Player().AvatarFile();
  Reach(PanelType::Settings, "TopMenu/PlayerAvatar/Picture");
  EXPECT_EQ(Game.Driver.TextOf("SettingsPanel/Name"), "Odruna");
  Reach(PanelType::EditPlayerAvatar, "SettingsPanel/Avatar");
  ASSERT_TRUE(Game.Driver.Tap("AvatarSlotSelectableGridCollectionSlot[1]"));
  ASSERT_TRUE(Game.Driver.Tap("EditPlayerAvatarPopup/Choose"));
  ASSERT_TRUE(Game.RunUntil([&] { return !Screens().IsVisible(PanelType::EditPlayerAvatar); }));
  EXPECT_NE(Player().AvatarFile(), before);
}

TEST_F(AccountTest, HelpOpensPagesOutsideTheGame) {
  Reach(PanelType::Settings, "TopMenu/PlayerAvatar/Picture");
  const std::string id = std::to_string(Player().Id());
  // Parts of the links that must occur in them. The order matters: the mail is looked up again
  // below by its index, 1.
  const std::pair<std::string, std::string> ways[] = {
      {"Help", "/support/faq?player_id=" + id},
      {"Mail", "mailto:support@brannick.example?subject=Brannick%20support&body=%0A%0A%0A-----"},
      {"Privacy", "https://brannick.example/support/privacy"}};
  for (const auto& [button, link] : ways) {
    ASSERT_TRUE(Game.Driver.Tap("SettingsPanel/" + button));
    const auto& opened = Platform::Host::Current().OpenedLinks();
    ASSERT_FALSE(opened.empty());
    EXPECT_THAT(opened.back(), testing::HasSubstr(link));
  }
  // Each tap must open exactly one link. This also makes the index below valid.
  ASSERT_THAT(Platform::Host::Current().OpenedLinks(), testing::SizeIs(std::size(ways)));
  // The encoded form of "Player ID: " followed by the id, which the mail contains besides its
  // subject.
  EXPECT_THAT(Platform::Host::Current().OpenedLinks()[1],
              testing::HasSubstr("Player%20ID%3A%20" + id));
}

TEST_F(AccountTest, ThePrizeForInvitedFriendsIsPaid) {
  Reach(PanelType::FriendsList, "FriendsButton");
  Reach(PanelType::FriendsInvite, "FriendsListPopup/Invite");
  // Remembered to recognise the next prize: claiming must change this text even though the test
  // doesn't close the rewards.
  const std::string first = Game.Driver.TextOf("FriendsInvitePopup/Prize/Content/Count");
  ASSERT_TRUE(Game.Driver.Tap("FriendsInvitePopup/Prize/Content/Milestone/Tile/Claim"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::RewardsPopup));
  ASSERT_TRUE(Game.RunUntil([&] {
    return Game.Driver.TextOf("FriendsInvitePopup/Prize/Content/Count") != first;
  })) << "the next prize is shown";
}

// Doesn't use the fixture, because SetUp would start the game before the account that declines is
// in place.
TEST(PlatformAccountTest, APlayerWhoDeclinesIsNotAskedForAWeek) {
  RunningGame game;
  const auto account = std::make_shared<Ostrel::Vantic::Ports::RecordingPlatformAccount>();
  account->Error = "canceled";
  Ostrel::Vantic::Ports::OutsideServices::Current().PlatformAccount = account;
  ASSERT_TRUE(game.Start());
  const auto& services = *game.Services();
  auto& login = *services.SocialManager()->Login();
  login.ForceLogin();
  // Filled once a time is stored for the default login. The value is copied out, since the pointer
  // leads into `times`, which ends with each call of the lambda.
  std::optional<int64_t> next;
  ASSERT_TRUE(game.RunUntil([&] {
    const auto times = services.LocalData()->SocialLoginCheckTimestamp().Get();
    const int64_t* const time = times.Find(login.GetDefaultSocialLogin()->Type());
    if (time) next = *time;
    return next.has_value();
  }));
  const int64_t seconds = *next - Ostrel::Core::UnixTimeProvider().GetUnixTimeSeconds();
  // Some seconds have passed since the time was stored, so slightly less than 7 days remain, and
  // the division would give 6. The extra hour makes up for that: with 5 seconds gone, (604795 +
  // 3600) / 86400 is 7.
  EXPECT_EQ((seconds + 3600) / 86400, 7) << "the settings say 7 days";
}

TEST_F(AccountTest, NewMailComesWhileTheBoxIsOpen) {
  Reach(PanelType::MailBox, "HomeScreenPanel/Right/MailBox");
  const auto count = [&] { return Game.Services()->DataRoot()->MessagesCache().Data().size(); };
  const auto before = count();
  const std::string newest = Game.Driver.TextOf("MessageSlotBehaviour[0]");
  // Puts the server a day ahead, in seconds, before the request that is to bring the new mail.
  Game.ServerAhead = 24 * 3600;
  // Sends an empty request, because its answer contains the number of unread messages.
  Send<Net::EmptyRequest>(*Game.Services(), Game.Services(), false);
  // The message must reach the data first. The open list is checked separately, since it has to
  // follow without being opened again.
  ASSERT_TRUE(Game.RunUntil([&] { return count() > before; }));
  EXPECT_TRUE(
      Game.RunUntil([&] { return Game.Driver.TextOf("MessageSlotBehaviour[0]") != newest; }));
  Game.Driver.Picture("mail_new.png");
}

TEST_F(AccountTest, ScreensWithRulesExplainThem) {
  for (const PanelType screen :
       {PanelType::Missions, PanelType::QuestPassPopup, PanelType::TowerPanel, PanelType::Portal,
        PanelType::ArenaRanking}) {
    // Adds the screen's name to any failure in this round, also to those inside Leave.
    SCOPED_TRACE(Base::EnumText(screen));
    Screens().Open(screen);
    ASSERT_TRUE(Game.RunUntilShown(screen));
    // Closes the rewards that some screens show first, then opens the screen's help.
    ASSERT_TRUE(Game.RunUntil([&] {
      if (Screens().IsVisible(PanelType::RewardsPopup)) {
        Game.Driver.PressBack();
      } else if (!Screens().IsVisible(PanelType::HelpPopup)) {
        // The tap may find no button while the screen is still changing. Its result is dropped
        // because the next round tries again.
        static_cast<void>(Game.Driver.Tap("Help"));
      }
      return Screens().IsVisible(PanelType::HelpPopup);
    }));
    ASSERT_TRUE(Game.Driver.RunUntilIdle());
    // A minimum length is enough to tell a real explanation from an empty or missing text.
    EXPECT_GT(Game.Driver.TextOf("HelpPopup/Text").size(), 50U);
    // The help lies over the screen, so it has to be closed first.
    Leave(PanelType::HelpPopup);
    Leave(screen);
  }
}

}  // namespace
}  // namespace Brannick
