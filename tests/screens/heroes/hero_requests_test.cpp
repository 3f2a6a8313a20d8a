// The player's requests for his heroes, with a server that refuses them or answers late.
#include <gmock/gmock.h>

#include "app/contract/input_blocker.h"
#include "app/contract/panel_instance.h"
#include "battle/setup/skills/skill_levels.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/skills.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "platform/animation/animator.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "screens/heroes/ascend_screen.h"
#include "screens/heroes/auto_ascend_popup.h"
#include "tests/support/app/deed_test.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/tooltip_openers.h"

namespace Brannick::Ui {
namespace {

class HeroRequestsTest : public DeedTest {
 protected:
  HeroRequestsTest() {
    LoadBundles();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticHeroAscendRules>();
    ReceiveSample<Tables::StaticSkills>();
    ReceiveSample<Tables::StaticSkillLevels>();
    ReceiveSample<Tables::StaticSkillEffects>();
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
  // Taps the hero's card on the ascension screen.
  testing::AssertionResult TapCardOf(uint64_t id) {
    for (int card = 0; card < 8; ++card) {
      const std::string name =
          Base::Format("AscendScreen/HeroSlotSelectableGridCollectionSlot[{0}]", card);
      const auto* const slot = Driver.Find(name)->Get<HeroSlotSelectableGridCollectionSlot>();
      if (slot->Item()->HeroInstance == Hero(id)) return Driver.Tap(name);
    }
    return testing::AssertionFailure() << id << " isn't there";
  }
};

TEST_F(HeroRequestsTest, OnlyOneTrainingRequestIsSentAtATime) {
  Open(UpgradeSkillPanelConfig{.Hero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("skill_training.png");
  Server.On("api/heroes/skilllevelup");
  for (int taps = 0; taps < 2; ++taps)
    EXPECT_TRUE(Driver.Tap("UpgradeSkillPanel/Upgrade"));
  EXPECT_EQ(Server.TakeRequests().size(), 1U) << "the second tap came before the answer";
  Server.AnswerAll();
  EXPECT_TRUE(Tap("UpgradeSkillPanel/Upgrade"));
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  Server.Refuse("api/heroes/skilllevelup");
  Server.AnswerAll();
  EXPECT_TRUE(Tap("UpgradeSkillPanel/Upgrade")) << "the hero can be trained again after a refusal";
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  Server.AnswerAll();
}

TEST_F(HeroRequestsTest, ASkillAtItsHighestLevelSaysSo) {
  auto& levels = DataRoot.SkillLevelsCache();
  Receive<Tables::PlayerHeroRef>(Base::Format("{{Id: 1, HeroTpl: 103, Stars: 3, SkillLevel: {0}}}",
                                              levels.GetMaxSkillLevel(*Hero(1)->Template(), 1)));
  Open(UpgradeSkillPanelConfig{.Hero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Tap("SkillLevelSlotGridCollectionSlot[2]"));
  EXPECT_TRUE(Driver.IsSeen("UpgradeSkillPanel/Levels/Info"));
  EXPECT_TRUE(Driver.Tap("UpgradeSkillPanel/AtHighest"));
  Driver.Step(2);
  Driver.Picture("skill_complete.png");
  EXPECT_THAT(Driver.TextOf("Alerts"),
              testing::HasSubstr(Texts.Translate("T_UPGRADE_SKILL_MAX_LVL_REACHED2")));
  EXPECT_THAT(Server.TakeRequests(), testing::IsEmpty());
}

TEST_F(HeroRequestsTest, LargeCardsShowWhatTheirHeroesHaveLearned) {
  Open(HeroInstanceDetailsConfig{
      .UsePlayerHeroes = false, .Heroes = {Hero(1), Hero(2)}, .SelectedHero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Driver.TextOf("HeroInstanceDetailsScreen"), testing::HasSubstr("Level 1"));
  Receive<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 103, Stars: 3, SkillLevel: 2}");
  Receive<Tables::PlayerHeroRef>("{Id: 2, IsDeleted: true}");
  Notify();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Driver.TextOf("HeroInstanceDetailsScreen"), testing::HasSubstr("Level 2"));
  EXPECT_FALSE(Driver.IsSeen("HeroInstanceGridItem[1]")) << "this hero no longer exists";
}

TEST_F(HeroRequestsTest, LargeCardsOfferAscensionOnlyIfItIsPossible) {
  for (const auto& [id, canAscend] : {std::pair(1, true), {5, false}}) {
    Open(HeroCardTooltipConfig{.HeroInstance = Hero(static_cast<uint64_t>(id)),
                               .ShowAscendButton = true});
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_EQ(Driver.IsSeen("HeroCardTooltipPopup/Ascend"), canAscend) << id;
    Driver.PressBack();
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
}

TEST_F(HeroRequestsTest, TheDetailsCloseIfTheirOnlyHeroWasGivenUp) {
  Open(HeroInstanceDetailsConfig{
      .UsePlayerHeroes = false, .Heroes = {Hero(2)}, .SelectedHero = Hero(2)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  Open(PanelType::ConfirmationPopup);
  Open(AscendScreenPanelSetupConfig{});
  Receive<Tables::PlayerHeroRef>("{Id: 2, IsDeleted: true}");
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::ConfirmationPopup);
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::MainScreen);
}

TEST_F(HeroRequestsTest, OnlyTheSelectedHeroIsHeard) {
  Receive<Tables::StaticHeroes>(
      Base::Format("{{Collection: [{{Id: 103, BodyFile: {0}, HeroCardSfx: 77}}]}}",
                   Hero(1)->Template()->Data().BodyFile()));
  Open(HeroInstanceDetailsConfig{.SelectedHero = Hero(3)});
  for (const uint64_t neighbour : {2, 1}) {
    EXPECT_TRUE(Driver.RunUntilIdle());
    for (auto* const card :
         Driver.Find("HeroInstanceDetailsScreen")->GetAllInChildren<LargeHeroCard>()) {
      Audio.Take();
      card->Object().GetInChildren<Platform::SkeletonGraphic>()->Events()({.Name = "HeroSfx"});
      EXPECT_EQ(Audio.Take().size(), card->Hero() == Hero(3) ? 1U : 0U);
    }
    // After this hero is deleted, the heroes after him move up, and the cards show other heroes.
    Receive<Tables::PlayerHeroRef>(Base::Format("{{Id: {0}, IsDeleted: true}}", neighbour));
  }
}

TEST_F(HeroRequestsTest, AscensionsCanBeFilteredByColour) {
  Open(AscendScreenPanelSetupConfig{});
  EXPECT_TRUE(Driver.RunUntilIdle());
  const auto chip = [](int number) {
    return Base::Format("ColorFilterSlotSelectableGridCollectionSlot[{0}]", number);
  };
  const std::string hero = "AscendScreen/HeroSlotSelectableGridCollectionSlot[0]";
  EXPECT_TRUE(Driver.IsSeen(chip(0) + "/Frame/Light")) << "all colours are selected";
  const auto color = static_cast<int>(Hero(1)->Template()->Data().Color());
  EXPECT_TRUE(Tap((chip(1 + (color + 1) % 5)).c_str()));
  EXPECT_FALSE(Driver.IsSeen(hero));
  EXPECT_FALSE(Driver.IsSeen(chip(0) + "/Frame/Light"));
  EXPECT_TRUE(Tap(chip(1 + color).c_str()));
  EXPECT_TRUE(Driver.IsSeen(hero));
}

// If a locked hero couldn't be used anyway, the lock isn't mentioned.
TEST_F(HeroRequestsTest, ALockIsOnlyMentionedIfItIsTheReason) {
  for (const auto& [id, stars] : {std::pair{2, 3}, {5, 4}}) {
    Receive<Tables::PlayerHeroRef>(Base::Format(
        "{{Id: {0}, HeroTpl: 103, Stars: {1}, SkillLevel: 1, IsLocked: true}}", id, stars));
  }
  Open(AscendScreenPanelSetupConfig{.MainHero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  const auto saysLocked = [&](uint64_t id) {
    EXPECT_TRUE(TapCardOf(id));
    Driver.Step(2);
    return Driver.TextOf("Alerts").find(Texts.Translate("T_ALERT_HERO_IS_LOCKED")) !=
           std::string::npos;
  };
  EXPECT_FALSE(saysLocked(5));
  EXPECT_TRUE(saysLocked(2));
}

// A tap on an empty slot points out a hero for this slot. Heroes who only fit a filled slot are
// left out, and so are locked heroes if another one fits.
TEST_F(HeroRequestsTest, AnEmptySlotLeadsToAHeroWhoFits) {
  struct Listener : Base::Living {
    void OnBump(const AscendBumpEventArgs& args) { HeroId = args.HeroId; }
    uint64_t HeroId = 0;
  } bumped;
  Receive<Tables::PlayerHeroRef>("{Id: 5, HeroTpl: 103, Stars: 2, SkillLevel: 1, IsLocked: true}");
  Open(AscendScreenPanelSetupConfig{.MainHero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  ASSERT_TRUE(TapCardOf(2));
  auto& screen = *Driver.Find("AscendScreen")->Get<AscendScreen>();
  screen.BumpEvent.SubscribeOnceAsWeak({&bumped, &Listener::OnBump});
  EXPECT_TRUE(Tap("AscendScreen/Material2"));
  ASSERT_NE(bumped.HeroId, 0U);
  EXPECT_TRUE(screen.Fits(Hero(bumped.HeroId)));
  for (int id = 5; id <= 8; ++id) {
    Receive<Tables::PlayerHeroRef>(
        Base::Format("{{Id: {0}, HeroTpl: 103, Stars: 2, SkillLevel: 1, IsLocked: true}}", id));
  }
  bumped.HeroId = 0;
  EXPECT_TRUE(Tap("AscendScreen/Material2"));
  EXPECT_GE(bumped.HeroId, 5U) << "a locked hero is pointed out if no other hero fits";
}

TEST_F(HeroRequestsTest, ARefusedAscensionChangesNothing) {
  Open(AscendScreenPanelSetupConfig{.MainHero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("ascend_chosen.png");
  EXPECT_THAT(Driver.TextOf("AscendScreen/Hero"), testing::HasSubstr("The walking hedge"));
  EXPECT_TRUE(Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[1]"));
  Driver.Picture("ascend_material.png");
  EXPECT_TRUE(Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[4]"));
  EXPECT_TRUE(Tap("AscendScreen/Ascend/Button"));
  Server.Refuse("api/heroes/ascend");
  EXPECT_TRUE(Driver.Tap("Preview/Shown/Window/Yes"));
  Driver.Advance(3);
  Driver.PressBack();
  Driver.Step();
  EXPECT_TRUE(Screens().IsVisible(PanelType::Ascend))
      << "the screen stays until the server answers";
  EXPECT_TRUE(Screens().InputBlocker()->IsBlocking());
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Driver.IsSeen("Effect/Shown"));
  EXPECT_EQ(Hero(1)->Stars(), 3);
  EXPECT_TRUE(Tap("AscendScreen/Ascend/Button")) << "after a refusal, the heroes are still chosen";
  EXPECT_TRUE(Driver.IsSeen("Preview/Shown"));
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(HeroRequestsTest, AnAscensionRightAfterARefusedOneIsPlayedInFull) {
  Open(AscendScreenPanelSetupConfig{.MainHero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[1]"));
  EXPECT_TRUE(Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[4]"));
  const auto ascend = [&] {
    EXPECT_TRUE(Driver.Tap("AscendScreen/Ascend/Button"));
    EXPECT_TRUE(Driver.Tap("Preview/Shown/Window/Yes"));
    Server.AnswerAll();
    Driver.Advance(0.8);
  };
  Server.Refuse("api/heroes/ascend");
  ascend();
  Server.On("api/heroes/ascend");
  ascend();
  EXPECT_TRUE(Driver.IsSeen("Effect/Shown"));
  EXPECT_FALSE(Driver.IsSeen("Effect/Shown/Continue/Button"))
      << "the animation must not be shortened";
  Driver.Advance(0.8);
  EXPECT_TRUE(Driver.IsSeen("Effect/Shown/Continue/Button"));
  Open(HeroInstanceDetailsConfig{.SelectedHero = Hero(1)});
  for (int screens = 0; screens < 2; ++screens)
    Driver.PressBack();
  EXPECT_TRUE(QuestBannersCome())
      << "the banners also come if another screen was opened in between";
}

TEST_F(HeroRequestsTest, ARefusedLevelUpCostsNoHeroes) {
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
  EXPECT_TRUE(Tap("Content/Others/HeroSlotSelectableGridCollectionSlot[0]"));
  Driver.Picture("level_up_sheet.png");
  EXPECT_FALSE(Driver.IsSeen("BottomMenu/Heroes")) << "the sheet covers the bottom menu";
  Server.Refuse("api/heroes/teamlevelup");
  EXPECT_TRUE(Tap("Sheet/LevelUp"));
  EXPECT_TRUE(Tap("ConfirmationPopup/Window/Left"))
      << "a hero with three stars needs a confirmation";
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  EXPECT_TRUE(Tap("Sheet/LevelUp"));
  EXPECT_TRUE(Server.TakeRequests().empty()) << "no hero is chosen after the request";
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Tap("Content/Others/HeroSlotSelectableGridCollectionSlot[0]"));
  EXPECT_TRUE(Tap("Sheet/LevelUp")) << "after the refusal, the hero can be chosen again";
  EXPECT_TRUE(Screens().IsVisible(PanelType::ConfirmationPopup));
  Driver.PressBack();
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(HeroRequestsTest, TheLevelUpButtonShinesWhileThePlayerCanPay) {
  Receive<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 103, Stars: 3, SacrificeGold: 100000}");
  Notify();
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
  const auto look = [this] {
    return Driver.Find("Sheet/LevelUp")->Get<Platform::Button>()->Look();
  };
  EXPECT_EQ(look(), Platform::ButtonLook::Grey);
  EXPECT_TRUE(Tap("Content/Recommended/HeroSlotSelectableGridCollectionSlot[0]"));
  EXPECT_EQ(look(), Platform::ButtonLook::Gold);
  // Disables the screen and enables it again, as may happen while another screen covers it.
  for (const bool isShown : {false, true}) {
    Screens().GetTopMostPanel()->PanelBehaviour()->Object().SetActive(isShown);
    Driver.Step(isShown ? 1 : 60);
  }
  EXPECT_TRUE(Driver.IsSeen("Sheet/LevelUp"))
      << "the sheet is still open after a look at a hero's details";
  EXPECT_FALSE(Driver.IsSeen("BottomMenu/Heroes"))
      << "the bottom menu must not appear, not even for a frame";
  EXPECT_EQ(look(), Platform::ButtonLook::Gold);
  EXPECT_TRUE(Tap("Content/Others/HeroSlotSelectableGridCollectionSlot[0]"));
  EXPECT_EQ(look(), Platform::ButtonLook::Grey);
}

TEST_F(HeroRequestsTest, ARefusedGroupAscensionShowsNoHeroes) {
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(
      Driver.IsSeen("HeroSlotSelectableGridCollectionSlot[0]/CanAscend/Content/Disc/Exclamation"));
  for (int time = 0; time < 2; ++time) {
    Open(AutoAscendPopupConfig{});
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_FALSE(Driver.IsSeen("AutoAscendPopup/Empty/Nothing"));
    Server.Refuse("api/heroes/groupascend");
    EXPECT_TRUE(Tap("AutoAscendPopup/Ascend")) << "heroes can be ascended again after a refusal";
    EXPECT_EQ(Server.TakeRequests().size(), 1U);
    Server.AnswerAll();
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::MainScreen) << Driver.Dump();
    EXPECT_EQ(Hero(1)->Stars(), 3);
  }
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(HeroRequestsTest, ARefusedCapacityIncreaseCanBeRepeated) {
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  for (int time = 0; time < 2; ++time) {
    EXPECT_TRUE(Tap("AddPlaces"));
    Server.Refuse("api/heroes/extendcapacity");
    EXPECT_TRUE(Tap("ConfirmationPopup/Window/Right"));
    EXPECT_EQ(Server.TakeRequests().size(), 1U);
    Server.AnswerAll();
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_THAT(Driver.TextOf("Heroes/Capacity"), testing::HasSubstr("14"));
  }
}

TEST_F(HeroRequestsTest, ARefusedTeamChangeIsUndone) {
  const auto& team = DataRoot.HeroesTeams().GetTeam(1);
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  for (int time = 0; time < 2; ++time) {
    EXPECT_TRUE(Tap("Team/Edit/Button"));
    EXPECT_TRUE(Tap("HeroSlotSelectableGridCollectionSlot[0]"));
    EXPECT_EQ(team.GetHeroesCountInTeam(), 1);
    Server.Refuse("api/heroes/teamedit");
    EXPECT_TRUE(Tap("Foot/Edited/Done"));
    EXPECT_EQ(Server.TakeRequests().size(), 1U);
    EXPECT_EQ(team.GetHeroesCountInTeam(), 1) << "the change is visible before the server answers";
    Server.AnswerAll();
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_EQ(team.GetHeroesCountInTeam(), 0);
  }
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
  EXPECT_THAT(Driver.TextOf("Foot/Level"), testing::HasSubstr("12"))
      << "the level is the same on the whole screen";
  EXPECT_TRUE(Driver.IsSeen("BottomMenu/Heroes"));
}

TEST_F(HeroRequestsTest, ALevelUpEndsHoweverItsAnimationEnds) {
  Receive<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 103, Stars: 3, TeamPositions: [1]}");
  for (int id = 5; id <= 8; ++id) {
    Receive<Tables::PlayerHeroRef>(
        Base::Format("{{Id: {0}, HeroTpl: 103, Stars: 2, SacrificeExp: 9000}}", id));
  }
  Notify();
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  const auto animator = [this] { return Driver.Find("Sheet/Level")->Get<Platform::Animator>(); };
  struct Ending {
    const char* Name;
    std::function<void()> Before = [] {};
    std::function<void()> Meanwhile = [] {};
  };
  const Ending endings[] = {
      {.Name = "is played"},
      {.Name = "the player goes back", .Meanwhile = [&] { Driver.PressBack(); }},
      {.Name = "another screen comes", .Meanwhile = [&] { Open(AscendScreenPanelSetupConfig{}); }},
      {.Name = "has no clip", .Before = [&] { animator()->SetTable({}); }},
      {.Name = "is off", .Before = [&] { animator()->SetEnabled(false); }}};
  int level = 9;
  for (const Ending& ending : endings) {
    SCOPED_TRACE(ending.Name);
    if (!Driver.IsSeen("Sheet/Level")) {
      EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
    }
    EXPECT_TRUE(Tap("Content/Recommended/HeroSlotSelectableGridCollectionSlot[0]"));
    ending.Before();
    Server.On("api/heroes/teamlevelup",
              {AnsweringCommunicator::Written<Tables::Player>(Base::Format(
                  "{{Id: 1, TeamLevel: {0}, TeamExp: 5, HeroesCapacity: 14}}", ++level))});
    EXPECT_TRUE(Driver.Tap("Sheet/LevelUp"));
    Server.AnswerAll();
    Driver.Step(2);
    ending.Meanwhile();
    EXPECT_TRUE(Driver.RunUntilIdle());
    if (Screens().IsVisible(PanelType::Ascend)) Driver.PressBack();
    EXPECT_TRUE(Driver.RunUntilIdle());
    if (!Driver.IsSeen("Sheet/Level")) {
      EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
    }
    EXPECT_EQ(Driver.TextOf("Sheet/Level/Number"), std::to_string(level));
    EXPECT_THAT(Driver.TextOf("Sheet/Level/Power"),
                testing::HasSubstr(Services.StringFormatter()->FormatPowerAmount(
                    DataRoot.HeroesTeams().GetTeam(1).GetTeamPower())));
  }
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(HeroRequestsTest, ATeamAtItsHighestLevelSaysSo) {
  const int highest = DataRoot.HeroesExpsCache().HighestLevelDefined();
  Receive<Tables::Player>(Base::Format("{{Id: 1, TeamLevel: {0}, HeroesCapacity: 15}}", highest));
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  const std::string text = Texts.Translate("T_HERO_MAX_LEVEL");
  EXPECT_THAT(Driver.TextOf("Foot/Level"), testing::HasSubstr(text));
  Driver.Picture("deck_highest_level.png");
  EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
  EXPECT_THAT(Driver.TextOf("Sheet/Level"), testing::HasSubstr(text));
  Driver.Picture("level_up_highest_level.png");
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
    return Driver.Find("PanelsManager")->GetAllInChildren<Platform::Transform>(true).size();
  };
  const size_t objects = visit();
  for (int i = 0; i < 5; ++i)
    EXPECT_EQ(visit(), objects);
}

// Tests all heroes of the sample game. Attack, defence and health must be exact, power may be
// rounded.
TEST_F(HeroRequestsTest, AnAscendedHeroMatchesItsPreview) {
  LogIn("{Id: 1, TeamLevel: 1, HeroesCapacity: 14}");
  for (const auto& [id, hero] : DataRoot.HeroesTemplates().Data()) {
    for (int stars = hero->Data().StarsMin(); stars < hero->Data().StarsMax(); ++stars) {
      SCOPED_TRACE(Base::Format("{0} with {1} stars", hero->Name(), stars));
      const auto receive = [&, id = id](int received) {
        Receive<Tables::PlayerHeroRef>(
            Base::Format("{{Id: 99, HeroTpl: {0}, Stars: {1}, SkillLevel: 1}}", id, received));
        return Hero(99);
      };
      const HeroPointer before = receive(stars);
      const Model::HeroStats promised = hero->TryGetHeroStats(
          {static_cast<uint8_t>(stars + 1), before->Level()}, before->SkillLevel());
      const HeroPointer after = receive(stars + 1);
      EXPECT_EQ(after->Atk(), promised.Attack);
      EXPECT_EQ(after->Def(), promised.Defence);
      EXPECT_EQ(after->Hp(), promised.Health);
      EXPECT_NEAR(after->Power(), promised.Power, 1);
    }
  }
}

TEST_F(HeroRequestsTest, ValuableHeroesAreOnlyGivenUpAfterAQuestion) {
  Receive<Tables::PlayerHeroRef>("{Id: 2, HeroTpl: 103, Stars: 3, SkillLevel: 1, IsLocked: true}");
  Receive<Tables::PlayerHeroRef>("{Id: 3, HeroTpl: 103, Stars: 3, SkillLevel: 4}");
  Notify();
  Open(AscendScreenPanelSetupConfig{.MainHero = Hero(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  const auto& screen = *Driver.Find("AscendScreen")->Get<AscendScreen>();
  for (const int id : {2, 3, 5})
    EXPECT_TRUE(TapCardOf(id));
  EXPECT_TRUE(screen.IsChosen(Hero(3)));
  EXPECT_FALSE(screen.IsChosen(Hero(2))) << "locked heroes can't be chosen";
  EXPECT_TRUE(Tap("AscendScreen/Ascend/Button"));
  ASSERT_TRUE(Screens().IsVisible(PanelType::ConfirmationPopup))
      << "a hero with a trained skill needs a confirmation";
  EXPECT_TRUE(Tap("ConfirmationPopup/Window/Right"));
  EXPECT_FALSE(Driver.IsSeen("Preview/Shown"));
}

TEST_F(HeroRequestsTest, AFullDeckOffersFourWaysToContinue) {
  std::vector<std::string> ways;
  const auto open = [&] {
    Open(FullDeckPopupSetupConfig{.OnFightAnywayAction = [&] { ways.emplace_back("fight"); },
                                  .OnUpgradeAction = [&] { ways.emplace_back("upgrade"); },
                                  .BeforeRedirectionAction =
                                      [&](const Base::Callback<void()>& leave) {
                                        ways.emplace_back("saved");
                                        leave();
                                      }});
    EXPECT_TRUE(Driver.RunUntilIdle());
  };
  for (const char* const button : {"Fight", "Upgrade", "Ascend", "Increase"}) {
    open();
    EXPECT_TRUE(Tap(Base::Format("FullDeckPopup/{0}", button).c_str()));
    EXPECT_FALSE(Screens().IsVisible(PanelType::FullDeckPopup)) << button;
    if (std::string_view(button) == "Ascend") {
      EXPECT_TRUE(Screens().IsVisible(PanelType::Ascend));
    }
  }
  EXPECT_THAT(ways, testing::ElementsAre("fight", "upgrade", "saved", "saved"));
  EXPECT_TRUE(Driver.IsSeen("HeroesScreen")) << "this screen sells more places for heroes";
}

}  // namespace
}  // namespace Brannick::Ui
