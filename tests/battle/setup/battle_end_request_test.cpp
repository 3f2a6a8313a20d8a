#include "battle/setup/start/battle_end_request.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/stats.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "tests/support/battle_setup/setup_services.h"

namespace Brannick::Setup {
namespace {

struct BattleEndRequestTest : testing::Test, SetupServices {
  // The report's parameters with those values, in the order of their names.
  std::string Report(IBattleNetworkRequestProvider& provider,
                     const std::vector<std::string>& names) {
    const auto request = provider.GetRequest();
    std::string text;
    for (const std::string& name : names) {
      for (const auto& parameter : request->Parameters().Entries()) {
        if (parameter.Name == name) text += name + "=" + parameter.Value + " ";
      }
    }
    return text;
  }
};

TEST_F(BattleEndRequestTest, ADefeatTellsHowFarThePlayerCame) {
  const auto battle = MakeBattle(SampleBattle());
  const auto& config = battle->GameController->GameConfig();
  const auto hurt = [](Core::Battle::IBattleHero& hero, int64_t value) {
    hero.Health().Change(value, Core::Battle::ChangeHealthType::NormalAttack, &hero);
  };
  hurt(*config.EnemiesWaves().CurrentWave().Heroes()[1], -250);
  hurt(*config.BattlePlayerHeroes().Heroes()[0], -1);
  battle->DeadEnemiesData = {{12, 2, 3, Tables::HeroColor::Blue, "Troll", false},
                             {13, 3, 3, Tables::HeroColor::Red, "Ogre", true}};
  battle->SkillUsedData = {{1, 7, 2, 30, 4}, {2, 8, 1, 0, 0}};
  battle->AutoBattleUsageData.ChangeState(true);
  const std::vector<std::string> names{"result",
                                       "last_wave_hp_left",
                                       "waves_completed",
                                       "waves_no",
                                       "items",
                                       "deaths_data",
                                       "autobattle_usage",
                                       "player_team_used_skills_v2",
                                       "player_team_hp_left",
                                       "type",
                                       "level_no",
                                       "ver"};
  EXPECT_EQ(Report(*battle->BattleEndLoseProviderRequest, names),
            "result=lost last_wave_hp_left=91 waves_completed=0 waves_no=3 items= "
            "deaths_data=12,2,3,2,Troll,0;13,3,3,0,Ogre,1 autobattle_usage=0,1,1 "
            "player_team_used_skills_v2=1,7,2,30,4,2,8,1,0,0 player_team_hp_left=100 "
            "type=Campaign level_no=1 ver=2 ");
}

TEST_F(BattleEndRequestTest, WhatWasReportedIsNotReportedAgain) {
  const auto battle = MakeBattle(SampleBattle());
  PlayByItself(*battle, 3);
  const std::vector<std::string> counts{"destroyed_grid_items", "matches_counter_v2"};
  const std::string first = Report(*battle->BattleEndWinProviderRequest, counts);
  EXPECT_THAT(first, testing::MatchesRegex("destroyed_grid_items=[0-9]+,[0-9,]+ "
                                           "matches_counter_v2=[0-9]+,[0-9]+,[0-4],[0-9,]+ "));
  EXPECT_EQ(Report(*battle->BattleEndWinProviderRequest, counts),
            "destroyed_grid_items= matches_counter_v2= ");
}

}  // namespace
}  // namespace Brannick::Setup
