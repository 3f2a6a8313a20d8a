/*
 * Drives the portal screen and its ticket popup against a scripted server. A test pushes player
 * and static tables with LogIn and Receive, taps through Driver, and then reads what the client
 * sent with Server.TakeRequests. On and Refuse choose the reply, and AnswerAll delivers it, so the
 * time between a tap and its answer can be tested too. TakeRequests also empties the record, which
 * is why requests from earlier steps have to be taken before a check that nothing was sent.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/level_progress.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rankings.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/level_grids.h"
#include "data/tables/static/levels.h"
#include "platform/ui/button.h"
#include "tests/screens/modes/mode_screen_test.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Gold is the open expedition and gem the coming one, so a test can let the second take the place
// of the first by sending a new active table.
class PortalTest : public ModeScreenTest {
 protected:
  PortalTest() {
    ReceiveSample<Tables::StaticSettingsLevelTypes>();
    ReceiveSample<Tables::StaticLevels>();
    Receive<Tables::ActiveExpeditions>("{Types: [ExpeditionGold]}");
    Receive<Tables::FutureExpeditions>("{Types: [ExpeditionGem]}");
  }
  void HaveTickets(int amount) {
    Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 19, Amount: " + std::to_string(amount) + "}");
  }
  void OpenPortal() {
    Open(PanelType::Portal);
    ASSERT_TRUE(Driver.RunUntilIdle());
    // Drops whatever opening the screen has sent, so that the tests see requests from their own
    // taps.
    Server.TakeRequests();
  }
};

// The skipped stage is the one before the player's number: with NoExpeditionGold 14 the request
// names 13, and with 15 it names 14. At 16 nothing is left to skip.
TEST_F(PortalTest, FinishedStagesAreSkippedWithATicket) {
  LogIn("{Id: 3, NoCampaign: 50, NoExpeditionGold: 14}");
  OpenPortal();
  EXPECT_THAT(Driver.ListOf("List/Content"),
              ElementsAre(HasSubstr("13"), HasSubstr("14"), HasSubstr("15")));
  EXPECT_TRUE(Driver.Tap("Skip"));
  EXPECT_THAT(Server.TakeRequests(), IsEmpty()) << "the player has no ticket";

  HaveTickets(2);
  Server.On("api/campaign/expeditionskip");
  EXPECT_TRUE(Driver.Tap("Skip"));
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre(AllOf(HasSubstr("expeditionskip"), HasSubstr("ExpeditionGold"),
                                HasSubstr("13"))));
  // The first request is still unanswered here. Tap returns true because the button was there to
  // tap, so the empty request list is what shows that the tap had no effect.
  EXPECT_TRUE(Driver.Tap("Skip"));
  EXPECT_THAT(Server.TakeRequests(), IsEmpty()) << "only one request is sent at a time";
  // Closes the victory screen as well, since the next tap on Skip needs the portal in front. A
  // failed ASSERT leaves just this lambda, not the whole test.
  const auto answer = [this] {
    Server.AnswerAll();
    EXPECT_TRUE(Screens().IsVisible(PanelType::BattleVictory)) << "a skipped stage counts as won";
    Driver.PressBack();
    ASSERT_TRUE(Driver.RunUntilIdle());
  };
  answer();
  LogIn("{Id: 3, NoCampaign: 50, NoExpeditionGold: 15}");  // the skipped stage counts as won
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("Skip"));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("14")));
  answer();
  LogIn("{Id: 3, NoCampaign: 50, NoExpeditionGold: 16}");
  EXPECT_THAT(Driver.ListOf("List/Content"), ElementsAre(HasSubstr("15"))) << "all stages are done";
  EXPECT_FALSE(Driver.IsSeen("Expedition/Stage"));
  EXPECT_TRUE(Driver.IsSeen("AllWon/Text"));
  Driver.Picture("portal_won.png");
}

TEST_F(PortalTest, ARefusedSkipChangesNothing) {
  LogIn("{Id: 3, NoCampaign: 50, NoExpeditionGold: 14}");
  HaveTickets(2);
  OpenPortal();
  Server.Refuse("api/campaign/expeditionskip");
  // The second round is the real check: it fails if the client still waits for an answer after the
  // first refusal.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(Driver.Tap("Skip"));
    EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("13")))
        << "the player can try again after a refusal";
    Server.AnswerAll();
    EXPECT_FALSE(Screens().IsVisible(PanelType::BattleVictory));
  }
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(PortalTest, TheNextExpeditionReplacesTheOldOneWhileThePlayerLooks) {
  LogIn("{Id: 3, NoCampaign: 50, NoExpeditionGold: 2, NoExpeditionGem: 1}");
  OpenPortal();
  const std::string today = Driver.TextOf("Expedition/Name");
  const std::string tomorrow = Driver.TextOf("Foot/Next/Shown/Future");
  Receive<Tables::ActiveExpeditions>("{Types: [ExpeditionGem]}");
  // If both names were equal, the next check would pass even when the screen had not changed.
  EXPECT_NE(today, tomorrow);
  EXPECT_EQ(Driver.TextOf("Expedition/Name"), tomorrow);
  // An empty table means that no expedition is open, and the panel must show its closed state
  // instead of the old name.
  Receive<Tables::ActiveExpeditions>("{}");
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Driver.IsSeen("Expedition/Name"));
  EXPECT_TRUE(Driver.IsSeen("PortalPanel/Closed"));
}

// With 7 tickets bought today, 3 more can be chosen, so the limit is 10. They cost 50 each, and
// the 120 gems pay for 2 (100) but not for 3 (150).
TEST_F(PortalTest, TicketsAreSoldUpToTheDailyLimit) {
  const auto numbers = [this] {
    return Driver.TextOf("Amount/Number") + " for " + Driver.TextOf("Buy/Price");
  };
  LogIn("{Id: 3, NoCampaign: 50, ExpeditionSkipTicketsDailyBought: 7}");
  Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 5, Amount: 120}");
  Open(PanelType::BuyPortalSmashEnergyPopup);
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(numbers(), "1 for 50");
  // The steps run on from each other: Minus stops at 1, Plus goes to 2, Most jumps to 3, and a
  // further Plus stays at the limit.
  for (const auto& [button, expected] :
       std::vector<std::pair<std::string, std::string>>{{"Minus", "1 for 50"},
                                                        {"More/Plus", "2 for 100"},
                                                        {"More/Most", "3 for 150"},
                                                        {"More/Plus", "3 for 150"}}) {
    EXPECT_TRUE(Driver.Tap(button));
    EXPECT_EQ(numbers(), expected) << button;
  }
  Server.TakeRequests();
  const auto look = [this] { return Driver.Find("Buy")->Get<Platform::Button>()->Look(); };
  EXPECT_EQ(look(), Platform::ButtonLook::Grey);
  EXPECT_TRUE(Driver.Tap("Buy"));
  EXPECT_THAT(Server.TakeRequests(), IsEmpty()) << "the player has too few gems";
  // Goes from 3 tickets back to 2, which the player can pay, so the button must change its look at
  // once.
  EXPECT_TRUE(Driver.Tap("Minus"));
  EXPECT_EQ(look(), Platform::ButtonLook::Gold);
  Server.Refuse("api/campaign/expeditionskipticketbuy");
  EXPECT_TRUE(Driver.Tap("Buy"));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("2")));
  Server.AnswerAll();
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::BuyPortalSmashEnergyPopup))
      << "after a refusal the popup stays open";

  // The limit is now used up. The popup still shows 1 ticket, but Buy must not send a request.
  LogIn("{Id: 3, NoCampaign: 50, ExpeditionSkipTicketsDailyBought: 10}");
  EXPECT_TRUE(Driver.Tap("Most"));
  EXPECT_THAT(numbers(), HasSubstr("1 for")) << "the amount is never 0";
  EXPECT_TRUE(Driver.Tap("Buy"));
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  // A new day begins while the popup is open.
  LogIn("{Id: 3, NoCampaign: 50}");
  // The open popup recalculates its price from the new player data: with no ticket bought today,
  // one costs 20.
  EXPECT_EQ(numbers(), "1 for 20");
}

}  // namespace
}  // namespace Brannick::Ui
