#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "battle/setup/forward.h"
#include "data/tables/player/battle_setup.h"

namespace Brannick::Model {
class Level;
}

namespace Brannick::Setup {

class Combatants;

// Creates a battle from the server's last answer. All of its random numbers come from one seeded
// source, so the order of the steps affects the battle.
class BattleAssembly {
 public:
  // For the preview, the RandomItem placeholders of the grid are replaced in a simpler way than for
  // the fight.
  BattleAssembly(const BattleDataDefault& kind, uint16_t levelNo, bool isPreBattle);

  // Returns null and logs an error if something is missing.
  std::shared_ptr<VanticBattleGameConfig> Assemble();

 private:
  // Ends the assembly with an error.
  [[noreturn]] void Refuse(std::string_view why) const;
  [[noreturn]] void RefuseLevel(std::string_view why) const;

  void FindLevel();
  Battle::BattleGrid& MakeGrid();
  Battle::GridController& MakeGridController(Battle::BattleGrid& grid);
  Battle::GameControllerBase& MakeGameController();
  Battle::GridCommandsProcessorBase& MakeGridCommandsProcessor(Battle::BattleGrid& grid,
                                                               Battle::BattlePlayerHeroes& heroes,
                                                               Battle::IEnemiesWaves& waves);
  Battle::BattleConsumablesInfo& CreateBattleConsumables(Combatants& combatants);
  Battle::BattleConsumableInfo* ParseBattleConsumable(uint64_t referenceId, Combatants& combatants);
  Battle::AutoBattleManager& MakeAutoBattle(Battle::BattleGrid& grid,
                                            Battle::BattlePlayerHeroes& heroes);
  void AddRequests();
  void AddSides();
  void AddSettings();

  const BattleDataDefault& _kind;
  const Tables::BattleSetup _setup;
  const Tables::BattleParams _params;
  const bool _isPreBattle;
  std::shared_ptr<Model::Level> _level;
  const std::shared_ptr<VanticBattleGameConfig> _battle;
};

}  // namespace Brannick::Setup
