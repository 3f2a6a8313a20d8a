/*
 * Declares the heroes that fight in a battle, along with the plain data they are built from.
 * BattleHeroBase owns the stat objects and hands each a reference to the hero, through which they
 * reach the CommandsGatherer, the random numbers and the game configuration. The configuration
 * arrives after construction, through AddAdditionalData, and has to be there before a skill is
 * used or health changes. BattleHero adds nothing to the base, and BattleEnemyHero adds the
 * enemy's own data and countdown.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/skill_interface.h"

namespace Brannick::Core::Battle {

// The values with which a hero starts the battle.
struct BattleHeroData {
  ElementColor HeroColor = ElementColor::Red;
  // The type is qualified because the field's name hides it. The accessors of BattleHeroBase do
  // the same.
  Battle::HeroClass HeroClass = Battle::HeroClass::Attacker;
  Point2Int PositionForSkills = {};
  Ref<ISkill> Skill = {};                                    // may be null
  // The hero keeps this pointer without owning its target, which must outlive him.
  const IResists<ISkillBehaviour>* SkillsResists = nullptr;  // null if the hero resists nothing
  // Both the starting health and its maximum.
  std::int64_t Health = 0;
  std::int64_t AttackPower = 0;
  // The starting value of the defence against attacks and of the one against skills.
  std::int64_t DefensePower = 0;
  std::int64_t MaxMana = 0;
  double CriticalChance = 0;  // in percent, like Accuracy
  double Accuracy = 100;
};

// The values with which an enemy starts the battle, in addition to BattleHeroData.
struct BattleEnemyHeroData {
  std::int32_t HitPriority = 0;
  std::vector<std::int32_t> HitSlotXPositions = {};
  std::int64_t FirstAttackRate = 0;  // turns until the first attack
  std::int64_t AttackRate = 0;       // turns between later attacks
  bool IsObstacle = false;
  bool IsGhost = false;
};

// The common code of the player's heroes (IBattleHero) and of enemies (IBattleEnemyHero).
template <typename Interface>
class BattleHeroBase : public Described<BattleHeroBase<Interface>, Interface> {
 public:
  // A copy's stats would still refer to the first hero, as would the health handler, which holds
  // `this`. Deleting these also rules out moves.
  BattleHeroBase(const BattleHeroBase&) = delete;
  BattleHeroBase& operator=(const BattleHeroBase&) = delete;

  Battle::CommandsGatherer& CommandsGatherer() const final { return _commandsGatherer; }
  IRandom& Random() const final { return _random; }
  ElementColor HeroColor() const final { return _heroColor; }
  // Also changes SkillColor, which returns the same field.
  void SetHeroColor(ElementColor color) final { _heroColor = color; }
  Battle::HeroClass HeroClass() const final { return _heroClass; }
  bool IsDied() const final { return _isDied; }
  Point2Int PositionForSkills() const final { return _positionForSkills; }
  Battle::StatusesManager& StatusesManager() final { return _statusesManager; }
  // Must not be called before AddAdditionalData, since the pointer is null until then.
  IGameConfig& GameConfig() const final { return *_gameConfig; }
  Battle::Health& Health() final { return _health; }
  Battle::AttackPower& AttackPower() final { return _attackPower; }
  Battle::DefensePower& DefensePower() final { return _defensePower; }
  Battle::Mana& Mana() final { return _mana; }
  Battle::CriticalChance& CriticalChance() final { return _criticalChance; }
  Battle::Accuracy& Accuracy() final { return _accuracy; }
  std::optional<ElementColor> SkillColor() const final { return _heroColor; }
  const IResists<ISkillBehaviour>* SkillsResists() const final { return _skillsResists; }

  // Uses the skill, which costs all mana. Returns false if the hero can't use it now.
  bool UseSkill(HeroSpan playerHeroes, EnemySpan enemyHeroes, BattleGrid& grid) final;
  void Reset() override;
  // Keeps only the address, so `gameConfig` must outlive the hero's use of it.
  void AddAdditionalData(IGameConfig& gameConfig) final { _gameConfig = &gameConfig; }
  std::string ToString() const final;

 protected:
  BattleHeroBase(Battle::CommandsGatherer& commandsGatherer, IRandom& random,
                 const BattleHeroData& data);
  // Protected, so that outside code can't delete a hero through a pointer to this base.
  ~BattleHeroBase() = default;

 private:
  // Runs whenever the health raises OnChange: 0 means dead, 1 alive. A revival therefore clears
  // the flag again.
  void OnChangedHealth() { _isDied = _health.CurrentValue() < 1; }

  Battle::CommandsGatherer& _commandsGatherer;
  IRandom& _random;
  ElementColor _heroColor;
  Battle::HeroClass _heroClass;
  bool _isDied = false;
  Point2Int _positionForSkills;
  Ref<ISkill> _skill;
  const IResists<ISkillBehaviour>* _skillsResists;
  IGameConfig* _gameConfig = nullptr;
  // Members are initialised in the order of declaration, so the fields above are already set when
  // the objects below receive the hero.
  Battle::StatusesManager _statusesManager;
  Battle::Health _health;
  Battle::AttackPower _attackPower;
  Battle::DefensePower _defensePower;
  Battle::Mana _mana;
  Battle::CriticalChance _criticalChance;
  Battle::Accuracy _accuracy;
};

class BattleHero final : public Described<BattleHero, BattleHeroBase<IBattleHero>> {
 public:
  BattleHero(Battle::CommandsGatherer& commandsGatherer, IRandom& random,
             const BattleHeroData& data)
      : Described(commandsGatherer, random, data) {}
};

class BattleEnemyHero final : public Described<BattleEnemyHero, BattleHeroBase<IBattleEnemyHero>> {
 public:
  BattleEnemyHero(Battle::CommandsGatherer& commandsGatherer, IRandom& random,
                  const BattleHeroData& data, BattleEnemyHeroData enemyData);

  std::int32_t HitPriority() const override { return _data.HitPriority; }
  // The span points into `_data` and is valid only as long as the hero exists.
  std::span<const std::int32_t> HitSlotXPositions() const override {
    return _data.HitSlotXPositions;
  }
  Battle::AttackRate& AttackRate() override { return _attackRate; }
  bool IsObstacle() const override { return _data.IsObstacle; }
  bool IsGhost() const override { return _data.IsGhost; }
  void Reset() override;

 private:
  // Must stay before `_attackRate`, whose initialiser reads the rates from it.
  BattleEnemyHeroData _data;
  Battle::AttackRate _attackRate;
};

}  // namespace Brannick::Core::Battle
