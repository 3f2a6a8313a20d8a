/*
 * Decides whether skills and triggers may run. Conditions tests one list against the event and
 * another against each target, and remembers the outcomes so that ConditionUsePreviousResult can
 * reuse them without testing again. Conditions about a hero go through ConditionHeroBase, which
 * finds the caster or target and passes it to CanTriggerInternal. Those about an event read the
 * additional data of the context and fail if it is of another type.
 */
#include "battle/combat/skills/conditions.h"

#include <algorithm>

#include "battle/engine/core/math_extension.h"

namespace Brannick::Core::Battle {

namespace {

// Stops at the first condition that fails, because testing the others could have side effects: some
// conditions draw a random number, and some only hold in their first test.
template <typename Input>
bool AllHold(const ConditionsList<Input>& conditions, const Input& input) {
  return std::ranges::all_of(conditions, [&](const Ref<ICondition<Input>>& condition) {
    return condition->CanTrigger(input);
  });
}

// A plain BattleContext has no target, so asking for one gives null and the hero condition fails.
IBattleHero* FindHero(const BattleContext& context, ConditionTarget conditionTarget) {
  ISkillCaster* const caster = context.Caster();
  return conditionTarget == ConditionTarget::Caster && caster ? caster->AsHero() : nullptr;
}

IBattleHero* FindHero(const BattleContextTarget& context, ConditionTarget conditionTarget) {
  if (conditionTarget == ConditionTarget::Caster) {
    // The cast selects the overload above. Without it this function would call itself without end.
    return FindHero(static_cast<const BattleContext&>(context), conditionTarget);
  }
  return context.Target() ? context.Target()->AsHero() : nullptr;
}

double PercentOf(IBattleHero& hero, ParameterType parameterType) {
  switch (parameterType) {
    case ParameterType::Health:
      // The casts force a floating-point division: 30 of 120 health gives 25, where whole numbers
      // would give 0.
      return static_cast<double>(hero.Health().CurrentValue()) /
             static_cast<double>(hero.Health().MaxValue()) * 100.0;
    case ParameterType::Mana:
      return hero.Mana().CurrentValue() / hero.Mana().MaxValue() * 100.0;
  }
  return 0;
}

template <typename T>
bool Matches(const std::optional<T>& wanted, T value) {
  return !wanted || *wanted == value;
}

}  // namespace

Conditions::Conditions(ConditionsList<BattleContext> preConditions,
                       ConditionsList<BattleContextTarget> forEachConditions)
    : _preConditions(std::move(preConditions)), _forEachConditions(std::move(forEachConditions)) {}

bool Conditions::CanTriggerPreConditions(const BattleContext& context) {
  // Stored because a second test could give another answer, for example with a new random draw.
  _lastPreConditionsResult = AllHold(_preConditions, context);
  return _lastPreConditionsResult;
}

// Keeps _passedTargets in step with the latest test of each target. A target is listed at most
// once, so erasing one entry is enough when it fails later.
bool Conditions::CanTriggerForEach(const BattleContextTarget& context) {
  const bool isPassed = AllHold(_forEachConditions, context);
  const auto known = std::ranges::find(_passedTargets, context.Target());
  if (isPassed && known == _passedTargets.end()) _passedTargets.push_back(context.Target());
  if (!isPassed && known != _passedTargets.end()) _passedTargets.erase(known);
  return isPassed;
}

bool Conditions::GetLastConditionsResult(const BattleContext&) const {
  return _lastPreConditionsResult;
}

bool Conditions::GetLastConditionsResult(const BattleContextTarget& context) const {
  // A target that was never tested counts as failed, and failed pre-conditions overrule targets
  // still listed from an earlier run.
  return _lastPreConditionsResult &&
         std::ranges::find(_passedTargets, context.Target()) != _passedTargets.end();
}

template <typename Input>
bool ConditionChance<Input>::CanTrigger(const Input&) {
  const double draw = _random.RangeDouble(0.0, 100.0);
  // With a chance of 25, a draw of 24 holds and one of 30 fails. A draw that is approximately
  // equal to the chance fails too.
  return draw < _chance && !MathExtension::Approximately(draw, _chance);
}

template <typename Input>
bool ConditionOncePerBattle<Input>::CanTrigger(const Input&) {
  // The test itself uses the condition up, even if a later one in the list fails. AllHold doesn't
  // reach it when an earlier one fails, so its place in the list matters.
  return !std::exchange(_isUsed, true);
}

template <typename Input>
bool ConditionUsePreviousResult<Input>::CanTrigger(const Input& input) {
  // The type of `input` picks the overload: a BattleContextTarget also needs its own target to
  // have passed. The earlier effect must be tested first, or this fails.
  return _previousConditions->GetLastConditionsResult(input);
}

template <typename Input>
bool ConditionHeroBase<Input>::CanTrigger(const Input& input) {
  IBattleHero* const hero = FindHero(input, _conditionTarget);
  return hero && CanTriggerInternal(input, *hero);
}

template <typename Input>
bool ConditionHeroClass<Input>::CanTriggerInternal(const Input&, IBattleHero& hero) {
  return hero.HeroClass() == _heroClass;
}

template <typename Input>
bool ConditionHeroColor<Input>::CanTriggerInternal(const Input&, IBattleHero& hero) {
  return hero.HeroColor() == _elementColor;
}

template <typename Input>
bool ConditionHeroParameterValue<Input>::CanTriggerInternal(const Input&, IBattleHero& hero) {
  const double percent = PercentOf(hero, _parameterType);
  // Both comparisons are strict. With a limit of 50, a hero at 60 percent passes Above, one at 40
  // passes Below, and one at exactly 50 passes neither.
  return _comparator == Comparator::Above ? _percent < percent : percent < _percent;
}

template <typename Input>
bool ConditionHeroStatus<Input>::CanTriggerInternal(const Input&, IBattleHero& hero) {
  const List<Ref<IStatus>> statuses = hero.StatusesManager().GetAllStatuses();
  // With only a type, any status of that type will do. Otherwise the property selects the status
  // and the type is checked on it. If both are empty, no property equals the empty optional, so
  // nothing is found.
  if (_statusType && !_propertyType) {
    return std::ranges::any_of(
        statuses, [&](const Ref<IStatus>& status) { return status->StatusType() == _statusType; });
  }
  const auto found = std::ranges::find_if(statuses, [&](const Ref<IStatus>& status) {
    return status->StatusChangeHeroPropertyType() == _propertyType;
  });
  return found != statuses.end() && Matches(_statusType, (*found)->StatusType());
}

template <typename Input>
bool ConditionNewStatus<Input>::CanTrigger(const Input& input) {
  const StatusData* const data = input.template Get<StatusData>();
  // The null check must come first, because `data` is null for events that aren't about a status.
  return data && Matches(_statusType, data->Status->StatusType()) &&
         Matches(_propertyType, data->Status->StatusChangeHeroPropertyType());
}

template <typename Input>
bool ConditionHealthChange<Input>::CanTrigger(const Input& input) {
  const HealthData* const data = input.template Get<HealthData>();
  return data &&
         std::ranges::find(_changeHealthTypes, data->ChangeHealthType) != _changeHealthTypes.end();
}

// The member definitions are in this file, so other files can link only against the instantiations
// listed here. A new condition template or input type needs its own lines.
template class ConditionChance<BattleContext>;
template class ConditionChance<BattleContextTarget>;
template class ConditionOncePerBattle<BattleContext>;
template class ConditionOncePerBattle<BattleContextTarget>;
template class ConditionUsePreviousResult<BattleContext>;
template class ConditionUsePreviousResult<BattleContextTarget>;
template class ConditionHeroBase<BattleContext>;
template class ConditionHeroBase<BattleContextTarget>;
template class ConditionHeroClass<BattleContext>;
template class ConditionHeroClass<BattleContextTarget>;
template class ConditionHeroColor<BattleContext>;
template class ConditionHeroColor<BattleContextTarget>;
template class ConditionHeroParameterValue<BattleContext>;
template class ConditionHeroParameterValue<BattleContextTarget>;
template class ConditionHeroStatus<BattleContext>;
template class ConditionHeroStatus<BattleContextTarget>;
template class ConditionNewStatus<BattleContext>;
template class ConditionNewStatus<BattleContextTarget>;
template class ConditionHealthChange<BattleContext>;
template class ConditionHealthChange<BattleContextTarget>;

}  // namespace Brannick::Core::Battle
