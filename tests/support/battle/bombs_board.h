#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {

// How the bombs of a board behave.
struct BombRules {
  bool combinations = true;
  bool gravity = false;
  bool rotation = false;
};

// The bombs of a battle on a grid. The number of matched tiles decides which bomb they make:
// - 5 or 6: a line bomb
// - 7 or 8: a radial bomb
// - 9 or more: a colour bomb
//
// If bombs can't be combined, three numbers differ: 4 tiles make a small cross bomb, 9 a cross
// bomb, and 10 or more a colour bomb.
class BombsOfGrid final : public IGameConfig, public IGameConfigGoals {
 public:
  BombsOfGrid(BattleGrid& grid, BombRules rules);

  Battle::GridController& GridController() const override { return _self.controller; }
  Battle::CommandsGatherer& CommandsGatherer() const override {
    return _self._grid.CommandsGatherer();
  }
  // The battle is a goal battle if there are goals.
  const IGameConfigGoals* AsGoals() const override { return goals.HasGoals() ? this : nullptr; }
  Battle::Goals& Goals() const override { return _self.goals; }
  std::int64_t LeftMoves() const override { return 0; }
  void SetLeftMoves(std::int64_t) override {}

  Battle::BattlePlayerHeroes& BattlePlayerHeroes() const override { throw Missing(); }
  IEnemiesWaves& EnemiesWaves() const override { throw Missing(); }
  GridCommandsProcessorBase& GridCommandsProcessor() const override { throw Missing(); }
  Battle::EnemiesStatusesProcessor& EnemiesStatusesProcessor() const override { throw Missing(); }
  Battle::PlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor() const override {
    throw Missing();
  }
  Battle::EnemiesAbilityProcessor& EnemiesAbilityProcessor() const override { throw Missing(); }
  Battle::EnemiesAttackProcessor& EnemiesAttackProcessor() const override { throw Missing(); }
  MarkedTarget& EnemyMarkedTarget() const override { throw Missing(); }
  Battle::BattleConsumablesInfo& BattleConsumablesInfo() const override { throw Missing(); }
  Battle::AutoBattleManager& AutoBattleManager() const override { throw Missing(); }
  Battle::BattleMovesRecorder& BattleMovesRecorder() const override { throw Missing(); }
  Battle::TriggersManager& TriggersManager() const override { throw Missing(); }
  const Battle::SuddenDeathData* SuddenDeathData() const override { return nullptr; }

 private:
  static std::logic_error Missing() { return std::logic_error("not on a board of bombs"); }

  BombsOfGrid& _self = *this;  // lets const getters return objects that can change
  BattleGrid& _grid;
  BombsControllerWithCombinationsConfig _mergingConfig;
  BombsControllerWithoutCombinationsConfig _singleConfig;

 public:
  IBombsControllerConfig& config;

 private:
  BombDestroyBehaviourWithoutGravityController _standing;
  BombDestroyBehaviourWithGravityController _falling;
  IBombDestroyBehaviourController& _destroyBehaviour;
  BombsControllerWithCombinations _merging;
  BombsControllerWithoutCombinations _single;
  GravityDownController _gravity;

 public:
  IBombsController& bombs;

 private:
  OneProjectileController _projectiles;
  PoisonController _poison;
  GridRandomReplaceDefault _replace;

 public:
  Battle::GridController controller;
  Battle::Goals goals{{}};
};

// A board that is drawn as text, with working bombs.
class BombsBoard : public TestGrid {
 public:
  explicit BombsBoard(std::string_view picture, BombRules rules = {},
                      List<ItemProbability> generated = AllTiles())
      : TestGrid(picture, std::move(generated)), battle(grid, rules) {}

  // Taps a bomb and returns the resulting events as text.
  std::string Tap(std::int32_t x, std::int32_t y);

  BombsOfGrid battle;
};

// Describes the events of a battle in short. The effects of an event follow it in braces:
//
//   Destroy RB(1;0) {Impulse, Destroy CIR(0;0)}, Create VB(1;0)
std::string Story(const CommandList& commands);

}  // namespace Brannick::Core::Battle
