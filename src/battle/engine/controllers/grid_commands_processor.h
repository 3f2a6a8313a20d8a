#pragma once

#include <cstdint>

#include "battle/combat/skills/invoker.h"
#include "battle/engine/controllers/blocking_projectiles_objects.h"
#include "battle/engine/controllers/cache_enemies.h"
#include "battle/engine/controllers/turn_processors.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

class CommandDestroyItem;
class CommandMatchColorItems;
class MatchesCounter;

// A blow deals linear * (factor * attack / defence) ^ power, times what colour, combo and the size
// of the match add.
struct GridAttackParameters {
  double ManaEnemyGainPerDamage = 0;  // for the defender, with every attack
  double AttackRandomMin = 0;         // the factor is drawn between these
  double AttackRandomMax = 0;
  double AttackLinearCoefficient = 0;
  double AttackPowerCoefficient = 0;
  double AttackCriticalValueCoefficient = 0;  // what a critical hit adds
  double AttackBaseAmountBlocks = 0;          // the size of a match that adds nothing
  double AttackPowerAmountBlocks = 0;
  double ExtraManaGhosting = 0;  // more mana for an attack that finds no target
  // The attack of a colour without heroes. When one of them is 0, each tile takes one health.
  std::int64_t MissingColorHeroDamage = 0;
  double MissingAttackMultiplier = 0;
  double BlockMatchManaBase = 0;  // the size of a match that gives one mana
  double BlockMatchManaCoefficient = 0;
};

// Walks the records of an action: each matched group, and each colour tile that was destroyed
// otherwise, attacks the enemy over its column.
class GridCommandsProcessorBase : public IGridCommandsProcessor {
 public:
  GridCommandsProcessorBase(IGrid& grid, IBattlePlayerHeroes& playerHeroes,
                            IEnemiesWaves& enemiesWaves,
                            const IElementColorDamageModifiers& elementColorDamageModifiers,
                            IComboMultiplier& comboMultiplier,
                            const GridAttackParameters& parameters, MatchesCounter& matchesCounter);

  void ProcessCommandsFromGrid() final;

 protected:
  ~GridCommandsProcessorBase() = default;

  struct Attack {
    ElementColor Color;
    std::int64_t AmountBlocks;
    HeroSpan Attackers;  // all heroes of the colour, dead ones included
  };
  // What the colours of an attack and its defender make of a blow.
  struct ColorRule {
    ChangeHealthType Type;
    double Multiplier;
  };
  struct Damage {
    ChangeHealthType Type;
    std::int64_t Value;  // negative, 0 for a miss
    Battle::Invoker Invoker;
  };

  // The blows of the attackers, of whom there is at least one.
  virtual List<Damage> CalculateDamagesForExistingHeroes(const Attack& attack,
                                                         IBattleEnemyHero& defender,
                                                         const ColorRule& rule) = 0;
  // The blow of a hero that strikes with this power.
  Damage CalculateDamageFromOneAttacker(IBattleHero& attacker, std::int64_t attackPower,
                                        const Attack& attack, IBattleEnemyHero& defender,
                                        const ColorRule& rule);

 private:
  void ProcessCommandMatchColorItems(const CommandMatchColorItems& command);
  void ProcessCommandDestroyItem(const CommandDestroyItem& command,
                                 const CommandDestroyItem* parent);
  void ProcessCommandUseSkill(const CommandUseSkill& command);
  void ProcessDestroyedItems(const CommandList& commands, const CommandDestroyItem* parent);

  // Adds the records of an attack.
  void DamageEnemies(Point2Int position, ElementColor color, std::int64_t amountBlocks,
                     CommandList& attacks);
  void DamageEnemy(const Attack& attack, IBattleEnemyHero& defender, CommandList& commands);
  List<Damage> CalculateDamages(const Attack& attack, IBattleEnemyHero& defender);
  Damage CalculateDamagesForMissingHero(const Attack& attack, IBattleEnemyHero& defender,
                                        const ColorRule& rule);
  bool IsNewMissingMechanics() const;
  // The health change of a blow that does not miss.
  std::int64_t GetBlow(double attackPower, double defensePower, double colorMultiplier,
                       bool isCritical, std::int64_t amountBlocks);
  // One record for each kind of hit.
  void SendChangeHealthCommands(IBattleEnemyHero& defender, CommandList& commands,
                                const List<Damage>& damages, std::int64_t health);
  void AddManaGainForAttackers(const Attack& attack, double factor, CommandList& commands);

  IRandom& _random;
  ICommandsGatherer& _commandsGatherer;
  IBattlePlayerHeroes& _playerHeroes;
  IEnemiesWaves& _enemiesWaves;
  const IElementColorDamageModifiers& _elementColorDamageModifiers;
  IComboMultiplier& _comboMultiplier;
  MatchesCounter& _matchesCounter;
  GridAttackParameters _parameters;

  // Of the present action.
  BlockingProjectilesObjects _blockingProjectilesObjects;
  CacheEnemies _cachedEnemies;
  List<const IItem*> _destroyedItemsByMatching;
};

}  // namespace Brannick::Core::Battle
