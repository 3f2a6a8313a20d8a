// Each kind of event, with the pictures of the sample game.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "model/events/events.h"
#include "model/events/spins.h"
#include "model/items/currencies.h"
#include "model/records/reward_entry_slot.h"
#include "tests/support/application/running_game.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

// Opens the panel of each active event in turn and saves a picture of it, with extra pictures for
// the three kinds of event that have more to show. The checks only prove that the popups, panels
// and buttons can be reached; how they look is left to whoever views the pictures.
TEST(EventsTest, Look) {
  RunningGame game({.IsVeteran = true, .IsGreeted = true});
  ASSERT_TRUE(game.Start());
  const auto& services = *game.Services();
  IPanelsManager& panels = *services.PanelsManager();
  const auto look = [&](const std::string& name) {
    // The condition is never true, so the game simply runs until the limit of 1.5 and the result
    // is ignored.
    game.RunUntil([] { return false; }, 1.5);
    game.Driver.Picture("event_" + name + ".png");
  };
  const auto closePopup = [&](PanelType popup) {
    // Lets the loop call this after every event, whether or not its panel brought up a popup.
    if (!panels.IsVisible(popup)) return;
    game.Driver.PressBack();
    EXPECT_TRUE(game.RunUntil([&] { return !panels.IsVisible(popup); }));
  };
  EXPECT_TRUE(game.RunUntilShown(PanelType::DailyRewardsPopup));
  closePopup(PanelType::DailyRewardsPopup);
  EXPECT_TRUE(game.RunUntilShown(PanelType::EventWelcomePopup));
  EXPECT_EQ(game.Driver.TextOf("EventWelcomePopup/Go"), "Let’s go")
      << "the popup shows its text from the first frame";
  look("welcome");
  EXPECT_TRUE(game.Driver.Tap("Go/Button"));
  EXPECT_TRUE(game.RunUntilShown(PanelType::BattleEventPanel));
  for (const auto& event :
       services.DataRoot()->EventsCache().GetAllActive(services.ProjectedServerTime())) {
    panels.Open({event->Data()->PanelType(), EventConfig{event}});
    look(event->Data()->Name());
    // Comes after the picture, so that the picture also shows a rewards popup that opened by
    // itself.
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

// The server turns the wheel, but its first two answers are errors.
TEST(EventsTest, ASpinOverABadConnectionCostsOnce) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  const auto gems = [&] {
    // Signed and 64 bits wide, so that subtracting the cost can't wrap around.
    return static_cast<int64_t>(
        game.Services()->Currencies()->GetCurrency(Model::CurrencyType::Gems).CurrentAmount());
  };
  Data::DataRoot& data = *game.Services()->DataRoot();
  std::shared_ptr<Model::Spin> spin;
  for (const auto& event :
       data.EventsCache().GetAllActive(game.Services()->ProjectedServerTime())) {
    const auto wheel = std::dynamic_pointer_cast<Model::SpinEventData>(event->Data());
    if (!wheel) continue;
    spin = wheel->Spin();
    // Opens every wheel that is found. If there are several, the last one is both on top and in
    // `spin`.
    game.Services()->PanelsManager()->Open({PanelType::SpinEventPanel, EventConfig{event}});
  }
  ASSERT_TRUE(spin);
  static_cast<void>(game.RunUntil([] { return false; }, 1));
  // Must be read before the tap. With 500 gems, a cost of 100 and a reward of 50 gems, 450 are
  // expected; paying for each of the three attempts would leave 250.
  int64_t expected = gems() - spin->Data().SpinCost();
  game.Server.SetScript("api/spins/spin", {.Times = 2, .Status = 503});
  EXPECT_TRUE(game.Driver.Tap("SpinEventPanel/Spin"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::RewardsPopup));
  // The prize is known only after the spin. Rewards other than gems don't change the expected
  // amount.
  for (const auto& entry : data.Table<Tables::Rewards>().Collection()) {
    const auto reward = Model::RewardEntrySlot::From(entry, data);
    if (reward.ItemTemplateId == data.GameSettings().ItemGemsId()) expected += reward.Amount;
  }
  EXPECT_EQ(gems(), expected);
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

}  // namespace
}  // namespace Brannick::Ui
