#pragma once

#include <cstdint>
#include <optional>

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/combat/skills/invoker.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"
#include "battle/engine/core/handlers.h"
#include "battle/engine/core/math_extension.h"

namespace Brannick::Core::Battle {

class IHealth {
 public:
  virtual std::int64_t OriginalValue() const = 0;
  virtual std::int64_t CurrentValue() const = 0;
  virtual std::int64_t MinValue() const = 0;
  virtual std::int64_t MaxValue() const = 0;
  // Raised after every change.
  virtual Handlers<>& OnChange() = 0;
  virtual StatTracker<double>& HealMultiplier() = 0;
  // False when a trigger vetoed the change. Damage is negative. The records go to the gatherer.
  virtual bool Change(std::int64_t value, ChangeHealthType type, const Invoker& invoker) = 0;
  // The same with records for a list.
  virtual bool Change(std::int64_t value, ChangeHealthType type, CommandList& commands,
                      const Invoker& invoker) = 0;
  // One blow of an attack that tells by itself what its blows did: the change is not on record, and
  // a death waits for FinishDeath.
  virtual bool Hit(std::int64_t value, ChangeHealthType type, CommandList& commands,
                   const Invoker& invoker) = 0;
  virtual bool IsDeathPending() const = 0;
  virtual void FinishDeath(CommandList& commands) = 0;
  virtual void Reset() = 0;
  virtual void SetNewMaxValues(std::int64_t newValue) = 0;

 protected:
  ~IHealth() = default;
};

class IMana {
 public:
  virtual double CurrentValue() const = 0;
  virtual double MinValue() const = 0;
  virtual double MaxValue() const = 0;
  virtual StatTracker<double>& ManaMultiplier() = 0;
  virtual void SetIsSkillUsageBlocked(bool isBlocked) = 0;
  virtual void ChangeManaValue(double value, CommandList& commands, const Invoker& invoker,
                               bool changedByUseSkill) = 0;
  virtual bool CanUseSkill() const = 0;
  virtual bool IsManaFull() const = 0;
  virtual void Reset() = 0;
  // Whether the hero has mana to fill at all. One without has full mana at any time.
  bool HasMana() const { return MaxValue() > 0 && !MathExtension::Approximately(MaxValue(), 0.0); }

 protected:
  ~IMana() = default;
};

// The modifier operations below place their record behind the insert point, or at the end of the
// gatherer without one, and return it.

class IAttackPower {
 public:
  virtual std::int64_t GetOriginalRawAttackPower() const = 0;
  virtual std::int64_t GetCurrentRawAttackPower() const = 0;
  virtual std::int64_t GetAttackPower(std::optional<ElementColor> defenderColor) const = 0;
  virtual Ref<ICommand> AddModificator(std::optional<ElementColor> color,
                                       Ref<StatModifier<std::int64_t>> modifier,
                                       const ICommand* insertPoint = nullptr) = 0;
  virtual Ref<ICommand> RemoveModificator(std::optional<ElementColor> color,
                                          const StatModifier<std::int64_t>& modifier,
                                          const ICommand* insertPoint = nullptr) = 0;
  virtual void Reset() = 0;

 protected:
  ~IAttackPower() = default;
};

class IDefensePower {
 public:
  virtual std::int64_t GetOriginalRawDefense() const = 0;
  virtual std::int64_t GetCurrentRawDefense() const = 0;
  virtual std::int64_t GetDefensePower(std::optional<ElementColor> attackerColor,
                                       bool skillDefense) const = 0;
  virtual Ref<ICommand> AddModificator(std::optional<ElementColor> color, bool skillDefense,
                                       Ref<StatModifier<std::int64_t>> modifier,
                                       const ICommand* insertPoint = nullptr) = 0;
  virtual Ref<ICommand> RemoveModificator(std::optional<ElementColor> color, bool skillDefense,
                                          const StatModifier<std::int64_t>& modifier,
                                          const ICommand* insertPoint = nullptr) = 0;
  virtual void Reset() = 0;

 protected:
  ~IDefensePower() = default;
};

// The turns until an enemy attacks.
class IAttackRate {
 public:
  virtual std::int64_t OriginalValue() const = 0;
  virtual std::int64_t CurrentValue() const = 0;
  virtual std::int64_t MaxValue() const = 0;
  virtual Ref<ICommand> Change(std::int64_t value, const ICommand* insertPoint = nullptr) = 0;
  virtual void Change(std::int64_t value, CommandList& commands) = 0;
  virtual void ResetAttackRate(CommandList& commands) = 0;
  virtual void Reset() = 0;

 protected:
  ~IAttackRate() = default;
};

// A chance in percent that modifiers change.
class IChance {
 public:
  virtual double OriginalValue() const = 0;
  virtual double CurrentValue() const = 0;
  virtual Ref<ICommand> AddModificator(Ref<StatModifier<double>> modifier,
                                       const ICommand* insertPoint = nullptr) = 0;
  virtual Ref<ICommand> RemoveModificator(const StatModifier<double>& modifier,
                                          const ICommand* insertPoint = nullptr) = 0;
  virtual void Reset() = 0;

 protected:
  ~IChance() = default;
};

class IAccuracy : public IChance {
 public:
  // Draws one number.
  virtual bool IsMiss() = 0;

 protected:
  ~IAccuracy() = default;
};

class ICriticalChance : public IChance {
 public:
  // Draws one number.
  virtual bool IsCritical() = 0;

 protected:
  ~ICriticalChance() = default;
};

}  // namespace Brannick::Core::Battle
