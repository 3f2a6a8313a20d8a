#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/core/pool.h"
#include "battle/engine/core/shared.h"

namespace Brannick::Core::Battle {

struct ClassDescription;
struct Point2Int;
class IRandom;

// The board and the records exist in one form only, so their interfaces are the classes themselves.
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

class IGravity;
class IGridController;
class IBombsController;
class IBombsControllerConfig;
class IBombDestroyBehaviourController;

class IGameConfig;
class IGameConfigGoals;
class IGameController;
class IGoal;
class IGoals;
class SuddenDeathController;
class IEnemiesWave;
class IEnemiesWaves;
class IElementColorDamageModifiers;
class GridCommandsProcessorBase;
using IGridCommandsProcessor = GridCommandsProcessorBase;
class IEnemiesStatusesProcessor;
class IPlayerHeroesStatusesProcessor;
class IEnemiesAbilityProcessor;
class IEnemiesAttackProcessor;
class IBattleConsumableItem;
class IBattleConsumableInfo;
class IBattleConsumablesInfo;
class IAutoBattleController;
class IAutoBattleManager;
class IBattleMovesRecorder;
struct SuddenDeathData;

class IBattleHero;
class IBattleEnemyHero;
class IBattlePlayerHeroes;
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
class IConditions;
class IMarkedTarget;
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
