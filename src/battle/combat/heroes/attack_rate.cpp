/*
 * Keeps an enemy's countdown to its attack and makes a command for each change. Both Change
 * functions go through Apply, and differ in whether the command goes to the hero's
 * CommandsGatherer or to the caller's list.
 */
#include "battle/combat/heroes/attack_rate.h"

#include <algorithm>
#include <optional>

#include "base/arithmetic.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

AttackRate::AttackRate(IBattleEnemyHero& hero, std::int64_t initialValue, std::int64_t baseValue)
    : _hero(hero),
      _initialValue(initialValue),
      _originalValue(baseValue),
      _currentValue(std::max<std::int64_t>(initialValue, 0)) {}

Ref<ICommand> AttackRate::Change(std::int64_t value, const ICommand* insertPoint) {
  Ref<ICommand> command = Apply(value);
  _hero.CommandsGatherer().InsertCommandAfter(command, insertPoint);
  return command;
}

void AttackRate::Change(std::int64_t value, CommandList& commands) {
  commands.Add(Apply(value));
}

// With 1 turn left and 3 turns between attacks, this records a change of 2.
void AttackRate::ResetAttackRate(CommandList& commands) {
  Change(Base::SaturatingSubtract(_originalValue, _currentValue), commands);
}

// The record keeps the requested change even if the result is cut off at 0: from 2 turns, -5 gives
// 0 turns and a recorded -5. If the sum overflows, the turns stay as they are and the record says
// 0.
Ref<ICommand> AttackRate::Apply(std::int64_t value) {
  const std::optional<std::int64_t> sum = Base::CheckedAdd(_currentValue, value);
  if (sum) _currentValue = std::max<std::int64_t>(*sum, 0);
  return _hero.CommandsGatherer().Create<CommandChangeAttackRate>(&_hero, sum ? value : 0,
                                                                  _currentValue);
}

}  // namespace Brannick::Core::Battle
