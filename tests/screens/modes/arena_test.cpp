#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rankings.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/arena_and_spins.h"
#include "data/tables/static/game_settings.h"
#include "model/player/player_records.h"
#include "tests/screens/modes/mode_screen_test.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class ArenaTest : public ModeScreenTest {
 protected:
  ArenaTest() {
    Receive<Tables::StaticPvpLeagues>(R"({Collection: [
        {Id: 1, Type: Wooden1, Name: "Low", Rewards: [{PlaceMin: 1, PlaceMax: 2, Promotion: true},
                                                      {PlaceMin: 3, PlaceMax: 9}]},
        {Id: 2, Type: Wooden2, Name: "High"}]})");
    Receive<Tables::WorldState>("{PvpDay: 5}");
    Receive<Tables::PlayerPvpRef>("{Id: 1, PvpDay: 5}");
    LogIn("{Id: 3, NoCampaign: 50}");
  }
  void OpenArena() {
    Open(PanelType::ArenaRanking);
    Server.AnswerAll();
    ASSERT_TRUE(Driver.RunUntilIdle());
    Server.TakeRequests();
  }
  void ServerHasLadder() {
    Server.On("api/rankings/get", {AnsweringCommunicator::Written<Tables::RankingLadder>(
                                      R"({Type: PvP, MainLeague: "Wooden1", PvpDay: 5, Ladder: [
        {PlayerName: "Anna", AId: 11, Score: 9}, {PlayerName: "Bert", AId: 12, Score: 8},
        {PlayerName: "Me", PlayerId: 3, Score: 7}, {PlayerName: "Cora", AId: 13, Score: 6}]})")});
  }
};

TEST_F(ArenaTest, EachOpponentCanBeBeatenOnce) {
  ServerHasLadder();
  Receive<Tables::PlayerPvpRef>("{Id: 1, PvpDay: 5, Defeated: [11]}");
  OpenArena();
  EXPECT_EQ(Driver.TextOf("List/Grid"),
            "Top 2 1 Anna 9 0 2 Bert 8 0 3–9 3 Me 7 0 Not fought yet 4 Cora 6 0");
  EXPECT_TRUE(Driver.Tap("Challenge"));
  EXPECT_THAT(Server.TakeRequests(), IsEmpty()) << "the player has no energy";

  Receive<Tables::PlayerItemRef>(
      "{Id: 1, ItemTpl: " + std::to_string(DataRoot.GameSettings().PvPCurrencyItemId()) +
      ", Amount: 4}");
  EXPECT_TRUE(Driver.Tap("Challenge"));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("12")))
      << "the next opponent was not beaten yet";
}

TEST_F(ArenaTest, AMissingRankingIsReported) {
  Server.On("api/rankings/get");
  OpenArena();
  EXPECT_THAT(Driver.TextOf("List"), HasSubstr("can’t be reached"));
  Receive<Tables::PlayerItemRef>(
      "{Id: 1, ItemTpl: " + std::to_string(DataRoot.GameSettings().PvPCurrencyItemId()) +
      ", Amount: 4}");
  EXPECT_TRUE(Driver.Tap("Challenge"));
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  ServerHasLadder();
  Receive<Tables::WorldState>("{PvpDay: 6}");
  Server.AnswerAll();
  EXPECT_THAT(Driver.TextOf("List"), HasSubstr("can’t be reached"))
      << "the ranking can't be shown without the player's record";
  Receive<Tables::PlayerPvpRef>("{Id: 2, PvpDay: 7}");
  Receive<Tables::WorldState>("{PvpDay: 7}");
  EXPECT_EQ(Driver.TextOf("List"), "Loading…");
  Server.AnswerAll();
  EXPECT_THAT(Driver.TextOf("List"), HasSubstr("Anna"))
      << "the ranking is requested again on the next day";
  Server.On("api/rankings/get");
  Receive<Tables::WorldState>("{PvpDay: 8}");
  Server.AnswerAll();
  Driver.Step();
  EXPECT_EQ(Driver.TextOf("List"), "The arena can’t be reached right now.");
}

// Otherwise, the rewards of the arena would open above the screen that the player is using.
TEST_F(ArenaTest, DoesNothingWhileAnotherScreenCoversIt) {
  Receive<Tables::GameSettings>(
      "{PanelSwitchingMethod: 1, PreserveScreensAndroidHd: \"ArenaRanking\"}");
  ServerHasLadder();
  OpenArena();
  Receive<Tables::PlayerPvpRef>("{Id: 2, PvpDay: 6}");
  Receive<Tables::WorldState>("{PvpDay: 6}");
  Open(PanelType::Quests);
  Receive<Tables::PlayerAwaitingRewardRef>(
      "{Id: 1, Type: \"PvP\", SourceId: 5, Place: 2, League: \"Wooden1\"}");
  Server.AnswerAll();
  EXPECT_FALSE(Screens().IsVisible(PanelType::ArenaAwaitingRewardsPopup));
  Server.TakeRequests();
  Receive<Tables::WorldState>("{PvpDay: 7}");
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  Receive<Tables::WorldState>("{PvpDay: 6}");
  Driver.PressBack();
  Server.AnswerAll();
  EXPECT_TRUE(Screens().IsVisible(PanelType::ArenaAwaitingRewardsPopup));
}

TEST_F(ArenaTest, TheRewardsOfSeveralDaysComeOneAfterTheOther) {
  ServerHasLadder();
  Receive<Tables::PlayerAwaitingRewardRef>(
      "{Id: 1, Type: \"PvP\", SourceId: 4, Place: 2, League: \"Wooden1\"}");
  Receive<Tables::PlayerAwaitingRewardRef>(
      "{Id: 2, Type: \"PvP\", SourceId: 3, Place: 7, League: \"Wooden1\"}");
  OpenArena();
  const auto popup = Screens().GetVisiblePanelByType(PanelType::ArenaAwaitingRewardsPopup);
  ASSERT_TRUE(popup);
  const auto config = popup->PanelBehaviour()->SetupConfig()->Find<AwaitingRewardsPopupConfig>();
  EXPECT_EQ(config->Reward->PvpDay(), 3) << "the oldest reward comes first";
}

}  // namespace
}  // namespace Brannick::Ui
