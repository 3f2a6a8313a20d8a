// Each kind of event, with the pictures of the sample game.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/events.h"
#include "model/player/current_player_services.h"
#include "tests/support/application/running_game.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

TEST(EventsTest, Look) {
  RunningGame game({.IsFarOn = true});
  ASSERT_TRUE(game.Start());
  const auto& services = *game.Services();
  for (const auto& event :
       services.DataRoot()->EventsCache().GetAllActive(services.ProjectedServerTime())) {
    services.CurrentPlayer()->SetCurrentBattleEventId(event->Id());
    services.PanelsManager()->Open({event->Data()->PanelType(), EventConfig{event}});
    game.RunUntil([] { return false; }, 1.5);
    if (services.PanelsManager()->IsVisible(PanelType::BestScoreEventRulesPopup)) {
      game.Driver.Picture("event_rules.png");
      game.Driver.PressBack();
      game.RunUntil([] { return false; }, 1);
    }
    game.Driver.Picture("event_" + event->Data()->Name() + ".png");
  }
}

}  // namespace
}  // namespace Brannick::Ui
