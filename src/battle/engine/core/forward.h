#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/core/pool.h"
#include "battle/engine/core/shared.h"

namespace Brannick::Core::Battle {

struct ClassDescription;
struct Point2Int;
class IRandom;

// What exists in one form only has no interface besides: the names with an I are those of the
// class.
class ICommand;
class CommandList;
class CommandsGatherer;
using ICommandsGatherer = CommandsGatherer;
class ComboMultiplier;
using IComboMultiplier = ComboMultiplier;
struct CommandUseSkill;
class ItemBase;
using IItem = ItemBase;
class ItemBaseWithStatesBase;
using IItemWithStates = ItemBaseWithStatesBase;
struct ItemClass;
class Slot;
using ISlot = Slot;
class BattleGrid;
using IGrid = BattleGrid;
class ColorItem;
class ItemsGenerator;
class BombBase;
class DiodeBomb;

class SimpleBaseGravityController;
using IGravity = SimpleBaseGravityController;
class GridController;
using IGridController = GridController;
class PoisonController;
using IPoisonController = PoisonController;
class BaseProjectilesController;
using IProjectilesController = BaseProjectilesController;
class IGridRandomReplace;
class IBombsController;
class IBombsControllerConfig;
class IBombDestroyBehaviourController;

class IGameConfig;
class IGameConfigGoals;
class GameControllerBase;
using IGameController = GameControllerBase;
class Goal;
using IGoal = Goal;
class Goals;
using IGoals = Goals;
class SuddenDeathController;
class EnemiesWave;
using IEnemiesWave = EnemiesWave;
class IEnemiesWaves;
class IElementColorDamageModifiers;
class GridCommandsProcessorBase;
using IGridCommandsProcessor = GridCommandsProcessorBase;
class EnemiesStatusesProcessor;
using IEnemiesStatusesProcessor = EnemiesStatusesProcessor;
class PlayerHeroesStatusesProcessor;
using IPlayerHeroesStatusesProcessor = PlayerHeroesStatusesProcessor;
class EnemiesAbilityProcessor;
using IEnemiesAbilityProcessor = EnemiesAbilityProcessor;
class EnemiesAttackProcessor;
using IEnemiesAttackProcessor = EnemiesAttackProcessor;
class BattleConsumableItem;
using IBattleConsumableItem = BattleConsumableItem;
class BattleConsumableInfo;
using IBattleConsumableInfo = BattleConsumableInfo;
class BattleConsumablesInfo;
using IBattleConsumablesInfo = BattleConsumablesInfo;
class IAutoBattleController;
class AutoBattleManager;
using IAutoBattleManager = AutoBattleManager;
class BattleMovesRecorder;
using IBattleMovesRecorder = BattleMovesRecorder;
struct SuddenDeathData;

class IBattleHero;
class IBattleEnemyHero;
class BattlePlayerHeroes;
using IBattlePlayerHeroes = BattlePlayerHeroes;
class IHealth;
class IMana;
class IAttackPower;
class IDefensePower;
class IAttackRate;
class IAccuracy;
class ICriticalChance;
class IStatus;
class IStatusesManager;

class ISkill;
class ISkillCaster;
class ISkillTarget;
class ISkillBehaviour;
class SkillTargetsBase;
using ISkillTargets = SkillTargetsBase;
class EffectsChain;
using IEffectsChain = EffectsChain;
class Conditions;
using IConditions = Conditions;
class MarkedTarget;
using IMarkedTarget = MarkedTarget;
class TriggersManager;
using ITriggersManager = TriggersManager;
class BattleContext;
class BattleContextTarget;
struct TargetsDTO;

using ItemList = List<Ref<IItem>>;
using SlotsList = List<ISlot*>;
using HeroList = List<IBattleHero*>;
using EnemyList = List<IBattleEnemyHero*>;
// Somebody else's list of heroes, read only.
using HeroSpan = std::span<IBattleHero* const>;
using EnemySpan = std::span<IBattleEnemyHero* const>;
// One list for each effects chain of a skill, in it one entry for each effect.
using SkillTargetsList = List<List<TargetsDTO>>;

}  // namespace Brannick::Core::Battle
