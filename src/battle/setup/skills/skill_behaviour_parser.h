#pragma once

#include <cstddef>
#include <cstdint>

#include "battle/combat/skills/damage_behaviours.h"
#include "battle/combat/skills/skill_behaviour.h"
#include "battle/setup/forward.h"
#include "data/tables/static/skills.h"

namespace Brannick::Core::Battle {
class FactoryGridItems;
}

namespace Brannick::Setup {

class SkillEffect;

struct SkillGrade {
  uint16_t Level = 1;
  uint16_t MaxLevel = 1;
};

// The parts of a battle that its skills use.
struct SkillParts {
  Battle::IRandom& Random;
  Battle::MarkedTarget& MarkedTarget;
  Battle::GridController& GridController;
  const Battle::FactoryGridItems& FactoryGridItems;
  const Battle::SkillAttackConfig& SkillAttackConfig;
};

// Reads the lists in a skill's table row. Most lists have one entry for each effect. The lists of
// parameters have two, for the lowest and the highest level. The parser must not outlive the row.
class SkillBehaviourParser {
 public:
  explicit SkillBehaviourParser(const Tables::StaticSkillEntity& skill);

  // Interpolates between both values, and extrapolates for a level above the highest.
  static double GetValueForSkill(double minValue, double maxValue, SkillGrade grade);

  std::size_t EffectsCount() const { return _targets.size(); }
  Tables::SkillTarget GetTarget(std::size_t effect) const { return _targets[effect]; }
  uint16_t GetEffectId(std::size_t effect) const { return _effects[effect]; }
  uint16_t GetTurns(std::size_t effect) const { return _turns[effect]; }
  double GetParameter1Value(std::size_t effect, SkillGrade grade) const {
    return GetValueForSkill(_parameters[2 * effect], _parameters[2 * effect + 1], grade);
  }
  double GetParameter2Value(std::size_t effect, SkillGrade grade) const {
    return GetValueForSkill(_parameters2[2 * effect], _parameters2[2 * effect + 1], grade);
  }

  // Returns whether each list has enough entries. A missing list is fine, and counts as all zeros.
  bool AreListsComplete() const;

  // Returns null and logs an error if the type of the effect is unknown.
  Battle::Ref<Battle::ISkillBehaviour> GetSkillBehaviour(const SkillEffect& skillEffect,
                                                         std::size_t effect, SkillGrade grade,
                                                         const SkillParts& parts) const;

 private:
  Battle::Ref<Battle::ISkillBehaviour> CreateGridItemBehaviour(std::size_t effect,
                                                               const SkillParts& parts) const;
  // Returns the number of tiles, which is the same at every level.
  int32_t GetTilesCount(std::size_t effect) const;

  const Tables::StaticSkillEntity& _skill;
  const Tables::Vector<Tables::SkillTarget> _targets;
  const Tables::Vector<uint16_t> _effects;
  const Tables::Vector<float> _parameters;
  const Tables::Vector<float> _parameters2;
  const Tables::Vector<uint16_t> _turns;
};

}  // namespace Brannick::Setup
