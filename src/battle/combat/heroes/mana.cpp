#include "battle/combat/heroes/mana.h"

#include <limits>

#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

Mana::Mana(IBattleHero& hero, float maxValue)
    : _hero(hero), _maxValue(maxValue), _manaMultiplier(1, 0, std::numeric_limits<double>::max()) {}

void Mana::ChangeManaValue(double value, CommandList& commands, const Invoker& invoker,
                           bool changedByUseSkill) {
  // Dead heroes gain no mana, not even a hero that a trigger has killed just now.
  const auto isWasted = [&] {
    return value > 0 && _hero.IsDied() && !_hero.Health().IsDeathPending();
  };
  if (isWasted() || IsVetoed(value, invoker, commands) || isWasted()) return;
  const double change = Apply(value);
  CommandsGatherer& gatherer = _hero.CommandsGatherer();
  gatherer.RecordInto<CommandChangeMana>(commands, &_hero, change, _currentValue,
                                         changedByUseSkill);
  gatherer.RecordInto<CommandCanUseSkill>(commands, &_hero, CanUseSkill());
}

bool Mana::IsManaFull() const {
  return _currentValue >= _maxValue || MathExtension::Approximately(_currentValue, _maxValue);
}

void Mana::Reset() {
  _currentValue = 0;
  _manaMultiplier.Reset();
  _isSkillUsageBlocked = false;
}

bool Mana::IsVetoed(double value, const Invoker& invoker, CommandList& commands) {
  if (value == 0) return false;
  IGameConfig& gameConfig = _hero.GameConfig();
  TriggersManager& triggers = gameConfig.TriggersManager();
  Triggers& asked = value > 0 ? triggers.OnManaAdd() : triggers.OnManaRemove();
  if (asked.IsEmpty()) return false;
  const BattleContext context(gameConfig, invoker.Caster(), ManaData{value});
  return asked.InvokeTrigger(&_hero, context, commands).IsVetoed;
}

double Mana::Apply(double value) {
  if (value > 0) value *= _manaMultiplier.CurrentValue();
  _currentValue = MathExtension::Clamp(_currentValue + value, 0.0, _maxValue);
  return value;
}

}  // namespace Brannick::Core::Battle
