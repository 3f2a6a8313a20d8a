// Quests, missions and purchases with a real server behind them.
#include <gtest/gtest.h>

#include <algorithm>

#include "app/contract/application_controller.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/missions.h"
#include "data/tables/static/quests.h"
#include "framework/services/ports/device_purchases.h"
#include "framework/services/ports/outside_services.h"
#include "model/items/currencies.h"
#include "model/items/shop_rows.h"
#include "model/missions/missions.h"
#include "model/missions/missions_actions.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "screens/account/mail_box_message_popup.h"
#include "services/store/store_dialog.h"
#include "tests/support/app/screen_test.h"
#include "tests/support/application/running_game.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick {
namespace {

class ProgressTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(Game.Start()); }
  void GoTo(PanelType type) {
    Game.Services()->PanelsManager()->Open(type);
    ASSERT_TRUE(Game.RunUntilShown(type));
    Wait(1);
  }
  void Wait(double seconds) {
    static_cast<void>(Game.RunUntil([] { return false; }, seconds));
  }
  void Look(const char* name) {
    Wait(0.8);
    Game.Driver.Picture(name);
  }

  RunningGame Game{{.IsVeteran = true}};
};

TEST_F(ProgressTest, Looks) {
  Look("veteran_home.png");
  GoTo(PanelType::Quests);
  Look("veteran_quests.png");
  EXPECT_TRUE(Game.Driver.Tap("Tabs/Daily"));
  Look("veteran_quests_daily.png");
  EXPECT_TRUE(Game.Driver.Tap("QuestsPanel/Pass"));
  Look("veteran_pass.png");
  GoTo(PanelType::Missions);
  Look("veteran_missions.png");
  EXPECT_TRUE(Game.Driver.Tap("MissionsPanel/Tabs/Rewards"));
  Look("veteran_missions_rewards.png");
}

TEST_F(ProgressTest, APurchaseOverABadConnectionCostsOnce) {
  ASSERT_TRUE(Game.Driver.RunUntilIdle());
  EXPECT_TRUE(Game.Driver.Tap("BottomMenu/Shop"));
  ASSERT_TRUE(Game.Driver.RunUntilIdle());
  EXPECT_TRUE(Game.Driver.Tap("ShopScreenPanel/Buttons/Daily"));
  ASSERT_TRUE(Game.Driver.RunUntilIdle());
  Game.Driver.Picture("veteran_shop.png");
  auto& currencies = *Game.Services()->Currencies();
  const auto gold = [&] {
    return currencies.GetCurrency(Model::CurrencyType::Gold).CurrentAmount();
  };
  const auto before = gold();
  Game.Server.SetScript("api/shops/buy", {.Times = 2, .Status = 503});
  EXPECT_TRUE(Game.Driver.Tap("ShopItemSlotGridCollectionItem[0]/Buy"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::PurchaseConfirmation));
  Wait(0.4);
  EXPECT_TRUE(Game.Driver.Tap("PurchaseConfirmationPopup/Yes"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::RewardsPopup));
  const auto row =
      Game.Services()->DataRoot()->ShopItemsSlotsCache().Get(1, Tables::ShopType::MarketPlace);
  EXPECT_EQ(Game.Services()->DataRoot()->PlayerShopRowsCache().CountBought(*row), 1U);
  EXPECT_EQ(before - gold(), row->Data().Price());
}

TEST_F(ProgressTest, ABoughtPassOpensItsRewardsAtOnce) {
  static_cast<Ostrel::Vantic::Ports::DevicePurchases&>(
      *Ostrel::Vantic::Ports::OutsideServices::Current().Purchases)
      .Ask = StoreDialog::Ask;
  GoTo(PanelType::QuestPassPopup);
  const std::string premium = "MilestonePairBehaviour[0]/Premium/";
  const auto tap = [this](const std::string& button) {
    return Game.RunUntil([&] { return static_cast<bool>(Game.Driver.Tap(button)); });
  };
  EXPECT_FALSE(Game.Driver.IsSeen(premium + "Ready"));
  ASSERT_TRUE(tap("QuestPassPopup/Track/Buy/Unlock"));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::GamePassDetailsPopup));
  ASSERT_TRUE(Game.Driver.RunUntilIdle());
  ASSERT_TRUE(tap("GamePassDetailsPopup/Buy/Button"));
  ASSERT_TRUE(Game.RunUntil([this] { return Game.Driver.IsSeen("StoreDialog/Sheet/Yes"); }));
  Wait(0.5);  // the dialog ignores earlier taps
  ASSERT_TRUE(tap("StoreDialog/Sheet/Yes"));
  ASSERT_TRUE(Game.RunUntil([&] {
    const auto top = Game.Services()->PanelsManager()->GetTopMostPanel();
    // Closes the popups that show the purchase and suggest to protect the account.
    if (top && top->Type() != PanelType::QuestPassPopup) Game.Driver.PressBack();
    return static_cast<bool>(Game.Driver.Tap(premium + "Ready"));
  }));
  EXPECT_TRUE(Game.RunUntilShown(PanelType::RewardsPopup));
}

TEST_F(ProgressTest, AMissionIsStartedSkippedAndClaimed) {
  GoTo(PanelType::Missions);
  auto& missions = Game.Services()->DataRoot()->PlayerMissionsCache();
  const auto count = [&](Tables::MissionStatus status) {
    return std::ranges::count_if(missions.Data(), [status](const auto& each) {
      return each.second->Data().Status() == status;
    });
  };
  const auto action = [&](const std::string& caption) {
    for (int i = 0; i < 6; ++i) {
      const std::string button = "MissionCard[" + std::to_string(i) + "]/Action";
      if (!Game.Driver.IsSeen(button)) continue;
      if (Game.Driver.TextOf(button).find(caption) != std::string::npos) return button;
    }
    return std::string("no " + caption);
  };
  const auto started = count(Tables::MissionStatus::Started);
  const auto finished = count(Tables::MissionStatus::Finished);
  EXPECT_TRUE(Game.Driver.Tap(action("Send")));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::MissionDetails));
  Wait(0.5);
  EXPECT_TRUE(Game.Driver.Tap("MissionDetailsPopup/Autofill"));
  EXPECT_TRUE(Game.Driver.Tap("MissionDetailsPopup/Start"));
  ASSERT_TRUE(Game.RunUntil([&] { return count(Tables::MissionStatus::Started) == started + 1; }));
  Wait(1);
  EXPECT_TRUE(Game.Driver.Tap(action("Gems")));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::ConfirmationPopup));
  Wait(0.5);
  EXPECT_TRUE(Game.Driver.Tap("ConfirmationPopup/Right"));
  ASSERT_TRUE(
      Game.RunUntil([&] { return count(Tables::MissionStatus::Finished) == finished + 1; }));
  Wait(0.8);
  EXPECT_TRUE(Game.Driver.Tap(action("Claim")));
  ASSERT_TRUE(Game.RunUntilShown(PanelType::RewardsPopup));
  EXPECT_EQ(count(Tables::MissionStatus::Finished), finished);
}

TEST_F(ProgressTest, QuestsLeadToTheirPlaces) {
  const struct {
    const char* Place;
    PanelType Panel;
    MainScreenType Tab = MainScreenType::Unknown;
  } places[] = {
      {"Home", PanelType::MainScreen, MainScreenType::Home},
      {"Shop", PanelType::MainScreen, MainScreenType::Shop},
      {"Heroes", PanelType::MainScreen, MainScreenType::Heroes},
      {"Summon", PanelType::MainScreen, MainScreenType::Summon},
      {"SummonDaily", PanelType::SummonPreview},
      {"SummonEpic", PanelType::SummonPreview},
      {"IdleRewardsPopup", PanelType::IdleRewardsPopup},
      {"Portal", PanelType::Portal},
      {"Missions", PanelType::Missions},
      {"Arena", PanelType::MainScreen, MainScreenType::Explore},
      {"TempleOfAscension", PanelType::Ascend},
      {"Tower", PanelType::TowerPanel},
      {"Level", PanelType::Battle},
  };
  Data::DataRoot& data = *Game.Services()->DataRoot();
  IPanelsManager& panels = *Game.Services()->PanelsManager();
  for (const auto& [place, panel, tab] : places) {
    SCOPED_TRACE(place);
    data.Store(Tables::StaticQuests::TypeName,
               WrittenBytes<Tables::StaticQuests>(Base::Format(
                   "{{Collection: [{{Id: 1, Type: DailyQuest, Place: {0}}}]}}", place)));
    data.Store(Tables::PlayerQuestRef::TypeName,
               WrittenBytes<Tables::PlayerQuestRef>("{Id: 9999, QuestId: 1}"));
    data.NotifyDataUpdated({{std::string(Tables::StaticQuests::TypeName), {}, false},
                            {std::string(Tables::PlayerQuestRef::TypeName), {}, false}});
    panels.Open(PanelType::Quests);
    for (const char* const button : {"QuestsPanel/Tabs/Daily", "PointsQuestSlotBehaviour[0]/Go"})
      EXPECT_TRUE(Game.RunUntil([&] { return static_cast<bool>(Game.Driver.Tap(button)); }));
    EXPECT_TRUE(Game.RunUntil([&] {
      const auto top = panels.GetVisiblePanelByType(panel);
      return top && !panels.IsVisible(PanelType::Quests) &&
             (tab == MainScreenType::Unknown || top->PanelBehaviour()->CurrentTab() == tab);
    }));
    Wait(0.5);
    if (panel == PanelType::MainScreen || panel == PanelType::Battle) continue;
    panels.GetVisiblePanelByType(panel)->PanelBehaviour()->Close();
    EXPECT_TRUE(Game.RunUntil([&] { return !panels.IsVisible(panel); }));
    Wait(0.2);
    EXPECT_FALSE(panels.IsVisible(panel)) << "the panel is still open";
  }
}

// Rewards come once a day, even if an answer is lost.
TEST(DailyRewardsTest, AreOfferedOnceADay) {
  RunningGame game({.IsVeteran = true, .IsGreeted = true});
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.RunUntilShown(PanelType::DailyRewardsPopup));
  const auto claimed = [&] {
    return game.Services()->DataRoot()->CurrentPlayer().Get().LastClaimedDailyBonus();
  };
  const auto before = claimed();
  game.RunUntil([] { return false; }, 1);  // lets the popup open and the hero's picture load
  game.Driver.Picture("veteran_daily.png");
  game.Server.SetScript("api/dailybonus/claim", {.Times = 1, .Status = 503});
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Marks/Take")); }));
  ASSERT_TRUE(game.RunUntil([&] { return claimed() != before; }));
  EXPECT_EQ(claimed(), before + 1);
  ASSERT_TRUE(game.RunUntilShown(PanelType::RewardsPopup));
  static_cast<void>(game.RunUntil([] { return false; }, 0.5));
  EXPECT_TRUE(game.Driver.Tap("RewardsPopup/Window/Collect"));
  ASSERT_TRUE(game.RunUntil(
      [&] { return !game.Services()->PanelsManager()->IsVisible(PanelType::DailyRewardsPopup); }));
}

// The game restarts after the server has given the reward, but before its answer arrives.
TEST(DailyRewardsTest, ARestartInTheMiddleOfAClaimCostsNothing) {
  RunningGame game({.IsVeteran = true, .IsGreeted = true});
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.RunUntilShown(PanelType::DailyRewardsPopup));
  const auto claimed = [&] {
    return game.Services()->DataRoot()->CurrentPlayer().Get().LastClaimedDailyBonus();
  };
  const auto before = claimed();
  game.Server.SetScript("api/dailybonus/claim",
                        {.Times = 1, .Delay = std::chrono::milliseconds(500)});
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Marks/Take")); }));
  ASSERT_TRUE(
      game.RunUntil([&] { return game.Server.CountRequests("api/dailybonus/claim") == 1; }));
  game.Services()->ApplicationController()->ReloadGame("", true);
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  const auto top = [&] { return game.Services()->PanelsManager()->GetTopMostPanel(); };
  ASSERT_TRUE(game.RunUntil([&] { return top() && top()->Type() != PanelType::MainScreen; }));
  EXPECT_NE(top()->Type(), PanelType::DailyRewardsPopup)
      << "the claim is over, so the next popup is shown";
  EXPECT_EQ(claimed(), before + 1);
}

class DailyRewardsScreenTest : public ScreenTest {};

// After two weeks, the rewards start again with the first day.
TEST_F(DailyRewardsScreenTest, ComeOnceADayForFifteenDays) {
  ReceiveSample<Tables::StaticItems>();
  ReceiveSample<Tables::StaticHeroes>();
  ReceiveSample<Tables::StaticMilestones>();
  ReceiveSample<Tables::StaticDailyBonuses>();
  for (int day = 0; day < 15; ++day) {
    const auto player = [&](int claimed, bool isClaimedToday) {
      return Base::Format(
          "{{Id: 1, LastClaimedDailyBonus: {0}, DailyBonusClaimedToday: {1}, NextDailyJobsTs: "
          "{2}}}",
          claimed, isClaimedToday ? "true" : "false", 1'000'000 + day);
    };
    LogIn(player(day, false));
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
    Driver.Advance(1);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    ASSERT_TRUE(Driver.RunUntil([&] { return Screens().IsVisible(PanelType::DailyRewardsPopup); }))
        << "day " << day;
    Driver.Advance(1);
    Server.On("api/dailybonus/claim",
              {AnsweringCommunicator::Written<Tables::Player>(player(day % 14 + 1, true)),
               AnsweringCommunicator::Written<Tables::Rewards>("{}")});
    EXPECT_TRUE(Driver.Tap(Base::Format("Days/Day{0}/Marks/Take", day % 7 + 1)));
    Server.AnswerAll();
    ASSERT_TRUE(
        Driver.RunUntil([&] { return !Screens().IsVisible(PanelType::DailyRewardsPopup); }));
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
    Driver.Advance(1);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    Driver.Advance(2);
    EXPECT_FALSE(Screens().IsVisible(PanelType::DailyRewardsPopup))
        << "the daily rewards open once a day";
  }
}

// Rewards that came with the login are shown first. The player already has them, while he must
// still claim the daily rewards.
TEST(CyclicRewardsTest, ShowRewardsOfTheLogin) {
  RunningGame game({.IsVeteran = true, .IsGreeted = true});
  game.Server.SetScript(
      "api/player/init",
      {.Times = 1,
       .Tables = {{"Rewards", WrittenBytes<Tables::Rewards>(
                                  "{Collection: [{HeroTruncated: 101, Amount: 1}]}")}}});
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.RunUntilShown(PanelType::CyclicRewardsPopup));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("CyclicRewardsPopup/Rewards"); }));
  static_cast<void>(game.RunUntil([] { return false; }, 0.5));
  game.Driver.Picture("veteran_gift.png");
  EXPECT_TRUE(game.Driver.Tap("CyclicRewardsPopup/Claim"));
  EXPECT_TRUE(game.RunUntil(
      [&] { return !game.Services()->PanelsManager()->IsVisible(PanelType::CyclicRewardsPopup); }));
  EXPECT_TRUE(game.RunUntilShown(PanelType::DailyRewardsPopup));
}

// A restart must not cause errors while a screen opens or closes, or while a request is running.
TEST_F(ProgressTest, TheGameMayRestartAtAnyMoment) {
  for (const int moment : {0, 1, 2}) {
    Game.Services()->PanelsManager()->Open(Ui::MailBoxMessagePopupConfig{});
    if (moment == 1) {
      Game.Server.SetScript("api/missions/refresh", {.Delay = std::chrono::milliseconds(300)});
      Wait(0.5);
      Game.Services()->CurrentPlayer()->PlayerMissionsActions().RefreshUnlockedMissions();
    }
    if (moment == 2) {
      Wait(0.5);
      Game.Driver.PressBack();
    }
    Wait(0.05);
    Game.Services()->ApplicationController()->ReloadGame("", true);
    ASSERT_TRUE(
        Game.RunUntil([&] { return !Game.Services() || !Game.Services()->PanelsManager(); }));
    ASSERT_TRUE(Game.RunUntilShown(PanelType::MainScreen));
  }
}

}  // namespace
}  // namespace Brannick
