// What the player asks for his heroes, on days when the server refuses or takes its time.
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/skills.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/heroes_inventory.h"
#include "platform/scene/game_object.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

class HeroRequestsTest : public ScreenTest {
 protected:
  HeroRequestsTest() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticHeroAscendRules>();
    ReceiveSample<Tables::StaticSkills>();
    ReceiveSample<Tables::StaticSkillLevels>();
    ReceiveSample<Tables::StaticSettingsLevelTypes>();
    for (int id = 1; id <= 8; ++id) {
      Store<Tables::PlayerHeroRef>(Base::Format(
          "{{Id: {0}, HeroTpl: 103, Stars: {1}, SkillLevel: 1, SacrificeExp: 9, SacrificeGold: 1}}",
          id, id <= 4 ? 3 : 2));
    }
    Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 2, Amount: 90000}");
    Store<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 3, Amount: 90000}");
    Notify();
    LogIn("{Id: 1, TeamLevel: 9, HeroesCapacity: 14}");
    EXPECT_TRUE(Driver.RunUntilIdle());
    Server.TakeRequests();
  }
  HeroPointer Hero(uint64_t id) const { return DataRoot.HeroesInventory().Find(id); }
  testing::AssertionResult Tap(const char* name) {
    const auto result = Driver.Tap(name);
    if (result) (void)Driver.RunUntilIdle();
    return result;
  }
};

TEST_F(HeroRequestsTest, ASkillIsTrainedOnceForEachAnswer) {
  Open(UpgradeSkillPanelConfig{.Hero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  Server.On("api/heroes/skilllevelup");
  for (int taps = 0; taps < 2; ++taps)
    EXPECT_TRUE(Driver.Tap("UpgradeSkillPanel/Upgrade"));
  EXPECT_EQ(Server.TakeRequests().size(), 1U) << "the second tap came while the server thought";
  Server.AnswerAll();
  EXPECT_TRUE(Tap("UpgradeSkillPanel/Upgrade"));
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  Server.Refuse("api/heroes/skilllevelup");
  Server.AnswerAll();
  EXPECT_TRUE(Tap("UpgradeSkillPanel/Upgrade")) << "also after a refusal";
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  Server.AnswerAll();
}

TEST_F(HeroRequestsTest, ARefusedAscensionLeavesAllAsItWas) {
  Open(AscendScreenPanelSetupConfig{.MainHero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("ascend_chosen.png");
  EXPECT_TRUE(Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[1]"));
  Driver.Picture("ascend_material.png");
  EXPECT_TRUE(Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[4]"));
  EXPECT_TRUE(Tap("AscendScreen/Ascend/Button"));
  Server.Refuse("api/heroes/ascend");
  EXPECT_TRUE(Driver.Tap("Preview/Shown/Window/Yes"));
  Driver.Advance(3);
  Driver.PressBack();
  Driver.Step();
  EXPECT_TRUE(Screens().IsVisible(PanelType::Ascend)) << "the server hasn't answered yet";
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Driver.IsSeen("Effect/Shown"));
  EXPECT_EQ(Hero(1)->Stars(), 3);
  EXPECT_TRUE(Tap("AscendScreen/Ascend/Button")) << "those chosen still are";
  EXPECT_TRUE(Driver.IsSeen("Preview/Shown"));
}

TEST_F(HeroRequestsTest, ARefusedLevelUpCostsNobody) {
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
  EXPECT_TRUE(Tap("Content/Others/HeroSlotSelectableGridCollectionSlot[0]"));
  Driver.Picture("level_up_sheet.png");
  Server.Refuse("api/heroes/teamlevelup");
  EXPECT_TRUE(Tap("Sheet/LevelUp"));
  EXPECT_TRUE(Tap("ConfirmationPopup/Window/Left")) << "he has three stars";
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  EXPECT_TRUE(Tap("Sheet/LevelUp"));
  EXPECT_TRUE(Server.TakeRequests().empty()) << "nobody is chosen any more";
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Tap("Content/Others/HeroSlotSelectableGridCollectionSlot[0]"));
  EXPECT_TRUE(Tap("Sheet/LevelUp")) << "and he can be given up again";
  EXPECT_TRUE(Screens().IsVisible(PanelType::ConfirmationPopup));
}

TEST_F(HeroRequestsTest, TheBarPassesEachLevelThatTheTeamHasGained) {
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
  EXPECT_TRUE(Tap("Content/Recommended/HeroSlotSelectableGridCollectionSlot[0]"));
  Server.On("api/heroes/teamlevelup",
            {AnsweringCommunicator::Written<Tables::Player>(
                "{Id: 1, TeamLevel: 12, TeamExp: 5, HeroesCapacity: 14}")});
  Audio.Take();
  EXPECT_TRUE(Tap("Sheet/LevelUp"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(std::ranges::count(Audio.Take(), "Play event:/rewards/level_up"), 3);
  EXPECT_THAT(Driver.TextOf("Sheet/Level"), testing::HasSubstr("12"));
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Driver.TextOf("Foot/Level"), testing::HasSubstr("12")) << "everywhere";
}

TEST_F(HeroRequestsTest, ScreensLeaveNoObjectBehind) {
  const auto visit = [&] {
    Open(HeroInstanceDetailsConfig{.SelectedHero = Hero(1)});
    EXPECT_TRUE(Driver.RunUntilIdle());
    Open(UpgradeSkillPanelConfig{.Hero = Hero(1)});
    EXPECT_TRUE(Driver.RunUntilIdle());
    Open(AscendScreenPanelSetupConfig{.MainHero = Hero(1)});
    EXPECT_TRUE(Driver.RunUntilIdle());
    while (Screens().GetTopMostPanel()->Type() != PanelType::MainScreen) {
      Driver.PressBack();
      EXPECT_TRUE(Driver.RunUntilIdle());
    }
    return Driver.Find("PanelsManager")->GetAllBelow<Platform::Transform>(true).size();
  };
  const size_t objects = visit();
  for (int i = 0; i < 5; ++i)
    EXPECT_EQ(visit(), objects);
}

}  // namespace
}  // namespace Brannick::Ui
