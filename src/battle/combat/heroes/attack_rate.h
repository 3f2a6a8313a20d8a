#pragma once

#include <cstdint>
#include <limits>

#include "battle/combat/heroes/stats.h"

namespace Brannick::Core::Battle {

class AttackRate final : public IAttackRate {
 public:
  // The first attack may come sooner or later than the others.
  AttackRate(IBattleEnemyHero& hero, std::int64_t initialValue, std::int64_t baseValue);

  std::int64_t OriginalValue() const override { return _originalValue; }
  std::int64_t CurrentValue() const override { return _currentValue; }
  std::int64_t MaxValue() const override { return std::numeric_limits<std::int64_t>::max(); }
  Ref<ICommand> Change(std::int64_t value, const ICommand* insertPoint) override;
  void Change(std::int64_t value, CommandList& commands) override;
  void ResetAttackRate(CommandList& commands) override;
  void Reset() override { _currentValue = _initialValue; }

 private:
  Ref<ICommand> Apply(std::int64_t value);

  IBattleEnemyHero& _hero;
  std::int64_t _initialValue;
  std::int64_t _originalValue;
  std::int64_t _currentValue;
};

}  // namespace Brannick::Core::Battle
