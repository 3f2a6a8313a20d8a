/*
 * Drives the wheel of the spin event: which sector belongs to which reward, where the wheel stops,
 * and what happens on a refusal or when another player wins the jackpot. A spin deducts its price
 * at once, turns until the server has answered, stops at the sector won and only then shows the
 * rewards. The fixture gives the player 250 gems and a wheel that costs 100 for each spin. A test
 * can replace the prizes with SetRewards, which has to happen before the event is opened.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/arena_and_spins.h"
#include "data/tables/static/events.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "model/events/events.h"
#include "model/events/spins.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"
#include "screens/events/spin_behaviour.h"
#include "tests/support/app/deed_test.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class SpinTest : public DeedTest {
 protected:
  SpinTest() {
    Server.On("api/offers/getoffers");
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticItems>();
    Receive<Tables::StaticEvents>(
        "{Collection: [{Id: 7, Type: Spin, EndTs: 4102444800, SpinId: 4}]}");
    SetRewards("{ItemId: 2, Amount: 11}, {ItemId: 3, Amount: 22}, {IsJackPot: true}");
    Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 5, Amount: 250}");
    // The jackpot shown on the panel comes from this request, which the opening panel sends.
    Server.On("api/spins/jpstate",
              {AnsweringCommunicator::Written<Tables::SpinResult>("{Id: 4, JackPot: 5000}")});
  }

  void SetRewards(const std::string& rewards) {
    Receive<Tables::StaticSpins>(
        "{Collection: [{Id: 4, SpinCost: 100, JackPotPercentage: 10, SpinSlots: [" + rewards +
        "]}]}");
  }
  // The result has one sector for each reward, in the order of the reward list.
  std::vector<int32_t> Sectors() {
    return SpinBehaviour::SectorsOf(DataRoot.SpinsCache().GetSpin(4)->Rewards());
  }
  void OpenEvent() {
    Open({PanelType::SpinEventPanel, EventConfig{DataRoot.EventsCache().GetEvent(7)}});
    Server.AnswerAll();
    Driver.Advance(1.5);
  }
  // Returns the number of the sector that the wheel's pointer shows.
  int Sector() {
    // The wheel has eight sectors of 45 degrees, and rounding removes small errors of the
    // rotation. In C++ the remainder of a negative number is negative, so 8 is added before the
    // second remainder: -90 degrees give -2, then 6, and so sector 7.
    const float turn = Driver.Find("Wheel/Circle")->Transform().LocalRotation() / 45;
    return (static_cast<int>(std::lround(turn)) % 8 + 8) % 8 + 1;
  }
  bool IsSpinning() { return Driver.Find("Wheel")->Get<SpinBehaviour>()->IsAnimating(); }
  bool HasPopup() const { return Screens().IsVisible(PanelType::RewardsPopup); }
};

TEST_F(SpinTest, EachRewardHasItsSector) {
  // The jackpot lies in sector 2 wherever it is listed. The first prize keeps sector 1, and the
  // other prizes lie one sector past their place in the list: here the second goes to 3, and below
  // the third goes to 4 and the fourth to 5.
  EXPECT_THAT(Sectors(), ElementsAre(1, 3, 2));
  SetRewards("{ItemId: 2}, {IsJackPot: true}, {ItemId: 3}, {ItemId: 2}");
  EXPECT_THAT(Sectors(), ElementsAre(1, 2, 4, 5))
      << "the jackpot's position in the list doesn't matter";
  SetRewards("{ItemId: 2}, {ItemId: 3}, {ItemId: 2}");
  EXPECT_THAT(Sectors(), ElementsAre(1, 2, 3)) << "the wheel has no jackpot";
}

TEST_F(SpinTest, TheWheelStopsAtTheReward) {
  OpenEvent();
  // Slots count from 1, and the third is the jackpot in sector 2. Slot 9 doesn't exist on a wheel
  // with three prizes; the wheel then stops at sector 1.
  for (const auto& [won, sector] :
       {std::pair(1, 1), std::pair(2, 3), std::pair(3, 2), std::pair(9, 1)}) {
    Server.On("api/spins/spin",
              {AnsweringCommunicator::Written<Tables::SpinResult>(
                   "{Id: 4, JackPot: 7000, Slots: [" + std::to_string(won) + "]}"),
               AnsweringCommunicator::Written<Tables::Rewards>(
                   "{Collection: [{ItemRefId: 1, Amount: 11}]}")});
    EXPECT_TRUE(Driver.Tap("Spin"));
    Driver.Advance(1);
    // 250 - 100 = 150. The answers don't change the stored 250, so the price doesn't add up over
    // the rounds.
    EXPECT_EQ(Driver.TextOf("Gems"), "150") << "the price is deducted at once";
    EXPECT_FALSE(Driver.Tap("Close")) << "the panel stays open until the reward is shown";
    Server.AnswerAll();
    Driver.Advance(0.5);
    EXPECT_FALSE(HasPopup());
    // These rewards come from a late payment, not from the wheel.
    Receive<Tables::Rewards>("{Collection: [{ItemRefId: 1, Amount: 4800}]}");
    EXPECT_TRUE(Driver.RunUntil([this] { return HasPopup(); }, 8));
    EXPECT_EQ(Sector(), sector) << won;
    EXPECT_THAT(Audio.Take(),
                testing::IsSupersetOf({HasSubstr("wheel_start"), HasSubstr("wheel_stop")}));
    Driver.Step();
    EXPECT_EQ(IsSpinning(), won == 3) << "the wheel only waits for the player to collect a jackpot";
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_FALSE(Driver.IsSeen("JackpotWon")) << "the jackpot sign would cover the wheel";
    // Only the 11 from the answer to the spin are shown. The 4800 that arrived while the wheel was
    // turning must not be mixed in.
    EXPECT_EQ(Driver.TextOf("RewardsPopup"), "Rewards 11 Collect");
    EXPECT_TRUE(Driver.Tap("Collect"));
    EXPECT_TRUE(Driver.RunUntil([this] { return !IsSpinning(); }));
    Driver.Advance(1.5);
    EXPECT_EQ(Driver.TextOf("Jackpot/Amount"), "7 000");
    // Answers what was requested after the spin, so the next round starts without open requests.
    Server.AnswerAll();
  }
}

TEST_F(SpinTest, ATapOnAPrizeExplainsIt) {
  SetRewards("{ItemId: 2, Amount: 11}, {HeroId: 104, Amount: 1}");
  OpenEvent();
  EXPECT_TRUE(Driver.Tap("Slot1/Item"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::ItemTooltip));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // The tooltip has to close before the other prize can be tapped.
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("Slot2/Hero"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::HeroCardTooltipPopup));
}

TEST_F(SpinTest, ARefusedSpinEnds) {
  OpenEvent();
  Server.Refuse("api/spins/spin");
  // Drops the requests of the opening, so the check below sees only those made during the spin.
  Server.TakeRequests();
  EXPECT_TRUE(Driver.Tap("Spin"));
  // The wheel gets no answer for all this time and has to keep turning; the refusal arrives only
  // with AnswerAll.
  Driver.Advance(9);
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/spins/spin")))
      << "the jackpot isn't requested while the wheel turns";
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntil([this] { return !IsSpinning(); }));
  Driver.Advance(1.5);
  EXPECT_FALSE(HasPopup());
  EXPECT_EQ(Driver.TextOf("Gems"), "250") << "the amount is the server's again";
  EXPECT_EQ(Driver.TextOf("Jackpot/Amount"), "5 000");
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(SpinTest, AnotherPlayersJackpotIsAnnouncedOnce) {
  OpenEvent();
  const auto now = std::to_string(Services.ProjectedServerTime()->GetTimeSeconds());
  // The log holds an old win and one from this moment, and the recent one is announced. The tag in
  // the name must appear as plain text and not be taken as markup.
  const std::string won =
      "{Id: 4, JackPotLogs: [{Player: \"Sul\", PlayerId: 8, Amount: 200, TimeTs: 1}, "
      "{Player: \"<b>Nyx\", PlayerId: 9, Amount: 300, TimeTs: " +
      now + "}]}";
  Receive<Tables::SpinResult>(won);
  Driver.Step(2);
  EXPECT_THAT(Driver.TextOf("Announcement"), HasSubstr("<b>Nyx"));
  EXPECT_THAT(Driver.TextOf("Winners"), testing::MatchesRegex(".*Nyx.*Sul.*"))
      << "the newest first";
  Driver.Picture("spin_announcement.png");
  // Lets the first banner disappear. The same log then arrives again, and a win that was already
  // announced must not bring it back.
  Driver.Advance(5);
  Receive<Tables::SpinResult>(won);
  Driver.Step(2);
  EXPECT_FALSE(Driver.IsSeen("Announcement/Banner"));
}

}  // namespace
}  // namespace Brannick::Ui
