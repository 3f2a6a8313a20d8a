/*
 * Tests the quest pass screen, where each tier pairs a free reward with a premium one that needs
 * the bought pass. The fixture gives the player 45 points and an unbought record of each game pass
 * in the sample, and remembers the quest pass. Tests buy or end the pass by sending that record
 * again with another Count or ExpireTs, then move the clock with Driver.Advance. Claims are
 * checked by the exact text of the request, which names the reward types and tier numbers.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/offers.h"
#include "data/tables/static/quests.h"
#include "model/events/milestones.h"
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
        // The records get ids from 1 upwards and no Count, so none of these passes is bought yet.
        // They are announced together by the Notify at the end.
        Store<Tables::PlayerOfferRef>(Base::Format("{{Id: {0}, Offer: {1}}}", ++id, offer.Id()));
        if (offer.PremiumMilestone() != Tables::MilestoneType::QuestPass) continue;
        _passRecord = id;
        _pass = offer.Id();
      }
    }
    Notify();
  }

  // The id of the player's record and the id of its offer. A test needs both to replace the record
  // instead of adding another.
  int _passRecord = 0;
  uint64_t _pass = 0;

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
  EXPECT_FALSE(Driver.IsSeen("Track/Clock")) << "a pass without an end has no clock";
  // 45 points reach the second tier but not the third. The rim marks a premium reward that has
  // been reached and lacks just the pass.
  EXPECT_TRUE(Driver.IsSeen("MilestonePairBehaviour[1]/Premium/Rim")) << "only the pass is missing";
  EXPECT_FALSE(Driver.IsSeen("MilestonePairBehaviour[2]/Premium/Rim"));
  Server.On("api/items/collectmilestone", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("MilestonePairBehaviour[0]/Free/Ready"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
  // Indexes in the list start at 0 and tier numbers at 1. Without the pass, the claim names the
  // free type alone.
  EXPECT_THAT(Server.TakeRequests(),
              testing::ElementsAre("api/items/collectmilestone type=Quest&nos=1"));
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  // A tap on a locked premium reward leads to the details of the pass and sends no claim.
  EXPECT_TRUE(Driver.Tap("MilestonePairBehaviour[0]/Premium/Lock"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::GamePassDetailsPopup));
  Driver.Picture("pass_details.png");
}

// The screen stays open when the game pass is bought, and when it expires.
TEST_F(GamePassTest, ThePassUnlocksItsRewardsUntilItEnds) {
  const std::string claim = "MilestonePairBehaviour[0]/Premium/Ready";
  Open(PanelType::QuestPassPopup);
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Driver.IsSeen(claim));
  const int64_t end = Services.ProjectedServerTime()->GetTimeSeconds() + 9;
  // Count 1 is the bought pass, which ends 9 seconds from now. Count 0 turns the same record into
  // the next pass, not yet bought.
  const auto pass = [&](int count) {
    return Base::Format("{{Id: {0}, Offer: {1}, Count: {2}, ExpireTs: {3}}}", _passRecord, _pass,
                        count, count != 0 ? end : end + 9999);  // the next season's pass ends later
  };
  Receive<Tables::PlayerOfferRef>(pass(1));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.IsSeen(claim));
  Driver.Picture("pass_bought.png");
  Server.On("api/items/collectmilestone");
  EXPECT_TRUE(Driver.Tap("MilestonePairBehaviour[0]/Lit/Light")) << "one tap claims both rewards";
  Server.AnswerAll();
  // The two lists belong together by position: tier 1 of Quest and tier 1 of QuestPass.
  EXPECT_THAT(Server.TakeRequests(),
              testing::ElementsAre("api/items/collectmilestone type=Quest,QuestPass&nos=1,1"));
  EXPECT_TRUE(Driver.Tap("QuestPassPopup/Track/Info"));
  Driver.Advance(1);
  EXPECT_EQ(Driver.TextOf("GamePassDetailsPopup/Buy"), "Your pass is active");
  Driver.Picture("pass_details_bought.png");
  Driver.PressBack();
  Driver.Advance(1);
  // The reply to the request that follows the end of the pass: the old record is replaced by one
  // that isn't bought.
  Server.On("api/offers/getoffers",
            {AnsweringCommunicator::Written<Tables::PlayerOfferRef>(pass(0))});
  // Three seconds have passed since the purchase, so these nine lead beyond the end. The answers
  // are given in every second, because the request goes out in the middle of the loop.
  for (int second = 0; second < 9; ++second) {
    Driver.Advance(1);
    Server.AnswerAll();
  }
  EXPECT_FALSE(Driver.IsSeen(claim));
}

// The next season's pass already exists, but must not be bought in place of the expired one.
TEST_F(GamePassTest, AnExpiredPassCannotBeBought) {
  const int64_t end = Services.ProjectedServerTime()->GetTimeSeconds() + 3;
  // Season 0 ends in 3 seconds and season 1 another 9999 seconds later. Both records have the same
  // offer, so the offer id alone can't tell them apart.
  for (const int season : {0, 1}) {
    Receive<Tables::PlayerOfferRef>(Base::Format("{{Id: {0}, Offer: {1}, ExpireTs: {2}}}",
                                                 _passRecord + season, _pass, end + 9999 * season));
  }
  Open(PanelType::QuestPassPopup);
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Tap("QuestPassPopup/Track/Info"));
  // The details were opened while the pass was still valid, and it ends while they are in front.
  // The tap on Buy must notice this, close the popup and request the offers again instead of
  // buying.
  Driver.Advance(5);
  EXPECT_TRUE(Driver.Tap("GamePassDetailsPopup/Buy/Button"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::GamePassDetailsPopup));
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("This offer is over."));
  EXPECT_THAT(Server.TakeRequests(), testing::ElementsAre("api/offers/getoffers"));
}

TEST_F(GamePassTest, TheNextSpecialRewardStaysInView) {
  Open(PanelType::QuestPassPopup);
  EXPECT_TRUE(Driver.RunUntilIdle());
  const std::string tier = "Next/Panel/Row/Tier";
  EXPECT_EQ(Driver.TextOf(tier), "8");
  // Scrolls to the later rows. The panel names the next special tier as seen from the rows in
  // view, so it changes from 8 to 12.
  EXPECT_TRUE(Driver.Drag("QuestPassPopup/Track/Rows", {0, 700}));
  Driver.Advance(0.1);
  EXPECT_EQ(Driver.TextOf(tier), "8")
      << "the text changes only after the panel has moved out of view";
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf(tier), "12");
  Driver.Picture("pass_end.png");
  // Marks premium tiers as taken. The version has to match the current milestones, so it is read
  // from the last one and not written down here.
  const auto taken = [this](int bits) {
    Receive<Tables::PlayerMilestoneRef>(
        Base::Format("{{Id: 1, Type: QuestPass, Version: {0}, TakenBits: {1}}}",
                     DataRoot.QuestMilestones()
                         .GetLastMilestone(Tables::MilestoneType::QuestPass)
                         ->Data()
                         .Version(),
                     bits));
    EXPECT_TRUE(Driver.RunUntilIdle());
  };
  // Bit 11 stands for tier 12. With that one taken, the panel has to fall back to tier 8, although
  // the list is still at its end.
  taken(1 << 11);
  EXPECT_EQ(Driver.TextOf(tier), "8")
      << "this is the last special reward that can still be claimed";
  // 0xFFF sets bits 0 to 11, so all twelve tiers are taken and the panel has nothing left to name.
  taken(0xFFF);
  EXPECT_FALSE(Driver.IsSeen(tier));
  taken(0);
  EXPECT_EQ(Driver.TextOf(tier), "12");
  EXPECT_TRUE(Driver.Drag("QuestPassPopup/Track/Rows", {0, -900}));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf(tier), "8");
  // The button scrolls the list to the tier that the panel names, away from the first rows.
  EXPECT_TRUE(Driver.Tap("Next/Panel/ToRow"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.IsSeen("MilestonePairBehaviour[4]"));
  EXPECT_TRUE(Driver.Drag("QuestPassPopup/Track/Rows", {0, -900}));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // A tap on the hero inside a reward shows the hero's tooltip.
  EXPECT_TRUE(Driver.Tap("MilestonePairBehaviour[3]/Free/Rewards/One/HeroCard"));
  EXPECT_TRUE(
      Driver.RunUntil([&] { return Screens().IsVisible(PanelType::HeroCardTooltipPopup); }));
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());

  HavePoints(5);
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("FirstWay (50%)"));
}

}  // namespace
}  // namespace Brannick::Ui
