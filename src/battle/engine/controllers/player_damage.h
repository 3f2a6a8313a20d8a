#pragma once

#include <cstdint>

#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

// What the player's attacks deal, and how the heroes of one colour share an attack.
namespace Brannick::Core::Battle {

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

// What the player's attacks of one battle work with.
struct GridAttackParts {
  BattleGrid& Grid;
  BattlePlayerHeroes& PlayerHeroes;
  IEnemiesWaves& EnemiesWaves;
  const IElementColorDamageModifiers& ElementColorDamageModifiers;
  Battle::ComboMultiplier& ComboMultiplier;
  Battle::MatchesCounter& MatchesCounter;
  GridAttackParameters Parameters;
};

// What a match, or a tile that was destroyed otherwise, strikes with.
struct PlayerAttack {
  ElementColor Color;
  std::int64_t AmountBlocks;
  HeroSpan Attackers;  // all heroes of the colour, dead ones included
};

struct PlayerBlow {
  ChangeHealthType Type;
  std::int64_t Value;     // negative, 0 for a miss
  IBattleHero* Attacker;  // none for a colour without heroes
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

  // Who strikes with what power, in this order. There is at least one attacker.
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
