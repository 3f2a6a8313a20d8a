#pragma once

#include <cstddef>
#include <utility>

#include "battle/engine/controllers/grid_commands_processor.h"

// Variants of PlayerDamage, which differ in how the heroes of one colour share an attack.
namespace Brannick::Core::Battle {

// Each hero strikes with his own power.
class SumDamage final : public PlayerDamage {
 public:
  using PlayerDamage::PlayerDamage;

 private:
  List<Share> ShareAttack(HeroSpan attackers, ElementColor defenderColor) const override;
};

// The highest attack power of the heroes is divided evenly among them. Here and in the next class,
// the first hero also gets the remainder.
class HighestDamage final : public PlayerDamage {
 public:
  using PlayerDamage::PlayerDamage;

 private:
  List<Share> ShareAttack(HeroSpan attackers, ElementColor defenderColor) const override;
};

// The average attack power of the heroes is divided evenly among them.
class AverageDamage final : public PlayerDamage {
 public:
  using PlayerDamage::PlayerDamage;

 private:
  List<Share> ShareAttack(HeroSpan attackers, ElementColor defenderColor) const override;
};

// The strongest hero strikes with his power times the first weight, the next one with his power
// times the second weight, and so on.
class DamageWithWeights final : public PlayerDamage {
 public:
  DamageWithWeights(const GridAttackParts& parts, List<double> damageWeights)
      : PlayerDamage(parts), _damageWeights(std::move(damageWeights)) {}

 private:
  List<Share> ShareAttack(HeroSpan attackers, ElementColor defenderColor) const override;
  // Returns 1 if there is no weight for `index`.
  double GetWeight(std::size_t index) const;

  List<double> _damageWeights;
};

template <typename Damage>
class GridCommandsProcessorOf final : public GridCommandsProcessorBase {
 public:
  template <typename... Own>
  explicit GridCommandsProcessorOf(const GridAttackParts& parts, Own&&... own)
      : GridCommandsProcessorBase(parts, _damage), _damage(parts, std::forward<Own>(own)...) {}

 private:
  Damage _damage;
};
using GridCommandsProcessorSumDamage = GridCommandsProcessorOf<SumDamage>;
using GridCommandsProcessorHighestDamage = GridCommandsProcessorOf<HighestDamage>;
using GridCommandsProcessorAverageDamage = GridCommandsProcessorOf<AverageDamage>;
using GridCommandsProcessorDamageWithWeights = GridCommandsProcessorOf<DamageWithWeights>;

}  // namespace Brannick::Core::Battle
