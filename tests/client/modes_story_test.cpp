// The tower is climbed floor by floor, by tapping alone.
#include <gtest/gtest.h>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "battle/setup/records/conversions.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "data/tables/player/player.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "net/requests/hero_requests.h"
#include "screens/modes/tower_card.h"
#include "tests/support/application/steady_player.h"

namespace Brannick::Ui {
namespace {

constexpr int64_t kMorning = 1'797'408'000;

// Chooses the player's strongest heroes, but only of colours that the floor's board has.
void ChooseTeam(SteadyPlayer& player, uint16_t floor) {
  using Tables::LevelType::GhostTower;
  // The lookups below dereference their results at once, so the floor must exist in the level
  // tables.
  auto& services = *player.Services();
  Data::DataRoot& data = *services.DataRoot();
  const auto forbidden = ForbiddenColors(*data.Levels().TryGetLevel(GhostTower, floor), data,
                                         *services.FactoryGridItems());
  std::vector<std::shared_ptr<Model::HeroInstance>> heroes;
  for (const auto& [id, hero] : data.HeroesInventory().Data()) {
    // The result is empty for a colour without an element colour. Such a hero is left out, just
    // like one of a forbidden colour.
    const auto color =
        Setup::ColorConverter::ConvertToElementColor(hero->Template()->Data().Color());
    if (color && std::ranges::count(forbidden, *color) == 0) heroes.push_back(hero);
  }
  // The highest power comes first, and heroes of equal power keep the order of the inventory.
  std::ranges::stable_sort(heroes, std::greater(), [](const auto& hero) { return hero->Power(); });
  std::vector<uint64_t> ids;
  // If fewer than five heroes pass the filter, at() throws, so a shorter team is never sent.
  for (size_t i = 0; i < 5; ++i)
    ids.push_back(*heroes.at(i)->InstanceId());
  Model::HeroesTeams& teams = data.HeroesTeams();
  const auto& team = teams.GetTeam(teams.GetTeamNumberForLevelType(GhostTower));
  // The callback writes to this local variable, so the function waits for the answer before it
  // returns. This also keeps the fight from starting with the old team.
  bool isAnswered = false;
  Send(services, services.Liveness(),
       std::make_shared<Net::EditTeamRequest>(*services.LoginManager(), team.GetTeamServerIndex(),
                                              ids, true))
      .Finally([&] { isAnswered = true; });
  EXPECT_TRUE(player.RunUntil([&] { return isAnswered; }));
}

TEST(ModesStoryTest, TheTowerIsClimbedFloorByFloor) {
  const std::filesystem::path folder = SteadyPlayer::FolderFor("tower_story");
  const RunningGame::Options options{
      .EnemyStrength = 0.2, .IsVeteran = true, .SteadyStart = kMorning, .Folder = folder};
  { const SteadyPlayer newcomer(options); }
  // The newcomer is already destroyed here, so the stored account changes between two runs of the
  // game, and the player below loads the changed one.
  SteadyPlayer::ChangeAccount(folder, [](auto& account) { account.Player->NoGhostTower = 1; });
  {
    SteadyPlayer player(options);
    const auto floor = [&] {
      return player.Services()->DataRoot()->CurrentPlayer().GetLevelNo(
          Tables::LevelType::GhostTower);
    };
    player.Services()->PanelsManager()->Open(PanelType::TowerPanel);
    player.ClaimRewards();
    // From floor 1, 16 wins lead to floor 17, which leaves 24 of the 40 fights for defeats.
    // HasFailure ends the climb at the first failed expectation, since EXPECT alone would let it
    // go on.
    for (int fights = 0; floor() < 17 && fights < 40 && !HasFailure(); ++fights) {
      const int before = floor();
      ChooseTeam(player, static_cast<uint16_t>(before));
      EXPECT_TRUE(player.Tap("Current/Fight"));
      const bool isWon = player.Fight();
      player.ClaimRewards();
      ASSERT_TRUE(player.RunUntilShown(PanelType::TowerPanel));
      // A won fight counts as 1 and a lost one as 0: after a victory on floor 4 the player is on
      // floor 5, after a defeat still on 4.
      EXPECT_EQ(floor(), before + isWon);
    }
    EXPECT_EQ(floor(), 17);
    EXPECT_EQ(player.Server.Complaints(), std::vector<std::string>());
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Brannick::Ui
