#include <gmock/gmock.h>

#include <csignal>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "tests/support/application/running_game.h"
#include "tests/support/paths.h"

namespace Brannick {
namespace {

constexpr auto kReport = "api/campaign/battleend";

void BeginFight(RunningGame& game) {
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return bool(game.Driver.Tap("BattlePanel/Auto"));
  }));
}

void DieInTheFight(RunningGame& game) {
  game.Driver.Advance(2);
  std::raise(SIGKILL);
}

// The player waits for minutes, and then closes the game.
void DieWithoutNetwork(RunningGame& game) {
  game.Server.SetScript(kReport, {.Status = 503});
  game.Pace = 20;
  ASSERT_TRUE(game.RunUntil([&] { return game.Server.CountRequests(kReport) > 20; }, 600));
  ASSERT_FALSE(game.Services()->PanelsManager()->IsVisible(PanelType::Reload));
  EXPECT_TRUE(game.Driver.IsSeen("InputBlocker/Restart/Watch/Hint"));
  std::raise(SIGKILL);
}

// The server has counted the victory, and nobody has heard of it.
void DieBeforeTheAnswer(RunningGame& game) {
  game.Server.SetScript(kReport, {.Delay = std::chrono::minutes(1)});
  ASSERT_TRUE(game.RunUntil([&] { return game.Server.CountRequests(kReport) == 1; }, 600));
  std::raise(SIGKILL);
}

struct Moment {
  std::string Name;
  void (*Die)(RunningGame&);
  bool IsWon;
};

class KilledBattlesTest : public testing::TestWithParam<Moment> {};

// The process is killed indeed: only what lies on the disk is left for the next one.
TEST_P(KilledBattlesTest, TheNextStartTellsWhatBecameOfThem) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto device = BuildFolder() / "killed" / ("battle_" + GetParam().Name);
  std::filesystem::remove_all(device);
  const auto play = [&] {
    RunningGame game({.EnemyStrength = 0.1, .Folder = device});
    BeginFight(game);
    GetParam().Die(game);
  };
  EXPECT_EXIT(play(), testing::KilledBySignal(SIGKILL), "");

  RunningGame game({.IsGreeted = true, .Folder = device});
  const auto& text = GetParam().IsWon ? "T_BATTLE_VICTORY" : "T_BATTLE_CUT_SHORT";
  EXPECT_TRUE(game.RunUntil([&] {
    const auto* const services = game.Services();
    auto* const texts = services ? services->Localization() : nullptr;
    return texts && game.Driver.Dump().find(texts->Translate(text)) != std::string::npos;
  }));
  game.Driver.Advance(3);
  game.Driver.Picture("killed_battle_" + GetParam().Name + ".png");
  EXPECT_EQ(game.Services()->DataRoot()->CurrentPlayer().Get().NoCampaign(),
            GetParam().IsWon ? 2 : 1);
  if (!GetParam().IsWon) return;
  EXPECT_TRUE(game.Driver.IsSeen("BattleVictoryPanel/Grid")) << "with all that it has brought";
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("BattleVictoryPanel/Next")); }));
  EXPECT_TRUE(game.CloseAllPopups());
}

INSTANTIATE_TEST_SUITE_P(Moments, KilledBattlesTest,
                         testing::Values(Moment{"fighting", DieInTheFight, false},
                                         Moment{"without_network", DieWithoutNetwork, true},
                                         Moment{"counted", DieBeforeTheAnswer, true}),
                         [](const auto& info) { return info.param.Name; });

}  // namespace
}  // namespace Brannick
