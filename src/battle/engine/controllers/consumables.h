#pragma once

#include <cstdint>
#include <span>

#include "battle/combat/skills/skill_target.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A skill without a hero, used at no cost of a turn.
class IBattleConsumableItem : public ISkillCaster {
 public:
  virtual bool UseConsumable(SkillTargetsList& targets, HeroSpan playerHeroes,
                             EnemySpan enemyHeroes, IGrid& grid) = 0;
  virtual const SkillTargetsList& GetTargets(HeroSpan playerHeroes, EnemySpan enemyHeroes,
                                             IGrid& grid) = 0;
  virtual const SkillTargetsList& GetCachedTargets() const = 0;
  virtual std::int32_t GetValidTargetsCount() const = 0;

 protected:
  ~IBattleConsumableItem() = default;
};

class IBattleConsumableInfo {
 public:
  // The uses left.
  virtual std::uint32_t Count() const = 0;
  virtual IBattleConsumableItem& Item() const = 0;
  virtual bool UseConsumable(SkillTargetsList& targets, HeroSpan playerHeroes,
                             EnemySpan enemyHeroes, IGrid& grid) = 0;

 protected:
  ~IBattleConsumableInfo() = default;
};

class IBattleConsumablesInfo {
 public:
  virtual std::span<IBattleConsumableInfo* const> Items() const = 0;
  virtual IBattleConsumableInfo* GetInfo(const IBattleConsumableItem* item) const = 0;

 protected:
  ~IBattleConsumablesInfo() = default;
};

}  // namespace Brannick::Core::Battle
