#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

enum class SkillSource : std::int32_t { PlayerHero = 0, EnemyHero = 1, Consumable = 2 };

class ISkill : public Shared {
 public:
  virtual SkillTargetsList GetTargets(ISkillCaster* caster, HeroSpan playerHeroes,
                                      EnemySpan enemyHeroes, BattleGrid& grid) = 0;
  // Uses the skill on `cachedTargets`, and removes the targets that don't fulfil its conditions
  // from this list. The use is recorded in `chainedCommands`, or in the CommandsGatherer if
  // `chainedCommands` is null.
  virtual bool ApplySkill(const BattleContext& context, SkillTargetsList& cachedTargets,
                          bool isSilent, CommandList* chainedCommands) = 0;
};

}  // namespace Brannick::Core::Battle
