// The heroes of an advanced player, with a real server and the pictures of the sample game.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "base/text.h"
#include "battle/setup/skills/skill_levels.h"
#include "data/root/data_root.h"
#include "data/root/language_codes.h"
#include "data/tables/player/player.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/currencies.h"
#include "model/player/current_player.h"
#include "model/texts/language_manager.h"
#include "platform/scene/game_object.h"
#include "tests/client/fill_ascension.h"
#include "tests/support/application/running_game.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/sheets.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/cards/upwards.h"

namespace Brannick::Ui {
namespace {

// Starts a new game for each test and brings it to the heroes screen at rest, so that tests can
// tap at once and don't depend on each other. The helpers wait for the game instead of assuming
// that a button is ready.
class HeroesTest : public testing::Test {
 protected:
  HeroesTest() {
    EXPECT_TRUE(Game.Start());
    // Closes the popups that greet the player.
    const auto isAlone = [&] { return Top() == PanelType::MainScreen; };
    // Greetings may follow one another with a pause between them, so one quiet moment isn't
    // enough. The main screen has to stay on top for three waits of 0.6 in a row; a popup after
    // the second wait sets the count back to 0.
    for (int quiet = 0; quiet < 3;) {
      const bool isGreeted = static_cast<bool>(Game.RunUntil([&] { return !isAlone(); }, 0.6));
      quiet = isGreeted ? 0 : quiet + 1;
      if (isGreeted) Panels().HidePanel(Top());
    }
    EXPECT_TRUE(Game.Driver.Tap("BottomMenu/Heroes"));
    EXPECT_TRUE(Until("Foot/Level/LevelUp"));
    EXPECT_TRUE(Game.Driver.RunUntilIdle());
  }
  IPanelsManager& Panels() const { return *Game.Services()->PanelsManager(); }
  PanelType Top() const { return Panels().GetTopMostPanel()->Type(); }
  Model::HeroesInventory& Heroes() const { return Game.Services()->DataRoot()->HeroesInventory(); }
  uint32_t Elixir() const {
    return Game.Services()->Currencies()->GetCurrency(Model::CurrencyType::Elixir).CurrentAmount();
  }
  // Waits until the button can be tapped, and taps it.
  testing::AssertionResult Tap(const std::string& name) {
    // Keeps the answer of the latest attempt. If time runs out, the caller gets the reason why
    // that tap failed, not just the news that the wait was over.
    testing::AssertionResult result = testing::AssertionFailure();
    const auto tapped = Game.RunUntil([&] { return result = Game.Driver.Tap(name); });
    return tapped ? testing::AssertionSuccess() : result;
  }
  // Waits until the part is seen, without touching it.
  testing::AssertionResult Until(const std::string& name) {
    return Game.RunUntil([&] { return Game.Driver.IsSeen(name); });
  }
  // Saves a picture of the screen once nothing on it changes any more.
  void Look(const char* name) {
    EXPECT_TRUE(Game.Driver.RunUntilIdle());
    Game.Driver.Picture(name);
  }

  // A member, so it exists before the constructor's body starts it.
  RunningGame Game{{.IsVeteran = true}};
};

TEST_F(HeroesTest, TheTeamIsSavedWhenThePlayerLeavesTheScreen) {
  const auto& teams = Game.Services()->DataRoot()->HeroesTeams();
  EXPECT_TRUE(Tap("Team/Edit/Button"));
  EXPECT_TRUE(Tap("DeckTab/Slots[1]"));
  Look("heroes_edit.png");
  EXPECT_TRUE(Tap("BottomMenu/Home"));
  // The tap on Slots[1] took the hero out of that place. The saved team shows the gap only once
  // the change was stored, so the test waits for it.
  EXPECT_TRUE(Game.RunUntil([&] { return !teams.GetSavedTeam(1)->at(1); }));
}

// The screen goes back to its first tab, but not while the player can still see it leave.
TEST_F(HeroesTest, AHiddenScreenReturnsToTheDeck) {
  EXPECT_TRUE(Tap("HeroesScreen/Tabs/Collection"));
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  EXPECT_TRUE(Tap("BottomMenu/Shop"));
  // Only a few frames, so the screen is still on its way out and must keep the collection tab.
  // Waiting until idle here would miss that moment.
  Game.Driver.Step(3);
  EXPECT_TRUE(Game.Driver.IsSeen("HeroesScreen/Content/CollectionTab"));
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  EXPECT_TRUE(Tap("BottomMenu/Heroes"));
  EXPECT_TRUE(Game.RunUntil([&] { return Game.Driver.IsSeen("HeroesScreen/Content/DeckTab"); }));
  EXPECT_FALSE(Game.Driver.IsSeen("HeroesScreen/Content/CollectionTab"));
}

TEST_F(HeroesTest, RewardsFlyToTheirCounters) {
  bool hasArrived = false;
  auto* const flights = FindRewardsAnimationManager();
  ASSERT_TRUE(flights);
  // The last argument is called at the end of the flight. It sets a local flag, which the test
  // waits for before it returns.
  flights->CreateAnimation({{.ItemTemplateId = 2, .Amount = 50}}, {}, 1,
                           [&] { hasArrived = true; });
  EXPECT_TRUE(Game.RunUntil([&] { return hasArrived; }));
}

// Gives away as many heroes as possible and checks the animation, a repeated request, the order in
// which data and display change, and a card of a hero who is gone.
TEST_F(HeroesTest, GivenAwayHeroesRaiseTheTeamLevel) {
  const auto& player = Game.Services()->DataRoot()->CurrentPlayer();
  // Remembers the heroes from before, because the inventory can no longer name those who were
  // given away.
  std::vector<HeroPointer> heroes;
  for (const auto& [id, hero] : Heroes().Data())
    heroes.push_back(hero);
  const auto experience = [&] {
    // Pairs compare the level first and the experience second. Going from level 3 with 900 to
    // level 4 with 50 counts as a gain, although the second number fell.
    return std::pair(player.Get().TeamLevel(), player.Get().TeamExp());
  };
  const auto before = experience();
  Look("heroes_deck.png");
  EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
  EXPECT_TRUE(Tap("SelectMax"));
  const auto& gain = Game.Driver.Find("Sheet/Gain/Value")->Transform();
  // The short limit of 0.3 makes sure that the growth is seen right after the tap and not at some
  // later time.
  EXPECT_TRUE(Game.RunUntil([&] { return gain.LocalScale().X > 1; }, 0.3))
      << "the gain isn't animated";
  Look("heroes_level_up.png");
  // The first answer is an error, so the level can only rise if the request is sent again.
  Game.Server.SetScript("api/heroes/teamlevelup", {.Times = 1, .Status = 503});
  const auto shown = [this] { return Game.Driver.TextOf("Sheet/Level/Number"); };
  const std::string level = shown();
  EXPECT_TRUE(Tap("Sheet/LevelUp"));
  // From here the order matters: the data has the new experience already, while the screen still
  // shows the old level. Only afterwards does the number catch up.
  EXPECT_TRUE(Game.RunUntil([&] { return experience() > before; }));
  EXPECT_EQ(shown(), level) << "the level changes together with the bar";
  EXPECT_TRUE(Game.RunUntil([&] { return shown() == std::to_string(player.Get().TeamLevel()); }));
  // Without this, an unchanged level would satisfy the wait above.
  EXPECT_NE(shown(), level);
  // Any hero from the old list whose id the inventory no longer knows will do.
  const auto givenAway = std::ranges::find_if(
      heroes, [&](const auto& hero) { return !Heroes().Contains(*hero->InstanceId()); });
  ASSERT_NE(givenAway, heroes.end());
  Game.Driver.PressBack();
  // The config asks for the ascend button, but the card must leave it out, as this hero isn't the
  // player's any more.
  Panels().Open(HeroCardTooltipConfig{.HeroInstance = *givenAway, .ShowAscendButton = true});
  ASSERT_TRUE(Game.RunUntilShown(PanelType::HeroCardTooltipPopup));
  EXPECT_FALSE(Game.Driver.IsSeen("HeroCardTooltipPopup/Ascend"));
  Game.Driver.PressBack();
  EXPECT_TRUE(Tap("Tabs/Collection"));
  Look("heroes_collection.png");
  EXPECT_TRUE(Tap("CollectionTabGridCollectionSlot[1]"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::CollectionTabHeroesDetailsPopup));
  Look("heroes_collection_details.png");
  Game.Driver.PressBack();
}

// Both buttons of the large card lead to their screens, and going back from there brings the
// player to where he was, even in the middle of editing the team.
TEST_F(HeroesTest, ALargeCardLeadsToAscensionAndLevelUp) {
  const auto hold = [&] {
    // Presses without releasing, since only a long press opens the large card. The finger is
    // lifted once the card is there.
    EXPECT_TRUE(Game.Driver.Press("DeckTab/HeroSlotSelectableGridCollectionSlot[0]"));
    EXPECT_TRUE(Until("HeroCardTooltipPopup/Card"));
    Game.Driver.Release();
    EXPECT_TRUE(Game.Driver.RunUntilIdle());
  };
  hold();
  Look("heroes_large_card.png");
  EXPECT_TRUE(Tap("HeroCardTooltipPopup/Ascend"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::Ascend));
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  // Returns to the large card, whose other button is tapped next.
  Game.Driver.PressBack();
  EXPECT_TRUE(Tap("HeroCardTooltipPopup/LevelUp"));
  EXPECT_TRUE(Until("SelectMax"));
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  Game.Driver.PressBack();
  EXPECT_TRUE(Tap("Team/Edit/Button"));
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  // The same way once more, now while the team is being edited.
  hold();
  EXPECT_TRUE(Tap("HeroCardTooltipPopup/LevelUp"));
  EXPECT_TRUE(Until("SelectMax"));
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  Game.Driver.PressBack();
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  EXPECT_TRUE(Tap("DeckTab/Slots[1]")) << "the team is still being edited";
}

TEST_F(HeroesTest, TheFullDeckPopupLeadsToUpgrades) {
  Panels().Open(FullDeckPopupSetupConfig{
      .OnUpgradeAction = [this] { Panels().Open(PanelType::UpgradeCardsPanel); }});
  ASSERT_TRUE(Game.RunUntilShown(PanelType::FullDeckPopup));
  Look("heroes_full_deck.png");
  EXPECT_TRUE(Tap("FullDeckPopup/Upgrade"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::UpgradeCardsPanel));
  Look("heroes_upgrade_battle.png");
  const auto cost = [this] { return Game.Driver.TextOf("UpgradeCardsBattlePanel/Costs/Gold"); };
  // Compares three costs as they are shown: for no hero, for one and for the largest choice. Each
  // step has to change the text.
  const std::string costOfNobody = cost();
  EXPECT_TRUE(Tap("UpgradeCardsBattlePanel/HeroSlotSelectableGridCollectionSlot[0]"));
  const std::string costOfOne = cost();
  EXPECT_NE(costOfOne, costOfNobody);
  EXPECT_TRUE(Tap("UpgradeCardsBattlePanel/SelectMax"));
  EXPECT_NE(cost(), costOfOne);
  EXPECT_TRUE(Game.Driver.RunUntilIdle());
  Game.Driver.PressBack();
  // Waits until the panel has gone, so that it isn't in the way of the next popup.
  EXPECT_TRUE(Game.RunUntil([&] { return !Panels().IsVisible(PanelType::UpgradeCardsPanel); }));
  const auto hero = Heroes().Data().begin()->second->Template();
  Panels().Open(ShowHeroTemplatePopupConfig{.HeroTemplate = hero});
  ASSERT_TRUE(Game.RunUntilShown(PanelType::HeroTemplatePopup));
  Look("heroes_template.png");
}

// Trains one hero and ascends another while the server fails at first, and checks that each of
// them still takes effect and that the training is paid for only once.
TEST_F(HeroesTest, AHeroIsTrainedAndAscended) {
  EXPECT_TRUE(Tap("HeroSlotSelectableGridCollectionSlot[2]"));
  // The player must own such a hero, because the result is dereferenced at once. Skill level 1
  // makes level 2 the next one, whose price is read below.
  const auto hero = *std::ranges::find_if(Heroes().Data(), [](const auto& each) {
    return each.second->SkillLevel() == 1 && each.second->Stars() > 3;
  });
  Panels().Open(UpgradeSkillPanelConfig{.Hero = hero.second});
  ASSERT_TRUE(Until("UpgradeSkillPanel"));
  Look("heroes_skill.png");
  const uint32_t elixir = Elixir();
  const uint32_t price =
      Game.Services()->DataRoot()->SkillLevelsCache().GetThreshold(2)->Data().RequiredElixir();
  // Two errors, then a proper answer. With 1000 elixir and a price of 100, 900 must remain; paying
  // for each attempt would leave 700.
  Game.Server.SetScript("api/heroes/skilllevelup", {.Times = 2, .Status = 503});
  EXPECT_TRUE(Tap("UpgradeSkillPanel/Upgrade"));
  EXPECT_TRUE(Game.RunUntil([&] { return hero.second->SkillLevel() == 2; }));
  EXPECT_EQ(Elixir(), elixir - price)
      << "the upgrade is paid once, although the answer was lost twice";
  Panels().HidePanel(PanelType::UpgradeSkill);
  Look("heroes_details.png");

  // No main hero is given, so the first tap on the list chooses him.
  Panels().Open(AscendScreenPanelSetupConfig{});
  EXPECT_TRUE(Tap("AscendScreen/HeroSlotSelectableGridCollectionSlot[0]"));
  EXPECT_TRUE(Tap("AscendScreen/Material1")) << "a tap leads to a hero who can be used as material";
  Look("heroes_ascend_wanted.png");
  FillAscension(Game);
  Look("heroes_ascend.png");
  // Counted before the ascension, which removes the heroes used as material.
  const size_t heroes = Heroes().Data().size();
  EXPECT_TRUE(Tap("AscendScreen/Ascend/Button"));
  // Either the preview or a question can come next, depending on the heroes chosen, so the test
  // waits for whichever appears.
  EXPECT_TRUE(Game.RunUntil([&] {
    return Game.Driver.IsSeen("Preview/Shown") || Top() == PanelType::ConfirmationPopup;
  }));
  if (Top() == PanelType::ConfirmationPopup) {
    EXPECT_TRUE(Tap("ConfirmationPopup/Window/Left"));
  }
  // Set just before the tap that confirms, so that the delayed error meets this request. The
  // effect must still play to its end.
  Game.Server.SetScript("api/heroes/ascend",
                        {.Times = 1, .Status = 503, .Delay = std::chrono::milliseconds(300)});
  EXPECT_TRUE(Tap("Preview/Shown/Window/Yes"));
  EXPECT_TRUE(Tap("Effect/Shown/Continue/Button"));
  EXPECT_LT(Heroes().Data().size(), heroes) << "the heroes used as material are gone";
}

TEST_F(HeroesTest, AllHeroesAreAscendedAtOnce) {
  Panels().Open(AscendScreenPanelSetupConfig{});
  EXPECT_TRUE(Tap("Auto/Button"));
  Look("heroes_auto_ascend.png");
  const size_t heroes = Heroes().Data().size();
  EXPECT_TRUE(Tap("AutoAscendPopup/Ascend"));
  // The warning isn't certain to come, so the test accepts both ways. It has to confirm the
  // warning, because the rewards follow only after that.
  EXPECT_TRUE(Game.RunUntil(
      [&] { return Top() == PanelType::AscendWarningPopup || Top() == PanelType::RewardsPopup; }));
  if (Top() == PanelType::AscendWarningPopup) {
    Look("heroes_auto_warning.png");
    EXPECT_TRUE(Tap("AscendWarningPopup/Window/Right"));
  }
  EXPECT_TRUE(Game.RunUntilShown(PanelType::RewardsPopup));
  EXPECT_LT(Heroes().Data().size(), heroes);
  EXPECT_THAT(Game.Driver.TextOf("RewardsPopup"), testing::HasSubstr("Ascended!"));
  Look("heroes_auto_rewards.png");
}

// Walks through the views of the heroes screens in one language and looks for flaws in each of
// them.
TEST_F(HeroesTest, TextsFitInAllLanguages) {
  const std::string language = Platform::TestedLanguage();
  // Set before the first view, so that all pictures show the same language.
  Game.Services()->LanguageManager()->SetLanguage(Data::LanguageOf(language));
  const auto look = [&](const char* name) {
    // The language is part of the file's name, so runs in different languages don't overwrite each
    // other's pictures. The temporary string lives until Look returns.
    Look(Base::Format("heroes_{0}_{1}.png", language, name).c_str());
    // Ignores texts that popups cover on purpose. All other flaws fail the test.
    const std::string flaws = FindFlaws() + Platform::FindFlawsInAllLanguages();
    // Each line is one flaw and is reported with the name of its view. Without flaws, the text is
    // empty and passes.
    for (const std::string_view flaw : Base::Split(flaws, "\n"))
      EXPECT_TRUE(flaw.empty() || flaw.find(" covers ") != flaw.npos) << name << ": " << flaw;
  };
  look("deck");
  EXPECT_TRUE(Tap("Sort"));
  look("sort");
  EXPECT_TRUE(Tap("Tabs/Sort"));
  EXPECT_TRUE(Tap("Team/Edit/Button"));
  look("edit");
  // Ends the editing, so that the button for the team's level can be tapped next.
  EXPECT_TRUE(Tap("Foot/Edited/Done"));
  EXPECT_TRUE(Tap("Foot/Level/LevelUp"));
  EXPECT_TRUE(Tap("SelectMax"));
  look("level_up");
  Game.Driver.PressBack();
  EXPECT_TRUE(Tap("Tabs/Collection"));
  look("collection");
  const auto hero = Heroes().Data().begin()->second;
  Panels().Open(HeroInstanceDetailsConfig{.SelectedHero = hero});
  look("details");
  Panels().Open(UpgradeSkillPanelConfig{.Hero = hero});
  look("skill");
  // Hides the panel before the next one opens, so that it doesn't end up in the other views.
  Panels().HidePanel(PanelType::UpgradeSkill);
  Panels().Open(AscendScreenPanelSetupConfig{.MainHero = hero});
  look("ascend");
  EXPECT_TRUE(Tap("Auto/Button"));
  look("auto_ascend");
  Panels().HidePanel(PanelType::AutoAscend);
  // Needs no action for its button, which isn't tapped here.
  Panels().Open(FullDeckPopupSetupConfig{});
  look("full_deck");
}

}  // namespace
}  // namespace Brannick::Ui
