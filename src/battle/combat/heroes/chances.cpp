/*
 * Turns accuracy and critical chance into yes-or-no results by comparing them with a random
 * number, and logs the modifiers that change them. Both share ChanceBase and differ in the command
 * type they record.
 */
#include "battle/combat/heroes/chances.h"

#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

template <typename Command>
Ref<ICommand> ChanceBase<Command>::AddModificator(Ref<StatModifier<double>> modifier,
                                                  const ICommand* insertPoint) {
  _tracker.AddModifier(modifier);
  return Record(modifier->Value(), insertPoint);
}

template <typename Command>
Ref<ICommand> ChanceBase<Command>::RemoveModificator(const StatModifier<double>& modifier,
                                                     const ICommand* insertPoint) {
  // Read first, as the removal may release the last Ref to the modifier.
  const double change = -modifier.Value();
  _tracker.RemoveModifier(modifier);
  return Record(change, insertPoint);
}

template <typename Command>
float ChanceBase<Command>::Draw() {
  return _hero.Random().RangeFloat(0, 100);
}

template <typename Command>
Ref<ICommand> ChanceBase<Command>::Record(double change, const ICommand* insertPoint) {
  CommandsGatherer& gatherer = _hero.CommandsGatherer();
  Ref<ICommand> command = gatherer.Create<Command>(&_hero, change, CurrentValue());
  gatherer.InsertCommandAfter(command, insertPoint);
  return command;
}

// The template's functions are defined here, so each command type in use needs its line.
template class ChanceBase<CommandChangeAccuracy>;
template class ChanceBase<CommandChangeCriticalChance>;

// With an accuracy of 70, a draw of 70 hits and 85 misses. A draw of exactly 100 counts as a hit.
bool Accuracy::IsMiss() {
  const float draw = Draw();
  return draw != 100 && CurrentValue() < draw;
}

// With a chance of 25, a draw of 25 is critical and 26 isn't.
bool CriticalChance::IsCritical() {
  return CurrentValue() >= Draw();
}

}  // namespace Brannick::Core::Battle
