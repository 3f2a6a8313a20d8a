#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/arena_and_spins.h"
#include "data/tables/static/events.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/quests.h"
#include "model/events/events.h"
#include "model/player/player_records.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class ArenaRewardsTest : public ScreenTest {
 protected:
  ArenaRewardsTest() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticPvpLeagues>();
    LogIn("{Id: 3, Name: \"<b>Marla\"}");
  }
};

TEST_F(ArenaRewardsTest, ArenaRewardsTellOfTheNextLeague) {
  Receive<Tables::PlayerAwaitingRewardRef>(R"({Id: 1, Type: "PvP", Place: 1, Score: 25,
      League: "Wooden2", RewardItems: [{ItemId: 5, Amount: 50}]})");
  const auto reward =
      DataRoot.AwaitingRewardsCache().GetAll(Model::AwaitingRewardsType::PvP).front();
  Open({PanelType::ArenaAwaitingRewardsPopup, AwaitingRewardsPopupConfig{reward, {}}});
  ASSERT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("arena_won.png");
  EXPECT_THAT(Driver.TextOf("ArenaAwaitingRewardsPopup"), HasSubstr("Place 1"));
  EXPECT_TRUE(Driver.IsSeen("Change/Sign/Up"));
}

}  // namespace
}  // namespace Brannick::Ui
