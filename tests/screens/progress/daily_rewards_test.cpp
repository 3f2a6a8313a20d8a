/*
 * Tests the popup with the seven daily rewards, and how it and the cyclic rewards popup are
 * offered on the home screen. The fixture loads sample tables and logs in a player who has claimed
 * three days, so day 4 is the one to take. Tests then change the player with Login, script the
 * server's reply to a claim, and let time pass with Driver.Advance before they look at the screen.
 * The tests at home first attach the popup openers to the panel in front.
 */
#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "base/format.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/missions.h"
#include "data/tables/static/quests.h"
#include "model/heroes/hero_template.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/toolkit/heroes/hero_cards.h"

namespace Brannick::Ui {
namespace {

class DailyRewardsTest : public ScreenTest {
 protected:
  DailyRewardsTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticMilestones>();
    ReceiveSample<Tables::StaticDailyBonuses>();
    Login(3, false);
  }
  // The next day to take is claimed + 1, unless today's reward is already claimed: Login(3, false)
  // offers day 4. Doubled braces come out of Format as single ones.
  void Login(int claimed, bool isClaimedToday) {
    LogIn(Base::Format("{{Id: 1, LastClaimedDailyBonus: {0}, DailyBonusClaimedToday: {1}}}",
                       claimed, isClaimedToday ? "true" : "false"));
  }
  // Finds gold by its type, so the test doesn't depend on its id in the sample. The record id is
  // always 1, so a later call sets the amount and doesn't add to it.
  void ReceiveGold(int amount) {
    for (const auto& item : Sample<Tables::StaticItems>().Collection()) {
      if (item.Type() != Tables::ItemType::Gold) continue;
      Receive<Tables::PlayerItemRef>(
          Base::Format("{{Id: 1, ItemTpl: {0}, Amount: {1}}}", item.Id(), amount));
    }
  }
};

TEST_F(DailyRewardsTest, OneRewardCanBeClaimedEachDay) {
  Open(PanelType::DailyRewardsPopup);
  Driver.Advance(1);
  Driver.Picture("daily.png");
  Server.On("api/dailybonus/claim", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("Days/Day4/Marks/Take"));
  // This tap comes before AnswerAll on purpose. The check below finds a single claim, so the popup
  // ignores taps while it waits.
  EXPECT_TRUE(Driver.Tap("Days/Day5/States")) << "another tap does nothing before the answer";
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), testing::ElementsAre("api/dailybonus/claim"));
  EXPECT_TRUE(Driver.RunUntil([&] { return !Screens().IsVisible(PanelType::DailyRewardsPopup); }));
}

// The card of a day is used again in the next week, with other rewards.
TEST_F(DailyRewardsTest, ADayShowsAllItsRewards) {
  // With a refusal the popup stays open and day 1 stays unclaimed, so the same card can be filled
  // and tapped again in each round.
  Server.Refuse("api/dailybonus/claim");
  Login(0, false);
  Open(PanelType::DailyRewardsPopup);
  Driver.Advance(1);
  // The number of heroes goes 2, 1, 7, 1. Both growing and shrinking are needed: cards or stars
  // left over from a fuller round would break the counts below.
  for (const std::vector<int>& heroes : std::vector<std::vector<int>>{
           {101, 102}, {103}, {101, 102, 103, 104, 105, 106, 107}, {104}}) {
    std::string days = "{BonusNo: 1, RewardHeroes: [";
    size_t stars = 0;
    for (const int hero : heroes) {
      days += std::to_string(hero) + ", ";
      stars += DataRoot.HeroesTemplates().Find(static_cast<uint16_t>(hero))->Data().StarsMin();
    }
    days += "]}";
    // The other six days come without rewards, so that the table still describes a whole week.
    for (int i = 2; i <= 7; ++i)
      days += ", {BonusNo: " + std::to_string(i) + "}";
    Receive<Tables::StaticDailyBonuses>("{Collection: [" + days + "]}");
    EXPECT_TRUE(Driver.Tap("Days/Day1/Marks/Take"));
    Server.AnswerAll();
    Driver.Advance(1);
    const auto& rewards = *Driver.Find("Days/Day1/Rewards");
    EXPECT_EQ(rewards.GetAllInChildren<HeroInstanceCardBehaviour>().size(), heroes.size());
    // Counts the stars over all hero cards, which also catches a reused card that keeps the stars
    // of its former hero.
    EXPECT_EQ(rewards.GetAllInChildren<HeroStar>().size(), stars);
    const Platform::RectTransform& room = *rewards.Transform().AsRectangle();
    const float width = rewards.Child(0).Transform().AsRectangle()->BoundsIn(room).Width;
    // A single hero may not be blown up to fill the room, so its card is at most 66 wide. With
    // several heroes, the first child must still fit into the room.
    EXPECT_LE(width, heroes.size() == 1 ? 66 : room.Width());
  }
}

TEST_F(DailyRewardsTest, AreOfferedAtHomeUntilTheyAreClaimed) {
  // Keeps the main screen alive while another screen covers it. Otherwise the openers attached
  // below would be gone after the first visit to Quests.
  Receive<Tables::GameSettings>("{PreserveScreensAndroidHd: \"MainScreen\"}");
  Platform::ReadObject("object \"Home\" { HomeScreenPopupManager {} DailyRewardPopupOpener {} }",
                       "test", &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
  // Leaves for Quests first, because the popup is offered on coming back to the home screen.
  const auto isOfferedAtHome = [this] {
    Open(PanelType::Quests);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    Driver.Advance(1);
    return Screens().IsVisible(PanelType::DailyRewardsPopup);
  };
  ASSERT_TRUE(isOfferedAtHome());
  Driver.PressBack();
  Driver.Advance(1);
  EXPECT_FALSE(isOfferedAtHome()) << "the player has just closed the popup";
  // The same values as before: the arrival of player data is what counts, not a difference in it.
  Login(3, false);
  ASSERT_TRUE(isOfferedAtHome()) << "new data of the player opens the popup again";
  Driver.PressBack();
  Driver.Advance(1);
  Login(4, true);
  EXPECT_FALSE(isOfferedAtHome());
  Login(4, false);
  EXPECT_TRUE(isOfferedAtHome()) << "the popup opens again on the next day";
}

TEST_F(DailyRewardsTest, CyclicRewardsAreShownOnce) {
  Receive<Tables::GameSettings>("{}");  // with these settings, hidden screens aren't kept
  Receive<Tables::Rewards>("{Collection: [{HeroTruncated: 101, Amount: 1}]}");
  for (const bool isFirst : {true, false}) {
    Open(PanelType::Quests);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    // The main screen is built anew in each round, so the opener has to be attached again, and
    // home is opened once more for it to react. The second opener is a new object, yet it must
    // know that the popup was already shown.
    Platform::ReadObject(
        "object \"Home\" { HomeScreenPopupManager {} CyclicRewardsPopupOpener {} }", "test",
        &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    Driver.Advance(1);
    EXPECT_EQ(Screens().IsVisible(PanelType::CyclicRewardsPopup), isFirst);
  }
}

TEST_F(DailyRewardsTest, ARefusedDayCanStillBeClaimed) {
  Open(PanelType::DailyRewardsPopup);
  Driver.Advance(1);
  Server.Refuse("api/dailybonus/claim");
  EXPECT_TRUE(Driver.Tap("Days/Day4/Marks/Take"));
  Server.AnswerAll();
  Driver.Advance(1);
  // The mark must come back after the refusal, or the player would lose the day's reward.
  EXPECT_TRUE(Driver.IsSeen("Days/Day4/Marks/Take"));
  Driver.PressBack();
  // The gold arrives after the refused claim and the closing of the popup, when nothing may hold
  // the counter back any longer.
  ReceiveGold(500);
  Driver.Advance(2);
  EXPECT_EQ(Driver.TextOf("TopMenu/Gold/Bar/Text"), "500")
      << "the counter still follows the player's gold";
}

}  // namespace
}  // namespace Brannick::Ui
