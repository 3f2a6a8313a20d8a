#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "battle/engine/core/command.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "tests/support/battle_setup/sample_battle.h"
#include "tests/support/model/model_services.h"

// The model's services with the sample game's static data, and the objects that set up battles.
struct SetupServices : ModelServices {
  using Battle = std::shared_ptr<Brannick::Setup::VanticBattleGameConfig>;

  SetupServices();

  // Sets up the battle as if the server had just sent it.
  Battle MakeBattle(const Brannick::Tables::Schema::BattleSetupT& setup,
                    Brannick::Tables::LevelType type = Brannick::Tables::LevelType::Campaign,
                    uint16_t levelNo = 1, bool isPreBattle = false);
  // Returns the warnings and errors that were logged since the last call.
  std::vector<std::string> TakeWarningsAndErrors();

  Brannick::Core::Battle::FactoryGridItems Items;
  Brannick::Setup::BattleDataFactory Battles{Services};
};

// Plays with auto battle until the end, but no more than this many moves. Returns the events of the
// battle as text.
std::string PlayByItself(Brannick::Setup::VanticBattleGameConfig& battle, int moves = 300);
bool IsWon(const std::string& records);
