/*
 * Drives the letter popup against a scripted server. The fixture stores two letters, one with
 * items and one without, and OpenLetter shows one of them by its id. The tests tap the popup's
 * buttons, let the server answer or refuse, and check which popups are visible and which requests
 * went out. A request stays open until Server.AnswerAll(), so a test can look at the popup, or
 * close it, while a claim is pending.
 */
#include "screens/account/mail_box_message_popup.h"

#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/items.h"
#include "model/mail/messages.h"
#include "tests/support/app/screen_test.h"
#include "ui/toolkit/labels/text_tags.h"

namespace Brannick::Ui {
namespace {

class MailBoxMessagePopupTest : public ScreenTest {
 protected:
  MailBoxMessagePopupTest() {
    ReceiveSample<Tables::StaticItems>();
    Store<Tables::PlayerMessageRef>(
        "{Id: 1, Title: \"Harvest Feast\", Sender: \"Alderbrook\", Contents: \"Dear Marla,\\nthe "
        "barns are full and the pies are still warm. Without your heroes the crows would have "
        "eaten both.\", Item1: 2, Amount1: 50, Item2: 4, Amount2: 20}");
    // This letter has no item or amount fields, which the test of a letter without rewards relies
    // on.
    Store<Tables::PlayerMessageRef>(
        "{Id: 2, Title: \"News\", Sender: \"Innkeeper\", Contents: \"All is well.\"}");
    Notify();
  }
  void OpenLetter(uint64_t id) {
    // The letter is looked up during the call, so it has to be in the cache before OpenLetter
    // runs.
    Open(MailBoxMessagePopupConfig{.Message = DataRoot.MessagesCache().Find(id)});
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
};

TEST_F(MailBoxMessagePopupTest, GivesTheRewardsOfTheLetter) {
  OpenLetter(1);
  Driver.Picture("mail_message.png");
  EXPECT_EQ(Driver.TextOf("MailBoxMessagePopup/Sender"), "Alderbrook");
  // An empty rewards table is enough here: the rewards popup must appear whatever the answer
  // contains.
  Server.On("api/messages/collect", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("MailBoxMessagePopup/Claim/Button"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  // One request both claims the items and marks the letter as read. ElementsAre also shows that
  // opening the letter sent nothing by itself.
  EXPECT_THAT(Server.TakeRequests(),
              testing::ElementsAre("api/messages/collect message_id=1&mark_as_read=True"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
  EXPECT_FALSE(Screens().IsVisible(PanelType::MailBoxMessagePopup));
  EXPECT_TRUE(Driver.Tap("RewardsPopup/Window/Collect"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::RewardsPopup));
}

TEST_F(MailBoxMessagePopupTest, CanBeClaimedAgainAfterARefusal) {
  OpenLetter(1);
  Server.Refuse("api/messages/collect");
  EXPECT_TRUE(Driver.Tap("MailBoxMessagePopup/Claim/Button"));
  // A single step lets the popup react to the tap while the request is still open. The hidden
  // button keeps the player from sending a second claim.
  Driver.Step();
  EXPECT_FALSE(Driver.IsSeen("MailBoxMessagePopup/Claim/Button"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.IsSeen("MailBoxMessagePopup/Claim/Button"));
}

TEST_F(MailBoxMessagePopupTest, CanBeClosedBeforeTheServerAnswers) {
  OpenLetter(1);
  Server.On("api/messages/collect", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("MailBoxMessagePopup/Claim/Button"));
  // The popup goes while the claim is pending. What happens on the answer must therefore not
  // depend on the popup still being there.
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::MailBoxMessagePopup));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup))
      << "the rewards were given although the player had closed the popup";
}

TEST_F(MailBoxMessagePopupTest, OpensTheScreensOfItsLinks) {
  TextTags tags(Services);
  Services.SetTextTags(&tags);
  Receive<Tables::PlayerMessageRef>(
      R"({Id: 3, Contents: "<link=\"panel:MailBox\">There are more letters in your mail box</link>"})");
  OpenLetter(3);
  // The link spans the whole text, so a tap on the text object hits it without aiming at a word.
  EXPECT_TRUE(Driver.Tap("MailBoxMessagePopup/Well/Text/Message"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::MailBox));
  // The tags object is a local of this test and dies before the fixture does, so Services must not
  // keep its address.
  Services.SetTextTags(nullptr);
}

TEST_F(MailBoxMessagePopupTest, ShowsNoRewardsForALetterWithoutAny) {
  OpenLetter(2);
  Driver.Picture("mail_message_plain.png");
  EXPECT_FALSE(Driver.IsSeen("MailBoxMessagePopup/Claim/Button"));
  EXPECT_TRUE(Driver.Tap("MailBoxMessagePopup/Close"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::MailBoxMessagePopup));
}

}  // namespace
}  // namespace Brannick::Ui
