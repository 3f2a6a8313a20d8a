#pragma once

#include <cstdint>

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/combat/heroes/stats.h"

namespace Brannick::Core::Battle {

class Health final : public IHealth {
 public:
  Health(IBattleHero& hero, std::int64_t health);

  std::int64_t OriginalValue() const override { return _maxValue; }
  std::int64_t CurrentValue() const override { return _currentValue; }
  std::int64_t MinValue() const override { return 0; }
  std::int64_t MaxValue() const override { return _maxValue; }
  Handlers<>& OnChange() override { return _onChange; }
  StatTracker<double>& HealMultiplier() override { return _healMultiplier; }
  bool Change(std::int64_t value, ChangeHealthType type, const Invoker& invoker) override;
  bool Change(std::int64_t value, ChangeHealthType type, CommandList& commands,
              const Invoker& invoker) override;
  bool Hit(std::int64_t value, ChangeHealthType type, CommandList& commands,
           const Invoker& invoker) override;
  bool IsDeathPending() const override { return _isDeathPending; }
  void FinishDeath(CommandList& commands) override;
  void Reset() override;
  void SetNewMaxValues(std::int64_t newValue) override;

 private:
  bool IsVetoed(std::int64_t value, const BattleContext& context, CommandList& commands);
  // Gives the amount without the bounds of the health.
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
