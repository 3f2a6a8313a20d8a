// The home tab, with a real server.
#include <csignal>
#include <fstream>

#include "app/contract/application_controller.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "base/enum_names.h"
#include "base/format.h"
#include "client/player_report.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/device/notification_data.h"
#include "model/items/currencies.h"
#include "model/texts/string_formatter.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "tests/support/application/running_game.h"
#include "tests/support/paths.h"
#include "tests/support/platform/look_check.h"

namespace Brannick {
namespace {

TEST(HomeTest, ShowsTheTeamOfNewAndAdvancedPlayers) {
  for (const bool isVeteran : {false, true}) {
    RunningGame game({.IsVeteran = isVeteran});
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    game.Driver.Picture(isVeteran ? "home_veteran.png" : "home_new.png");
    EXPECT_TRUE(game.Driver.IsSeen("HomeScreenPanel/Team/Heroes"));
    ASSERT_TRUE(game.Driver.Tap("BottomMenu/Explore"));
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    game.Driver.Picture(isVeteran ? "explore_veteran.png" : "explore_new.png");
  }
}

// Screens that are still empty show a text that says so.
TEST(HomeTest, ScreensOfANewPlayerHaveNoFlaws) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  IPanelsManager& panels = *game.Services()->PanelsManager();
  for (const PanelType screen :
       {PanelType::ItemsInventory, PanelType::MailBox, PanelType::FriendsList, PanelType::Quests,
        PanelType::QuestPassPopup, PanelType::Settings}) {
    panels.Open(screen);
    ASSERT_TRUE(game.RunUntilShown(screen));
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    game.Driver.Picture("new_player_" + std::string(Base::EnumText(screen)) + ".png");
    EXPECT_EQ(FindFlaws(), "") << Base::EnumText(screen);
    panels.HidePanel(screen);
  }
  for (const std::string tab : {"Shop", "Heroes", "Summon", "Guild"}) {
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    ASSERT_TRUE(game.Driver.Tap("BottomMenu/" + tab));
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    game.Driver.Picture("new_player_" + tab + ".png");
    EXPECT_EQ(FindFlaws(), "") << tab;
  }
}

// Fingers roll by up to 1.1 mm while they tap. A phone is 68 mm wide.
TEST(HomeTest, ASmallMovementTapsAndALargeOneScrolls) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  const IPanelsManager& panels = *game.Services()->PanelsManager();
  auto& screen = Platform::Host::Current().Device().Screen;
  auto& input = Platform::Input::Current();
  const auto moveUp = [&](float millimetres) {
    const float distance = static_cast<float>(screen.Width) * millimetres / 68;
    input.ReportMove(input.PointerPosition() + Platform::Vector2{0, distance});
    game.Driver.Step();
  };
  for (const int width : {540, 1080, 1440}) {
    SCOPED_TRACE(width);
    screen.Width = width;
    screen.Height = width * 16 / 9;
    for (const auto& [tab, target, opened] :
         {std::tuple("Home", "HomeScreenPanel/Battle", PanelType::Battle),
          {"Heroes", "DeckTab/HeroSlotSelectableGridCollectionSlot[0]",
           PanelType::HeroInstanceDetails},
          {"Shop", "ShopItemSlotGridCollectionItem[0]/Buy", PanelType::PurchaseConfirmation}}) {
      SCOPED_TRACE(target);
      ASSERT_TRUE(game.Driver.Tap(Base::Format("BottomMenu/{0}", tab)));
      ASSERT_TRUE(game.Driver.RunUntilIdle());
      ASSERT_TRUE(game.Driver.Press(target));
      moveUp(1.1F);
      game.Driver.Release();
      ASSERT_TRUE(game.RunUntilShown(opened));
      ASSERT_TRUE(game.Driver.RunUntilIdle());
      game.Driver.PressBack();
      ASSERT_TRUE(game.RunUntil([&] { return !panels.IsVisible(opened); }));
      ASSERT_TRUE(game.Driver.RunUntilIdle());
    }
    const auto place = [&] {
      return game.Driver.Find("ShopItemSlotGridCollectionItem[0]/Buy")->Transform().Position().Y;
    };
    const float before = place();
    ASSERT_TRUE(game.Driver.Press("ShopItemSlotGridCollectionItem[0]/Buy"));
    moveUp(1.4F);
    moveUp(0.4F);
    EXPECT_GT(place(), before);
    game.Driver.Release();
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    EXPECT_FALSE(panels.IsVisible(PanelType::PurchaseConfirmation));
  }
}

// After some days away: popups for gifts and awards, and then an invitation to an event.
TEST(HomeTest, PopupsOpenOneAfterTheOther) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.ServerAhead = 4 * 24 * 3600 + 13 * 3600;
  game.Services()->ApplicationController()->ReloadGame("", true);
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  const auto top = [&] {
    const auto* const panels = game.Services() ? game.Services()->PanelsManager() : nullptr;
    const auto panel = panels ? panels->GetTopMostPanel() : nullptr;
    return panel ? panel->Type() : PanelType::MainScreen;
  };
  for (const auto& [expected, button] :
       {std::pair(PanelType::CyclicRewardsPopup, std::string_view("CyclicRewardsPopup/Claim")),
        {PanelType::DailyRewardsPopup, ""},
        {PanelType::BattleEventAwaitingRewardsPopup, "BattleEventAwaitingRewardsPopup/Claim"},
        {PanelType::EventWelcomePopup, ""}}) {
    ASSERT_TRUE(game.RunUntil([&] { return top() == expected; })) << game.Driver.Dump();
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    if (button.empty()) {
      game.Driver.PressBack();
    } else {
      ASSERT_TRUE(game.Driver.Tap(button));
    }
    ASSERT_TRUE(game.RunUntil([&] { return top() != expected; }));
  }
  game.Driver.Advance(3);
  EXPECT_EQ(top(), PanelType::MainScreen);
}

// The chest pays out its contents and starts to fill again.
TEST(HomeTest, TheIdleChestPays) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.ServerAhead = 13 * 3600;
  game.Services()->LocalData()->ScheduledNotifications().Modify(
      [](auto& all) { all.push_back({.FireDate = all.front().FireDate, .Type = "cyclic_999"}); });
  game.Services()->ApplicationController()->ReloadGame("", true);
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ASSERT_TRUE(game.CloseAllPopups());
  ASSERT_TRUE(game.Driver.Tap("HomeScreenPanel/Chest"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::IdleRewardsPopup));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("idle_chest.png");
  ASSERT_TRUE(game.Driver.Tap("IdleRewardsPopup/Hint"));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("idle_chest_hint.png");
  game.Driver.PressBack();
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  EXPECT_FALSE(game.Driver.IsSeen("IdleRewardsPopup/Tooltip/Card"));

  const auto gold = [&] {
    return game.Services()->Currencies()->GetCurrency(Model::CurrencyType::Gold).CurrentAmount();
  };
  const auto reminder = [&](std::string_view type = "idle_rewards") {
    const auto all = game.Services()->LocalData()->ScheduledNotifications().Get();
    const auto found = std::ranges::find(all, type, &Ostrel::Vantic::NotificationData::Type);
    return found == all.end() ? Ostrel::Vantic::LocalTime() : found->FireDate;
  };
  EXPECT_NE(reminder("cyclic_1"), Ostrel::Vantic::LocalTime());
  EXPECT_EQ(reminder("cyclic_999"), Ostrel::Vantic::LocalTime())
      << "a notification whose table entry is gone is removed";
  const auto planned = reminder();
  EXPECT_NE(planned, Ostrel::Vantic::LocalTime());
  const uint32_t before = gold();
  ASSERT_TRUE(game.Driver.Tap("IdleRewardsPopup/Collect"));
  ASSERT_TRUE(game.RunUntil([&] { return gold() > before; }));
  ASSERT_TRUE(game.CloseAllPopups());
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  EXPECT_EQ(game.Server.CountRequests("api/idle/collect"), 1);
  EXPECT_GT(reminder(), planned) << "the reminder is set again when the chest is emptied";
  EXPECT_NE(Client::ReportPlayer(*game.Services()).find(reminder().ToText().substr(0, 19)),
            std::string::npos);
  EXPECT_EQ(game.Driver.TextOf("TopMenu/Gold/Bar/Text"),
            game.Services()->StringFormatter()->FormatCurrencyAmount(gold()));
}

// The server has given the rewards, but the client is killed before the answer arrives.
TEST(KilledClaimTest, TheIdleChestPaysOnce) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto folder = BuildFolder() / "killed" / "idle_chest";
  std::filesystem::remove_all(folder);
  constexpr int64_t kAway = 13 * 3600;
  const auto gold = [](const RunningGame& game) {
    return game.Services()->Currencies()->GetCurrency(Model::CurrencyType::Gold).CurrentAmount();
  };
  const auto play = [&] {
    RunningGame game({.IsVeteran = true, .Folder = folder});
    ASSERT_TRUE(game.Start());
    game.ServerAhead = kAway;
    ASSERT_TRUE(game.Driver.Tap("HomeScreenPanel/Chest"));
    ASSERT_TRUE(game.RunUntilShown(PanelType::IdleRewardsPopup));
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    const auto& chest = game.Services()->DataRoot()->IdleRewards();
    ASSERT_EQ(chest.ResourceItemsId()[0], game.Services()->DataRoot()->GameSettings().ItemGoldId());
    std::ofstream(folder / "expected") << gold(game) + chest.ResourceItemsAmount()[0];
    game.Server.SetScript("api/idle/collect", {.Delay = std::chrono::minutes(1)});
    ASSERT_TRUE(game.Driver.Tap("IdleRewardsPopup/Collect"));
    ASSERT_TRUE(game.RunUntil([&] { return game.Server.CountRequests("api/idle/collect") == 1; }));
    std::raise(SIGKILL);
  };
  EXPECT_EXIT(play(), testing::KilledBySignal(SIGKILL), "");

  uint32_t expected = 0;
  std::ifstream(folder / "expected") >> expected;
  RunningGame game({.Folder = folder});
  game.ServerAhead = kAway;
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ASSERT_TRUE(game.CloseAllPopups()) << "the popup of a full chest can't be closed";
  EXPECT_EQ(gold(game), expected);
  ASSERT_TRUE(game.Driver.Tap("HomeScreenPanel/Chest"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::IdleRewardsPopup));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  EXPECT_TRUE(game.Driver.IsSeen("IdleRewardsPopup/Empty")) << game.Driver.Dump();
}

}  // namespace
}  // namespace Brannick
