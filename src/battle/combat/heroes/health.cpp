/*
 * Applies damage and healing to a hero and carries out the death or revival that follows. A change
 * first asks the triggers for a veto, then alters the health and raises OnChange, and then handles
 * a crossing of the line between 0 and 1. Triggers can change the health again while this runs, so
 * later steps read the current state anew. `_isDeathPending` links the moment the health reaches 0
 * with FinishDeath, and healing in between clears it.
 */
#include "battle/combat/heroes/health.h"

#include <limits>
#include <utility>

#include "base/arithmetic.h"
#include "base/rounding.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

Health::Health(IBattleHero& hero, std::int64_t health)
    : _hero(hero),
      _maxValue(health),
      _currentValue(MathExtension::Clamp<std::int64_t>(health, 0, health)),
      _healMultiplier(1, 0, std::numeric_limits<double>::max()) {}

bool Health::Change(std::int64_t value, ChangeHealthType type, const Invoker& invoker) {
  const Ref<CommandList> commands = CommandList::New();
  const bool isChanged = Change(value, type, *commands, invoker);
  // Done even after a veto, since the triggers may have put commands into the list.
  _hero.CommandsGatherer().AddCommands(*commands);
  return isChanged;
}

bool Health::Change(std::int64_t value, ChangeHealthType type, CommandList& commands,
                    const Invoker& invoker) {
  const BattleContext context(_hero.GameConfig(), invoker.Caster(), HealthData{type, value});
  if (IsVetoed(value, context, commands)) return false;

  // Records the health as it is now and then tells the listeners, so it must be called after
  // `_currentValue` has been set.
  const auto onChanged = [&](std::int64_t change) {
    _hero.CommandsGatherer().RecordInto<CommandChangeHealth>(commands, &_hero, type, change,
                                                             _currentValue, invoker);
    _onChange.Raise();
  };
  const std::int64_t before = _currentValue;
  // The record has the change without the limits: at 30 health, damage of -50 is recorded as -50
  // with a new health of 0.
  onChanged(Apply(value));

  if (before >= 1 && _currentValue < 1) {
    _isDeathPending = true;
    FinishDeath(commands);
    return true;
  }
  // TryResurrect runs only if the health has risen from 0.
  if (before < 1 && _currentValue > 0 && !TryResurrect(context, commands)) {
    // A trigger has prevented the revival, so the health goes back to its old value. Both changes
    // are recorded.
    const std::int64_t raised = _currentValue;
    _currentValue = before;
    // If 0 rose to 25, this records -25. Raising OnChange again also marks the hero as dead once
    // more.
    onChanged(before - raised);
    return false;
  }
  FinishChange(value, context, commands);
  return true;
}

bool Health::Hit(std::int64_t value, ChangeHealthType type, CommandList& commands,
                 const Invoker& invoker) {
  const BattleContext context(_hero.GameConfig(), invoker.Caster(), HealthData{type, value});
  if (IsVetoed(value, context, commands)) return false;
  const std::int64_t before = _currentValue;
  Apply(value);
  _onChange.Raise();
  // Only notes the death. Until FinishDeath runs, a later change that brings the health above 0
  // can still call it off.
  if (before >= 1 && _currentValue < 1) _isDeathPending = true;
  FinishChange(value, context, commands);
  return true;
}

void Health::FinishChange(std::int64_t value, const BattleContext& context, CommandList& commands) {
  // FinishDeath relies on this to notice that the hero was revived while it was running.
  if (_currentValue > 0) _isDeathPending = false;
  if (value < 0) {
    // Invoked for the caster who did the damage, while OnReceiveDamage is invoked for the hero who
    // takes it.
    _hero.GameConfig().TriggersManager().OnApplyDamage().InvokeTrigger(context.Caster(), context,
                                                                       commands);
  }
}

void Health::Reset() {
  SetNewMaxValues(_maxValue);
}

// Also fills the health up, ends a pending death and drops the changes to the heal multiplier.
// Listeners are told, but no command is recorded.
void Health::SetNewMaxValues(std::int64_t newValue) {
  _maxValue = newValue;
  _currentValue = newValue;
  _isDeathPending = false;
  _healMultiplier.Reset();
  _onChange.Raise();
}

// A change of 0 asks no trigger and so can't be vetoed.
bool Health::IsVetoed(std::int64_t value, const BattleContext& context, CommandList& commands) {
  if (value == 0) return false;
  TriggersManager& triggers = _hero.GameConfig().TriggersManager();
  Triggers& asked = value < 0 ? triggers.OnReceiveDamage() : triggers.OnHeal();
  return asked.InvokeTrigger(&_hero, context, commands).IsVetoed;
}

// Only healing is multiplied, and it is rounded up: 10 at a multiplier of 1.25 gives 12.5, hence
// 13. The sum saturates before it is clamped, so a huge value can't wrap around.
std::int64_t Health::Apply(std::int64_t value) {
  if (value > 0) {
    value =
        Base::Ceiling<std::int64_t>(_healMultiplier.CurrentValue() * static_cast<double>(value));
  }
  _currentValue =
      MathExtension::Clamp<std::int64_t>(Base::SaturatingAdd(_currentValue, value), 0, _maxValue);
  return value;
}

// Does nothing if no death is pending. The flag stays set during the loss of mana, so that a
// revival can clear it, and is cleared before the OnDie triggers run.
void Health::FinishDeath(CommandList& commands) {
  if (!_isDeathPending) return;
  _hero.StatusesManager().Reset();
  CommandsGatherer& gatherer = _hero.CommandsGatherer();
  // The empty list shows that the hero's statuses are gone.
  gatherer.RecordInto<CommandRefreshStatuses>(commands, &_hero, List<Ref<IStatus>>());
  Mana& mana = _hero.Mana();
  mana.ChangeManaValue(-mana.CurrentValue(), commands, &_hero, false);
  // The loss of mana may have triggered a skill that revived the hero. Then he doesn't die.
  if (!std::exchange(_isDeathPending, false)) return;
  gatherer.RecordInto<CommandHeroDie>(commands, &_hero);
  IGameConfig& gameConfig = _hero.GameConfig();
  gameConfig.TriggersManager().OnDie().InvokeTrigger(&_hero, BattleContext(gameConfig, &_hero),
                                                     commands);
}

// Returns false only for a veto. If a trigger has killed the hero again, the result is still true,
// but no revival is recorded.
bool Health::TryResurrect(const BattleContext& context, CommandList& commands) {
  Triggers& triggers = _hero.GameConfig().TriggersManager().OnResurrect();
  if (triggers.InvokeTrigger(&_hero, context, commands).IsVetoed) return false;
  // A trigger may have killed the revived hero again.
  if (_currentValue > 0) {
    _hero.CommandsGatherer().RecordInto<CommandHeroResurrect>(commands, &_hero);
  }
  return true;
}

}  // namespace Brannick::Core::Battle
