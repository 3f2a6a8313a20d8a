/*
 * Creates the controllers for gravity, bombs, projectiles and the game itself, choosing each class
 * by a number in the battle parameters. An unknown number is logged and gives null, which callers
 * must check before they go on. The order matters: projectiles need a finished bombs controller,
 * and a game controller takes parts that were prepared beforehand. For a game with goals, the
 * goals are built from the parameters first and then handed to the configuration. The battle's
 * BattleObjects make all these objects, so the functions return plain pointers.
 */
#include "battle/setup/rules/rules_factories.h"

#include "base/format.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/projectiles.h"
#include "battle/setup/grids/grid_tiles.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

using Battle::BattleObjects;
using Tables::BattleParams;

Battle::IBombDestroyBehaviourController* GetBombsDestroyBehaviourController(
    BattleObjects& battle, const BattleParams& params,
    const Battle::IBombsControllerConfig& config) {
  switch (params.BombsDestroyBehaviour()) {
    case 0:
      return &battle.Make<Battle::BombDestroyBehaviourWithoutGravityController>(config);
    case 1:
      return &battle.Make<Battle::BombDestroyBehaviourWithGravityController>(config);
    default:
      GLog::Error(
          Base::Format("Wrong BombsDestroyBehaviour type: {0}", params.BombsDestroyBehaviour()));
      return nullptr;
  }
}

// Makes the configuration first, because both the destroy behaviour and the controller refer to
// it. If the behaviour is unknown, no controller is made: a BombsDestroyBehaviour of 2 gives null
// here, even if the number of the bombs controller itself is valid.
template <class Controller, class Config>
Battle::IBombsController* MakeBombsController(BattleObjects& battle, const BattleParams& params,
                                              Battle::BattleGrid& grid,
                                              const Battle::BombsParameters& bombs) {
  // Uses the grid's own random source instead of a separate one.
  auto& config = battle.Make<Config>(grid.Random(), bombs);
  auto* const behaviour = GetBombsDestroyBehaviourController(battle, params, config);
  return behaviour ? &battle.Make<Controller>(grid, config, *behaviour) : nullptr;
}

// Reads the BombsController0 group of parameters. The fields for cross bombs aren't set here and
// keep the defaults of the structure.
Battle::BombsParameters BombsThatCombine(const BattleParams& params) {
  return {.RotateDiodeBomb = params.RotateDiodeBomb(),
          .DiodeBomb = {params.BombsController0DiodeMin(), params.BombsController0DiodeMax()},
          .RadialBomb = {params.BombsController0RadialMin(), params.BombsController0RadialMax()},
          .ColorBomb = {params.BombsController0ColorMin(), params.BombsController0ColorMax()}};
}

// Reads the BombsController1 group, which also covers both cross bombs. Only RotateDiodeBomb is
// shared with the other group.
Battle::BombsParameters SingleBombs(const BattleParams& params) {
  return {.RotateDiodeBomb = params.RotateDiodeBomb(),
          .SmallCrossBombCreateProjectile = params.BombsController1SmallCrossBombCreateProjectile(),
          .DiodeBomb = {params.BombsController1DiodeMin(), params.BombsController1DiodeMax()},
          .RadialBomb = {params.BombsController1RadialMin(), params.BombsController1RadialMax()},
          .ColorBomb = {params.BombsController1ColorMin(), params.BombsController1ColorMax()},
          .SmallCrossBomb = {params.BombsController1SmallCrossMin(),
                             params.BombsController1SmallCrossMax()},
          .CrossBomb = {params.BombsController1CrossMin(), params.BombsController1CrossMax()}};
}

}  // namespace

Battle::SimpleBaseGravityController* GravityControllerFactory::GetController(
    BattleObjects& battle, const BattleParams& params, Battle::BattleGrid& grid) {
  // 0 moves items up and 1 moves them down.
  switch (params.Gravity()) {
    case 0:
      return &battle.Make<Battle::GravityUpController>(grid);
    case 1:
      return &battle.Make<Battle::GravityDownController>(grid);
    default:
      GLog::Error(Base::Format("Gravity controller type: {0} is not supported", params.Gravity()));
      return nullptr;
  }
}

Battle::IBombsController* BombsControllerFactory::GetBombsController(BattleObjects& battle,
                                                                     const BattleParams& params,
                                                                     Battle::BattleGrid& grid) {
  using namespace Core::Battle;
  // The number selects three things that belong together: the controller class, its configuration
  // class and the group of parameters. A new case has to supply all three.
  switch (params.BombsController()) {
    case 0:
      return MakeBombsController<BombsControllerWithCombinations,
                                 BombsControllerWithCombinationsConfig>(battle, params, grid,
                                                                        BombsThatCombine(params));
    case 1:
      return MakeBombsController<BombsControllerWithoutCombinations,
                                 BombsControllerWithoutCombinationsConfig>(battle, params, grid,
                                                                           SingleBombs(params));
    default:
      GLog::Error(
          Base::Format("Unknown type of bombs controller id: {0}", params.BombsController()));
      return nullptr;
  }
}

// Takes the bombs controller by reference, so a null from GetBombsController has to be handled
// before this call.
Battle::BaseProjectilesController* ProjectilesControllerFactory::GetProjectilesController(
    BattleObjects& battle, const BattleParams& params, Battle::BattleGrid& grid,
    Battle::IBombsController& bombs) {
  switch (params.ProjectilesController()) {
    case 0:
      return &battle.Make<Battle::OneProjectileController>(grid, grid.CommandsGatherer(), bombs);
    case 1:
      return &battle.Make<Battle::MultipleProjectilesController>(grid, grid.CommandsGatherer(),
                                                                 bombs);
    default:
      GLog::Error(Base::Format("Unknown type of projectiles controller id: {0}",
                               params.ProjectilesController()));
      return nullptr;
  }
}

// 0 is a game without goals, with the plain configuration. 1 needs goals and can also fail because
// of bad goal data, so null doesn't always mean an unknown number.
Battle::GameControllerBase* GameControllerFactory::GetGameController(
    const BattleParams& params, const Battle::GameConfigParts& parts) const {
  switch (params.GameController()) {
    case 0:
      return &_battle.Make<Battle::GameControllerNormal>(_battle.Make<Battle::GameConfig>(parts));
    case 1:
      return GetGoalsGameController(params, parts);
    default:
      GLog::Error(Base::Format("Unknown GameControllerType: {0}", params.GameController()));
      return nullptr;
  }
}

Battle::GameControllerBase* GameControllerFactory::GetGoalsGameController(
    const BattleParams& params, const Battle::GameConfigParts& parts) const {
  const std::size_t ids = params.GoalItemsIds().size();
  const std::size_t counts = params.GoalItemsCount().size();
  // Ids and counts are parallel lists. With 3 ids and 2 counts, MakeGoals would read a third count
  // beyond the end of its list, so a mismatch stops the creation here.
  if (ids != counts) {
    GLog::Error(
        Base::Format("Goal items count mismatch - id's length {0}, count length {1}", ids, counts));
    return nullptr;
  }
  // Made before the configuration, which takes the goals as an argument.
  auto& goals = _battle.Make<Battle::Goals>(MakeGoals(params));
  auto& config = _battle.Make<Battle::GameConfigGoals>(parts, params.GoalMovesToLoose(), goals);
  // The moves added on a continue come from the general game settings, not from the parameters of
  // this battle.
  return &_battle.Make<Battle::GameControllerGoals>(
      config, _dataRoot.GameSettings().BattleMovesToAddOnContinue());
}

// Relies on the caller's check that ids and counts have the same length. The goal for killed
// enemies comes first if its number isn't 0, followed by the items in the order of their ids.
Battle::List<Battle::Goal*> GameControllerFactory::MakeGoals(const BattleParams& params) const {
  Battle::List<Battle::Goal*> goals;
  if (params.GoalEnemiesToKill() != 0) {
    // This goal is described by the class of enemy heroes, whereas the goals below are described
    // by a concrete item.
    const Battle::List<const Battle::ClassDescription*> enemies{&Battle::IBattleEnemyHero::kClass};
    goals.push_back(&_battle.Make<Battle::Goal>(enemies, params.GoalEnemiesToKill()));
  }
  for (std::size_t i = 0; i < params.GoalItemsIds().size(); ++i) {
    const uint16_t id = params.GoalItemsIds()[i];
    if (const auto item = _dataRoot.GridTilesCache().GetItem(_factoryGridItems, id)) {
      goals.push_back(
          &_battle.Make<Battle::Goal>(Battle::ItemList{item}, params.GoalItemsCount()[i]));
    } else {
      // An unknown item is skipped and the battle still starts, so the list can be shorter than
      // the parameters suggest. With 5 enemies to kill and two ids, one of them unknown, the
      // result has two goals.
      GLog::Error(Base::Format("Can't find goal item with id: {0}, possible errors in battle", id));
    }
  }
  return goals;
}

}  // namespace Brannick::Setup
