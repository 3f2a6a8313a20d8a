/*
 * Keeps a hero's attack and defence as separate totals, one raw and one for each opponent colour,
 * and logs the changes that modifiers make to them. A modifier goes first into the trackers it
 * concerns, and then Record reads the resulting power and puts a command into the hero's
 * CommandsGatherer. AttackPower has one such set of trackers, while DefensePower has two, chosen
 * by `skillDefense`. Resetting them records nothing.
 */
#include "battle/combat/heroes/attack_and_defense.h"

#include <limits>

#include "base/arithmetic.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

namespace {

// The bounds are 1 and the largest 64-bit integer, so there is in effect no upper limit.
StatTrackerLong Tracker(std::int64_t power) {
  return {power, 1, std::numeric_limits<std::int64_t>::max()};
}

// The change to record when a modifier goes: a modifier of 30 gives -30. The subtraction saturates
// because the smallest 64-bit integer has no positive counterpart.
std::int64_t Removal(const StatModifier<std::int64_t>& modifier) {
  return Base::SaturatingSubtract<std::int64_t>(0, modifier.Value());
}

}  // namespace

// One tracker for the raw power and one for each colour, all starting equal. The list must have as
// many entries as `_trackers`, so a new colour needs another one here.
PowerTrackers::PowerTrackers(std::int64_t power)
    : _trackers{Tracker(power), Tracker(power), Tracker(power),
                Tracker(power), Tracker(power), Tracker(power)} {}

// Reads a single tracker and adds nothing to it, since modifiers without a colour are already in
// the trackers of all colours.
const StatTrackerLong& PowerTrackers::Get(std::optional<ElementColor> opponentColor) const {
  return _trackers[Index(opponentColor)];
}

void PowerTrackers::AddModifier(std::optional<ElementColor> color,
                                const Ref<StatModifier<std::int64_t>>& added) {
  for (StatTrackerLong& tracker : Affected(color))
    tracker.AddModifier(added);
}

// `color` must be the same as when the modifier was added. If it was added without a colour and
// removed with one, it would stay in the other trackers.
void PowerTrackers::RemoveModifier(std::optional<ElementColor> color,
                                   const StatModifier<std::int64_t>& removed) {
  for (StatTrackerLong& tracker : Affected(color))
    tracker.RemoveModifier(removed);
}

void PowerTrackers::Reset() {
  for (StatTrackerLong& tracker : _trackers)
    tracker.Reset();
}

// Slot 0 is the raw power, and a colour whose enum value is 2 has slot 3. This relies on the enum
// values counting up from 0 without gaps.
std::size_t PowerTrackers::Index(std::optional<ElementColor> color) {
  return color ? 1 + static_cast<std::size_t>(*color) : 0;
}

// With a colour, the span covers just that colour's slot, so the raw power doesn't show modifiers
// that are limited to a colour.
std::span<StatTrackerLong> PowerTrackers::Affected(std::optional<ElementColor> color) {
  const std::span<StatTrackerLong> all = _trackers;
  return color ? all.subspan(Index(color), 1) : all;
}

std::int64_t AttackPower::GetOriginalRawAttackPower() const {
  return _powers.Get(std::nullopt).OriginalValue();
}

std::int64_t AttackPower::GetCurrentRawAttackPower() const {
  return GetAttackPower(std::nullopt);
}

std::int64_t AttackPower::GetAttackPower(std::optional<ElementColor> defenderColor) const {
  return _powers.Get(defenderColor).CurrentValue();
}

Ref<ICommand> AttackPower::AddModificator(std::optional<ElementColor> color,
                                          Ref<StatModifier<std::int64_t>> modifier,
                                          const ICommand* insertPoint) {
  // The modifier must be in place before Record, which reads the new power.
  _powers.AddModifier(color, modifier);
  return Record(color, modifier->Value(), insertPoint);
}

Ref<ICommand> AttackPower::RemoveModificator(std::optional<ElementColor> color,
                                             const StatModifier<std::int64_t>& modifier,
                                             const ICommand* insertPoint) {
  // Read before the removal, which may release the last Ref to the modifier.
  const std::int64_t change = Removal(modifier);
  _powers.RemoveModifier(color, modifier);
  return Record(color, change, insertPoint);
}

// `change` is the modifier's own value, not the difference between the old and the new power. The
// new power is the one for `color`, or the raw one if `color` is empty.
Ref<ICommand> AttackPower::Record(std::optional<ElementColor> color, std::int64_t change,
                                  const ICommand* insertPoint) {
  CommandsGatherer& gatherer = _hero.CommandsGatherer();
  Ref<ICommand> command =
      gatherer.Create<CommandChangeAttackPower>(&_hero, color, change, GetAttackPower(color));
  gatherer.InsertCommandAfter(command, insertPoint);
  return command;
}

std::int64_t DefensePower::GetOriginalRawDefense() const {
  return _powers.Get(std::nullopt).OriginalValue();
}

std::int64_t DefensePower::GetCurrentRawDefense() const {
  return GetDefensePower(std::nullopt, false);
}

std::int64_t DefensePower::GetDefensePower(std::optional<ElementColor> attackerColor,
                                           bool skillDefense) const {
  return (skillDefense ? _skillPowers : _powers).Get(attackerColor).CurrentValue();
}

Ref<ICommand> DefensePower::AddModificator(std::optional<ElementColor> color, bool skillDefense,
                                           Ref<StatModifier<std::int64_t>> modifier,
                                           const ICommand* insertPoint) {
  Powers(skillDefense).AddModifier(color, modifier);
  return Record(color, skillDefense, modifier->Value(), insertPoint);
}

Ref<ICommand> DefensePower::RemoveModificator(std::optional<ElementColor> color, bool skillDefense,
                                              const StatModifier<std::int64_t>& modifier,
                                              const ICommand* insertPoint) {
  // As in AttackPower, the value is read while the modifier is sure to exist.
  const std::int64_t change = Removal(modifier);
  Powers(skillDefense).RemoveModifier(color, modifier);
  return Record(color, skillDefense, change, insertPoint);
}

void DefensePower::Reset() {
  _powers.Reset();
  _skillPowers.Reset();
}

Ref<ICommand> DefensePower::Record(std::optional<ElementColor> color, bool skillDefense,
                                   std::int64_t change, const ICommand* insertPoint) {
  CommandsGatherer& gatherer = _hero.CommandsGatherer();
  Ref<ICommand> command = gatherer.Create<CommandChangeDefensePower>(
      &_hero, color, skillDefense, change, GetDefensePower(color, skillDefense));
  gatherer.InsertCommandAfter(command, insertPoint);
  return command;
}

}  // namespace Brannick::Core::Battle
