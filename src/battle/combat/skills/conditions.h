#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <utility>

#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A condition for a skill or a trigger. `Input` is BattleContext if the condition is tested once,
// and BattleContextTarget if it is tested for each target.
template <typename Input>
class ICondition : public Shared {
 public:
  virtual bool CanTrigger(const Input& input) = 0;
};

template <typename Input>
using ConditionsList = List<Ref<ICondition<Input>>>;

class Conditions final : public Shared {
 public:
  explicit Conditions(ConditionsList<BattleContext> preConditions = {},
                      ConditionsList<BattleContextTarget> forEachConditions = {});

  bool CanTriggerPreConditions(const BattleContext& context);
  bool CanTriggerForEach(const BattleContextTarget& context);
  // Returns whether the pre-conditions held when they were last tested.
  bool GetLastConditionsResult(const BattleContext& context) const;
  // Returns whether the pre-conditions and the conditions for the context's target held when they
  // were last tested.
  bool GetLastConditionsResult(const BattleContextTarget& context) const;

 private:
  ConditionsList<BattleContext> _preConditions;
  ConditionsList<BattleContextTarget> _forEachConditions;
  bool _lastPreConditionsResult = false;
  List<const ISkillTarget*> _passedTargets;
};

enum class ConditionTarget : std::int32_t { Caster = 0, Target = 1 };

// conditions.cpp instantiates the templates below for BattleContext and BattleContextTarget.

// Holds with a chance in percent. Draws a random number.
template <typename Input>
class ConditionChance final : public ICondition<Input> {
 public:
  ConditionChance(IRandom& random, double chance) : _random(random), _chance(chance) {}

  bool CanTrigger(const Input& input) override;

 private:
  IRandom& _random;
  double _chance;
};

// Only holds the first time that it is tested.
template <typename Input>
class ConditionOncePerBattle final : public ICondition<Input> {
 public:
  bool CanTrigger(const Input& input) override;

 private:
  bool _isUsed = false;
};

// Holds if the conditions of an earlier effect of the skill held when they were last tested.
template <typename Input>
class ConditionUsePreviousResult final : public ICondition<Input> {
 public:
  explicit ConditionUsePreviousResult(Ref<Conditions> previousConditions)
      : _previousConditions(std::move(previousConditions)) {}

  bool CanTrigger(const Input& input) override;

 private:
  Ref<Conditions> _previousConditions;
};

// Tests a property of the caster or the target. Fails if the tested object isn't a hero.
template <typename Input>
class ConditionHeroBase : public ICondition<Input> {
 public:
  bool CanTrigger(const Input& input) final;

 protected:
  explicit ConditionHeroBase(ConditionTarget conditionTarget) : _conditionTarget(conditionTarget) {}
  virtual bool CanTriggerInternal(const Input& input, IBattleHero& hero) = 0;

 private:
  ConditionTarget _conditionTarget;
};

template <typename Input>
class ConditionHeroClass final : public ConditionHeroBase<Input> {
 public:
  ConditionHeroClass(ConditionTarget conditionTarget, HeroClass heroClass)
      : ConditionHeroBase<Input>(conditionTarget), _heroClass(heroClass) {}

 private:
  bool CanTriggerInternal(const Input& input, IBattleHero& hero) override;

  HeroClass _heroClass;
};

template <typename Input>
class ConditionHeroColor final : public ConditionHeroBase<Input> {
 public:
  ConditionHeroColor(ConditionTarget conditionTarget, ElementColor elementColor)
      : ConditionHeroBase<Input>(conditionTarget), _elementColor(elementColor) {}

 private:
  bool CanTriggerInternal(const Input& input, IBattleHero& hero) override;

  ElementColor _elementColor;
};

enum class Comparator : std::int32_t { Below = 0, Above = 1 };
enum class ParameterType : std::int32_t { Health = 0, Mana = 1 };

// Compares health or mana in percent of its maximum.
template <typename Input>
class ConditionHeroParameterValue final : public ConditionHeroBase<Input> {
 public:
  ConditionHeroParameterValue(ConditionTarget conditionTarget, double percent,
                              Comparator comparator, ParameterType parameterType)
      : ConditionHeroBase<Input>(conditionTarget),
        _percent(percent),
        _comparator(comparator),
        _parameterType(parameterType) {}

 private:
  bool CanTriggerInternal(const Input& input, IBattleHero& hero) override;

  double _percent;
  Comparator _comparator;
  ParameterType _parameterType;
};

// Whether the hero has a status of this type and property. An empty type or property matches all,
// but the condition fails if both are empty.
template <typename Input>
class ConditionHeroStatus final : public ConditionHeroBase<Input> {
 public:
  ConditionHeroStatus(ConditionTarget conditionTarget, std::optional<StatusType> statusType,
                      std::optional<StatusChangeHeroPropertyType> propertyType)
      : ConditionHeroBase<Input>(conditionTarget),
        _statusType(statusType),
        _propertyType(propertyType) {}

 private:
  bool CanTriggerInternal(const Input& input, IBattleHero& hero) override;

  std::optional<StatusType> _statusType;
  std::optional<StatusChangeHeroPropertyType> _propertyType;
};

// Tests the status that is about to be applied. An empty type or property matches all.
template <typename Input>
class ConditionNewStatus final : public ICondition<Input> {
 public:
  ConditionNewStatus(std::optional<StatusType> statusType,
                     std::optional<StatusChangeHeroPropertyType> propertyType)
      : _statusType(statusType), _propertyType(propertyType) {}

  bool CanTrigger(const Input& input) override;

 private:
  std::optional<StatusType> _statusType;
  std::optional<StatusChangeHeroPropertyType> _propertyType;
};

template <typename Input>
class ConditionHealthChange final : public ICondition<Input> {
 public:
  explicit ConditionHealthChange(List<ChangeHealthType> changeHealthTypes)
      : _changeHealthTypes(std::move(changeHealthTypes)) {}

  bool CanTrigger(const Input& input) override;

 private:
  List<ChangeHealthType> _changeHealthTypes;
};

}  // namespace Brannick::Core::Battle
