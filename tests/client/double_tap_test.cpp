// Impatient players tap twice. What the first tap opens must not put anything under the finger that
// pays, starts a fight or changes the team.
#include <gtest/gtest.h>

#include <sstream>

#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/items_inventory.h"
#include "platform/device/host.h"
#include "platform/ui/input.h"
#include "tests/support/application/steady_player.h"

namespace Brannick {
namespace {

struct DoubleTapTest : testing::Test {
  // Closes popups, such as an invitation to an event.
  void ClosePopups() {
    Game.Driver.Advance(1.2);
    const auto& panels = *Game.Services()->PanelsManager();
    while (!panels.GetTopMostPanel()->Config().IsFullScreen) {
      if (!Game.Driver.Tap("RewardsPopup/Collect")) Game.Driver.PressBack();
      Game.Driver.Advance(1.2);
    }
  }
  void GoHome() {
    for (int i = 0; i < 5 && Game.Top() != PanelType::MainScreen; ++i) {
      Game.Driver.PressBack();
      Game.Driver.Advance(0.8);
    }
    ASSERT_TRUE(Game.Tap("BottomMenu/Home"));
    ClosePopups();
  }
  // All items, the heroes with their skills, and the teams.
  std::string Possessions() const {
    auto& data = *Game.Services()->DataRoot();
    std::ostringstream all;
    for (const auto& [id, item] : data.CurrentPlayerItemsInventory().Data())
      all << item->Data().ItemTpl() << ": " << item->Data().Amount() << ", ";
    for (const auto& [id, hero] : data.HeroesInventory().Data())
      all << "hero " << id << ": " << int{hero->SkillLevel()} << ", ";
    for (auto& team : data.HeroesTeams().Teams())
      for (const auto& slot : team.Slots())
        all << (slot.HasHero() ? slot.Hero()->InstanceId().value_or(0) : 0) << " ";
    return all.str();
  }
  SteadyPlayer Game{{.IsVeteran = true}};
};

TEST_F(DoubleTapTest, TheSecondTapChangesNothing) {
  const std::string explore = "BottomMenu/Explore";
  const std::string arena = "ExploreScreenPanel/Arena";
  const std::string missions = "ExploreScreenPanel/Missions";
  const std::vector<std::vector<std::string>> ways{
      {"Home/Battle"},
      {explore, "ExploreScreenPanel/PortalExpeditionCardBehaviour", "Content/Current/Battle"},
      {explore, "ExploreScreenPanel/Tower", "TowerPanel/Current/Fight"},
      {explore, arena, "ArenaPanel/Challenge"},
      {explore, arena, "ArenaRankingGridCollectionSlot[3]/Fight"},
      {"EventGridCollectionSlot[Lantern]/Card", "BattleEventPanel/Fight"},
      {"EventGridCollectionSlot[Longest]/Card", "BestScoreStagesGridCollectionSlot[0]/Fight"},
      {"EventGridCollectionSlot[Wanted]/Card", "SummonEventPanel/GoToSummon"},
      {"BottomMenu/Heroes", "DeckTab/HeroSlotSelectableGridCollectionSlot[0]", "Skill/Train"},
      {explore, missions, "MissionCard[1]/Action"},
      {"Right/Quests", "QuestsPanel/Pass", "MilestonePairBehaviour[4]/Premium/Locked/Lock"},
  };
  ASSERT_TRUE(Game.Tap(explore));
  ASSERT_TRUE(Game.Tap(missions));
  for (const char* const button :
       {"MissionCard[Send]/Action", "MissionDetailsPopup/Autofill", "MissionDetailsPopup/Start"})
    ASSERT_TRUE(Game.Tap(button));
  for (const int height : {960, 1170}) {
    Platform::Host::Current().Device().Screen.Resize(540, height);
    for (const auto& way : ways) {
      for (const double pause : {0.1, 0.3, 0.6}) {
        SCOPED_TRACE(testing::Message() << way.back() << ", " << height << ", " << pause);
        GoHome();
        for (size_t i = 0; i + 1 < way.size(); ++i) {
          ASSERT_TRUE(Game.Tap(way[i]));
          ClosePopups();
        }
        ASSERT_FALSE(HasFailure());
        ASSERT_TRUE(Game.Driver.Tap(way.back()));
        Game.Driver.Advance(pause);
        const std::string before = Possessions();
        Game.Driver.TapAt(Platform::Input::Current().PointerPosition());
        Game.Driver.Advance(1);
        ASSERT_EQ(Possessions(), before);
      }
    }
  }
}

}  // namespace
}  // namespace Brannick
