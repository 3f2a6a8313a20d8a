// Plays battles without the battle screen, but sends the same requests to a real server.
#include <gtest/gtest.h>

#include "app/contract/application_controller.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/send.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/rewards.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/player_records.h"
#include "model/player/seen_badges.h"
#include "net/requests/hero_requests.h"
#include "tests/support/application/running_game.h"
#include "tests/support/battle_setup/setup_services.h"
#include "ui/cards/screens.h"

namespace Brannick {
namespace {

using Tables::LevelType;
using Response = FlatBuffersNetworkResponse;

struct BattlesOfAGame : RunningGame {
  using RunningGame::RunningGame;

  Response Ask(const Net::RequestPointer& request) {
    std::optional<Response> answer;
    Send(*Services(), Services()->Liveness(), request).Finally([&](const Response& response) {
      answer = response;
    });
    EXPECT_TRUE(RunUntil([&] { return answer.has_value(); })) << request->Endpoint();
    return answer.value_or(Response());
  }

  // Fills the teams of all kinds of battles with heroes that all events admit.
  void FillTeams() {
    std::vector<uint64_t> heroes;
    for (const auto& [id, hero] : Services()->DataRoot()->HeroesInventory().Data()) {
      const auto& row = hero->Template()->Data();
      const bool isAdmitted = row.Color() != Tables::HeroColor::Green &&
                              row.Color() != Tables::HeroColor::Blue &&
                              row.Class() != Tables::HeroClass::Tank;
      if (isAdmitted && hero->Stars() >= 4 && heroes.size() < 5) heroes.push_back(id);
    }
    for (int team = 1; team <= 8; ++team)
      Ask(std::make_shared<Net::EditTeamRequest>(*Services()->LoginManager(), team, heroes, true));
  }

  // Chooses the open event that has levels of this type, or none.
  void ChooseEvent(LevelType type) {
    std::optional<uint64_t> chosen;
    for (const auto& event :
         Services()->DataRoot()->EventsCache().GetAllActive(Services()->ProjectedServerTime())) {
      const auto data = std::dynamic_pointer_cast<Model::FightEventDataBase>(event->Data());
      if (data && data->LevelType() == type) chosen = event->Id();
    }
    Services()->CurrentPlayer()->SetCurrentBattleEventId(chosen);
  }

  // Returns whether the battle was won, or nothing if it couldn't be played.
  std::optional<bool> Fight(LevelType type, uint16_t levelNo) {
    SCOPED_TRACE(Base::EnumText(type) + " " + std::to_string(levelNo));
    ChooseEvent(type);
    const auto& factory = *Services()->BattleDataFactory();
    const auto begin =
        factory.GetBattleConfig(type)->GetBattleStartRequestProvider(levelNo, true)->GetRequest();
    const auto preview = factory.CreateBattle({type, levelNo}, Ask(begin), true);
    EXPECT_TRUE(preview);
    if (!preview) return std::nullopt;
    const auto battle = factory.CreateBattle({type, levelNo},
                                             Ask(preview->BattleStartRequest->GetRequest()), false);
    EXPECT_TRUE(battle);
    if (!battle) return std::nullopt;
    const std::string records = PlayByItself(*battle);
    const bool isWon = IsWon(records);
    EXPECT_TRUE(isWon || records.find("CommandLose") != records.npos) << "the battle has no end";
    const auto& provider =
        isWon ? battle->BattleEndWinProviderRequest : battle->BattleEndLoseProviderRequest;
    const Response answer = Ask(provider->GetRequest());
    EXPECT_EQ(answer.WasTypeUpdated<Tables::Rewards>(), isWon) << records.size();
    return isWon;
  }

  bool IsClosedToday(LevelType type) {
    const auto closed = Services()->DataRoot()->FutureExpeditions().Types();
    return std::ranges::find(closed, type) != closed.end();
  }

  // Fights in the first level of each type until it is won, but at most `tries` times.
  std::map<LevelType, std::optional<bool>> FightEverywhere(int tries) {
    std::map<LevelType, std::optional<bool>> results;
    for (const auto& [type, levels] : Services()->DataRoot()->Levels().Data()) {
      if (!Services()->BattleDataFactory()->GetBattleConfig(type) || IsClosedToday(type)) continue;
      for (int i = 0; i < tries && results[type] != true; ++i)
        results[type] = Fight(type, levels->Data().front()->LevelNo());
    }
    return results;
  }
};

TEST(BattlesTest, AreWonInEveryKindOfLevel) {
  BattlesOfAGame game({.EnemyStrength = 0.2, .IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.FillTeams();
  // Several tries are needed, because the moves may run out before all ghosts of the tower are
  // defeated.
  const auto results = game.FightEverywhere(10);
  EXPECT_EQ(results.size(), 12U);
  for (const auto& [type, isWon] : results)
    EXPECT_TRUE(isWon == true) << Base::EnumText(type);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(BattlesTest, AreLostInEveryKindOfLevel) {
  BattlesOfAGame game({.EnemyStrength = 100, .IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.FillTeams();
  for (const auto& [type, isWon] : game.FightEverywhere(1)) {
    if (type == LevelType::TestingBlast) continue;  // a level without enemies
    EXPECT_TRUE(isWon == false) << Base::EnumText(type);
  }
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

TEST(BattlesTest, TheBattleScreenOpensWithTheBattle) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  PanelBehaviour* shown = nullptr;
  game.Services()->BattleDataFactory()->GoToBattlePanel(
      LevelType::Campaign, 1, [&](PanelBehaviour* panel) { shown = panel; });
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  ASSERT_TRUE(shown);
  EXPECT_EQ(shown->PanelType(), PanelType::Battle);
}

// Plays an event from the first point to the chests and the award for the rank.
TEST(BattlesTest, OfAnEventRaiseItsScore) {
  BattlesOfAGame game({.EnemyStrength = 0.2, .IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.FillTeams();
  game.ChooseEvent(LevelType::Event);
  const auto id = game.Services()->CurrentPlayer()->CurrentBattleEventId();
  ASSERT_TRUE(id);
  game.Services()->SeenBadges()->SetBattleEventRuleAsSeen(*id);
  const auto progress = game.Services()->DataRoot()->EventsProgressCache().GetEventProgress(*id);
  IPanelsManager& panels = *game.Services()->PanelsManager();
  std::vector<std::string> rewards;
  const auto open = [&] {
    panels.Open({PanelType::BattleEventPanel,
                 Ui::EventConfig{game.Services()->DataRoot()->EventsCache().GetEvent(*id)}});
    while (game.RunUntil([&] { return panels.IsVisible(PanelType::RewardsPopup); }, 6)) {
      game.RunUntil([] { return false; }, 0.5);
      rewards.push_back(game.Driver.TextOf("RewardsPopup"));
      EXPECT_TRUE(game.Driver.Tap("Collect"));
      EXPECT_TRUE(game.RunUntil([&] { return !panels.IsVisible(PanelType::RewardsPopup); }));
    }
    EXPECT_EQ(game.Driver.TextOf("Score/Numbers/Text"), std::to_string(progress->CurrentScore()));
  };
  for (int i = 0; i < 20 && progress->CurrentScore() < 30; ++i) {
    game.Fight(LevelType::Event, 1);
    if (i == 0) open();
  }
  ASSERT_GE(progress->CurrentScore(), 30U);
  open();
  game.Driver.Picture("event_played.png");
  EXPECT_EQ(rewards.size(), 2U) << "the chests at 10 and 30 points are open";
  EXPECT_TRUE(game.Driver.IsSeen("Ranking/Open"));

  // The event ends while the player is away. He gets the award for his rank later, but only once.
  game.ServerAhead = 20 * 24 * 3600;
  const auto waiting = [&] {
    return game.Services()->DataRoot()->AwaitingRewardsCache().GetAll(
        Model::AwaitingRewardsType::Event);
  };
  const auto comeBack = [&] {
    game.Services()->ApplicationController()->ReloadGame("The player comes back", true);
    return game.RunUntil([&] { return !game.Services(); }) &&
           game.RunUntilShown(PanelType::MainScreen);
  };
  ASSERT_TRUE(comeBack());
  // Counts only awards for a rank, since untaken rewards of other events are waiting, too.
  EXPECT_EQ(std::ranges::count_if(waiting(), [](const auto& each) { return each->Data().Place(); }),
            1);
  ASSERT_TRUE(game.RunUntil([&] {
    const auto top = game.Services()->PanelsManager()->GetTopMostPanel()->Type();
    if (top == PanelType::BattleEventAwaitingRewardsPopup) return true;
    if (top != PanelType::MainScreen) game.Driver.PressBack();
    return false;
  }));
  // Some popups only open when the player returns to the home tab.
  for (int visit = 0; visit < 5 && !waiting().empty(); ++visit) {
    game.RunUntil([&] { return game.Driver.Tap("Claim") && waiting().empty(); }, 10);
    EXPECT_TRUE(game.CloseAllPopups());
    EXPECT_TRUE(game.Driver.Tap("BottomMenu/Heroes"));
    game.Driver.Advance(1);
    EXPECT_TRUE(game.Driver.Tap("BottomMenu/Home"));
  }
  ASSERT_TRUE(comeBack());
  EXPECT_TRUE(waiting().empty());
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

// The screens of the tower and the portal stay open during the battles.
TEST(BattlesTest, OfTowerAndPortalUnlockTheNextLevel) {
  BattlesOfAGame game({.EnemyStrength = 0.2, .IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.FillTeams();
  IPanelsManager& panels = *game.Services()->PanelsManager();
  const auto takeRewards = [&](double seconds) {
    while (game.RunUntil([&] { return panels.IsVisible(PanelType::RewardsPopup); }, seconds)) {
      game.RunUntil([] { return false; }, 0.5);
      game.Driver.Tap("Collect");
    }
  };
  const auto win = [&](LevelType type) {
    const auto& player = game.Services()->DataRoot()->CurrentPlayer();
    const uint16_t level = player.GetLevelNo(type);
    for (int i = 0; i < 10 && player.GetLevelNo(type) == level; ++i)
      game.Fight(type, level);
    EXPECT_EQ(player.GetLevelNo(type), level + 1);
  };
  panels.Open(PanelType::TowerPanel);
  takeRewards(3);
  const std::string keys = game.Driver.TextOf("Keys/Track/Text");
  EXPECT_EQ(game.Driver.TextOf("Current/Number"), "17");
  win(LevelType::GhostTower);
  takeRewards(1);
  EXPECT_EQ(game.Driver.TextOf("Current/Number"), "18");
  EXPECT_NE(game.Driver.TextOf("Keys/Track/Text"), keys);

  panels.Open(PanelType::Portal);
  ASSERT_TRUE(game.RunUntilShown(PanelType::Portal));
  win(game.Services()->DataRoot()->ActiveExpeditions().Types()[0]);
  EXPECT_EQ(game.Driver.TextOf("Current/Number"), "7");
  const std::string tickets = game.Driver.TextOf("Tickets/Text");
  EXPECT_TRUE(game.Driver.Tap("Skip"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::BattleVictory));
  game.RunUntil([] { return false; }, 2);
  game.Driver.Picture("portal_skipped.png");
  EXPECT_TRUE(game.RunUntil([&] {
    if (panels.IsVisible(PanelType::BattleVictory)) game.Driver.Tap("BattleVictoryPanel/Next");
    return panels.IsVisible(PanelType::Portal) && !panels.IsVisible(PanelType::BattleVictory);
  }));
  EXPECT_NE(game.Driver.TextOf("Tickets/Text"), tickets);
  EXPECT_TRUE(game.Driver.Tap("Tickets"));
  EXPECT_TRUE(game.RunUntilShown(PanelType::BuyPortalSmashEnergyPopup));
  game.RunUntil([] { return false; }, 0.5);
  EXPECT_TRUE(game.Driver.Tap("Buy"));
  EXPECT_TRUE(
      game.RunUntil([&] { return !panels.IsVisible(PanelType::BuyPortalSmashEnergyPopup); }));
  EXPECT_EQ(game.Driver.TextOf("Tickets/Text"), tickets);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
  EXPECT_TRUE(game.Driver.Tap("Current/Battle"));
  EXPECT_TRUE(game.RunUntilShown(PanelType::Battle));
}

}  // namespace
}  // namespace Brannick
