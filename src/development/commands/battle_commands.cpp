// Commands for battles, tutorials, dialogues and scripts.
#include <filesystem>

#include "app/contract/alerts.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/read_file.h"
#include "base/text.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/scene/playback/commands_manager.h"
#include "battle/scene/screen/battle_panel.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/start/battle_data_factory.h"
#include "battle/setup/start/last_battle.h"
#include "data/root/data_root.h"
#include "data/root/snapshot.h"
#include "data/tables/player/rankings.h"
#include "data/tables/static/game_settings.h"
#include "development/bug_reporter.h"
#include "development/console_commands.h"
#include "framework/services/storage/file_storage.h"
#include "platform/animation/animator.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "scripting/host_type.h"
#include "scripting/lua_manager.h"
#include "services/log/glog.h"
#include "tutorials/tutorial_manager.h"

namespace Brannick::Development {
namespace {

using Services = ServiceLocator;

enum class SkipBattleCommandOption { lose, win };
// The parameter has no name because only its type matters, which picks this overload among those
// for other enums.
constexpr auto EnumNames(SkipBattleCommandOption) {
  using enum SkipBattleCommandOption;
  return std::to_array<Base::EnumEntry>({{lose, "lose"}, {win, "win"}});
}

// Returns the battle only if it is under way on the top screen. The result is null without a
// panels manager or an open screen, with another screen on top, before the battle has its config,
// and in the pre-battle stage. `SkipBattle` relies on this.
BattleScene::VanticGameController* FindBattle(const Services& services) {
  const auto top = services.PanelsManager() ? services.PanelsManager()->GetTopMostPanel() : nullptr;
  auto* const panel =
      top ? dynamic_cast<BattleScene::BattlePanel*>(top->PanelBehaviour()) : nullptr;
  auto* const battle = panel ? &panel->VanticGameController() : nullptr;
  return battle && battle->Config() && !battle->IsInPreBattle() ? battle : nullptr;
}

std::string SkipBattle(Services& services, std::optional<SkipBattleCommandOption> result) {
  BattleScene::VanticGameController* const battle = FindBattle(services);
  if (!battle) return "Command 'c.battle.skip result' can be used only in the battle";
  auto& records = battle->GameConfig().CommandsGatherer();
  const auto end = Core::Battle::CommandList::New();
  // An empty optional differs from each option, so `battle.skip` without an argument takes the
  // other branch and wins.
  if (result == SkipBattleCommandOption::lose) {
    records.RecordInto<Core::Battle::CommandLose>(*end);
  } else {
    records.RecordInto<Core::Battle::CommandWin>(*end);
  }
  battle->VanticCommandsManager().PlayExternalCommands(*end);
  return "";
}

void GoTo(const Services& services, Tables::LevelType type, uint16_t level) {
  services.BattleDataFactory()->GoToBattlePanel(type, level);
}

// The opponent must be in the ranking that the arena showed last.
std::string FightInArena(const Services& services, const std::string& opponent) {
  // This variable keeps the ladder alive during the whole loop.
  const Tables::RankingLadder ladder = services.DataRoot()->RankingLadder();
  for (const auto& position : ladder.Ladder()) {
    // The whole name must match, apart from case. If several players share it, the first one in
    // the ladder is taken. A row without a name is compared as an empty text.
    if (!Base::EqualIgnoringCase(position.PlayerName().value_or(""), opponent)) continue;
    services.BattleDataFactory()->GoToBattlePanel(Tables::LevelType::PvP, 1, {},
                                                  {std::to_string(position.AId())});
    return "";
  }
  return "Nobody in the ranking is called " + opponent;
}

// Replaces the last battle with that of a bug report. The folder must contain the unpacked archive
// of the report.
void TakeBattleOfReport(const Services& services, const std::filesystem::path& folder) {
  // Looks for all files before copying the first, so that a folder that lacks one leaves the
  // stored battle as it was, instead of mixing two battles. Reports leave out files that were
  // missing or empty, and their archives are refused here. One of the names includes the subfolder
  // `DataRoot`, so the folders of the archive must be kept when it is unpacked.
  for (const std::string& file : BugReporter::BattleFiles()) {
    if (!std::filesystem::exists(folder / file)) {
      throw CommandError("There is no " + (folder / file).string());
    }
  }
  for (const std::string& file : BugReporter::BattleFiles())
    services.FileStorage()->SaveFile(file, Base::ReadText(folder / file));
}

// Starts the last battle at once. The battle screen's own `DEBUG_LaunchLastBattle` only starts it
// when the game is started again.
auto LaunchBattle(bool isReplay) {
  // `isReplay` is captured by value, since the command runs long after `LaunchBattle` has
  // returned.
  return [isReplay](Services& services, std::optional<std::string> folderOfReport) {
    // Comes first, so that neither the stored battle nor the settings change if no screen can be
    // opened.
    if (!services.PanelsManager()) return;
    // Throws if the folder is incomplete, before the settings are touched. Without a folder, the
    // battle that is already in the storage is started.
    if (folderOfReport) TakeBattleOfReport(services, *folderOfReport);
    Platform::SettingsStore& settings = *Platform::Host::Current().Settings();
    // The settings must be written before `Open`, so that the battle screen finds them when it
    // starts.
    settings.SetInteger(BattleScene::BattlePanel::LAUNCH_LAST_BATTLE_KEY, 1);
    // Only `battle.replay` writes this key, which is all that sets it apart from `battle.last`.
    if (isReplay) settings.SetText(Setup::REPLAY_MOVES_KEY, "");
    services.PanelsManager()->Open(PanelType::Battle);
  };
}

const CommandGroup BattleCommands("battle.", {
                                                 {"skip", SkipBattle},
                                                 {"last", LaunchBattle(false)},
                                                 {"replay", LaunchBattle(true)},
                                             });

// Shares its prefix with the group above, so the names in the two groups must differ.
const CommandGroup GoToTestBattleScene(
    "battle.",
    {
        {"test",
         [](Services& services) {
           if (services.PanelsManager()) services.PanelsManager()->Open(PanelType::Battle);
         }},
        {"goto", [](Services& services, Tables::LevelType type,
                    uint16_t level) { GoTo(services, type, level); }},
        {"goto.testing", [](Services& services,
                            uint16_t level) { GoTo(services, Tables::LevelType::Testing, level); }},
        {"goto.pvp",
         [](Services& services, std::string opponent) { return FightInArena(services, opponent); }},
    });

const CommandGroup DataRootCommands(
    "dataroot.", {
                     {"serialize",
                      [](Services& services, std::string folder) {
                        Data::Serialize(*services.DataRoot(), *services.FileStorage(), folder);
                      }},
                     {"deserialize",
                      [](Services& services, std::string folder) {
                        Data::Deserialize(*services.DataRoot(), *services.FileStorage(), folder);
                      }},
                 });

// The cast finds the scene component behind the interface of the panels manager. A missing
// manager, or one that is no component, gives an empty list, and the commands below then do
// nothing. The pointers are meant for use at once and must not be kept, since `animators.destroy`
// ends the animators.
std::vector<Platform::Animator*> FindAnimators(const Services& services) {
  auto* const panels = dynamic_cast<Platform::Component*>(services.PanelsManager());
  return panels ? panels->Object().GetAllInChildren<Platform::Animator>(true)
                : std::vector<Platform::Animator*>();
}

const CommandGroup Animators("animators.",
                             {
                                 {"enabled",
                                  [](Services& services, bool isEnabled) {
                                    for (auto* const animator : FindAnimators(services))
                                      animator->SetEnabled(isEnabled);
                                  }},
                                 {"destroy",
                                  [](Services& services) {
                                    // The list is complete before the first animator is destroyed,
                                    // so the search doesn't walk through objects that are
                                    // changing.
                                    for (auto* const animator : FindAnimators(services))
                                      Platform::Destroy(animator);
                                  }},
                             });

// Lets Lua scripts call `Show` on an alert manager with a plain text, which is wrapped into the
// struct that C++ callers fill in. The `lua.alert` command depends on it. The `alerts` in its
// script is the Lua function's own parameter, not this variable.
const Scripting::HostType<IAlertManager> alerts =
    Scripting::HostType<IAlertManager>("Brannick.Vantic", "Brannick.Vantic.UI.General.AlertManager")
        .Method("Show", [](IAlertManager& manager, const std::string& message) {
          manager.Show({.Message = message});
        });

std::string ListScriptTypes(Services& services) {
  // This script manager lives only as long as the command. It is initialized with the tutorial
  // config first, because the list below consists of the types that this sets up. A config that
  // isn't set is passed as an empty text.
  Scripting::LuaManager scripts(GLog::GetLogger());
  scripts.Initialize(services.DataRoot()->GameSettings().TutorialLuaConfig().value_or(""));
  std::string text;
  for (const auto& type : scripts.InitializedTypes())
    text.append(type.AssemblyName).append(": ").append(type.FullName).append("\n");
  GLog::Info(text);
  return text;
}

// Shows the alert by way of Lua instead of calling the manager directly. This exercises the whole
// path: a host object and a text go into a script, which calls a registered method back in C++.
void Alert(Services& services, std::string message) {
  IAlertManager* const manager =
      services.PanelsManager() ? services.PanelsManager()->AlertManager() : nullptr;
  if (!manager) return;
  Scripting::LuaManager scripts(GLog::GetLogger());
  // The message is an argument and not part of the source, so quotes or line breaks in it can't
  // break the script. The two functions push their values in the order of the Lua parameters:
  // first the manager, then the text.
  scripts.ExecuteScript(
      "function alert(alerts, message) alerts:Show(message) end", "alert",
      {[manager](lua_State* lua) { Scripting::Passed<IAlertManager*>::Push(lua, manager); },
       [message](lua_State* lua) { Scripting::Passed<std::string>::Push(lua, message); }});
}

const CommandGroup LuaCommands("lua.", {{"assembly", ListScriptTypes}, {"alert", Alert}});

// Gives null if the service is missing or of another class. The commands that use it then do
// nothing.
TutorialManager* FindTutorials(const Services& services) {
  return dynamic_cast<TutorialManager*>(services.TutorialManager());
}

const CommandGroup TutorialCommands("tutorial.",
                                    {
                                        {"stop",
                                         [](Services& services) {
                                           if (auto* const manager = FindTutorials(services)) {
                                             manager->SaveAndStopTutorial("stop_tutorial_command");
                                           }
                                         }},
                                    });

const CommandGroup PanelsManagerCommands(
    "panels.", {
                   {"show",
                    [](Services& services, PanelType type) {
                      if (services.PanelsManager()) services.PanelsManager()->Open(type);
                    }},
                   // Makes the next start of the game open the screen that is on top now.
                   {"launch",
                    [](Services& services) {
                      // The answer is false without a panels manager or a screen on top. Otherwise
                      // it is what the screen's own method returns.
                      const auto top = services.PanelsManager()
                                           ? services.PanelsManager()->GetTopMostPanel()
                                           : nullptr;
                      return top && top->PanelBehaviour()->DEBUG_LaunchToPanel();
                    }},
                   {"dialogue",
                    [](Services& services, uint16_t id) {
                      // Dialogues are reached through the tutorial manager, so none can be shown
                      // without it.
                      if (auto* const manager = FindTutorials(services)) {
                        manager->Dialogues().ShowDialogue(id, true, {}, false);
                      }
                    }},
               });

const CommandGroup Tests("tests.", {
                                       {"panel",
                                        [](Services& services) {
                                          if (services.PanelsManager()) {
                                            services.PanelsManager()->Open(PanelType::Tests);
                                          }
                                        }},
                                   });

}  // namespace
}  // namespace Brannick::Development
