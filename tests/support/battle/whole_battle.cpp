/*
 * Builds a complete battle on a given grid, choosing the classes by the rules. The constructor
 * makes the grid controller with its bombs, gravity and projectiles. Heroes, enemies and
 * consumables are then collected in lists, and `Start` builds the team, waves and processors from
 * them and returns the game controller. The parts refer to one another, so they are made in
 * `objects` and passed on by reference.
 */
#include "tests/support/battle/whole_battle.h"

#include <utility>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_configs.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/controllers/grid_commands_processors.h"
#include "battle/engine/controllers/statuses_processors.h"
#include "battle/engine/controllers/target_selectors.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"

namespace Brannick::Core::Battle {

// Members are initialised in the order of their declaration, so `colorRules` has to be declared
// before `_rules`, whose initialiser moves from `rules`.
WholeBattle::WholeBattle(BattleGrid& grid, WholeBattleRules rules)
    : colorRules(rules.ColorRules), _grid(grid), _rules(std::move(rules)) {
  // Needs `_grid` and `_rules`, which are set by now. The result is kept for `Start`, which puts
  // it into the game config.
  _gridController = &MakeGridController();
}

IBombsController& WholeBattle::MakeBombs() {
  IRandom& random = _grid.Random();
  IBombsControllerConfig* config = nullptr;
  // The same flag picks the controller at the end, so that the config and the controller are of
  // the same kind.
  if (_rules.MergeBombs) {
    config = &objects.Make<BombsControllerWithCombinationsConfig>(
        random, BombsParameters{.RotateDiodeBomb = _rules.RotateBombs,
                                .DiodeBomb = {5, 6},
                                .RadialBomb = {7, 8},
                                .ColorBomb = {9, 1000}});
  } else {
    // Two more bombs are set here than with merging. `CrossBomb` takes {9, 9}, and `ColorBomb`
    // starts at 10 instead of 9, so the pairs don't overlap.
    config = &objects.Make<BombsControllerWithoutCombinationsConfig>(
        random, BombsParameters{.RotateDiodeBomb = _rules.RotateBombs,
                                .SmallCrossBombCreateProjectile = true,
                                .DiodeBomb = {5, 6},
                                .RadialBomb = {7, 8},
                                .ColorBomb = {10, 1000},
                                .SmallCrossBomb = {4, 4},
                                .CrossBomb = {9, 9}});
  }
  // The behaviour is chosen apart from the merging rule, so all four combinations of the two flags
  // can be built. Either class works with the config made above.
  IBombDestroyBehaviourController* behaviour = nullptr;
  if (_rules.FallBetweenBombs) {
    behaviour = &objects.Make<BombDestroyBehaviourWithGravityController>(*config);
  } else {
    behaviour = &objects.Make<BombDestroyBehaviourWithoutGravityController>(*config);
  }
  if (_rules.MergeBombs) {
    return objects.Make<BombsControllerWithCombinations>(_grid, *config, *behaviour);
  }
  return objects.Make<BombsControllerWithoutCombinations>(_grid, *config, *behaviour);
}

GridController& WholeBattle::MakeGridController() {
  CommandsGatherer& gatherer = _grid.CommandsGatherer();
  // Made once and first, because the projectiles and the grid controller must share the same bombs
  // controller.
  IBombsController& bombs = MakeBombs();
  SimpleBaseGravityController* gravity = nullptr;
  if (_rules.GravityUp) {
    gravity = &objects.Make<GravityUpController>(_grid);
  } else {
    gravity = &objects.Make<GravityDownController>(_grid);
  }
  // A pointer to the base class lets either branch supply the object. Both classes take the same
  // three arguments.
  BaseProjectilesController* projectiles = nullptr;
  if (_rules.ProjectilePerTile) {
    projectiles = &objects.Make<MultipleProjectilesController>(_grid, gatherer, bombs);
  } else {
    projectiles = &objects.Make<OneProjectileController>(_grid, gatherer, bombs);
  }
  auto& poison = objects.Make<PoisonController>(_grid, _grid.Random());
  auto& replace = objects.Make<GridRandomReplaceDefault>();
  return objects.Make<Battle::GridController>(_grid, *gravity, bombs, *projectiles, poison,
                                              replace);
}

// Heroes have to be added before `Start`, which builds the team from `_heroes`. They share the
// grid's gatherer and random source, so their events and draws join those of the board.
BattleHero& WholeBattle::AddHero(const BattleHeroData& data) {
  auto& hero = objects.Make<BattleHero>(_grid.CommandsGatherer(), _grid.Random(), data);
  _heroes.push_back(&hero);
  return hero;
}

BattleEnemyHero& WholeBattle::AddEnemy(const BattleHeroData& data,
                                       const BattleEnemyHeroData& enemyData) {
  auto& enemy =
      objects.Make<BattleEnemyHero>(_grid.CommandsGatherer(), _grid.Random(), data, enemyData);
  // The enemy joins the last wave, so `_enemies` must already contain a list: calling `back()` on
  // an empty one is undefined.
  _enemies.back().push_back(&enemy);
  return enemy;
}

// Returns the item itself, while the info object with the count goes into the list that `Start`
// uses.
BattleConsumableItem& WholeBattle::AddConsumable(Ref<ISkill> skill, std::uint32_t count) {
  auto& item = objects.Make<BattleConsumableItem>(std::move(skill));
  _consumables.push_back(
      &objects.Make<BattleConsumableInfo>(_grid.CommandsGatherer(), count, item));
  return item;
}

IEnemiesWaves& WholeBattle::MakeWaves() {
  List<EnemiesWave*> waves;
  // Makes one wave per list and keeps their order, so two lists with three and one enemies give a
  // wave of three and then a wave of one.
  for (const EnemyList& enemies : _enemies)
    waves.push_back(&objects.Make<EnemiesWave>(enemies));
  if (_rules.LoopWaves) return objects.Make<EnemiesWavesLoop>(waves, 1.5f);
  return objects.Make<EnemiesWavesNoLoop>(waves);
}

GridCommandsProcessorBase& WholeBattle::MakeProcessor(BattlePlayerHeroes& team,
                                                      IEnemiesWaves& waves) {
  // Takes the caller's team and waves, so that the processor works on the same objects as the rest
  // of the battle.
  const GridAttackParts parts{.Grid = _grid,
                              .PlayerHeroes = team,
                              .EnemiesWaves = waves,
                              .ElementColorDamageModifiers = colorRules,
                              .ComboMultiplier = combo,
                              .MatchesCounter = matches,
                              .Parameters = _rules.Attack};
  switch (_rules.DamageOf) {
    case WholeBattleRules::Damage::Highest:
      return objects.Make<GridCommandsProcessorHighestDamage>(parts);
    case WholeBattleRules::Damage::Average:
      return objects.Make<GridCommandsProcessorAverageDamage>(parts);
    case WholeBattleRules::Damage::Weights:
      return objects.Make<GridCommandsProcessorDamageWithWeights>(
          parts, List<double>{1, 0.8, 0.6, 0.4, 0.2});
    // Sums the damage for any value that has no case above.
    default:
      return objects.Make<GridCommandsProcessorSumDamage>(parts);
  }
}

AutoBattleManager& WholeBattle::MakeAutoBattle(BattlePlayerHeroes& team) {
  // Both controllers get the same team as the battle, and the one for the board comes first in the
  // list.
  const List<IAutoBattleController*> controllers{&objects.Make<AutoBattleController>(_grid, team),
                                                 &objects.Make<AutoUseSkillsController>(team)};
  return objects.Make<AutoBattleManager>(controllers, _grid.CommandsGatherer());
}

// Call this after adding all heroes, enemies, consumables and goals. Another call would build a
// second team, waves and controller around the same heroes and grid controller, and `_controller`
// would then point to the newer one.
GameControllerBase& WholeBattle::Start() {
  auto& team = objects.Make<BattlePlayerHeroes>(_heroes);
  // Kept in a variable because several parts below need the same waves. Calling `MakeWaves` for
  // each of them would give them separate objects.
  IEnemiesWaves& waves = MakeWaves();
  auto& selector = objects.Make<RandomTargetSelector>(_grid.Random());
  // The initialisers run in the order written, so the team, waves and selector that they use have
  // to exist before this point.
  const GameConfigParts parts{
      .CommandsGatherer = _grid.CommandsGatherer(),
      .GridController = *_gridController,
      .GridCommandsProcessor = MakeProcessor(team, waves),
      .BattlePlayerHeroes = team,
      .EnemiesWaves = waves,
      .EnemiesStatusesProcessor = objects.Make<EnemiesStatusesProcessor>(waves),
      .PlayerHeroesStatusesProcessor = objects.Make<PlayerHeroesStatusesProcessor>(team),
      .EnemiesAbilityProcessor =
          objects.Make<EnemiesAbilityProcessor>(team, waves, _grid, _rules.ManaEnemyGainPerTurn),
      .EnemiesAttackProcessor =
          objects.Make<EnemiesAttackProcessor>(team, waves, selector, _rules.EnemiesAttack),
      .EnemyMarkedTarget = markedTarget,
      .BattleConsumablesInfo = objects.Make<BattleConsumablesInfo>(_consumables),
      .AutoBattleManager = MakeAutoBattle(team),
      .BattleMovesRecorder = objects.Make<BattleMovesRecorder>(),
      .TriggersManager = triggers,
      .SuddenDeathData = _rules.SuddenDeath,
  };
  // A move limit selects the game with goals. Without one, `_goals` and `AddMovesOnTry` have no
  // effect here. The test is for whether a limit is set, not for its value, if `Moves` is an
  // optional: a limit of 0 would still select goals.
  if (_rules.Moves) {
    auto& config = objects.Make<GameConfigGoals>(parts, *_rules.Moves, objects.Make<Goals>(_goals));
    _controller = &objects.Make<GameControllerGoals>(config, _rules.AddMovesOnTry);
  } else {
    _controller = &objects.Make<GameControllerNormal>(objects.Make<GameConfig>(parts));
  }
  return *_controller;
}

}  // namespace Brannick::Core::Battle
