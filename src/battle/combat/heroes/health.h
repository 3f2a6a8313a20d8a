#pragma once

#include <cstdint>

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/combat/skills/invoker.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/handlers.h"

namespace Brannick::Core::Battle {

class Health final {
 public:
  Health(IBattleHero& hero, std::int64_t health);

  std::int64_t OriginalValue() const { return _maxValue; }
  std::int64_t CurrentValue() const { return _currentValue; }
  std::int64_t MinValue() const { return 0; }
  std::int64_t MaxValue() const { return _maxValue; }
  // Raised after every change.
  Handlers<>& OnChange() { return _onChange; }
  StatTracker<double>& HealMultiplier() { return _healMultiplier; }
  // Changes the health by `value`, which is negative for damage, and records this in the hero's
  // CommandsGatherer. Returns false if a trigger vetoed the change.
  bool Change(std::int64_t value, ChangeHealthType type, const Invoker& invoker);
  // Like the first Change, but records the change in `commands`.
  bool Change(std::int64_t value, ChangeHealthType type, CommandList& commands,
              const Invoker& invoker);
  // Like Change, but records neither the change nor a death. Used for attacks that consist of
  // several blows: the attacker records the sum of the blows, and then calls FinishDeath, which
  // records a death.
  bool Hit(std::int64_t value, ChangeHealthType type, CommandList& commands,
           const Invoker& invoker);
  bool IsDeathPending() const { return _isDeathPending; }
  void FinishDeath(CommandList& commands);
  void Reset();
  void SetNewMaxValues(std::int64_t newValue);

 private:
  bool IsVetoed(std::int64_t value, const BattleContext& context, CommandList& commands);
  // Changes the health, which stays between 0 and its maximum. Returns the change as it would be
  // without these limits.
  std::int64_t Apply(std::int64_t value);
  bool TryResurrect(const BattleContext& context, CommandList& commands);
  void FinishChange(std::int64_t value, const BattleContext& context, CommandList& commands);

  IBattleHero& _hero;
  std::int64_t _maxValue;
  std::int64_t _currentValue;
  bool _isDeathPending = false;
  Handlers<> _onChange;
  StatTrackerDouble _healMultiplier;
};

}  // namespace Brannick::Core::Battle
