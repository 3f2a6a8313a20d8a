#pragma once

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/combat/heroes/stats.h"

namespace Brannick::Core::Battle {

// Fills up during the battle; a hero whose mana is full can use its skill.
class Mana final : public IMana {
 public:
  Mana(IBattleHero& hero, float maxValue);

  double CurrentValue() const override { return _currentValue; }
  double MinValue() const override { return 0; }
  double MaxValue() const override { return _maxValue; }
  StatTracker<double>& ManaMultiplier() override { return _manaMultiplier; }
  void SetIsSkillUsageBlocked(bool isBlocked) override { _isSkillUsageBlocked = isBlocked; }
  void ChangeManaValue(double value, CommandList& commands, const Invoker& invoker,
                       bool changedByUseSkill) override;
  bool CanUseSkill() const override { return !_isSkillUsageBlocked && IsManaFull(); }
  bool IsManaFull() const override;
  void Reset() override;

 private:
  bool IsVetoed(double value, const Invoker& invoker, CommandList& commands);
  // Gives the amount without the bounds of the mana.
  double Apply(double value);

  IBattleHero& _hero;
  double _currentValue = 0;
  double _maxValue;
  StatTrackerDouble _manaMultiplier;
  bool _isSkillUsageBlocked = false;
};

}  // namespace Brannick::Core::Battle
