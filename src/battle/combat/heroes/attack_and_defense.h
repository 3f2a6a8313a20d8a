#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/engine/core/element_color.h"

namespace Brannick::Core::Battle {

// The attack or defence power against each colour, and the raw power for opponents of unknown
// colour.
class PowerTrackers final {
 public:
  explicit PowerTrackers(std::int64_t power);

  const StatTrackerLong& Get(std::optional<ElementColor> opponentColor) const;
  // If `color` is empty, the modifier changes the powers against all colours and the raw power.
  void AddModifier(std::optional<ElementColor> color, const Ref<StatModifier<std::int64_t>>& added);
  void RemoveModifier(std::optional<ElementColor> color, const StatModifier<std::int64_t>& removed);
  void Reset();

 private:
  static std::size_t Index(std::optional<ElementColor> color);
  std::span<StatTrackerLong> Affected(std::optional<ElementColor> color);

  std::array<StatTrackerLong, 1 + ElementColorExtensions::AllColors.size()> _trackers;
};

class AttackPower final {
 public:
  AttackPower(IBattleHero& hero, std::int64_t attackPower) : _hero(hero), _powers(attackPower) {}

  std::int64_t GetOriginalRawAttackPower() const;
  std::int64_t GetCurrentRawAttackPower() const;
  std::int64_t GetAttackPower(std::optional<ElementColor> defenderColor) const;
  // Returns a record (log entry) of the change. The record is also added to the CommandsGatherer:
  // after `insertPoint`, or at the end if `insertPoint` is null. Functions with this name in other
  // classes do the same.
  Ref<ICommand> AddModificator(std::optional<ElementColor> color,
                               Ref<StatModifier<std::int64_t>> modifier,
                               const ICommand* insertPoint = nullptr);
  Ref<ICommand> RemoveModificator(std::optional<ElementColor> color,
                                  const StatModifier<std::int64_t>& modifier,
                                  const ICommand* insertPoint = nullptr);
  void Reset() { _powers.Reset(); }

 private:
  Ref<ICommand> Record(std::optional<ElementColor> color, std::int64_t change,
                       const ICommand* insertPoint);

  IBattleHero& _hero;
  PowerTrackers _powers;
};

// The defence of a hero against attacks, and his separate defence against skills.
class DefensePower final {
 public:
  DefensePower(IBattleHero& hero, std::int64_t defensePower)
      : _hero(hero), _powers(defensePower), _skillPowers(defensePower) {}

  std::int64_t GetOriginalRawDefense() const;
  std::int64_t GetCurrentRawDefense() const;
  std::int64_t GetDefensePower(std::optional<ElementColor> attackerColor, bool skillDefense) const;
  Ref<ICommand> AddModificator(std::optional<ElementColor> color, bool skillDefense,
                               Ref<StatModifier<std::int64_t>> modifier,
                               const ICommand* insertPoint = nullptr);
  Ref<ICommand> RemoveModificator(std::optional<ElementColor> color, bool skillDefense,
                                  const StatModifier<std::int64_t>& modifier,
                                  const ICommand* insertPoint = nullptr);
  void Reset();

 private:
  PowerTrackers& Powers(bool skillDefense) { return skillDefense ? _skillPowers : _powers; }
  Ref<ICommand> Record(std::optional<ElementColor> color, bool skillDefense, std::int64_t change,
                       const ICommand* insertPoint);

  IBattleHero& _hero;
  PowerTrackers _powers;
  PowerTrackers _skillPowers;
};

}  // namespace Brannick::Core::Battle
