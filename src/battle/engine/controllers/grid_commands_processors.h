#pragma once

#include <utility>

#include "battle/engine/controllers/grid_commands_processor.h"

// How the heroes of one colour share an attack.
namespace Brannick::Core::Battle {

// Each strikes with its own power.
class GridCommandsProcessorSumDamage final : public GridCommandsProcessorBase {
 public:
  using GridCommandsProcessorBase::GridCommandsProcessorBase;

 private:
  List<Damage> CalculateDamagesForExistingHeroes(const Attack& attack, IBattleEnemyHero& defender,
                                                 const ColorRule& rule) override;
};

// They share one power evenly; the first takes what is left over.
class GridCommandsProcessorSharedDamage : public GridCommandsProcessorBase {
 public:
  using GridCommandsProcessorBase::GridCommandsProcessorBase;

 protected:
  ~GridCommandsProcessorSharedDamage() = default;

  virtual std::int64_t GetPower(HeroSpan attackers, ElementColor defenderColor) const = 0;

 private:
  List<Damage> CalculateDamagesForExistingHeroes(const Attack& attack, IBattleEnemyHero& defender,
                                                 const ColorRule& rule) final;
};

class GridCommandsProcessorHighestDamage final : public GridCommandsProcessorSharedDamage {
 public:
  using GridCommandsProcessorSharedDamage::GridCommandsProcessorSharedDamage;

 private:
  std::int64_t GetPower(HeroSpan attackers, ElementColor defenderColor) const override;
};

class GridCommandsProcessorAverageDamage final : public GridCommandsProcessorSharedDamage {
 public:
  using GridCommandsProcessorSharedDamage::GridCommandsProcessorSharedDamage;

 private:
  std::int64_t GetPower(HeroSpan attackers, ElementColor defenderColor) const override;
};

// The strongest strikes with its power times the first weight, the next with the second one.
class GridCommandsProcessorDamageWithWeights final : public GridCommandsProcessorBase {
 public:
  GridCommandsProcessorDamageWithWeights(
      IGrid& grid, IBattlePlayerHeroes& playerHeroes, IEnemiesWaves& enemiesWaves,
      const IElementColorDamageModifiers& elementColorDamageModifiers,
      IComboMultiplier& comboMultiplier, const GridAttackParameters& parameters,
      MatchesCounter& matchesCounter, List<double> damageWeights)
      : GridCommandsProcessorBase(grid, playerHeroes, enemiesWaves, elementColorDamageModifiers,
                                  comboMultiplier, parameters, matchesCounter),
        _damageWeights(std::move(damageWeights)) {}

 private:
  List<Damage> CalculateDamagesForExistingHeroes(const Attack& attack, IBattleEnemyHero& defender,
                                                 const ColorRule& rule) override;
  // 1 beyond the last weight.
  double GetWeight(std::size_t place) const;

  List<double> _damageWeights;
};

}  // namespace Brannick::Core::Battle
