#include "tests/support/battle_setup/setup_services.h"

#include <filesystem>

#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "data/tables/player/battle_setup.h"
#include "tests/support/paths.h"
#include "tests/support/tables/sample_game.h"

using namespace Brannick;

SetupServices::SetupServices() {
  Services.SetFactoryGridItems(&Items);
  Services.SetBattleDataFactory(&Battles);
  std::vector<DataUpdatedNotification> tables;
  for (const auto& file :
       std::filesystem::directory_iterator(BuildFolder() / "content/static_data")) {
    const std::string name = file.path().filename();
    if (DataRoot.Store(name, SampleBytes(name))) tables.push_back({name, {}, false});
  }
  DataRoot.NotifyDataUpdated(tables);
  Logger->TakeLines();
}

SetupServices::Battle SetupServices::MakeBattle(const Tables::Schema::BattleSetupT& setup,
                                                Tables::LevelType type, uint16_t levelNo,
                                                bool isPreBattle) {
  EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, BytesOf(setup)));
  return Battles.GetBattleConfig(type)->CreateBattleConfig(levelNo, false, isPreBattle);
}

std::vector<std::string> SetupServices::TakeWarningsAndErrors() {
  auto lines = Logger->TakeLines();
  std::erase_if(lines, [](const std::string& line) { return line.starts_with("Info"); });
  return lines;
}

std::string PlayByItself(Setup::VanticBattleGameConfig& battle, int moves) {
  auto& controller = *battle.GameController;
  controller.GameConfig().AutoBattleManager().Enable(0);
  std::string records;
  for (int move = 0; move < moves && !controller.IsGameEnded(); ++move) {
    const auto commands = controller.OnPlayerDecision();
    for (const auto& command : *commands)
      records += command->ToString() + "\n";
  }
  return records;
}

bool IsWon(const std::string& records) {
  return records.find("CommandWin") != records.npos;
}
