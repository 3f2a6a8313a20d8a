// Popups that events open on the home tab.
#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/events.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class EventPopupsTest : public ScreenTest {
 protected:
  EventPopupsTest() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticItems>();
    LogIn("{Id: 3, Name: \"<b>Marla\"}");
  }
};

TEST_F(EventPopupsTest, RewardsOfEventsAreGivenOneAfterTheOther) {
  Store<Tables::PlayerAwaitingRewardRef>("{Id: 1, Type: \"PvP\", Place: 2}");
  Store<Tables::PlayerAwaitingRewardRef>(R"({Id: 2, Type: "Event", Place: 7,
      RewardHeroes: [103], RewardItems: [{ItemId: 5, Amount: 50}]})");
  Store<Tables::PlayerAwaitingRewardRef>(
      R"({Id: 3, Type: "Event", Place: 1, RewardItems: [{ItemId: 2, Amount: 900}]})");
  Notify();
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
  const auto isOpen = [this] {
    return Screens().IsVisible(PanelType::BattleEventAwaitingRewardsPopup);
  };
  for (const char* const id : {"2", "3"}) {
    ASSERT_TRUE(Driver.RunUntil(isOpen)) << id;
    ASSERT_TRUE(Driver.RunUntilIdle());
    EXPECT_THAT(Driver.TextOf("BattleEventAwaitingRewardsPopup"), HasSubstr("<b>Marla"));
    Driver.Picture("event_won.png");
    Server.On("api/rewards/claimawaiting",
              {AnsweringCommunicator::Written<Tables::PlayerAwaitingRewardRef>(
                   "{Id: " + std::string(id) + ", Type: \"Event\", IsDeleted: true}"),
               AnsweringCommunicator::Written<Tables::PlayerItemRef>(
                   "{Id: 9, ItemTpl: 2, Amount: " + std::string(id) + "00}"),
               AnsweringCommunicator::Written<Tables::Rewards>(
                   "{Collection: [{ItemRefId: 9, Amount: 100}]}")});
    EXPECT_TRUE(Driver.Tap("Claim"));
    EXPECT_TRUE(Driver.Tap("Claim")) << "the second tap sends no request";
    Server.AnswerAll();
    EXPECT_THAT(Server.TakeRequests(),
                ElementsAre("api/rewards/claimawaiting reward_id=" + std::string(id)));
    ASSERT_TRUE(Driver.RunUntilIdle());
    EXPECT_EQ(Driver.TextOf("TopMenu/Gold/Bar/Text"), std::string(id) + "00");
  }
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(isOpen());
}

}  // namespace
}  // namespace Brannick::Ui
