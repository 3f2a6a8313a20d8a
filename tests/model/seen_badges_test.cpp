#include "model/player/seen_badges.h"

#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/offers.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct SeenBadgesTest : testing::Test, ModelServices {
  SeenBadgesTest() {
    Store<Tables::WorldState>("{ServerTimestamp: 1000}");
    LogIn("{Id: 1, NextDailyJobsTs: 2000, NextWeeklyJobsTs: 3000}");
    Badges.emplace(Services);
  }
  const Data::SeenBadgesData& Seen() const { return Badges->Data(); }

  std::optional<SeenBadges> Badges;
};

TEST_F(SeenBadgesTest, AreResetEachDayOrWeek) {
  Badges->SetBadgeAsSeen(&Data::SeenBadgesData::SeenMissions, true);
  Badges->SetBadgeAsSeen(&Data::SeenBadgesData::SeenWeeklyQuests, true);
  Badges->SetBadgeAsSeen(&Data::SeenBadgesData::SeenTower, true);
  Badges->SetPortalExpeditionAsSeen(8);
  Badges.emplace(Services);  // the next run of the game
  EXPECT_TRUE(Seen().SeenMissions);
  for (int second = 0; second < 1001; ++second)
    Runtime.Step(1);
  EXPECT_FALSE(Seen().SeenMissions);
  EXPECT_THAT(Badges->SeenPortalExpeditions(), IsEmpty());
  EXPECT_TRUE(Seen().SeenWeeklyQuests);
  // The server hasn't begun the next day yet, so nothing is reset again.
  Badges->SetBadgeAsSeen(&Data::SeenBadgesData::SeenMissions, true);
  Notify();
  Runtime.Step(1);
  EXPECT_TRUE(Seen().SeenMissions);
  // Timers don't run in the background, so the next answer triggers the reset.
  Receive<Tables::WorldState>("{ServerTimestamp: 3000}");
  EXPECT_FALSE(Seen().SeenWeeklyQuests);
  EXPECT_TRUE(Seen().SeenTower);
  EXPECT_TRUE(Services.LocalData()->SeenBadges().Get().SeenTower);
}

// After a switch to another player, the old run of the game still gets answers until the restart.
// These answers must not save the old player's badges again.
TEST_F(SeenBadgesTest, AreNotPassedOnToAnotherPlayer) {
  Badges->SetBadgeAsSeen(&Data::SeenBadgesData::SeenTower, true);
  Services.LocalData()->ClearPlayerData();
  Receive<Tables::WorldState>("{ServerTimestamp: 1001}");
  EXPECT_FALSE(Services.LocalData()->SeenBadges().Get().SeenTower);
}

TEST_F(SeenBadgesTest, OnlyCoverWhatStillExists) {
  // Ids from earlier runs must survive until the first data has arrived.
  Services.LocalData()->SeenBadges().Modify([](Data::SeenBadgesData& data) {
    data.SeenHomeOffers = {4, 5};
    data.SeenEventRules = {7, 8};
  });
  Badges.emplace(Services);
  EXPECT_THAT(Badges->SeenHomeOffers(), IsEmpty());
  Badges->SetAllHeroAvatarsAsSeen();

  Store<Tables::GameSettings>("{EventsEnabled: 1}");
  Store<Tables::StaticEvents>(R"({Collection: [
      {Id: 7, StartTs: 1, EndTs: 1200}, {Id: 8, StartTs: 1, EndTs: 900},
      {Id: 9, StartTs: 1, EndTs: 1200}]})");
  Store<Tables::StaticOffers>("{Collection: [{Id: 1, ChainId: 3, BuyLimit: 1}]}");
  Store<Tables::PlayerOfferRef>("{Id: 5, Offer: 1}");
  Store<Tables::PlayerOfferRef>("{Id: 6, Offer: 1}");
  Notify();
  EXPECT_THAT(Badges->SeenHomeOffers(), ElementsAre(5));
  EXPECT_THAT(Badges->SeenEventRules(), ElementsAre(7));
  Badges->SetHomeOffersChainAsSeen(3);
  EXPECT_THAT(Seen().SeenHomeOffers, ElementsAre(5, 6));
  Badges->SetBattleEventRuleAsSeen(9);
  EXPECT_THAT(Seen().SeenEventRules, ElementsAre(7, 9));
  Badges->SetEventAsSeen(0);
  EXPECT_THAT(Badges->SeenEvents(), IsEmpty());
}

TEST_F(SeenBadgesTest, ReportEveryChange) {
  struct Listener : Base::Living {
    void OnUpdated(const Ostrel::Core::EventArgs&) { ++Updates; }
    int Updates = 0;
  } listener;
  Badges->DataUpdatedEvent.SubscribeOnceAsWeak({&listener, &Listener::OnUpdated});
  Badges->AddNewUnseenHeroes({3, 4, 3});
  EXPECT_THAT(Badges->NewHeroesInCollection(), ElementsAre(3, 4));
  Badges->SetHeroAsSeen(3);
  Badges->SetHeroAsSeen(3);
  Badges->SetPortalExpeditionAsSeen(1);
  Badges->SetPortalExpeditionAsSeen(1);
  EXPECT_EQ(listener.Updates, 3);
}

}  // namespace
}  // namespace Brannick::Model
