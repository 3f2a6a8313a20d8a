/*
 * Checks what the server is told when a battle ends and when an item is used. A created battle has
 * one provider for the report of a victory, one for that of a defeat and a factory for item
 * requests. The tests change or play the battle, request a report and compare some of its
 * parameters as text. A report resets the counts it contains, so it matters how often and in which
 * order reports are requested.
 */
#include "battle/setup/start/battle_end_request.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/grid_controller.h"
#include "data/root/player_login_manager.h"
#include "data/tables/player/inventory.h"
#include "data/tables/static/items.h"
#include "data/tables/static/skills.h"
#include "tests/support/battle_setup/setup_services.h"

namespace Brannick::Setup {
namespace {

struct BattleEndRequestTest : testing::Test, SetupServices {
  // Returns the names and values of these parameters of the report.
  std::string Report(IBattleNetworkRequestProvider& provider,
                     const std::vector<std::string>& names) {
    // Creates exactly one request per call, because a second one would find the counts already
    // reset. The text follows the order of the names, not that of the request. A parameter that is
    // missing is left out, while an empty one appears as "name= ".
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

TEST_F(BattleEndRequestTest, TheReportOfADefeatContainsThePlayersProgress) {
  const auto battle = MakeBattle(SampleBattle());
  const auto& config = battle->GameController->GameConfig();
  // The hero itself is passed as the one who caused the change, since no other hero takes part
  // here.
  const auto hurt = [](Core::Battle::IBattleHero& hero, int64_t value) {
    hero.Health().Change(value, Core::Battle::ChangeHealthType::NormalAttack, &hero);
  };
  hurt(*config.EnemiesWaves().CurrentWave().Heroes()[1], -250);
  // The loss of a single point doesn't show in the report, where player_team_hp_left is still 100.
  hurt(*config.BattlePlayerHeroes().Heroes()[0], -1);
  // Fields are joined with commas and enemies with semicolons. The color is sent as a number and
  // the flag as 0 or 1, so the first entry becomes 12,2,3,2,Troll,0.
  battle->DeadEnemiesData = {{12, 2, 3, Tables::HeroColor::Blue, "Troll", false},
                             {13, 3, 3, Tables::HeroColor::Red, "Ogre", true}};
  // Here commas also separate the entries, so the server has to read five values at a time.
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

TEST_F(BattleEndRequestTest, CountsAreOnlyReportedOnce) {
  const auto battle = MakeBattle(SampleBattle());
  PlayByItself(*battle, 3);
  const std::vector<std::string> counts{"destroyed_grid_items", "matches_counter_v2"};
  const std::string first = Report(*battle->BattleEndWinProviderRequest, counts);
  // The numbers depend on the course of the battle, so a pattern is enough. It needs digits after
  // each name, which shows that there was something to reset.
  EXPECT_THAT(first, testing::MatchesRegex("destroyed_grid_items=[0-9]+,[0-9,]+ "
                                           "matches_counter_v2=[0-9]+,[0-9]+,[0-4],[0-9,]+ "));
  // The second report still has both parameters, but they are empty.
  EXPECT_EQ(Report(*battle->BattleEndWinProviderRequest, counts),
            "destroyed_grid_items= matches_counter_v2= ");
}

TEST_F(BattleEndRequestTest, UsedItemsAreReportedAtOnceAndAtTheEnd) {
  // The tables build on each other: effect 1 belongs to skill 9, skill 9 to item 40, and both
  // inventory entries are of item 40. The id 5000000000 is above 4294967295, so it would be
  // damaged wherever an id is kept in 32 bits.
  Receive<Tables::StaticSkillEffects>("{Collection: [{ID: 1, Type: DamageConst}]}");
  Receive<Tables::StaticSkills>(
      "{Collection: [{Id: 9, Targets: [AllEnemies], Effects: [1], Conditions: [{}]}]}");
  Receive<Tables::StaticItems>("{Collection: [{Id: 40, BatleStackSize: 3, SkillId: 9}]}");
  Receive<Tables::PlayerItemRef>("{Id: 5000000000, ItemTpl: 40, Amount: 2}");
  Receive<Tables::PlayerItemRef>("{Id: 7, ItemTpl: 40, Amount: 9}");
  auto setup = SampleBattle();
  setup.AttackersItems = {7, 5000000000};
  // A fighter whose skill can't be found makes the battle fail. All fighters therefore get the
  // skill received above and no passive skill.
  for (auto* const fighters : {&setup.Attackers, &setup.Defenders}) {
    for (auto& fighter : *fighters) {
      fighter->SkillId = 9;
      fighter->PassiveSkillId = 0;
    }
  }
  const auto battle = MakeBattle(setup);
  ASSERT_TRUE(battle);
  auto& controller = *battle->GameController;
  const auto& config = controller.GameConfig();
  // The items have the order of AttackersItems, so index 1 is the entry 5000000000.
  auto& item = config.BattleConsumablesInfo().Items()[1]->Item();
  auto targets =
      item.GetTargets(config.BattlePlayerHeroes().Heroes(),
                      config.EnemiesWaves().CurrentWave().Heroes(), config.GridController().Grid());
  controller.UseBattleConsumableItem(item, targets);

  const auto& login = *Services.LoginManager();
  // The request names the inventory entry and not the item's template 40.
  EXPECT_EQ(
      AnsweringCommunicator::TextOf(*battle->BattleItemUseRequestFactory->GetRequest(item, login)),
      "api/campaign/battleitemuse item=5000000000");
  // An item that isn't part of this battle has no inventory entry to name, so there is no request.
  const Core::Battle::BattleConsumableItem unknown(nullptr);
  EXPECT_FALSE(battle->BattleItemUseRequestFactory->GetRequest(unknown, login));
  // The list has pairs of id and number of uses, and unused items are listed with 0. After the
  // report the use is reset to 0, but the ids stay, unlike the counts in the test above, which
  // become empty.
  EXPECT_EQ(Report(*battle->BattleEndWinProviderRequest, {"items"}), "items=7,0,5000000000,1 ");
  EXPECT_EQ(Report(*battle->BattleEndWinProviderRequest, {"items"}), "items=7,0,5000000000,0 ");
}

}  // namespace
}  // namespace Brannick::Setup
