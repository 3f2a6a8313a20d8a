#pragma once

#include <cstdint>
#include <limits>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The turns until an enemy attacks.
class AttackRate final {
 public:
  // `initialValue` is the number of turns until the first attack, and `baseValue` the number
  // between later attacks.
  AttackRate(IBattleEnemyHero& hero, std::int64_t initialValue, std::int64_t baseValue);

  std::int64_t OriginalValue() const { return _originalValue; }
  std::int64_t CurrentValue() const { return _currentValue; }
  std::int64_t MaxValue() const { return std::numeric_limits<std::int64_t>::max(); }
  Ref<ICommand> Change(std::int64_t value, const ICommand* insertPoint = nullptr);
  void Change(std::int64_t value, CommandList& commands);
  void ResetAttackRate(CommandList& commands);
  void Reset() { _currentValue = _initialValue; }

 private:
  Ref<ICommand> Apply(std::int64_t value);

  IBattleEnemyHero& _hero;
  std::int64_t _initialValue;
  std::int64_t _originalValue;
  std::int64_t _currentValue;
};

}  // namespace Brannick::Core::Battle
