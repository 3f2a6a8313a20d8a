#pragma once

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/combat/skills/invoker.h"
#include "battle/engine/core/math_extension.h"

namespace Brannick::Core::Battle {

// Fills up during the battle; a hero whose mana is full can use its skill.
class Mana final {
 public:
  Mana(IBattleHero& hero, float maxValue);

  double CurrentValue() const { return _currentValue; }
  double MinValue() const { return 0; }
  double MaxValue() const { return _maxValue; }
  StatTracker<double>& ManaMultiplier() { return _manaMultiplier; }
  void SetIsSkillUsageBlocked(bool isBlocked) { _isSkillUsageBlocked = isBlocked; }
  void ChangeManaValue(double value, CommandList& commands, const Invoker& invoker,
                       bool changedByUseSkill);
  bool CanUseSkill() const { return !_isSkillUsageBlocked && IsManaFull(); }
  bool IsManaFull() const;
  // Whether the hero uses mana at all. If he doesn't, his mana always counts as full.
  bool HasMana() const { return _maxValue > 0 && !MathExtension::Approximately(_maxValue, 0.0); }
  void Reset();

 private:
  bool IsVetoed(double value, const Invoker& invoker, CommandList& commands);
  // Changes the mana, which stays between 0 and its maximum. Returns the change as it would be
  // without these limits.
  double Apply(double value);

  IBattleHero& _hero;
  double _currentValue = 0;
  double _maxValue;
  StatTrackerDouble _manaMultiplier;
  bool _isSkillUsageBlocked = false;
};

}  // namespace Brannick::Core::Battle
