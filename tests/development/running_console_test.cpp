// Tests the developer tools in the complete game.
#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/start/application_controller.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_profile.h"
#include "development/bug_reporter.h"
#include "development/console_commands.h"
#include "development/sr_options.h"
#include "framework/services/storage/file_storage.h"
#include "model/heroes/hero_template.h"
#include "model/items/items_inventory.h"
#include "platform/device/host.h"
#include "platform/ui/input.h"
#include "tests/support/application/running_game.h"

namespace Brannick::Development {
namespace {

using testing::HasSubstr;

std::string Execute(const std::string& line) {
  return ConsoleCommands::Current().Execute(line);
}

TEST(RunningConsoleTest, CommandsOfAllGroupsWork) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const std::pair<std::string, std::string> lines[] = {
      {"app.reloading-enabled", "true"},
      {"debug.log-verbose-mode on", "true"},
      {"perf.mode on", "true"},
      {"perf.mode", "true"},
      {"debug.log-verbose-mode on", "true"},
      {"perf.mode", "false"},
      {"perf.ram 1500", "1500"},
      {"perf.quality", "Quality75"},
      {"perf.quality quality50", "set quality to: Quality50"},
      {"perf.ram 900", "900"},
      {"perf.quality.ram_based", "false"},
      {"perf.quality.reset", "reset quality to: Quality50"},
      {"perf.quality.get-all", "Quality100\nQuality75\nQuality50"},
      {"perf.textures.neglect.current", "current textures count: "},
      {"net.delay 0", "0"},
      {"net.server", "Dev"},
      {"audio.enabled off", "false"},
      {"audio.enabled on", "true"},
      {"audio.fmod-overlay on", "true"},
      {"store.fake", "false"},
      {"notif.idle_sec 60", ""},
      {"assets.convert.bundlename hero_odrun", "hero_odrun"},
      {"assets.png", "Loading hero_odrun"},
      {"threads.print-threads", "Error Sender"},
      {"lua.assembly", "Brannick.Vantic.GameMaster"},
      {"lua.alert \"Hello from a script\"", ""},
      {"dataroot.serialize kept/all", ""},
      {"animators.enabled on", ""},
      {"battle.skip", "can be used only in the battle"},
      {"social.clear_asked", ""},
      {"tutorial.stop", ""},
      {"battle.goto.pvp nobody", "Nobody in the ranking"},
      {"drafts.from-branch feature/new", "new"},
      {".helper.finditem gems", "Gems"},
  };
  for (const auto& [line, answer] : lines)
    EXPECT_THAT(Execute(line), HasSubstr(answer)) << line;
  ASSERT_TRUE(game.RunUntil(
      [&] { return game.Driver.Dump().find("Hello from a script") != std::string::npos; }));
  EXPECT_THAT(ConsoleCommands::Current().Complete(".add"),
              testing::ElementsAre(".additem", ".addoffer"));

  auto& items = game.Services()->DataRoot()->CurrentPlayerItemsInventory();
  Execute(".additem 5 1000");
  EXPECT_TRUE(game.RunUntil([&] { return items.GetTotalItemsAmount(5) == 1200; }));

  // Turns restarts off with a console command. Errors then no longer restart the game.
  auto& controller =
      static_cast<App::ApplicationController&>(*game.Services()->ApplicationController());
  EXPECT_EQ(Execute("app.reloading-enabled off"), "false");
  controller.ReloadGame("An error", false);
  EXPECT_FALSE(controller.HasReloadingStarted());
  EXPECT_EQ(Execute("app.reloading-enabled on"), "true");

  Execute("panels.show ChooseLanguage");
  ASSERT_TRUE(game.RunUntilShown(PanelType::ChooseLanguage));
  ASSERT_TRUE(game.CloseAllPopups());
  Execute("tests.panel");
  ASSERT_TRUE(game.RunUntilShown(PanelType::Tests));
  ASSERT_TRUE(game.Driver.Tap("TestsPanel/Count"));
  ASSERT_TRUE(game.Driver.Type("20"));
  ASSERT_TRUE(game.Driver.Tap("TestsPanel/Play"));
  game.Driver.Step(20);
  game.Driver.Picture("tests_panel.png");
  EXPECT_TRUE(game.Driver.IsSeen("Copies/Color[19]"));
  EXPECT_TRUE(game.CloseAllPopups());
}

TEST(RunningConsoleTest, BattlesCanBeSkipped) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  Execute("battle.goto campaign 1");
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  ASSERT_TRUE(game.RunUntil([&] { return static_cast<bool>(game.Driver.Tap("Fight")); }));
  ASSERT_TRUE(game.RunUntil([] { return Execute("battle.skip").empty(); }));
  EXPECT_TRUE(game.RunUntilShown(PanelType::BattleVictory));

  // The next lines send a bug report, as a tester does.
  BugReporter(*game.Services()).ShowBugReporterWindow();
  ASSERT_TRUE(game.RunUntilShown(PanelType::BugReporter));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  for (const char* const field : {"Name", "Subject"}) {
    ASSERT_TRUE(game.Driver.Tap("BugReporterPanel/" + std::string(field)));
    ASSERT_TRUE(game.Driver.Type("Odrun"));
  }
  ASSERT_TRUE(game.Driver.Tap("BugReporterPanel/Sending/Buttons/Send"));
  const auto report = [&] {
    for (const auto& [path, text] : game.Server.Reports()) {
      if (path == "dev/reportbug") return text;
    }
    return std::string();
  };
  ASSERT_TRUE(game.RunUntil([&] { return !report().empty(); }));
  for (const char* const part : {"Odrun", "PNG", "log.txt", "battle/last_battle_init",
                                 "battle/last_battle_moves", "DataRoot/last_battle_data_root"})
    EXPECT_NE(report().find(part), std::string::npos) << part;
  EXPECT_TRUE(game.RunUntil(
      [&] { return !game.Services()->PanelsManager()->IsVisible(PanelType::BugReporter); }));
}

// The battle of a bug report can also be replayed, from the folder into which its archive was
// unpacked.
TEST(RunningConsoleTest, TheLastBattleCanBeReplayed) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  Execute("battle.goto campaign 1");
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  ASSERT_TRUE(game.RunUntil([&] { return static_cast<bool>(game.Driver.Tap("Fight")); }));
  constexpr auto kMoves = "MovesCounter/Shown";
  int slot = 0;
  const auto hasMoved = [&] { return game.Driver.TextOf(kMoves) == "1"; };
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    game.Driver.Tap(Base::Format("Slot ({0};{1})", slot % 7, slot / 7 % 5));
    ++slot;
    return hasMoved();
  }));
  Execute("debug.show-dev-info off");
  EXPECT_FALSE(game.Driver.IsSeen(kMoves));
  Execute("debug.show-dev-info on");
  EXPECT_TRUE(game.Driver.IsSeen(kMoves));
  ASSERT_TRUE(game.RunUntil([] { return Execute("battle.skip").empty(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::BattleVictory));
  EXPECT_TRUE(game.CloseAllPopups());

  const std::filesystem::path report =
      Platform::Host::Current().Device().PersistentDataFolder / "report";
  const std::string replay = "battle.replay \"" + report.string() + "\"";
  EXPECT_THAT(Execute(replay), HasSubstr("There is no "));
  for (const std::string& file : BugReporter::BattleFiles()) {
    std::filesystem::create_directories((report / file).parent_path());
    std::filesystem::rename(game.Services()->FileStorage()->GetAbsolutePath(file), report / file);
  }
  Execute(replay);
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  EXPECT_FALSE(hasMoved());
  EXPECT_TRUE(game.RunUntil(hasMoved));
}

TEST(RunningConsoleTest, SelectingTheCurrentQualityChangesNothing) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  auto& options = SROptions::Current();
  const auto isBasedOnRam = [&](bool isOn) {
    for (const SROptions::Option& option : options.All()) {
      if (!option.Command.starts_with("perf.quality Q") || (options.Read(option) == "true") != isOn)
        continue;
      options.Use(option);
      break;
    }
    return Execute("perf.quality.ram_based");
  };
  EXPECT_EQ(isBasedOnRam(true), "true");
  EXPECT_EQ(isBasedOnRam(false), "false");
}

// A draft is a version of the game's tables that only developers get. In this one, all heroes are
// twice as strong.
TEST(RunningConsoleTest, DraftsApplyAfterARestart) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const auto attack = [&] {
    return game.Services()->DataRoot()->HeroesTemplates().Find(101)->Data().Attack();
  };
  const auto published = attack();
  Execute("drafts.show");
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("DataDraftSlot[0]/Subscribed"); }));
  game.Driver.Picture("drafts.png");
  ASSERT_TRUE(game.Driver.Tap("DataDraftSlot[0]/Subscribed"));
  ASSERT_TRUE(game.Driver.Tap("DataDraftsPopup/Window/Close"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
  game.Driver.Advance(0.5);  // until the popup has opened
  ASSERT_TRUE(game.Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(attack(), 2 * published);
}

TEST(RunningConsoleTest, LogsInAsAnotherPlayer) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const uint64_t first = game.Services()->PlayerProfile()->PlayerID();
  Execute("localdata.reset-player");
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ASSERT_NE(game.Services()->PlayerProfile()->PlayerID(), first);
  ASSERT_TRUE(game.CloseAllPopups());
  Execute("account.show");
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("PlayerAccountGridSlot[1]/Login"); }));
  game.Driver.Picture("accounts.png");
  const bool isFirstAbove =
      game.Driver.TextOf("PlayerAccountGridSlot[0]").find(std::to_string(first)) !=
      std::string::npos;
  ASSERT_TRUE(game.Driver.Tap(isFirstAbove ? "PlayerAccountGridSlot[0]/Login"
                                           : "PlayerAccountGridSlot[1]/Login"));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(game.Services()->PlayerProfile()->PlayerID(), first);
}

TEST(RunningConsoleTest, OpensByKey) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  Platform::Input::Current().ReportToolsKey();
  game.Driver.Step(3);
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("developer_tools.png");
  EXPECT_TRUE(game.Driver.IsSeen("DeveloperTools/Window"));
  ASSERT_TRUE(game.Driver.Type("app.rel"));
  game.Driver.Step(3);
  game.Driver.Picture("developer_tools_completion.png");
  EXPECT_THAT(game.Driver.TextOf("DeveloperTools/Window/Rows"), HasSubstr("app.reload"));
  Platform::Input::Current().ReportToolsKey();
  game.Driver.Step(3);
  EXPECT_FALSE(game.Driver.IsSeen("DeveloperTools/Window"));
}

}  // namespace
}  // namespace Brannick::Development
