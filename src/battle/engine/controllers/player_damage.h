#pragma once

#include <cstdint>

#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

// The damage of the player's attacks, and how heroes of the same colour share an attack.
namespace Brannick::Core::Battle {

class MatchesCounter;

// A blow deals linear * (random * attack / defence) ^ power damage, multiplied by the factors for
// colour, combo and match size.
struct GridAttackParameters {
  double ManaEnemyGainPerDamage = 0;  // mana that an enemy gains from each attack
  double AttackRandomMin = 0;         // range of the random factor
  double AttackRandomMax = 0;
  double AttackLinearCoefficient = 0;
  double AttackPowerCoefficient = 0;
  double AttackCriticalValueCoefficient = 0;  // added to the colour's factor in a critical hit
  double AttackBaseAmountBlocks = 0;          // the match size that doesn't change the damage
  double AttackPowerAmountBlocks = 0;
  double ExtraManaGhosting = 0;  // 0.5 gives attackers 50% more mana if there is no enemy to hit
  // The attack power for colours without heroes. If this value or MissingAttackMultiplier is 0,
  // each tile deals 1 damage.
  std::int64_t MissingColorHeroDamage = 0;
  double MissingAttackMultiplier = 0;
  double BlockMatchManaBase = 0;  // the match size that gives each attacker 1 mana
  double BlockMatchManaCoefficient = 0;
};

// The parts of a battle that the player's attacks need.
struct GridAttackParts {
  BattleGrid& Grid;
  BattlePlayerHeroes& PlayerHeroes;
  IEnemiesWaves& EnemiesWaves;
  const IElementColorDamageModifiers& ElementColorDamageModifiers;
  Battle::ComboMultiplier& ComboMultiplier;
  Battle::MatchesCounter& MatchesCounter;
  GridAttackParameters Parameters;
};

// The attack of a match, or of a single tile that was destroyed in another way.
struct PlayerAttack {
  ElementColor Color;
  std::int64_t AmountBlocks;
  HeroSpan Attackers;  // all heroes of the colour, dead ones included
};

struct PlayerBlow {
  ChangeHealthType Type;
  std::int64_t Value;     // the health change: negative, or 0 for a miss
  IBattleHero* Attacker;  // null if the colour has no heroes
};

class PlayerDamage {
 public:
  explicit PlayerDamage(const GridAttackParts& parts);
  PlayerDamage(const PlayerDamage&) = delete;
  PlayerDamage& operator=(const PlayerDamage&) = delete;

  List<PlayerBlow> CalculateDamages(const PlayerAttack& attack, IBattleEnemyHero& defender);

 protected:
  struct Share {
    IBattleHero* Attacker;
    std::int64_t AttackPower;
  };

  ~PlayerDamage() = default;

  // Returns the attack power of each attacker, in the order in which they strike. `attackers` must
  // not be empty.
  virtual List<Share> ShareAttack(HeroSpan attackers, ElementColor defenderColor) const = 0;
  static List<Share> ShareEvenly(HeroSpan attackers, std::int64_t attackPower);

 private:
  // A blow that does not miss.
  struct Strike {
    std::int64_t AttackPower;
    std::int64_t DefensePower;
    double ColorModificator;
    std::int64_t AmountBlocks;
    bool IsCritical;
  };

  PlayerBlow CalculateDamageFromOneAttacker(const Share& share, const PlayerAttack& attack,
                                            IBattleEnemyHero& defender);
  PlayerBlow CalculateDamagesForMissingHero(const PlayerAttack& attack, IBattleEnemyHero& defender);
  bool IsNewMissingMechanics() const;

  std::int64_t GetHealthChange(const Strike& strike);
  double DrawBaseDamage(const Strike& strike);
  double GetCriticalBonus(const Strike& strike, double baseDamage) const;
  double GetSizeFactor(const Strike& strike) const;

  IRandom& _random;
  const IElementColorDamageModifiers& _elementColorDamageModifiers;
  const ComboMultiplier& _comboMultiplier;
  GridAttackParameters _parameters;
};

}  // namespace Brannick::Core::Battle
