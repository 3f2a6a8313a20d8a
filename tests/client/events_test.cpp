// Each kind of event, with the pictures of the sample game.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/events.h"
#include "tests/support/application/running_game.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

TEST(EventsTest, Look) {
  RunningGame game({.IsFarOn = true, .IsGreeted = true});
  ASSERT_TRUE(game.Start());
  const auto& services = *game.Services();
  IPanelsManager& panels = *services.PanelsManager();
  const auto look = [&](const std::string& name) {
    game.RunUntil([] { return false; }, 1.5);
    game.Driver.Picture("event_" + name + ".png");
  };
  const auto closePopup = [&](PanelType popup) {
    if (!panels.IsVisible(popup)) return;
    game.Driver.PressBack();
    EXPECT_TRUE(game.RunUntil([&] { return !panels.IsVisible(popup); }));
  };
  EXPECT_TRUE(game.RunUntilShown(PanelType::DailyRewardsPopup));
  closePopup(PanelType::DailyRewardsPopup);
  EXPECT_TRUE(game.RunUntilShown(PanelType::EventWelcomePopup));
  look("welcome");
  EXPECT_TRUE(game.Driver.Tap("Go/Button"));
  EXPECT_TRUE(game.RunUntilShown(PanelType::BattleEventPanel));
  for (const auto& event :
       services.DataRoot()->EventsCache().GetAllActive(services.ProjectedServerTime())) {
    panels.Open({event->Data()->PanelType(), EventConfig{event}});
    look(event->Data()->Name());
    closePopup(PanelType::RewardsPopup);
    if (event->Data()->PanelType() == PanelType::CollectHeroesEventPanel) {
      look("heroes");
      EXPECT_TRUE(game.Driver.Tap("GetHeroes"));
      look("get_heroes");
    }
    if (event->Data()->PanelType() == PanelType::BestScoreEventPanel) {
      closePopup(PanelType::BestScoreEventRulesPopup);
      EXPECT_TRUE(game.Driver.Tap("Buttons/Ranking"));
      look("ranking");
    }
    if (event->Data()->PanelType() == PanelType::SummonEventPanel) {
      panels.Open(SummonEventResetMilestonesPopupConfig{event});
      look("new_round");
    }
  }
}

}  // namespace
}  // namespace Brannick::Ui
