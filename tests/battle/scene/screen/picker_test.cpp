// The choice of a team before the fight.
#include <gmock/gmock.h>

#include "base/format.h"
#include "battle/scene/players/player_heroes.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/player.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "platform/scene/game_object.h"
#include "tests/support/battle_scene/battle_screen.h"

namespace Brannick::BattleScene {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct PickerTest : BattleScreen {
  void Begin(int heroes, int inTeam, int capacity) {
    for (int id = 1; id <= heroes; ++id) {
      Store<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {3}, Stars: {1}, SkillLevel: 1, TeamPositions: [{2}]}}",
                       id, 1 + id % 5, id <= inTeam ? id : 0, 101 + id % 12));
    }
    Notify();
    LogIn(Base::Format("{{Id: 1, TeamLevel: 9, HeroesCapacity: {0}}}", capacity));
    const auto setup = BytesOf(SampleBattle());
    EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, setup));
    Server.On("api/heroes/teamedit");
    Server.On("api/campaign/battlebegin", [setup](const auto&) {
      return AnsweringCommunicator::Tables{{std::string(Tables::BattleSetup::TypeName), setup}};
    });
    const auto kind = Battles.GetBattleConfig(Tables::LevelType::Campaign);
    Open(kind->CreateBattleConfig(1, false, true));
    Driver.Advance(2);
    Panel = Driver.Find("BattlePanel")->Get<BattlePanel>();
    Server.TakeRequests();
  }
  std::vector<uint64_t> Team() {
    std::vector<uint64_t> ids;
    for (const auto& place : DataRoot.HeroesTeams().GetTeam(1).Slots())
      ids.push_back(place.HasHero() ? *place.Hero()->InstanceId() : 0);
    return ids;
  }
  void DragFrom(int place, Platform::Vector2 way) {
    EXPECT_TRUE(Driver.Press(Base::Format("Heroes/Slots[{0}]", place)));
    Driver.Advance(0.5);
    Driver.MoveBy(way);
    Driver.Release();
    Driver.Advance(0.1);
  }
};

TEST_F(PickerTest, ThePlayerChangesHisTeam) {
  Begin(12, 3, 14);
  Driver.Picture("picker_before.png");
  ASSERT_TRUE(Driver.Tap("Heroes/Slots[0]"));
  Driver.Advance(1);
  EXPECT_THAT(Team(), ElementsAre(1, 2, 3, 0, 0)) << "the first tap only opens the list";
  ASSERT_TRUE(Driver.Tap("Picker/HeroSlotSelectableGridCollectionSlot[0]"));
  const uint64_t added = Team()[3];
  EXPECT_GT(added, 3);
  Driver.Advance(2);
  Driver.Picture("picker.png");

  ASSERT_TRUE(Driver.Tap("Heroes/Slots[1]"));
  EXPECT_THAT(Team(), ElementsAre(1, 0, 3, added, 0));
  DragFrom(0, {370, 0});
  EXPECT_THAT(Team(), ElementsAre(0, 3, added, 1, 0)) << "those between make room";
  DragFrom(3, {-250, 0});
  EXPECT_THAT(Team(), ElementsAre(0, 1, 3, added, 0));
  DragFrom(2, {0, -300});
  EXPECT_THAT(Team(), ElementsAre(0, 1, 0, added, 0)) << "dragged out";

  ASSERT_TRUE(Driver.Tap("Foot/Back"));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/heroes/teamedit")));
  Server.AnswerAll();
  Driver.Advance(1);
  EXPECT_FALSE(Controller().IsInTeamEditMode());
  DragFrom(1, {0, 300});
  EXPECT_THAT(Team(), ElementsAre(0, 1, 0, added, 0)) << "only who edits his team removes heroes";
}

TEST_F(PickerTest, AFightBeginsOnceAndAfterARefusalAgain) {
  Begin(4, 3, 14);
  Server.Refuse("api/campaign/battlebegin");
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Driver.Tap("Foot/Fight");
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/campaign/battlebegin")))
      << "the team is as the server knows it";
  Server.AnswerAll();
  Driver.Advance(3);
  EXPECT_TRUE(Controller().IsInPreBattle());
  Driver.Tap("Foot/Fight");
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/campaign/battlebegin")));
}

TEST_F(PickerTest, ARefusedTeamKeepsNobodyHere) {
  Begin(4, 3, 14);
  Server.Refuse("api/heroes/teamedit");
  ASSERT_TRUE(Driver.Tap("Heroes/Slots[0]"));
  Driver.Advance(1);
  ASSERT_TRUE(Driver.Tap("Heroes/Slots[0]"));
  for (const bool isEditing : {true, false}) {
    EXPECT_EQ(Controller().IsInTeamEditMode(), isEditing);
    Driver.PressBack();
    Driver.Step(2);
    Server.AnswerAll();
    Driver.Advance(3);
  }
  EXPECT_FALSE(Screens().IsVisible(PanelType::Battle));
}

TEST_F(PickerTest, NobodyFightsWithAnEmptyTeam) {
  Begin(3, 0, 14);
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Driver.Advance(0.5);
  EXPECT_THAT(Driver.Dump(), HasSubstr("Your team is empty."));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre());
}

TEST_F(PickerTest, AFullDeckIsMentionedBeforeTheFight) {
  Begin(4, 3, 4);
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Driver.Advance(0.5);
  EXPECT_TRUE(Screens().IsVisible(PanelType::FullDeckPopup));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre());
}

}  // namespace
}  // namespace Brannick::BattleScene
