// The screens of events, modes and the shop have room for the texts of all languages.
#include <gmock/gmock.h>

#include <array>
#include <set>

#include "app/contract/main_screen.h"
#include "app/contract/panels_manager.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/language_codes.h"
#include "data/root/projected_server_time.h"
#include "data/tables/translations.h"
#include "model/events/events.h"
#include "model/texts/language_manager.h"
#include "tests/support/application/steady_player.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/sheets.h"
#include "tests/support/tables/sample_game.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

class LanguagesTest : public testing::Test {
 protected:
  LanguagesTest() { Game.Services()->LanguageManager()->SetLanguage(Data::LanguageOf(_language)); }
  void Look(const std::string& name) {
    Game.Driver.Advance(3);
    while (Game.Top() == PanelType::RewardsPopup) {
      EXPECT_TRUE(Game.Tap("RewardsPopup/Collect"));
      Game.Driver.Advance(2);
    }
    Game.Driver.Picture(Base::Format("{0}_{1}.png", _language, name));
    // Ignores texts that popups cover on purpose. All other flaws fail the test.
    const std::string flaws = FindFlaws() + Platform::FindFlawsInAllLanguages();
    for (const std::string_view flaw : Base::Split(flaws, "\n"))
      EXPECT_TRUE(flaw.empty() || flaw.find(" covers ") != flaw.npos) << name << ": " << flaw;
  }
  template <class Opening>
  void LookAt(const std::string& name, Opening opening) {
    Game.Services()->PanelsManager()->Open(std::move(opening));
    Look(name);
  }

  const std::string _language = Platform::TestedLanguage();
  SteadyPlayer Game{{.IsVeteran = true, .SteadyStart = 1'797'422'400}};
};

TEST_F(LanguagesTest, HomeFits) {
  Look("home");
  for (const PanelType screen :
       {PanelType::Settings, PanelType::MailBox, PanelType::Quests, PanelType::QuestPassPopup,
        PanelType::Missions, PanelType::FriendsList}) {
    LookAt(std::string(Base::EnumText(screen)), screen);
    Game.Services()->PanelsManager()->HidePanel(screen);
  }
}

TEST_F(LanguagesTest, EventsFit) {
  const auto& services = *Game.Services();
  for (const auto& event :
       services.DataRoot()->EventsCache().GetAllActive(services.ProjectedServerTime())) {
    const PanelType screen = event->Data()->PanelType();
    LookAt(event->Data()->Name(), PanelOpening(screen, EventConfig{event}));
    if (screen == PanelType::BestScoreEventPanel) {
      Game.Driver.PressBack();
      EXPECT_TRUE(Game.Tap("Buttons/Ranking"));
      Look("event_ranking");
    }
  }
  for (const PanelType popup :
       {PanelType::CollectHeroesEventPopup, PanelType::BattleEventRulesPopup,
        PanelType::BestScoreEventRulesPopup}) {
    LookAt(std::string(Base::EnumText(popup)), popup);
    Game.Driver.PressBack();
  }
}

TEST_F(LanguagesTest, ModesFit) {
  for (const PanelType screen :
       {PanelType::ArenaRanking, PanelType::EditDefenseTeamPanel, PanelType::TowerPanel,
        PanelType::Portal, PanelType::BuyPortalSmashEnergyPopup}) {
    LookAt(std::string(Base::EnumText(screen)), screen);
  }
}

TEST_F(LanguagesTest, ShopFits) {
  LookAt("shop", MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
  for (const char* const section : {"Beginner", "Smith", "Market", "Ladder", "Gems", "Specials"}) {
    EXPECT_TRUE(Game.Tap(std::string("Buttons/") + section));
    Look(std::string("shop_") + section);
  }
  // The shop's cards were created before the language changed, so their texts must have been
  // replaced.
  if (_language == "de") {
    EXPECT_THAT(Game.Driver.TextOf("Sections/Content/Specials"),
                testing::HasSubstr("Blitzangebot"));
  }
  EXPECT_TRUE(Game.Tap("Buttons/Daily"));
  EXPECT_TRUE(Game.Tap("ShopItemSlotGridCollectionItem[0]/Buy"));
  Look("shop_question");
}

// All tabs are created before the language changes, so their texts must be replaced.
TEST(LanguageChange, LeavesNoTextInTheOldLanguage) {
  std::set<std::string> english;
  std::set<std::string> german;
  for (const auto& row : Sample<Tables::StaticClientStrings>().Collection()) {
    english.insert(*row.Value());
    german.insert(*Tables::TextIn(row, "de"));
  }
  SteadyPlayer game{{.IsVeteran = true, .SteadyStart = 1'797'422'400}};
  const auto open = [&](MainScreenType tab) {
    game.Services()->PanelsManager()->Open(MainScreenTabToOpenSetupConfig{tab});
    game.Driver.Advance(2);
    return game.Driver.Dump();
  };
  constexpr std::array tabs{MainScreenType::Shop,    MainScreenType::Heroes, MainScreenType::Home,
                            MainScreenType::Explore, MainScreenType::Summon, MainScreenType::Guild};
  for (const MainScreenType tab : tabs)
    open(tab);
  game.Services()->PanelsManager()->Open(PanelType::ChooseLanguage);
  game.Driver.Advance(1);
  ASSERT_TRUE(game.Tap("Languages/Row[1]"));
  ASSERT_TRUE(game.Tap("LanguagePopup/Done"));
  for (const MainScreenType tab : tabs) {
    const std::string seen = open(tab);
    for (const std::string_view text : Base::Split(seen, "\"")) {
      const std::string each(text);
      EXPECT_FALSE(english.contains(each) && !german.contains(each)) << each;
    }
  }
}

// In Japanese, all heroes have other names and another order.
TEST(LanguageChange, RenamesAndSortsTheCollection) {
  SteadyPlayer game{{.IsVeteran = true, .SteadyStart = 1'797'422'400}};
  game.Services()->PanelsManager()->Open(MainScreenTabToOpenSetupConfig{MainScreenType::Heroes});
  game.Driver.Advance(2);
  ASSERT_TRUE(game.Tap("HeroesScreen/Tabs/Collection"));
  const auto names = [&] {
    game.Driver.Advance(1);
    std::vector<std::string> all;
    for (int i = 0; i < 8; ++i)
      all.push_back(
          game.Driver.TextOf(Base::Format("CollectionTabGridCollectionSlot[{0}]/Name", i)));
    return all;
  };
  const auto english = names();
  ASSERT_TRUE(game.Tap("HeroesScreen/Tabs/Deck"));
  game.Driver.Advance(1);
  game.Services()->LanguageManager()->SetLanguage(Data::LanguageOf("ja"));
  game.Driver.Advance(1);
  ASSERT_TRUE(game.Tap("HeroesScreen/Tabs/Collection"));
  const auto japanese = names();
  game.Services()->LanguageManager()->SetLanguage(Data::LanguageOf("en"));
  EXPECT_EQ(names(), english);
  for (const std::string& name : japanese)
    EXPECT_THAT(english, testing::Not(testing::Contains(name)));
}

}  // namespace
}  // namespace Brannick::Ui
