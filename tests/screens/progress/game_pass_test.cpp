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
    HavePoints(45);
    int id = 0;
    for (const auto& offer : Sample<Tables::StaticOffers>().Collection()) {
      if (offer.Type() == Tables::OfferType::GamePass) {
        Store<Tables::PlayerOfferRef>(Base::Format("{{Id: {0}, Offer: {1}}}", ++id, offer.Id()));
      }
    }
    Notify();
  }
  void HavePoints(int points) {
    for (const auto& item : Sample<Tables::StaticItems>().Collection()) {
      if (item.Type() != Tables::ItemType::QuestPassPoints) continue;
      Receive<Tables::PlayerItemRef>(
          Base::Format("{{Id: 1, ItemTpl: {0}, Amount: {1}}}", item.Id(), points));
    }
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

TEST_F(GamePassTest, TheNextSpecialRewardStaysInView) {
  Open(PanelType::QuestPassPopup);
  EXPECT_TRUE(Driver.RunUntilIdle());
  const std::string tier = "Next/Panel/Row/Tier";
  EXPECT_EQ(Driver.TextOf(tier), "8");
  EXPECT_TRUE(Driver.Drag("QuestPassPopup/Track/Rows", {0, 700}));
  Driver.Advance(0.1);
  EXPECT_EQ(Driver.TextOf(tier), "8") << "until it has slid away";
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf(tier), "12");
  Driver.Picture("pass_end.png");
  EXPECT_TRUE(Driver.Drag("QuestPassPopup/Track/Rows", {0, -900}));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf(tier), "8");
  EXPECT_TRUE(Driver.Tap("Next/Panel/ToRow"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.IsSeen("MilestonePairBehaviour[4]"));

  HavePoints(5);
  EXPECT_TRUE(Driver.Drag("QuestPassPopup/Track/Rows", {0, -900}));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("pass_begin.png");
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("FirstWay (50%)"));
}

}  // namespace
}  // namespace Brannick::Ui
