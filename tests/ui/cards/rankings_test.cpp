/*
 * Fills a ranking list from a made-up ladder and checks its rows and the player's own row, which
 * is pinned below the list. Show sends a ladder through the data cache into both, and ScrollTo
 * then moves the list. The own row takes the list's grid, so it is set up after the list. Tests
 * that need another player log him in before Show.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "data/tables/player/rankings.h"
#include "data/tables/static/events.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/rankings/ranking_rows.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"

namespace Brannick::Ui {
namespace {

class RankingPage : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_list, _own));
  }

  Platform::Handle<RankingGridCollection> _list;
  Platform::Handle<CurrentPlayerRankingSlotBehaviour> _own;
};
// Registers the class before the tests run, so that ReadObject can create it from the text.
const Platform::Registered<RankingPage> registered;

class RankingsTest : public ScreenTest {
 protected:
  // Event 7 rewards place 1 with a hero and 500 of item 1, places 2 to 9 with 50; from place 10 on
  // there is nothing. Unless a test logs in someone else, player 40 owns the pinned row.
  RankingsTest() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticItems>();
    Receive<Tables::StaticEvents>(
        R"({Collection: [{Id: 7, Type: Fight, ScoreItemId: 1, Rewards: [
      {PlaceMin: 1, PlaceMax: 1, RewardHeroes: [103], RewardItems: [{ItemId: 1, Amount: 500}]},
      {PlaceMin: 2, PlaceMax: 9, RewardItems: [{ItemId: 1, Amount: 50}]}]}]})");
    LogIn("{Id: 40}");
    Player.SetCurrentBattleEventId(7);
    Platform::ReadObject(R"(
      object "RankingPage" {
        RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (-40, -160) }
        RankingPage {}
        object "List" { RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) } }
        object "Own" { RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 0) _pivot: (0.5, 1) _sizeDelta: (0, 76) } }
      })",
                         "test", &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
    Driver.Step(2);
  }

  // Shows a ranking of players with the ids 1 to `count`. Their names contain their ids, and each
  // one has a lower score than the one before.
  void Show(int count) {
    std::string ladder;
    for (int i = 1; i <= count; ++i) {
      ladder += "{PlayerId: " + std::to_string(i) + ", Score: " + std::to_string(1000 - i) +
                ", PlayerName: \"<b>Nr " + std::to_string(i) + "\"},";
    }
    Receive<Tables::RankingLadder>("{Type: Event, EventId: 7, Ladder: [" + ladder + "]}");
    const auto ranking = DataRoot.RankingsCache().GetRanking({Tables::RankingType::Event, 7, 0});
    // A failure here leaves just Show; the test that called it goes on.
    ASSERT_TRUE(ranking);
    Page()._list->Setup(RankingItems(*ranking));
    Page()._own->Setup(ranking, *Page()._list->Grid());
    Driver.Step(4);
  }
  RankingPage& Page() { return *Driver.Find("RankingPage")->Get<RankingPage>(); }
  void ScrollTo(int row, int rowCount = 50) {
    // Position 1 is the top and 0 the bottom: row 40 of 50 gives 1 - 39/49, about 0.2. The row
    // count must be above 1, or this divides by zero.
    const float fraction = static_cast<float>(row - 1) / static_cast<float>(rowCount - 1);
    Page()._list->Grid()->Scroll().SetNormalizedPosition(1 - fraction, Platform::Axis::Vertical);
    Driver.Step(3);
  }
  bool IsPinned() { return Driver.IsSeen("Own/PlayerSlot"); }
};

TEST_F(RankingsTest, RowsShowPositionNameScoreAndRewards) {
  Show(50);
  const auto rows = Driver.ListOf("RankingPage/List/Content");
  ASSERT_GT(rows.size(), 4U);
  EXPECT_THAT(rows[0], testing::HasSubstr("1 <b>Nr 1 999")) << "no markup in names of players";
  EXPECT_THAT(rows[0], testing::HasSubstr("500"));
  EXPECT_THAT(rows[3], testing::HasSubstr("4 <b>Nr 4 996"));
  Driver.Picture("ranking_rows.png");
}

TEST_F(RankingsTest, OwnRowIsPinnedWhileItIsBelowTheView) {
  Show(50);
  EXPECT_TRUE(IsPinned());
  EXPECT_THAT(Driver.TextOf("Own/PlayerSlot"), testing::HasSubstr("40 <b>Nr 40"));
  ScrollTo(40);
  EXPECT_FALSE(IsPinned()) << "he is in view";
  ScrollTo(1);
  EXPECT_TRUE(IsPinned());
  ScrollTo(50);
  EXPECT_FALSE(IsPinned()) << "he is further up";

  Show(40);
  // The default count of 50 still leads to the bottom of these 40 rows, since 49/49 is 1.
  ScrollTo(50);
  EXPECT_FALSE(IsPinned()) << "he is the last one";
}

TEST_F(RankingsTest, WorksWithAThousandPlayers) {
  struct Case {
    int Place;
    bool IsPinnedAtFirst, IsPinnedAtLast;
  };
  // Place 0 stands for a player who is missing from the ladder: he logs in as 5000 and isn't
  // pinned at either end. Places 1 and 2 are in view at first, 50 is below the view and later
  // above it, and 1000 comes into view at the end.
  for (const Case& each : {Case{1, false, false}, Case{2, false, false}, Case{50, true, false},
                           Case{1000, true, false}, Case{0, false, false}}) {
    LogIn("{Id: " + std::to_string(each.Place == 0 ? 5000 : each.Place) + "}");
    Show(1000);
    EXPECT_EQ(IsPinned(), each.IsPinnedAtFirst) << each.Place;
    ScrollTo(1000, 1000);
    EXPECT_EQ(IsPinned(), each.IsPinnedAtLast) << each.Place;
    EXPECT_THAT(Driver.ListOf("RankingPage/List/Content").back(), testing::HasSubstr("Nr 1000"));
    EXPECT_LT(Page()._list->Grid()->Elements().size(), 30U) << "only those in view are there";
    ScrollTo(1, 1000);
  }
}

}  // namespace
}  // namespace Brannick::Ui
