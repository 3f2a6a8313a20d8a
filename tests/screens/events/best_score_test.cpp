/*
 * Drives the panel of the best score event, whose stages open one after the other. The first test
 * follows a player through the rules popup, the energy display, the stage list, a refused battle
 * start and the offers for more energy; the second checks that a long list starts at the player's
 * stage. The levels, the event and the player's progress must be received before the panel opens,
 * and Server.AnswerAll() then delivers the answers to its requests.
 */
#include <gmock/gmock.h>

#include "base/format.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/level_progress.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/events.h"
#include "data/tables/static/items.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/offers.h"
#include "model/events/events.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class BestScoreTest : public ScreenTest {
 protected:
  BestScoreTest() {
    Server.On("api/offers/getoffers");
    // Services gets only the addresses of the two factories; the fixture owns them.
    Services.SetFactoryGridItems(&_items);
    Services.SetBattleDataFactory(&_battles);
  }

 private:
  Core::Battle::FactoryGridItems _items;
  // This needs Services during construction, which works because the base class is built before
  // the fixture's own members.
  Setup::BattleDataFactory _battles{Services};
};

TEST_F(BestScoreTest, StagesOpenOneAfterTheOther) {
  ReceiveSample<Tables::StaticItems>();
  // Level 101 belongs to another event. The event below has the fixed order 2, so the list must
  // show just the levels 201 to 203.
  Receive<Tables::StaticLevels>(R"({Collection: [
      {Type: NewbieEventBestScore, No: 101, EnergyCost: 2},
      {Type: NewbieEventBestScore, No: 201, EnergyCost: 2},
      {Type: NewbieEventBestScore, No: 202, EnergyCost: 9},
      {Type: NewbieEventBestScore, No: 203, EnergyCost: 2}]})");
  Receive<Tables::StaticEvents>(R"({Collection: [{Id: 7, Type: BestScore, EndTs: 4102444800,
      NewbieFixedOrder: 2, Duration: 24, EnergyItemId: 21, EnergyAtStart: 10,
      Offers: [31, 32]}, {Id: 8, Type: BestScore, EndTs: 1}]})");
  LogIn("{Id: 3}");
  Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 21, Amount: 5}");
  // The player is at stage 202: 201 is done, 202 is open and 203 is still locked. The event starts
  // at the server's current time, so its duration has only just begun.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, Score: 1234, LevelNo: 202, StartedTs: " +
                                  std::to_string(Services.ProjectedServerTime()->GetTimeSeconds()) +
                                  "}");
  Receive<Tables::PlayerLevelRef>("{Id: 1, Type: NewbieEventBestScore, No: 201, BestScore: 1234}");
  Server.On("api/rankings/get");

  // A failed ASSERT inside this lambda leaves just the lambda, and the test goes on after the
  // call.
  const auto open = [this](uint64_t event = 7) {
    Open({PanelType::BestScoreEventPanel, EventConfig{DataRoot.EventsCache().GetEvent(event)}});
    Server.AnswerAll();
    ASSERT_TRUE(Driver.RunUntilIdle());
  };
  const auto areRulesShown = [this] {
    return Screens().IsVisible(PanelType::BestScoreEventRulesPopup);
  };
  open();
  EXPECT_TRUE(areRulesShown());
  Driver.PressBack();
  ASSERT_TRUE(Driver.RunUntilIdle());
  open();
  EXPECT_FALSE(areRulesShown()) << "the rules are shown once for each event";
  // The player owns 5 of the energy item 21, and the event gives 10 at the start.
  EXPECT_EQ(Driver.TextOf("Energy/Text"), "5/10");
  // A row shows the best score and then the energy cost: 1 234 points at a cost of 2, then two
  // stages without a score that cost 9 and 2.
  EXPECT_THAT(Driver.ListOf("Stages/List/Content"),
              ElementsAre(HasSubstr("1 234 2 Fight"), HasSubstr("0 9 Fight"), HasSubstr("0 2")));
  // Drops the requests made so far, so the next check sees only what the tap sends.
  Server.TakeRequests();
  // Stage 202 costs 9 energy and the player has 5.
  EXPECT_TRUE(Driver.Tap("BestScoreStagesGridCollectionSlot[1]/Go"));
  EXPECT_THAT(Server.TakeRequests(), testing::IsEmpty()) << "there is too little energy";
  EXPECT_FALSE(Driver.IsSeen("BestScoreStagesGridCollectionSlot[2]/Go"));
  Server.Refuse("api/campaign/battlebegin");
  // The second round shows that a refused start leaves the stage ready for another try.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(Driver.Tap("BestScoreStagesGridCollectionSlot[0]/Again"));
    EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("level_no=201")));
    Driver.PressBack();
    EXPECT_TRUE(Screens().IsVisible(PanelType::BestScoreEventPanel))
        << "the panel can't be closed while the battle starts";
    Server.AnswerAll();
  }
  // The event lists the offers 31 and 32, but neither has been received yet, so there is nothing
  // to buy.
  EXPECT_FALSE(Driver.IsSeen("Plus/Button"));
  Receive<Tables::StaticOffers>(
      "{Collection: [{Id: 31, Type: Special, BuyLimit: 1}, {Id: 32, Type: Special, BuyLimit: 1}]}");
  Receive<Tables::PlayerOfferRef>("{Id: 1, Offer: 31}");
  Receive<Tables::PlayerOfferRef>("{Id: 2, Offer: 32}");
  EXPECT_TRUE(Driver.IsSeen("Plus/Button"));
  // A count of 1 uses up the buy limit of offer 32. Offer 31 still has no count, so the purchase
  // of 32 alone is enough to hide the button.
  Receive<Tables::PlayerOfferRef>("{Id: 2, Offer: 32, Count: 1}");
  EXPECT_FALSE(Driver.IsSeen("Plus/Button")) << "the last offer was bought";
  Driver.Advance(0.3);
  Driver.PressBack();
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::BestScoreEventPanel))
      << "after a refusal, the panel can be closed";
  open(8);
  EXPECT_FALSE(areRulesShown()) << "the event is over";
}

TEST_F(BestScoreTest, TheNextStageIsInView) {
  std::string stages;
  for (int i = 1; i <= 12; ++i)
    stages += Base::Format("{{Type: EventBestScore, No: {0}, EnergyCost: {0}}}, ", i);
  // An event without a fixed order takes its stages from the levels of type EventBestScore. Each
  // cost equals the stage's number, so the cost in a row tells which stage it is.
  Receive<Tables::StaticLevels>("{Collection: [" + stages + "]}");
  Receive<Tables::StaticEvents>(
      "{Collection: [{Id: 7, Name: \"Foggy days\", Type: BestScore, EndTs: 4102444800}]}");
  LogIn("{Id: 3}");
  // Stage 11 of 12 is far down the list, so the list has to scroll there by itself for the row to
  // be found.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, LevelNo: 11}");
  Server.On("api/rankings/get");
  Open({PanelType::BestScoreEventPanel, EventConfig{DataRoot.EventsCache().GetEvent(7)}});
  Server.AnswerAll();
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Driver.ListOf("Stages/List/Content"), testing::Contains(HasSubstr("0 11 Fight")));
  EXPECT_EQ(Driver.TextOf("BestScoreEventPanel/Header/Title"), "Foggy days");
}

}  // namespace
}  // namespace Brannick::Ui
