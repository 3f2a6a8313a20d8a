/*
 * Opens the popups for arena and event rewards that still wait to be claimed, and checks their
 * texts, their layout and the visible reward slots. Each test first receives an awaiting reward,
 * then takes its model from the cache by type and hands it to the popup in the config. The checks
 * start once the screen is idle, so they see the finished layout and not a frame of the opening
 * animation.
 */
#include <gmock/gmock.h>

#include <array>
#include <ranges>

#include "app/contract/main_screen.h"
#include "base/format.h"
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
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/sheets.h"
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
    // The name begins with a tag that is never closed, so a text that shows it is tried with input
    // that looks like markup.
    LogIn("{Id: 3, Name: \"<b>Marla\"}");
  }
};

TEST_F(ArenaRewardsTest, ArenaRewardsShowTheNextLeague) {
  Receive<Tables::PlayerAwaitingRewardRef>(R"({Id: 1, Type: "PvP", Place: 1, Score: 25,
      League: "Wooden2", RewardItems: [{ItemId: 5, Amount: 50}]})");
  // front() needs a list that isn't empty. The reward received just above provides the entry, so
  // the order of the two statements matters.
  const auto reward =
      DataRoot.AwaitingRewardsCache().GetAll(Model::AwaitingRewardsType::PvP).front();
  Open({PanelType::ArenaAwaitingRewardsPopup, AwaitingRewardsPopupConfig{reward, {}}});
  ASSERT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("arena_won.png");
  EXPECT_THAT(Driver.TextOf("ArenaAwaitingRewardsPopup"), HasSubstr("Place 1"));
  EXPECT_TRUE(Driver.IsSeen("Change/Sign/Up"));
  // Both searches return a text that describes what they found. Joined and compared with an empty
  // text, a failure prints the findings of both.
  EXPECT_EQ(FindFlaws() + Platform::FindFlawsInAllLanguages(), "");
  // Even a refused claim must close the popup, or the player would be stuck in it.
  Server.Refuse("api/rewards/claimawaiting");
  EXPECT_TRUE(Driver.Tap("Claim"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::ArenaAwaitingRewardsPopup));
}

TEST_F(ArenaRewardsTest, EventRewardsExplainTheFinalPlace) {
  Receive<Tables::PlayerAwaitingRewardRef>(
      "{Id: 1, Type: \"Event\", Place: 65, RewardItems: [{ItemId: 2, Amount: 1000}]}");
  const auto reward =
      DataRoot.AwaitingRewardsCache().GetAll(Model::AwaitingRewardsType::Event).front();
  Open({PanelType::BattleEventAwaitingRewardsPopup, AwaitingRewardsPopupConfig{reward, {}}});
  ASSERT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("event_place.png");
  EXPECT_THAT(Driver.TextOf("WhyPlace"), HasSubstr("end of the event"));
  EXPECT_EQ(FindFlaws() + Platform::FindFlawsInAllLanguages(), "");
}

// A few rewards are in one row, and up to nine need no scrolling.
TEST_F(ArenaRewardsTest, AllUnclaimedEventRewardsAreVisible) {
  for (const int count : {3, 7, 9}) {
    std::string items;
    // The hero takes one slot, so the items fill count - 1 of them: a count of 3 gives items 2 and
    // 3 plus the hero, and 9 uses all eight items. A count above 9 would need more ids in the
    // array.
    for (const int item : std::array{2, 3, 4, 5, 6, 9, 10, 11} | std::views::take(count - 1))
      items += Base::Format("{{ItemId: {0}, Amount: 100}},", item);
    // The count also serves as the reward's id, so each round adds a new reward. Each item was
    // added with a comma behind it, and substr cuts off the last one; items is never empty, as the
    // smallest count is 3.
    Receive<Tables::PlayerAwaitingRewardRef>(
        Base::Format("{{Id: {0}, Type: \"Event\", RewardHeroes: [103], RewardItems: [{1}]}}", count,
                     items.substr(0, items.size() - 1)));
    // Nothing is claimed between the rounds, so earlier rewards can still be in the cache. The
    // last entry is taken as the one just received.
    const auto reward =
        DataRoot.AwaitingRewardsCache().GetAll(Model::AwaitingRewardsType::Event).back();
    Open({PanelType::BattleEventAwaitingRewardsPopup, AwaitingRewardsPopupConfig{reward, {}}});
    ASSERT_TRUE(Driver.RunUntilIdle());
    Driver.Picture(Base::Format("event_left_{0}.png", count));
    for (int i = 0; i < count; ++i)
      EXPECT_TRUE(Driver.IsSeen(Base::Format("RewardEntryGridCollectionSlot[{0}]", i))) << count;
    // The popup has to be gone before the next round, which looks for slots with the same names.
    Driver.PressBack();
    ASSERT_TRUE(Driver.RunUntilIdle());
  }
}

}  // namespace
}  // namespace Brannick::Ui
