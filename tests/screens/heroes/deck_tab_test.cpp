#include "screens/heroes/deck_tab.h"

#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/levels.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/heroes/filter_tooltips.h"

namespace Brannick::Ui {
namespace {

class DeckTabTest : public ScreenTest {
 protected:
  DeckTabTest() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticSettingsLevelTypes>();
    for (int id = 1; id <= 12; ++id) {
      Store<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {3}, Stars: {1}, SkillLevel: 1, TeamPositions: [{2}]}}",
                       id, 1 + id % 5, id <= 3 ? id : 0, 100 + id));
    }
    Notify();
    LogIn("{Id: 1, TeamLevel: 9, HeroesCapacity: 14}");
  }
};

TEST_F(DeckTabTest, ThePlayerFillsHisTeam) {
  EXPECT_TRUE(Driver.Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("deck.png");
  EXPECT_THAT(Driver.TextOf("Capacity"), testing::HasSubstr("12"));
  Model::HeroesTeams& teams = DataRoot.HeroesTeams();
  const auto hero = DataRoot.HeroesInventory().Find(7);
  ASSERT_FALSE(teams.IsPartOfAnyTeam(hero));
  EXPECT_TRUE(Driver.Tap("Edit"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("HeroSlotSelectableGridCollectionSlot[4]"));
  EXPECT_EQ(teams.GetTeam(1).GetHeroesCountInTeam(), 4) << "the hero fills the next free slot";
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("deck_edit.png");
  EXPECT_TRUE(Driver.Tap("Sort"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("deck_sort.png");
  Driver.PressBack();
  EXPECT_FALSE(Driver.IsSeen("FilterTooltip"));
  EXPECT_TRUE(Driver.IsSeen("DeckTab/Team")) << "the back button only closes the menu";
}

TEST_F(DeckTabTest, WithoutATeamNumberTheFirstTeamIsEdited) {
  Receive<Tables::StaticSettingsLevelTypes>("{Collection: [{Type: Campaign}]}");
  Receive<Tables::PlayerHeroRef>("{Id: 13, HeroTpl: 101, Stars: 1, SkillLevel: 1}");
  EXPECT_TRUE(Driver.Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("Edit"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("HeroSlotSelectableGridCollectionSlot[4]"));
  Server.On("api/heroes/teamedit");
  Driver.PressBack();
  EXPECT_THAT(Server.TakeRequests(), testing::ElementsAre(testing::HasSubstr("team_no=1&")));
}

TEST_F(DeckTabTest, ATapBesideTheSheetOrOnItsButtonClosesIt) {
  EXPECT_TRUE(Driver.Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  for (const char* const place : {"Sort", "HeroesScreen/Tabs/Deck"}) {
    EXPECT_TRUE(Driver.Tap("Sort"));
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Driver.IsSeen("FilterTooltip"));
    EXPECT_TRUE(Driver.Tap(place));
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_FALSE(Driver.IsSeen("FilterTooltip")) << place;
  }
}

TEST_F(DeckTabTest, AFullTeamAcceptsNoMoreHeroes) {
  for (const int id : {4, 5}) {
    Receive<Tables::PlayerHeroRef>(Base::Format(
        "{{Id: {0}, HeroTpl: {1}, Stars: 1, SkillLevel: 1, TeamPositions: [{0}]}}", id, 100 + id));
  }
  EXPECT_TRUE(Driver.Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("Edit"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  const std::string other = "HeroSlotSelectableGridCollectionSlot[0]";
  Model::PlayerHeroesTeam& team = DataRoot.HeroesTeams().GetTeam(1);
  EXPECT_TRUE(Driver.Tap(other));
  EXPECT_EQ(team.GetHeroesCountInTeam(), 5);

  // The player gives up a hero of the team without leaving the editor.
  Receive<Tables::PlayerHeroRef>("{Id: 5, IsDeleted: true}");
  Notify();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(team.GetHeroesCountInTeam(), 4);
  EXPECT_TRUE(Driver.Tap(other));
  EXPECT_EQ(team.GetHeroesCountInTeam(), 5) << "the next tapped hero takes the free slot";
}

TEST_F(DeckTabTest, ShowAllIsLitWhileNoFilterIsOn) {
  EXPECT_TRUE(Driver.Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("Tabs/Collection"));
  EXPECT_TRUE(Driver.Tap("Sort"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  const auto* const tooltip =
      Screens().RectTransform().Object().GetInChildren<CollectionTabFilterTooltip>();
  ASSERT_TRUE(tooltip);
  const auto isLit = [&] {
    return tooltip->Object().GetAllInChildren<FilterTooltipButton>().back()->State();
  };
  EXPECT_TRUE(isLit());
  EXPECT_TRUE(Driver.Tap("FilterTooltip/Colors/Red"));
  EXPECT_FALSE(isLit());
  EXPECT_TRUE(Driver.Tap("FilterTooltip/ShowAll"));
  EXPECT_TRUE(isLit());
}

}  // namespace
}  // namespace Brannick::Ui
