#pragma once

#include <cstddef>
#include <optional>

#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/conditions.h"
#include "battle/setup/forward.h"
#include "data/tables/static/skills.h"

namespace Brannick::Setup {

// Sorts the conditions of a skill's effect into those that are tested once and those that are
// tested for each target. Both functions return nullopt if the skill has no list of conditions, or
// if a condition can't be created, which is logged as an error.
struct SkillConditionsParser {
  template <class Input>
  using Conditions = std::optional<Battle::ConditionsList<Input>>;

  static Conditions<Battle::BattleContext> GetPreConditions(
      const Tables::StaticSkillEntity& skill, std::size_t effect, Battle::IRandom& random,
      const Battle::Ref<Battle::Conditions>& previous);
  static Conditions<Battle::BattleContextTarget> GetForEachConditions(
      const Tables::StaticSkillEntity& skill, std::size_t effect, Battle::IRandom& random,
      const Battle::Ref<Battle::Conditions>& previous);
};

}  // namespace Brannick::Setup
