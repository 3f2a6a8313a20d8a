#pragma once

#include "battle/engine/controllers/battle_objects.h"
#include "battle/engine/controllers/game_configs.h"
#include "battle/setup/forward.h"
#include "data/tables/player/battle_setup.h"

namespace Brannick::Core::Battle {
class FactoryGridItems;
}
namespace Brannick::Data {
class DataRoot;
}

// These factories create the variants of the rules that the server chooses by numbers. The created
// objects belong to the battle. If a number is unknown, the functions log an error and return null.
namespace Brannick::Setup {

struct GravityControllerFactory {
  static Battle::SimpleBaseGravityController* GetController(
      Battle::BattleObjects& battle, const Tables::BattleParams& battleParams,
      Battle::BattleGrid& grid);
};

struct BombsControllerFactory {
  static Battle::IBombsController* GetBombsController(Battle::BattleObjects& battle,
                                                      const Tables::BattleParams& battleParams,
                                                      Battle::BattleGrid& grid);
};

struct ProjectilesControllerFactory {
  static Battle::BaseProjectilesController* GetProjectilesController(
      Battle::BattleObjects& battle, const Tables::BattleParams& battleParams,
      Battle::BattleGrid& grid, Battle::IBombsController& bombsController);
};

// Creates the controller of a normal battle, or of one with goals.
class GameControllerFactory {
 public:
  GameControllerFactory(Battle::BattleObjects& battle, Data::DataRoot& dataRoot,
                        const Battle::FactoryGridItems& factoryGridItems)
      : _battle(battle), _dataRoot(dataRoot), _factoryGridItems(factoryGridItems) {}

  Battle::GameControllerBase* GetGameController(const Tables::BattleParams& battleParams,
                                                const Battle::GameConfigParts& parts) const;

 private:
  Battle::GameControllerBase* GetGoalsGameController(const Tables::BattleParams& battleParams,
                                                     const Battle::GameConfigParts& parts) const;
  Battle::List<Battle::Goal*> MakeGoals(const Tables::BattleParams& battleParams) const;

  Battle::BattleObjects& _battle;
  Data::DataRoot& _dataRoot;
  const Battle::FactoryGridItems& _factoryGridItems;
};

}  // namespace Brannick::Setup
