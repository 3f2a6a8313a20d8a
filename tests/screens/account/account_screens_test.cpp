/*
 * Exercises a player's account screens: settings, language, mail, name, friends, avatar, platform
 * account and rating. A test scripts what the server will say, opens a panel, taps named elements
 * and then checks what is visible and which requests were sent. Requests wait until the server is
 * told to answer, so a test can look at the state in between, such as a loading sign or a second
 * tap. Taking the recorded requests also empties the list, so it is often done first to drop the
 * traffic of opening a panel. The script for a request has to be in place before the server
 * answers it.
 */
#include <gmock/gmock.h>

#include "app/contract/opening_configs.h"
#include "base/format.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "framework/core/kernel/clocks.h"
#include "framework/services/analytics/apps_flyer_service.h"
#include "framework/services/device/social_login_manager.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/ports/recording_services.h"
#include "model/mail/messages.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "platform/ui/rect_transform.h"
#include "services/social/rate_us_manager.h"
#include "services/social/social_manager.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/help/help_popup.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The test player is Marla, number 1048213, at campaign 23, and several tests rely on these
// values. Tests that need another field, such as an invite code, receive the player again with the
// same Id.
class AccountScreensTest : public ScreenTest {
 protected:
  AccountScreensTest() {
    ReceiveSample<Tables::StaticItems>();
    LogIn("{Id: 1048213, Name: \"Marla\", NoCampaign: 23}");
    // The members are already constructed when the constructor's body runs, so their addresses can
    // be handed over here.
    Services.SetSocialManager(&Social);
    Services.SetRateUsManager(&Rating);
  }
  // The server answers before the picture is taken, so the picture shows loaded data. Answers must
  // therefore be scripted before this call. Tests that want to see the waiting state use Open
  // directly.
  void Show(PanelOpening opening, const std::string& picture) {
    Open(std::move(opening));
    Server.AnswerAll();
    EXPECT_TRUE(Driver.RunUntilIdle());
    Driver.Picture(picture);
  }

  // Opens a battle, then the screen `end`, which ends the battle, and then the main screen.
  void PlayCampaign(uint16_t level, PanelType end) {
    // No fighting is simulated: the level type and number are enough, because the end screen is
    // opened directly afterwards.
    Setup::VanticBattleGameConfig battle;
    battle.LevelType = Tables::LevelType::Campaign;
    battle.LevelNo = level;
    Open(std::move(battle));
    Open(end);
    Screens().Open(PanelType::MainScreen);
    // Callers check for a popup right after this, so it has to appear within these ten steps on
    // the main screen.
    Driver.Step(10);
  }

  // Both managers take Services from the base class, which is constructed before these members.
  SocialManager Social{Logger, Services};
  RateUsManager Rating{Services};
};

TEST_F(AccountScreensTest, SettingsSwitchSoundsAndOpenOtherScreens) {
  // Music is switched off before the panel opens, so that the first look covers one switch in each
  // state. Sounds start on and are then tapped off.
  Services.LocalData()->MusicEnabled().Set(false);
  Show(PanelType::Settings, "settings.png");
  EXPECT_TRUE(Driver.IsSeen("SettingsPanel/Music/State/Off"));
  EXPECT_TRUE(Driver.IsSeen("SettingsPanel/Sounds/State/On"));
  EXPECT_TRUE(Driver.Tap("SettingsPanel/Sounds"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.IsSeen("SettingsPanel/Sounds/State/Off"));
  EXPECT_EQ(Driver.TextOf("SettingsPanel/Name"), "Marla");
  EXPECT_EQ(Driver.TextOf("SettingsPanel/Number"), "#1048213");
  EXPECT_TRUE(Driver.Tap("SettingsPanel/Language"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::ChooseLanguage));
  // The language popup has to be closed before the settings below it are tapped again.
  EXPECT_TRUE(Driver.Tap("LanguagePopup/Cancel"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("SettingsPanel/EditName"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::HeroCreation));
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::HeroCreation));
}

TEST_F(AccountScreensTest, AChosenLanguageAppliesAtOnceAndCanBeCancelled) {
  Show(PanelType::ChooseLanguage, "language.png");
  const auto width = [this](const char* name) {
    return Driver.Find(name)->Transform().AsRectangle()->Width();
  };
  // A row must be as wide as the list that holds it.
  EXPECT_EQ(width("Languages/Row[0]"), width("LanguagePopup/Languages"));
  // The starting language is remembered instead of assumed, as Cancel must bring back exactly this
  // one.
  const auto before = Languages.Language();
  EXPECT_TRUE(Driver.Tap("LanguagePopup/Languages/Row[1]"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // The second row is German. The language has changed by the tap alone, without a confirming
  // button.
  EXPECT_EQ(Languages.Language(), Data::DeviceLanguage::German);
  EXPECT_TRUE(Driver.Tap("LanguagePopup/Cancel"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Languages.Language(), before);
}

TEST_F(AccountScreensTest, MailIsClaimedAndCleared) {
  // Three kinds of letters: the first has four rewards, the second is unread without rewards, and
  // the third is already read. They appear in this order, newest first, so slot 0 is Id 1 and slot
  // 2 is Id 3.
  Server.On("api/messages/getmessages",
            {AnsweringCommunicator::Written<Tables::PlayerMessageRef>(
                 "{Id: 1, CreatedAt: 30, Title: \"Harvest Feast\", Sender: \"Alderbrook\", "
                 "Item1: 2, Amount1: 50, Item2: 4, Amount2: 20, Item3: 5, Amount3: 1, Item4: 6, "
                 "Amount4: 2}"),
             AnsweringCommunicator::Written<Tables::PlayerMessageRef>(
                 "{Id: 2, CreatedAt: 20, Title: \"New: The Golden Caves\", Sender: \"The Camp\"}"),
             AnsweringCommunicator::Written<Tables::PlayerMessageRef>(
                 "{Id: 3, CreatedAt: 10, Title: \"Welcome, Marla!\", Sender: \"The Camp\", "
                 "IsRead: true}")});
  Show(PanelType::MailBox, "mail.png");
  // A sheet shows the letters in several languages. After that, they are fetched again.
  DataRoot.MessagesCache().GetMessages(Services, {});
  Server.AnswerAll();
  // Drops the requests for fetching the letters, so that the exact comparison below sees just the
  // claim.
  Server.TakeRequests();
  // Even an empty set of rewards makes the rewards popup open.
  Server.On("api/messages/collect", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("MailBoxPanel/ClaimAll/Look/Button"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
  Screens().HidePanel(PanelType::RewardsPopup);
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Claiming everything is a single request with message_id=0 instead of one request per letter.
  // Clearing the box below uses the same number.
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre("api/messages/collect message_id=0&mark_as_read=False"));

  Server.On("api/messages/delete");
  EXPECT_TRUE(Driver.Tap("MessageSlotBehaviour[2]/Body/Rewards/Action/Delete"));
  // Taps the same spot again before the server has answered. The one expected request shows that a
  // double tap neither repeats the deletion nor hits another letter.
  Driver.TapAt(Platform::Input::Current().PointerPosition());
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/messages/delete message_id=3"));
  // Two letters remain, in slots 0 and 1, so slot 2 must be gone.
  EXPECT_FALSE(Driver.IsSeen("MessageSlotBehaviour[2]"));

  Server.On("api/messages/delete");
  // Unlike the deletion of a single letter above, clearing the box goes through a confirmation
  // popup.
  EXPECT_TRUE(Driver.Tap("MailBoxPanel/ClearAll/Look/Button"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::ConfirmationPopup));
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Right"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/messages/delete message_id=0"));
}

TEST_F(AccountScreensTest, AnUnreadLetterCanBeDeletedOnceItsRewardsAreClaimed) {
  // The letter has a reward and isn't marked as read, but IsTaken says that the reward was
  // collected. That is enough for the delete button to work.
  Server.On("api/messages/getmessages",
            {AnsweringCommunicator::Written<Tables::PlayerMessageRef>(
                "{Id: 5, Title: \"Harvest Feast\", Item1: 2, Amount1: 50, IsTaken: true}")});
  // Opened without Show, since the loading sign can only be seen while the request is unanswered.
  Open(PanelType::MailBox);
  Driver.Step(2);
  EXPECT_TRUE(Driver.IsSeen("MailBoxPanel/Empty/Loading"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  Server.TakeRequests();
  Server.On("api/messages/delete");
  EXPECT_TRUE(Driver.Tap("MessageSlotBehaviour[0]/Body/Rewards/Action/Delete"));
  // The request is recorded as soon as the button is tapped, so the server doesn't have to answer
  // here.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/messages/delete message_id=5"));
}

TEST_F(AccountScreensTest, OnlyACheckedNameIsAccepted) {
  Show(HeroProfileCreationConfig{.CanBeCanceled = true}, "name.png");
  // A message in the answer means that the name is rejected, and its text is shown to the player.
  // An answer without content accepts the name.
  Server.On("unlogged/checkplayername",
            {AnsweringCommunicator::Written<Tables::CheckName>("{Msg: \"Somebody has it\"}")});
  EXPECT_TRUE(Driver.Tap("HeroProfileCreationPanelBehaviour/Field"));
  EXPECT_TRUE(Driver.Type("Odrun"));
  // The pause ends somewhere between 0.8 and 1.2: nothing has been sent yet here, but after
  // another 0.4 the check is under way.
  Driver.Advance(0.8);
  EXPECT_THAT(Server.TakeRequests(), IsEmpty())
      << "the name is only checked after a pause in typing";
  Driver.Advance(0.4);
  // Cancel is tapped while the check is still unanswered.
  EXPECT_TRUE(Driver.Tap("HeroProfileCreationPanelBehaviour/Cancel"));
  Driver.Advance(1);
  EXPECT_TRUE(Screens().IsVisible(PanelType::HeroCreation))
      << "the popup stays until the server answers";
  Server.AnswerAll();
  Driver.Step(2);
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("unlogged/checkplayername name=Odrun"));
  EXPECT_EQ(Driver.TextOf("HeroProfileCreationPanelBehaviour/Info/Incorrect"), "Somebody has it");
  Driver.Picture("name_taken.png");

  Server.On("unlogged/checkplayername");  // the name is accepted
  EXPECT_TRUE(Driver.Tap("HeroProfileCreationPanelBehaviour/Field"));
  EXPECT_TRUE(Driver.Type("Odruna"));
  // The name passes the check but the change itself is refused, so the two requests are scripted
  // separately.
  Server.Refuse("api/player/changename");
  EXPECT_TRUE(Driver.Tap("HeroProfileCreationPanelBehaviour/Change"));
  Server.AnswerAll();
  // The check of the new name may be recorded as well, so this looks for one matching request and
  // not for an exact list.
  EXPECT_THAT(Server.TakeRequests(), testing::Contains(testing::HasSubstr("changename")));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::HeroCreation)) << "the server has refused the name";
}

TEST_F(AccountScreensTest, ARefusedNameCheckIsOnlyRepeatedAfterAChange) {
  Open(HeroProfileCreationConfig{});
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Waits four times 1.1, or 4.4 in all, and answers after each wait. A client that repeated the
  // check by itself would have several chances to do so, and the list would then hold more than
  // one request.
  const auto waitForCheck = [this] {
    // The sign is shown as soon as something is typed, before the request is sent.
    EXPECT_TRUE(Driver.IsSeen("Info/Checking"));
    for (int second = 0; second < 4; ++second) {
      Driver.Advance(1.1);
      Server.AnswerAll();
    }
    // A refused request must also end the checking state, or the popup would seem to wait forever.
    EXPECT_FALSE(Driver.IsSeen("Info/Checking"));
    EXPECT_THAT(Server.TakeRequests(), ElementsAre("unlogged/checkplayername name=Odrun"));
  };
  Server.Refuse("unlogged/checkplayername");
  EXPECT_TRUE(Driver.Tap("HeroProfileCreationPanelBehaviour/Field"));
  EXPECT_TRUE(Driver.Type("Odrun"));
  waitForCheck();
  Server.On("unlogged/checkplayername");
  // Adding a letter and erasing it leads back to \"Odrun\", the name whose check was refused. It
  // still counts as a change and is checked again. Both happen within the typing pause, so
  // \"Odruna\" itself isn't sent.
  EXPECT_TRUE(Driver.Type("a"));
  Platform::Input::Current().ReportErase();
  Driver.Step();
  waitForCheck();
  EXPECT_TRUE(Driver.IsSeen("Info/Correct"));
}

TEST_F(AccountScreensTest, EmptyListsExplainThemselves) {
  // A script without content stands for an empty list.
  Server.On("api/messages/getmessages");
  Show(PanelType::MailBox, "mail_empty.png");
  EXPECT_TRUE(Driver.IsSeen("MailBoxPanel/Empty/Nothing"));
  Screens().HidePanel(PanelType::MailBox);
  Server.On("api/player/friends");
  Show(PanelType::FriendsList, "friends_empty.png");
  EXPECT_TRUE(Driver.IsSeen("FriendsListPopup/Empty/Nothing"));
  // Without friends, item 0 is the player's own entry, so there is still something to drag.
  const auto place = [this] {
    return Driver.Find("FriendsGridItem[0]")->Transform().AsRectangle()->Position();
  };
  const auto before = place();
  EXPECT_TRUE(Driver.Press("FriendsGridItem[0]"));
  Driver.MoveBy({0, -200});
  // Compared while the finger is still down. After the release, a list that springs back could
  // hide that it had moved.
  EXPECT_EQ(place(), before) << "a list that fits doesn't scroll";
  Driver.Release();
}

TEST_F(AccountScreensTest, FriendsStandBelowThePlayer) {
  // The name contains an opening tag without its end. If it were treated as markup, the tag would
  // be missing from the text.
  Server.On("api/player/friends", {AnsweringCommunicator::Written<Tables::PlayerFriendRef>(
                                      "{Id: 7, FriendName: \"<b>Tamsin\", NoCampaign: 40, "
                                      "TeamPower: 12400}")});
  Show(PanelType::FriendsList, "friends.png");
  EXPECT_EQ(Driver.TextOf("FriendsGridItem[1]/Name"), "<b>Tamsin")
      << "markup in names is not interpreted";
  ReceiveSample<Tables::StaticMilestones>();
  EXPECT_TRUE(Driver.Tap("FriendsListPopup/Invite"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("friends_invite.png");
  EXPECT_TRUE(Screens().IsVisible(PanelType::FriendsInvite));
}

TEST_F(AccountScreensTest, TheRewardForInvitedFriendsCanBeClaimedInThePopup) {
  // The player has one invited friend by number, but no friend records have been received. The
  // number alone must unlock the reward.
  Receive<Tables::Player>("{Id: 1048213, Name: \"Marla\", NoCampaign: 23, InvitedNumber: 1}");
  ReceiveSample<Tables::StaticMilestones>();
  Show(PanelType::FriendsInvite, "friends_prize.png");
  Server.On("api/items/collectmilestone",
            {AnsweringCommunicator::Written<Tables::PlayerMilestoneRef>(
                "{Id: 1, Type: FriendsCount, TakenBits: 1}")});
  EXPECT_TRUE(Driver.Tap("FriendsInvitePopup/Prize/Content/Milestone/Tile/Claim"))
      << "the reward can be claimed even if an invited friend has left the list";
  // Five friends now arrive while the claim is unanswered, but InvitedNumber is still 1. The
  // length of the list must not unlock the next reward. The doubled braces produce single ones in
  // the formatted text.
  for (int id = 1; id <= 5; ++id)
    Receive<Tables::PlayerFriendRef>(Base::Format("{{Id: {0}, FriendName: \"Tamsin\"}}", id));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(testing::HasSubstr("type=FriendsCount&nos=1")));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("friends_next_prize.png");
  EXPECT_FALSE(Driver.IsSeen("Milestone/Tile/Glow"))
      << "the next reward needs more invited friends";
}

TEST_F(AccountScreensTest, TheGeneratedInvitationLinkIsShared) {
  using Ostrel::Vantic::Ports::OutsideServices;
  using Ostrel::Vantic::Ports::RecordingShareSheet;
  Receive<Tables::GameSettings>("{FeatureSocialEnabled: 3}");
  Receive<Tables::Player>("{Id: 1048213, Name: \"Marla\", InviteCode: \"MARLA7\"}");
  // The service is set up before the popup opens, so that a link can be generated for it.
  Ostrel::Analytics::AppsFlyerService attribution(OutsideServices::Current().Attribution, {});
  attribution.Initialize();
  const auto sheet = std::make_shared<RecordingShareSheet>();
  // The recording sheet has to be in place before Invite is tapped, as it collects the shared
  // texts.
  OutsideServices::Current().ShareSheet = sheet;
  Open(PanelType::FriendsInvite);
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("FriendsInvitePopup/Invite"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Stops the test if nothing was shared, because the next line reads the first text.
  ASSERT_EQ(sheet->Texts.size(), 1U);
  EXPECT_THAT(sheet->Texts[0].Text, testing::HasSubstr("MARLA7"));
}

TEST_F(AccountScreensTest, AvatarsOfOwnHeroesCanBeChosen) {
  ReceiveSample<Tables::StaticHeroes>();
  Receive<Tables::PlayerHeroCollection>("{Collection: [101, 102, 103]}");
  // The collection is initialized after the heroes and the player's own three have been received.
  Player.CollectionManager().Initialize();
  Show(PanelType::EditPlayerAvatar, "avatar.png");
  // The popup is listed as a screen to preserve, and is then left and opened again while its
  // request is pending.
  Receive<Tables::GameSettings>(
      "{PanelSwitchingMethod: 1, PreserveScreensAndroidHd: \"EditPlayerAvatar\"}");
  Server.On("api/player/changeavatar");
  EXPECT_TRUE(Driver.Tap("AvatarSlotSelectableGridCollectionSlot[1]"));
  EXPECT_TRUE(Driver.Tap("EditPlayerAvatarPopup/Choose"));
  // The server's answer only arrives after the player has left the popup and opened it again.
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::EditPlayerAvatar));
  Open(PanelType::EditPlayerAvatar);
  // This answers the choice made before the popup was left. It must still close the reopened
  // popup, and reopening must not have sent a second request.
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  EXPECT_FALSE(Screens().IsVisible(PanelType::EditPlayerAvatar));
}

TEST_F(AccountScreensTest, OtherAccountPopupsLookFinished) {
  Show(HelpPopupConfig{.TranslationTag = "I_HELP_ARENA"}, "help.png");
  // Each popup is hidden before the next one opens, so that it doesn't show up in the next
  // picture.
  Screens().HidePanel(PanelType::HelpPopup);
  Show(PanelType::AccountManagement, "account.png");
  Screens().HidePanel(PanelType::AccountManagement);
  // The callback holds a reference to this flag, which turns true when the popup is closed with
  // No.
  bool isClosed = false;
  Show(PlayerRecoveryPopupConfig{.AccountData = {.Name = "Odrun", .CampaignNo = 41},
                                 .OnClose = [&] { isClosed = true; }},
       "recovery.png");
  EXPECT_TRUE(Driver.Tap("PlayerRecoveryPopup/No"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(isClosed);
}

TEST_F(AccountScreensTest, APlatformAccountOffersItsPlayer) {
  using namespace Ostrel::Vantic;
  const auto account = std::make_shared<Ports::RecordingPlatformAccount>();
  const auto login = std::make_shared<GooglePlaySocialLogin>(Logger, account);
  SocialLoginManager logins(Logger, *Services.LocalData(),
                            std::make_shared<Ostrel::Core::UnixTimeProvider>(), Social,
                            {.SocialLogins = {login}, .DefaultSocialLoginType = login->Type()});
  Social.Initialize(logins);
  Services.LocalData()->SeenDialogues().Set({"met Odrun"});
  // From here on \"own\" is the current player's token. The server type is passed on unchanged, so
  // only the login differs.
  Services.LoginManager()->ChangeLogin("own", Services.LocalData()->ServerType().Get());
  EXPECT_THAT(Services.LocalData()->SeenDialogues().Get(), IsEmpty())
      << "the data of the previous player is gone";
  Show(PanelType::AccountManagement, "account.png");
  // Sums up the panel in one string: a visible button gives its name, an information card gives
  // the name in brackets. For example, \"(SignIn) Assign Load \" means that signing in is done,
  // while the other two can still be tapped.
  const auto shown = [this] {
    std::string lines;
    for (const std::string line : {"SignIn", "Assign", "Load"}) {
      const std::string name = "AccountManagementPanel/" + line;
      if (Driver.IsSeen(name + "/Button")) lines += line + " ";
      if (Driver.IsSeen(name + "Info/Card")) lines += "(" + line + ") ";
    }
    return lines;
  };
  EXPECT_EQ(shown(), "SignIn ");

  // Sets whose player the server finds for the platform account. A token equal to the current
  // login means the current player, another token means somebody else.
  const auto belongsTo = [this](const std::string& token) {
    Server.On("unlogged/gettokenforplatformid",
              {AnsweringCommunicator::Written<Tables::PlayerPreview>(
                  "{Name: \"Odrun\", CampaignNo: 41, Token: \"" + token + "\"}")});
  };
  belongsTo("another");
  EXPECT_TRUE(Driver.Tap("AccountManagementPanel/SignIn/Button"));
  // A few steps let the sign-in get as far as its request before the server answers.
  Driver.Step(3);
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::PlayerRecoveryPopup)) << "the player is asked at once";
  Driver.Picture("recovery.png");
  // Declining keeps the player signed in to the platform, and leaves both assigning and loading
  // open.
  EXPECT_TRUE(Driver.Tap("PlayerRecoveryPopup/No"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(shown(), "(SignIn) Assign Load ");
  Driver.Picture("account_of_other.png");

  // Scripted before the assignment, so that a later lookup finds the current player.
  belongsTo("own");
  Server.On("api/player/setplatformid",
            {AnsweringCommunicator::Written<Tables::Player>("{Id: 1048213, IsAndroidId: true}")});
  EXPECT_TRUE(Driver.Tap("AccountManagementPanel/Assign"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("account_replaces_another.png");
  // The account already belongs to another player, so assigning it has to be confirmed.
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Right"));
  Driver.Step(2);
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(shown(), "(SignIn) (Assign) (Load) ");
  Driver.Picture("account_bound.png");
}

TEST_F(AccountScreensTest, AServerErrorDoesNotReassignTheAccount) {
  using namespace Ostrel::Vantic;
  const auto account = std::make_shared<Ports::RecordingPlatformAccount>();
  // Already signed in, so the forced login leads to the lookup without a tap on any screen.
  account->HasSignedIn = true;
  const auto login = std::make_shared<GooglePlaySocialLogin>(Logger, account);
  SocialLoginManager logins(Logger, *Services.LocalData(),
                            std::make_shared<Ostrel::Core::UnixTimeProvider>(), Social,
                            {.SocialLogins = {login}, .DefaultSocialLoginType = login->Type()});
  Social.Initialize(logins);
  Server.Refuse("unlogged/gettokenforplatformid");
  Server.TakeRequests();
  logins.ForceLogin();
  Server.AnswerAll();
  // The one request is the lookup. Treating the error like \"no player found\" would add a second
  // one that connects the account.
  EXPECT_EQ(Server.TakeRequests().size(), 1)
      << "the current player must not be connected to the account";

  // The server accepts the account, but doesn't send the changed player.
  Server.On("unlogged/gettokenforplatformid");
  Server.On("api/player/setplatformid");
  logins.ForceLogin();
  Server.AnswerAll();
  // The three are the lookup, which finds no player, the connection, and a second lookup.
  // Connecting again after that could go on in a loop.
  EXPECT_EQ(Server.TakeRequests().size(), 3)
      << "the client asks for the account's player again, but doesn't connect the account again";
}

TEST_F(AccountScreensTest, VictoriesFromACertainStageOnAskForARating) {
  // Other tests in this fixture don't initialize the rating manager.
  Rating.Initialize();
  // Read from the settings, so the test keeps working if the stage changes there. It must be at
  // least 1, as the level before it is played too.
  const int stage = Services.DataRoot()->GameSettings().RateUsPopupStage();
  const auto play = [&](int level, PanelType end) {
    PlayCampaign(static_cast<uint16_t>(level), end);
    return Screens().IsVisible(PanelType::RateUsPopup);
  };
  EXPECT_FALSE(play(stage - 1, PanelType::BattleVictory));
  EXPECT_FALSE(play(stage, PanelType::BattleDefeat));
  // The steps below tap inside this popup, so the test stops if it is missing.
  ASSERT_TRUE(play(stage, PanelType::BattleVictory));
  ASSERT_TRUE(Driver.RunUntilIdle());

  // The player postpones the rating, and is asked again after three days.
  const int64_t now = Services.ProjectedServerTime()->GetTimeSeconds();
  // The offsets count from the same starting moment and don't add up: two days, then three days,
  // then a hundred days after it.
  const auto moveClock = [&](int64_t seconds) {
    Receive<Tables::WorldState>(Base::Format("{{ServerTimestamp: {0}}}", now + seconds));
  };
  ASSERT_TRUE(Driver.Tap("RateUsPopup/Pages/Question/Later"));
  ASSERT_TRUE(Driver.RunUntilIdle());
  constexpr int64_t kDay = 86400;
  moveClock(2 * kDay);
  EXPECT_FALSE(play(stage + 1, PanelType::BattleVictory));
  // The postponement starts at the tap on Later, slightly after the remembered time. The extra
  // minute makes sure that three full days have passed.
  moveClock(3 * kDay + 60);
  ASSERT_TRUE(play(stage + 2, PanelType::BattleVictory));
  Screens().HidePanel(PanelType::RateUsPopup);
  ASSERT_TRUE(Driver.RunUntilIdle());
  // Once the game counts as rated, even a hundred days later the question must not return.
  Services.LocalData()->GameWasRated().Set(true);
  moveClock(100 * kDay);
  EXPECT_FALSE(play(stage + 3, PanelType::BattleVictory));
}

TEST_F(AccountScreensTest, SomeVictoriesRemindThePlayerOfHisAccount) {
  const uint16_t level = Services.DataRoot()->GameSettings().AccountConnectCampaignNo();
  Social.Connect();
  const auto isReminded = [this](int levelNo, PanelType end) {
    PlayCampaign(static_cast<uint16_t>(levelNo), end);
    return Screens().IsVisible(PanelType::ConfirmationPopup);
  };
  // The same pattern as for the rating: the level before doesn't count, a defeat on the right
  // level doesn't either, and a victory there does.
  EXPECT_FALSE(isReminded(level - 1, PanelType::BattleVictory));
  EXPECT_FALSE(isReminded(level, PanelType::BattleDefeat));
  ASSERT_TRUE(isReminded(level, PanelType::BattleVictory));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Right"));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::AccountManagement));
}

TEST_F(AccountScreensTest, TheRatingIsSentOnceAndPostponedByClosing) {
  Show(PanelType::RateUsPopup, "rate_us.png");
  EXPECT_TRUE(Driver.Tap("RateUsPopup/Close"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Closing the popup without an answer also sets a time for the next question.
  EXPECT_GT(Services.LocalData()->NextRateUsPopup().Get(), 0);
  // Opened directly, the popup appears despite that time.
  Open(PanelType::RateUsPopup);
  EXPECT_TRUE(Driver.RunUntilIdle());
  Server.On("api/player/addrate", {Server.Written<Tables::Alert>("{Msg: \"Thank you!\"}")});
  EXPECT_TRUE(Driver.Tap("RateUsPopup/Pages/Question/Great"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("rate_us_thanks.png");
  EXPECT_TRUE(Driver.Tap("RateUsPopup/Pages/Thanks/Rate"));
  // A second tap before the server answers must send no second rating and open the store no second
  // time.
  EXPECT_TRUE(Driver.Tap("RateUsPopup/Pages/Thanks/Rate"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  EXPECT_TRUE(Services.LocalData()->GameWasRated().Get());
  EXPECT_THAT(Platform::Host::Current().OpenedLinks(),
              ElementsAre(testing::HasSubstr("market://details?id=")));

  // Resets the flag that the first round has set, so that the last check can tell whether closing
  // sets it.
  Services.LocalData()->GameWasRated().Set(false);
  Open(PanelType::RateUsPopup);
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("RateUsPopup/Pages/Question/Great"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Closed on the thanks page, after Great but before Rate. Great alone must neither send a rating
  // nor mark the game as rated.
  EXPECT_TRUE(Driver.Tap("RateUsPopup/Close"));
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  EXPECT_FALSE(Services.LocalData()->GameWasRated().Get())
      << "the player hasn't rated the game in the store yet";
}

}  // namespace
}  // namespace Brannick::Ui
