#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/combat/heroes/battle_hero.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/battle_objects.h"
#include "battle/engine/controllers/element_color_damage_modifiers.h"
#include "battle/engine/controllers/enemies_turn.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/controllers/grid_commands_processor.h"
#include "battle/engine/core/combo_multiplier.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/matches_counter.h"

namespace Brannick::Core::Battle {

struct WholeBattleRules {
  enum class Damage { Sum, Highest, Average, Weights };

  bool MergeBombs = true;
  bool FallBetweenBombs = false;
  bool RotateBombs = true;
  bool GravityUp = false;
  bool ProjectilePerTile = false;
  bool LoopWaves = false;
  Damage DamageOf = Damage::Sum;
  double ManaEnemyGainPerTurn = 2;
  // Without luck and colour rules, a match of 4 with equal attack and defence deals 50 damage.
  GridAttackParameters Attack = {.ManaEnemyGainPerDamage = 1,
                                 .AttackRandomMin = 1,
                                 .AttackRandomMax = 1,
                                 .AttackLinearCoefficient = 50,
                                 .AttackPowerCoefficient = 1.35,
                                 .AttackCriticalValueCoefficient = 1,
                                 .AttackBaseAmountBlocks = 4,
                                 .AttackPowerAmountBlocks = 1.2,
                                 .ExtraManaGhosting = 0.5,
                                 .BlockMatchManaBase = 1,
                                 .BlockMatchManaCoefficient = 1};
  EnemiesAttackParameters EnemiesAttack = {.AttackRateRemovePerTurn = -1,
                                           .AttackRandomMin = 1,
                                           .AttackRandomMax = 1,
                                           .LinearCoefficient = 100,
                                           .AttackPowerCoefficient = 1.35,
                                           .AttackCriticalValueCoefficient = 2};
  List<ElementColorDamageModifiers::Rule> ColorRules;
  std::optional<SuddenDeathData> SuddenDeath;
  std::optional<std::int32_t> Moves;  // moves in a goal battle; null for a normal battle
  std::int32_t AddMovesOnTry = 5;
};

// A complete battle with real objects only, on the caller's grid. Heroes, enemies, consumables and
// goals are added before it starts.
class WholeBattle {
 public:
  explicit WholeBattle(BattleGrid& grid, WholeBattleRules rules = {});
  WholeBattle(const WholeBattle&) = delete;

  BattleHero& AddHero(const BattleHeroData& data);
  // Adds an enemy to the last wave. Call AddWave before the first enemy.
  BattleEnemyHero& AddEnemy(const BattleHeroData& data, const BattleEnemyHeroData& enemyData);
  void AddWave() { _enemies.emplace_back(); }
  BattleConsumableItem& AddConsumable(Ref<ISkill> skill, std::uint32_t count);
  void AddGoal(Goal& goal) { _goals.push_back(&goal); }
  GameControllerBase& Start();

  GameControllerBase& Controller() { return *_controller; }
  IGameConfig& Config() { return _controller->GameConfig(); }
  Battle::GridController& GridController() { return *_gridController; }
  BattleGrid& Grid() { return _grid; }

  ComboMultiplier combo{0, 0.5};
  MatchesCounter matches;
  MarkedTarget markedTarget;
  Battle::TriggersManager triggers;
  ElementColorDamageModifiers colorRules;
  BattleObjects objects;

 private:
  IBombsController& MakeBombs();
  Battle::GridController& MakeGridController();
  IEnemiesWaves& MakeWaves();
  GridCommandsProcessorBase& MakeProcessor(BattlePlayerHeroes& team, IEnemiesWaves& waves);
  AutoBattleManager& MakeAutoBattle(BattlePlayerHeroes& team);

  BattleGrid& _grid;
  WholeBattleRules _rules;
  Battle::GridController* _gridController = nullptr;
  HeroList _heroes;
  std::vector<EnemyList> _enemies;
  List<BattleConsumableInfo*> _consumables;
  List<Goal*> _goals;
  GameControllerBase* _controller = nullptr;
};

}  // namespace Brannick::Core::Battle
