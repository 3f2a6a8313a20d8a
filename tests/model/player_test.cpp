#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player.h"
#include "model/player/daily_timer_refresher.h"
#include "model/player/player_exps.h"
#include "model/player/player_level_up_presenter.h"
#include "model/player/player_records.h"
#include "model/player/preserve_screens.h"
#include "model/records/rewards_popup_config.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct PlayerTest : testing::Test, ModelServices {
  const Model::CurrentPlayer& Current() { return DataRoot.CurrentPlayer(); }
};

TEST_F(PlayerTest, GainsLevelsByExperience) {
  Store<Tables::StaticPlayerExps>(R"({Collection: [
      {Level: 2, Exp: 100, EnergyMax: 12}, {Level: 1, Exp: 10, EnergyMax: 11, ExtendCapacityCost: 5},
      {Level: 3, Exp: 300, EnergyMax: 13}]})");
  Store<Tables::GameSettings>("{}");
  Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 1, Amount: 150}");
  Notify();
  PlayerExpsCache& levels = DataRoot.PlayerExps();
  EXPECT_EQ(levels.GetPlayerLevelWithProgressRemainder(100), 2.0f);
  EXPECT_EQ(levels.GetPlayerLevelWithProgressRemainder(150), 2.25f);
  EXPECT_EQ(levels.GetPlayerLevelWithProgressRemainder(900), 3.0f);
  EXPECT_EQ(levels.GetEnergyLimit(99), 11);
  EXPECT_EQ(levels.GetIncreaseHeroSlotsCapacityCost(10), 5U);
  EXPECT_EQ(Current().GetProgressToNextLevel(), 0.25f);
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
  EXPECT_EQ(levels.GetPlayerLevelWithProgressRemainder(9), 1.0f);
  EXPECT_THAT(Logger->TakeLines(), ElementsAre("Error: Cannot find level for player with 9 XP"));
}

TEST_F(PlayerTest, BuysTicketsAtRisingPrices) {
  LogIn("{Id: 1, ExpeditionSkipTicketsDailyBought: 1}");
  Receive<Tables::GameSettings>("{ExpeditionSkipTicketPriceGems: 7, SmashBuyAmount: 5}");
  EXPECT_EQ(Current().GetPortalSmashPrice(3), 7U);
  Receive<Tables::GameSettings>("{SmashBuyCost: \"10;20;30;\", SmashBuyAmount: 5}");
  EXPECT_EQ(Current().GetPortalSmashPrice(3), 80U);
  EXPECT_EQ(Current().GetPortalSmashPrice(1), 20U);
  EXPECT_EQ(Current().GetPortalSmashPrice(0), 0U);
  EXPECT_EQ(Current().GetPortalSkipTicketsRemainingPurchaseCap(), 4U);
  LogIn("{Id: 1, ExpeditionSkipTicketsDailyBought: 7}");
  EXPECT_EQ(Current().GetPortalSmashPrice(2), 60U);
  EXPECT_EQ(Current().GetPortalSkipTicketsRemainingPurchaseCap(), 0U);
}

TEST_F(PlayerTest, IsTheOneWhoLoggedIn) {
  EXPECT_EQ(Current().Get().Level(), 1);
  Receive<Tables::Player>("{Id: 2, NoTower: 3}");
  EXPECT_EQ(Current().GetLevelNo(Tables::LevelType::Tower), 0);
  LogIn("{Id: 1, NoTower: 4, IsIosId: true}");
  EXPECT_EQ(Current().GetLevelNo(Tables::LevelType::Tower), 4);
  EXPECT_FALSE(Current().IsAssignedToPlatformAccount());
  Logger->TakeLines();
  EXPECT_EQ(Current().GetLevelNo(Tables::LevelType::PvP), 0);
  EXPECT_THAT(Logger->TakeLines(), ElementsAre("Info: Not supported LevelType PvP"));
}

TEST_F(PlayerTest, HasALimitedHeroCapacity) {
  struct Listener : Base::Living {
    void OnUpdated(const Ostrel::Core::EventArgs&) { ++Updates; }
    int Updates = 0;
  } listener;
  Player.DataUpdatedEvent.SubscribeOnceAsWeak({&listener, &Listener::OnUpdated});
  LogIn("{Id: 1, HeroesCapacity: 1, ExtraHeroesCapacity: 1}");
  LogIn("{Id: 1, HeroesCapacity: 1, ExtraHeroesCapacity: 1, Level: 2}");
  EXPECT_EQ(listener.Updates, 1);
  Receive<Tables::PlayerHeroRef>("{Id: 1}");
  EXPECT_FALSE(Player.IsHeroesDeckFull());
  Receive<Tables::PlayerHeroRef>("{Id: 2}");
  EXPECT_TRUE(Player.IsHeroesDeckFull());
}

TEST_F(PlayerTest, SeesNewLevelsAfterTheBattle) {
  PlayerLevelUpPresenter presenter(Services);
  const auto shown = [&] {
    std::vector<std::string> levels;
    for (const auto& [type, config] : Panels.Take()) {
      const auto& popup = *config->Find<PlayerLevelUpPopupConfig>();
      levels.push_back(std::to_string(popup.OldLevel) + "-" + std::to_string(popup.NewLevel));
    }
    return levels;
  };
  LogIn("{Id: 1, Level: 2}");
  EXPECT_THAT(shown(), IsEmpty());
  LogIn("{Id: 1, Level: 4}");
  EXPECT_THAT(shown(), ElementsAre("2-4"));
  presenter.SetCanDisplayPopup(false);
  LogIn("{Id: 1, Level: 5}");
  LogIn("{Id: 1, Level: 6}");
  EXPECT_THAT(shown(), IsEmpty());
  presenter.SetCanDisplayPopup(true);
  presenter.SetCanDisplayPopup(true);
  EXPECT_THAT(shown(), ElementsAre("4-6"));
}

TEST_F(PlayerTest, RefreshesTheDataWhenANewDayBegins) {
  const auto day = [](int64_t next) {
    return AnsweringCommunicator::Written<Tables::Player>(
        "{Id: 1, NextDailyJobsTs: " + std::to_string(next) + "}");
  };
  const auto requestsAfter = [this](double seconds) {
    for (double time = 0; time < seconds; ++time)
      Runtime.Step(1);
    Server.AnswerAll();
    return Server.TakeRequests().size();
  };
  Receive<Tables::WorldState>("{ServerTimestamp: 1000}");
  LogIn("{Id: 1, NextDailyJobsTs: 1100}");
  Server.On("api/player/dailyrefresh", {day(1100)});
  DailyTimerRefresher refresher(Services);
  refresher.Init();
  EXPECT_EQ(requestsAfter(128), 0U);
  EXPECT_EQ(requestsAfter(4), 1U);
  // The server's first answer still contains the old day, so the game asks again.
  Server.On("api/player/dailyrefresh", {day(2000)});
  EXPECT_EQ(requestsAfter(26), 0U);
  EXPECT_EQ(requestsAfter(6), 1U);
  EXPECT_EQ(requestsAfter(800), 0U);
  LogIn("{Id: 1, NextDailyJobsTs: 500}");
  refresher.Init();
  EXPECT_EQ(requestsAfter(0), 1U);
}

TEST_F(PlayerTest, GetsRewardsByMailAndFromEvents) {
  PlayerMessage message;
  message.UpdateData(DataRoot, Written<Tables::PlayerMessageRef>("{Item1: 5, Amount2: 3}"));
  EXPECT_FALSE(message.CanBeTaken());
  message.UpdateData(DataRoot, Written<Tables::PlayerMessageRef>("{Item4: 5, Amount4: 3}"));
  EXPECT_TRUE(message.CanBeTaken());
  message.SetIsTaken(true);
  EXPECT_FALSE(message.CanBeTaken());

  Store<Tables::PlayerAwaitingRewardRef>("{Id: 1, Type: \"PvP\"}");
  Store<Tables::PlayerAwaitingRewardRef>("{Id: 2, Type: \"pvp\"}");
  Store<Tables::PlayerAwaitingRewardRef>("{Id: 3, Type: \"Event\", IsDeleted: true}");
  Notify();
  EXPECT_EQ(DataRoot.AwaitingRewardsCache().GetAll(AwaitingRewardsType::PvP).size(), 1U);
  EXPECT_FALSE(DataRoot.AwaitingRewardsCache().HasAwaitingRewards(AwaitingRewardsType::Event));
  EXPECT_FALSE(DataRoot.AwaitingRewardsCache().HasAwaitingRewards(AwaitingRewardsType::Unknown));
}

TEST_F(PlayerTest, KeepsTheScreensFromTheSettings) {
  Receive<Tables::GameSettings>("{PreserveScreensIosSd: \"Quests; ;Nothing; Arena ;Quests;4\"}");
  EXPECT_THAT(DataRoot.PreserveScreensCache().KeepScreensIosSD(),
              ElementsAre(PanelType::Quests, PanelType::Arena, PanelType::MainScreen));
  EXPECT_THAT(DataRoot.PreserveScreensCache().KeepScreensIosHD(), IsEmpty());
}

}  // namespace
}  // namespace Brannick::Model
