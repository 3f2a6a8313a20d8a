#pragma once

#include <cstdint>
#include <utility>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/forward.h"

// How an enemy chooses the hero that it attacks. The result is null if there are no heroes.
namespace Brannick::Core::Battle {

class ITargetSelector {
 public:
  virtual IBattleHero* SelectTarget(HeroSpan heroes) = 0;

 protected:
  ~ITargetSelector() = default;
};

class RandomTargetSelector final : public ITargetSelector {
 public:
  explicit RandomTargetSelector(IRandom& random) : _random(random) {}

  IBattleHero* SelectTarget(HeroSpan heroes) override;

 private:
  IRandom& _random;
};

// A preference for some heroes, which an enemy follows with a probability from 0 to 1.
class ITargetingRule {
 public:
  virtual float GetRuleProbability(HeroSpan heroes) const = 0;
  // Returns null if no hero fits the rule.
  virtual IBattleHero* TryApplyRule(HeroSpan heroes) const = 0;
  bool CanApplyRule(HeroSpan heroes) const { return TryApplyRule(heroes); }

 protected:
  ~ITargetingRule() = default;
};

class RuleBasedTargetSelector final : public ITargetSelector {
 public:
  RuleBasedTargetSelector(IRandom& random, const ITargetingRule& rule)
      : _random(random), _rule(rule) {}

  IBattleHero* SelectTarget(HeroSpan heroes) override;

 private:
  IRandom& _random;
  const ITargetingRule& _rule;
};

class BasicTargetingRule : public ITargetingRule {
 public:
  float GetRuleProbability(HeroSpan) const final { return _probability; }

 protected:
  explicit BasicTargetingRule(float probability) : _probability(probability) {}
  ~BasicTargetingRule() = default;

 private:
  float _probability;
};

class ClassBasedTargetingRule final : public BasicTargetingRule {
 public:
  ClassBasedTargetingRule(HeroClass heroClass, float probability)
      : BasicTargetingRule(probability), _heroClass(heroClass) {}

  IBattleHero* TryApplyRule(HeroSpan heroes) const override;

 private:
  HeroClass _heroClass;
};

class ColorBasedTargetingRule final : public BasicTargetingRule {
 public:
  ColorBasedTargetingRule(ElementColor elementColor, float probability)
      : BasicTargetingRule(probability), _elementColor(elementColor) {}

  IBattleHero* TryApplyRule(HeroSpan heroes) const override;

 private:
  ElementColor _elementColor;
};

// Prefers the hero with the highest or lowest value of a statistic.
class HeroStateBasedTargetingRule final : public BasicTargetingRule {
 public:
  enum class HeroStatistic : std::int32_t { Attack = 0, Defence = 1, Health = 2, Mana = 3 };
  enum class State : std::int32_t { Min = 0, Max = 1 };

  HeroStateBasedTargetingRule(HeroStatistic statistic, State state, float probability)
      : BasicTargetingRule(probability), _statistic(statistic), _state(state) {}

  IBattleHero* TryApplyRule(HeroSpan heroes) const override;

 private:
  double Value(IBattleHero& hero) const;

  HeroStatistic _statistic;
  State _state;
};

class SlotBasedTargetingRule final : public BasicTargetingRule {
 public:
  SlotBasedTargetingRule(std::uint32_t slotIndex, float probability)
      : BasicTargetingRule(probability), _slotIndex(slotIndex) {}

  IBattleHero* TryApplyRule(HeroSpan heroes) const override;

 private:
  std::uint32_t _slotIndex;
};

// Uses the first rule that fits a hero.
class TargetingRuleSet final : public ITargetingRule {
 public:
  explicit TargetingRuleSet(List<const ITargetingRule*> rules) : _rules(std::move(rules)) {}

  float GetRuleProbability(HeroSpan heroes) const override;
  IBattleHero* TryApplyRule(HeroSpan heroes) const override;

 private:
  List<const ITargetingRule*> _rules;
};

}  // namespace Brannick::Core::Battle
