#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "battle/combat/heroes/attack_and_defense.h"
#include "battle/combat/heroes/attack_rate.h"
#include "battle/combat/heroes/chances.h"
#include "battle/combat/heroes/health.h"
#include "battle/combat/heroes/mana.h"
#include "battle/combat/heroes/statuses_manager.h"
#include "battle/combat/skills/skill_target.h"
#include "battle/engine/core/class_description.h"
#include "battle/engine/core/point2int.h"
#include "battle/engine/core/random.h"

namespace Brannick::Core::Battle {

enum class HeroClass : std::int32_t { Attacker = 0, Healer = 1, Tank = 2, Support = 3, Mage = 4 };

constexpr auto EnumNames(HeroClass) {
  using enum HeroClass;
  return std::to_array<Base::EnumEntry>({{Attacker, "Attacker"},
                                         {Healer, "Healer"},
                                         {Tank, "Tank"},
                                         {Support, "Support"},
                                         {Mage, "Mage"}});
}

// A hero of the player, or an enemy.
class IBattleHero : public ISkillCaster, public ISkillTarget {
 public:
  static constexpr ClassDescription kClass{"IBattleHero"};

  virtual const ClassDescription& Class() const = 0;
  IBattleHero* AsHero() final { return this; }
  // Returns this hero if it is an enemy, else null.
  virtual IBattleEnemyHero* AsEnemy() { return nullptr; }

  virtual Battle::CommandsGatherer& CommandsGatherer() const = 0;
  virtual IRandom& Random() const = 0;
  virtual ElementColor HeroColor() const = 0;
  virtual void SetHeroColor(ElementColor color) = 0;
  virtual Battle::HeroClass HeroClass() const = 0;
  virtual bool IsDied() const = 0;
  virtual Point2Int PositionForSkills() const = 0;
  virtual Battle::StatusesManager& StatusesManager() = 0;
  virtual IGameConfig& GameConfig() const = 0;
  virtual Battle::Health& Health() = 0;
  virtual Battle::AttackPower& AttackPower() = 0;
  virtual Battle::DefensePower& DefensePower() = 0;
  virtual Battle::Mana& Mana() = 0;
  virtual Battle::CriticalChance& CriticalChance() = 0;
  virtual Battle::Accuracy& Accuracy() = 0;
  virtual bool UseSkill(HeroSpan playerHeroes, EnemySpan enemyHeroes, BattleGrid& grid) = 0;
  virtual void Reset() = 0;
  // Must be called first, because changes of the hero's health, mana, statuses or skill need
  // `gameConfig`.
  virtual void AddAdditionalData(IGameConfig& gameConfig) = 0;

 protected:
  ~IBattleHero() = default;
};

class IBattleEnemyHero : public Described<IBattleEnemyHero, IBattleHero> {
 public:
  IBattleEnemyHero* AsEnemy() final { return this; }

  // If several enemies can be hit through a column, attacks only hit enemies with the lowest value.
  virtual std::int32_t HitPriority() const = 0;
  // The columns of the grid through which the enemy can be hit.
  virtual std::span<const std::int32_t> HitSlotXPositions() const = 0;
  virtual Battle::AttackRate& AttackRate() = 0;
  virtual bool IsObstacle() const = 0;
  virtual bool IsGhost() const = 0;

 protected:
  ~IBattleEnemyHero() = default;
};

}  // namespace Brannick::Core::Battle
