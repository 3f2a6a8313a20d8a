/*
 * Declares the battle's classes without defining them, so that headers can use them in pointers,
 * references and list aliases without including one another. Only the pool and the Ref header are
 * included, because the aliases need the List and Ref templates themselves. Code that calls a
 * member, creates an object or needs its size must include the header that defines the class.
 */
#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/core/pool.h"
#include "battle/engine/core/shared.h"

namespace Brannick::Core::Battle {

// Keep each struct or class keyword the same as in the definition. A mismatch is legal, but Clang
// can warn about it, and Microsoft's ABI makes the keyword part of mangled names, which can break
// linking.
struct ClassDescription;
// Incomplete here, so a header that stores a Point2Int by value has to include point2int.h.
struct Point2Int;
class IRandom;

class ICommand;
class CommandList;
class CommandsGatherer;
class ComboMultiplier;
struct CommandUseSkill;
class ItemBase;
class ItemBaseWithStatesBase;
struct ItemClass;
// SlotsList holds plain pointers, so clearing or destroying such a list leaves the slots
// themselves alone.
class Slot;
class BattleGrid;
// Base classes are not visible in a declaration like this one. A pointer to a derived class
// converts to a pointer to its base only where the full definition has been included.
class ColorItem;
class ItemsGenerator;
class BombBase;
class DiodeBomb;

class SimpleBaseGravityController;
class GridController;
class PoisonController;
class BaseProjectilesController;
class IGridRandomReplace;
// An enum can be declared ahead only because its underlying type is fixed here; the definition
// must name the same type.
enum class BombIconType : std::int32_t;
class IBombsController;
class IBombsControllerConfig;
class IBombDestroyBehaviourController;

class IGameConfig;
class IGameConfigGoals;
class GameControllerBase;
class Goal;
class Goals;
class SuddenDeathController;
class EnemiesWave;
class IEnemiesWaves;
class IElementColorDamageModifiers;
class GridCommandsProcessorBase;
class EnemiesStatusesProcessor;
class PlayerHeroesStatusesProcessor;
class EnemiesAbilityProcessor;
class EnemiesAttackProcessor;
class BattleConsumableItem;
class BattleConsumableInfo;
class BattleConsumablesInfo;
class IAutoBattleController;
class AutoBattleManager;
class BattleMovesRecorder;
struct SuddenDeathData;

class IBattleHero;
// A span converts only between pointers to the same class, so an EnemyList can't be passed as a
// HeroSpan, whatever the inheritance between the two.
class IBattleEnemyHero;
class BattlePlayerHeroes;
// IHealth and the similar names below are aliases, so a declaration such as `class IHealth;` in
// this namespace clashes with this header. Declare the real class instead.
class Health;
class Mana;
class AttackPower;
class DefensePower;
class AttackRate;
class Accuracy;
class CriticalChance;
class IStatus;
class StatusesManager;

class ISkill;
class ISkillCaster;
class ISkillTarget;
class ISkillBehaviour;
class SkillTargetsBase;
class EffectsChain;
class Conditions;
class MarkedTarget;
class TriggersManager;
class BattleContext;
class BattleContextTarget;
// SkillTargetsList stores these by value, so code that fills or destroys such a list needs the
// full definition.
struct TargetsDTO;

using ItemList = List<Ref<ItemBase>>;
using SlotsList = List<Slot*>;
using HeroList = List<IBattleHero*>;
using EnemyList = List<IBattleEnemyHero*>;
// A list of heroes that belongs to somebody else and is only read.
using HeroSpan = std::span<IBattleHero* const>;
using EnemySpan = std::span<IBattleEnemyHero* const>;
// The targets of a skill: for each effects chain, a list with one entry for each effect.
using SkillTargetsList = List<List<TargetsDTO>>;

// Aliases that look like interfaces, for classes with a single implementation. Nothing in this
// project uses them.
using IAccuracy = Accuracy;
using IAttackPower = AttackPower;
using IAttackRate = AttackRate;
using IAutoBattleManager = AutoBattleManager;
using IBattleConsumableInfo = BattleConsumableInfo;
using IBattleConsumableItem = BattleConsumableItem;
using IBattleConsumablesInfo = BattleConsumablesInfo;
using IBattleMovesRecorder = BattleMovesRecorder;
using IBattlePlayerHeroes = BattlePlayerHeroes;
using IComboMultiplier = ComboMultiplier;
using ICommandsGatherer = CommandsGatherer;
using IConditions = Conditions;
using ICriticalChance = CriticalChance;
using IDefensePower = DefensePower;
using IEffectsChain = EffectsChain;
using IEnemiesAbilityProcessor = EnemiesAbilityProcessor;
using IEnemiesAttackProcessor = EnemiesAttackProcessor;
using IEnemiesStatusesProcessor = EnemiesStatusesProcessor;
using IEnemiesWave = EnemiesWave;
using IGameController = GameControllerBase;
using IGoal = Goal;
using IGoals = Goals;
using IGravity = SimpleBaseGravityController;
using IGrid = BattleGrid;
using IGridCommandsProcessor = GridCommandsProcessorBase;
using IGridController = GridController;
using IHealth = Health;
using IItem = ItemBase;
using IItemWithStates = ItemBaseWithStatesBase;
using IMana = Mana;
using IMarkedTarget = MarkedTarget;
using IPlayerHeroesStatusesProcessor = PlayerHeroesStatusesProcessor;
using IPoisonController = PoisonController;
using IProjectilesController = BaseProjectilesController;
using ISkillTargets = SkillTargetsBase;
using ISlot = Slot;
using IStatusesManager = StatusesManager;
using ITriggersManager = TriggersManager;

}  // namespace Brannick::Core::Battle
