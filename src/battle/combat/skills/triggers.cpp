#include "battle/combat/skills/triggers.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "battle/engine/core/debug.h"

namespace Brannick::Core::Battle {

Trigger::Trigger(ISkillCaster& source, Ref<ISkill> skill, bool output, Ref<Conditions> conditions,
                 bool isSilent)
    : _source(source),
      _skill(std::move(skill)),
      _output(output),
      _conditions(std::move(conditions)),
      _isSilent(isSilent) {}

TriggerResult Trigger::ActivateTrigger(ISkillCaster* source, const BattleContext& context,
                                       CommandList& chainedCommands) {
  if (!CanTrigger(source, context)) return {};
  if (_skill) {
    // Allies and enemies are those of the hero that caused the event.
    SkillTargetsList targets = _skill->GetTargets(context.Caster(), context.PlayerHeroes(),
                                                  context.EnemyHeroes(), context.Grid());
    const BattleContext ownContext(source, context.PlayerHeroes(), context.EnemyHeroes(),
                                   context.Grid(), context.AdditionalData());
    _skill->ApplySkill(ownContext, targets, _isSilent, &chainedCommands);
  }
  return {.IsFired = true, .IsVetoed = _output};
}

bool Trigger::CanTrigger(ISkillCaster* source, const BattleContext& context) {
  if (source != &_source) return false;
  if (!_conditions) return true;
  if (!_conditions->CanTriggerPreConditions(context)) return false;
  IBattleHero* const hero = source->AsHero();
  return !hero || _conditions->CanTriggerForEach(BattleContextTarget(context, hero));
}

void TriggersLimit::Reset() {
  _fired = 0;
  _isLogged = false;
}

bool TriggersLimit::TryEnter() {
  if (_depth < kMaxDepth && _fired < kMaxFired) {
    ++_depth;
    return true;
  }
  if (!std::exchange(_isLogged, true)) {
    Debug::LogError("Triggers keep triggering each other; the remaining ones are skipped");
  }
  return false;
}

void TriggersLimit::Leave(bool isFired) {
  --_depth;
  if (isFired) ++_fired;
}

void Triggers::AddTrigger(Ref<ITrigger> trigger) {
  if (std::ranges::find(_triggers, trigger) == _triggers.end()) {
    _triggers.push_back(std::move(trigger));
  }
}

void Triggers::RemoveTrigger(const ITrigger* trigger) {
  const auto found = std::ranges::find_if(
      _triggers, [&](const Ref<ITrigger>& each) { return each.get() == trigger; });
  if (found != _triggers.end()) _triggers.erase(found);
}

TriggerResult Triggers::InvokeTrigger(ISkillCaster* source, const BattleContext& context,
                                      CommandList& chainedCommands) {
  TriggerResult result;
  for (std::size_t i = 0; i < _triggers.size() && _limit.TryEnter(); ++i) {
    // Keeps the trigger alive, because it may remove itself from the list while it runs.
    const Ref<ITrigger> trigger = _triggers[i];
    const TriggerResult answer = trigger->ActivateTrigger(source, context, chainedCommands);
    _limit.Leave(answer.IsFired);
    result.IsFired |= answer.IsFired;
    result.IsVetoed |= answer.IsVetoed;
  }
  return result;
}

}  // namespace Brannick::Core::Battle
