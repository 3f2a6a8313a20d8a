/*
 * Checks the sums behind raising a team's level with sacrificed heroes, and the rule that a team
 * under edit isn't overwritten by new server data. Both work on the model alone, without a screen.
 * The fixture stores a level table and the player's items, and heroes are then received one at a
 * time, so a test can follow the points of experience by hand.
 */
#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "tests/support/model/model_services.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/teams/team_level_up_calculator.h"

namespace Brannick::Ui {
namespace {

using LevelUpData = TeamLevelUpCalculator::LevelUpData;

// A team of level 5 with 40 points of experience. The player has 20 gold and 100 elixir.
struct TeamLevelUpTest : testing::Test, ModelServices {
  TeamLevelUpTest() {
    Store<Tables::GameSettings>("{ItemGoldId: 2, ItemElixirId: 3}");
    Store<Tables::StaticHeroExps>(R"({Collection: [
        {Level: 5, Stars: 1}, {Level: 6, Stars: 1, Exp: 100, PromoteElixirCost: 10},
        {Level: 7, Stars: 1, Exp: 150, PromoteElixirCost: 20},
        {Level: 8, Stars: 1, Exp: 300, PromoteElixirCost: 40}]})");
    Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 2, Amount: 20}");
    Store<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 3, Amount: 100}");
    LogIn("{Id: 1, TeamLevel: 5, TeamExp: 40}");
  }
  std::shared_ptr<Model::IHeroInstance> Hero(uint64_t id, uint32_t exp, uint32_t gold) {
    Receive<Tables::PlayerHeroRef>(
        Base::Format("{{Id: {0}, SacrificeExp: {1}, SacrificeGold: {2}}}", id, exp, gold));
    return DataRoot.HeroesInventory().Find(id);
  }
  TeamLevelUpCalculator Calculator{Services};
};

TEST_F(TeamLevelUpTest, HeroesBringLevelsForElixirAndGold) {
  EXPECT_EQ(Calculator.RecalculateLevelUp({}), (LevelUpData{5, 40, 0, 0}));
  const auto small = Hero(1, 60, 5);
  const auto large = Hero(2, 200, 7);
  EXPECT_EQ(Calculator.RecalculateLevelUp({small}), (LevelUpData{6, 0, 10, 5}));
  // The 60 and 200 points join the 40 the team has, which makes 300. Level 6 takes 100 and level 7
  // takes 150, so 50 are left. The elixir is 10 + 20 and the gold 5 + 7. The null hero is skipped.
  EXPECT_EQ(Calculator.RecalculateLevelUp({small, nullptr, large}), (LevelUpData{7, 50, 30, 12}));
  EXPECT_EQ(Calculator.RecalculateLevelUp({Hero(3, 5000, 1)}).NewLevel, 8) << "there is no more";
}

TEST_F(TeamLevelUpTest, TheMaximumSelectionSkipsHeroesThatCostTooMuch) {
  const auto slots = HeroSlots(std::vector{Hero(1, 60, 5), Hero(2, 200, 30), Hero(3, 90, 10)});
  TeamLevelUpCalculator::Slots chosen;
  Calculator.FillInWithHeroesPlayerCanAfford(chosen, slots, {});
  // The player has 20 gold. The first hero costs 5, the second would make it 35 and is passed
  // over, and the third makes it 15.
  EXPECT_THAT(chosen, testing::ElementsAre(slots[0], slots[2]));

  chosen = {slots[1]};
  Calculator.FillInWithHeroesPlayerCanAfford(chosen, {slots[0]}, {});
  EXPECT_EQ(chosen.size(), 1U) << "that is too dear already";
}

TEST_F(TeamLevelUpTest, AnEditedTeamSurvivesOtherAnswers) {
  const auto hero = Hero(1, 1, 1);
  Model::HeroesTeams& teams = DataRoot.HeroesTeams();
  teams.KeepTeam(1);
  teams.GetTeam(1).InsertHero(hero, 2);
  // Another hero's arrival refreshes the data, and the kept team must not lose its unsaved hero.
  Hero(2, 1, 1);
  EXPECT_TRUE(teams.IsPartOfTeam(hero, 1));
  teams.GetTeam(1).InsertHero(Hero(3, 1, 1), 0);
  Receive<Tables::PlayerHeroRef>("{Id: 3, IsDeleted: true}");
  EXPECT_EQ(teams.GetTeam(1).GetHeroesCountInTeam(), 1) << "whoever is gone can't fight";
  teams.ReleaseTeam(1);
  EXPECT_FALSE(teams.IsPartOfTeam(hero, 1)) << "the server has never heard of it";
}

}  // namespace
}  // namespace Brannick::Ui
