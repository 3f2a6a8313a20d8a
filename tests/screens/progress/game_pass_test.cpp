#include <gmock/gmock.h>

#include "base/format.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/offers.h"
#include "data/tables/static/quests.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::Ui {
namespace {

class GamePassTest : public ScreenTest {
 protected:
  GamePassTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticMilestones>();
    ReceiveSample<Tables::StaticOffers>();
    for (const auto& item : Sample<Tables::StaticItems>().Collection()) {
      if (item.Type() != Tables::ItemType::QuestPassPoints) continue;
      Store<Tables::PlayerItemRef>(Base::Format("{{Id: 1, ItemTpl: {0}, Amount: 45}}", item.Id()));
    }
    int id = 0;
    for (const auto& offer : Sample<Tables::StaticOffers>().Collection()) {
      if (offer.Type() == Tables::OfferType::GamePass) {
        Store<Tables::PlayerOfferRef>(Base::Format("{{Id: {0}, Offer: {1}}}", ++id, offer.Id()));
      }
    }
    Notify();
  }
};

TEST_F(GamePassTest, GivesTheFreeRewardsAndOffersThePass) {
  Open(PanelType::QuestPassPopup);
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("pass.png");
  Server.On("api/items/collectmilestone", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("MilestonePairBehaviour[0]/Free/Ready"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
  EXPECT_THAT(Server.TakeRequests(),
              testing::ElementsAre("api/items/collectmilestone type=Quest&nos=1"));
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("MilestonePairBehaviour[0]/Premium/Lock"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::GamePassDetailsPopup));
  Driver.Picture("pass_details.png");
}

}  // namespace
}  // namespace Brannick::Ui
