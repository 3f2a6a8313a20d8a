#include "battle/engine/controllers/target_selectors.h"

#include <algorithm>
#include <utility>

namespace Brannick::Core::Battle {

namespace {

IBattleHero* PickRandom(IRandom& random, HeroSpan heroes) {
  const std::int32_t index = random.RangeInt(0, static_cast<std::int32_t>(heroes.size()));
  return heroes[static_cast<std::size_t>(index)];
}

template <typename Condition>
IBattleHero* FindFirst(HeroSpan heroes, Condition condition) {
  const auto found = std::ranges::find_if(heroes, condition);
  return found == heroes.end() ? nullptr : *found;
}

}  // namespace

IBattleHero* RandomTargetSelector::SelectTarget(HeroSpan heroes) {
  return heroes.empty() ? nullptr : PickRandom(_random, heroes);
}

IBattleHero* RuleBasedTargetSelector::SelectTarget(HeroSpan heroes) {
  if (heroes.empty()) return nullptr;
  const float probability = _rule.GetRuleProbability(heroes);
  if (_random.RangeFloat(0, 1) <= probability) {
    if (IBattleHero* const hero = _rule.TryApplyRule(heroes)) return hero;
  }
  return PickRandom(_random, heroes);
}

IBattleHero* ClassBasedTargetingRule::TryApplyRule(HeroSpan heroes) const {
  return FindFirst(heroes,
                   [&](const IBattleHero* hero) { return hero->HeroClass() == _heroClass; });
}

IBattleHero* ColorBasedTargetingRule::TryApplyRule(HeroSpan heroes) const {
  return FindFirst(heroes,
                   [&](const IBattleHero* hero) { return hero->HeroColor() == _elementColor; });
}

IBattleHero* SlotBasedTargetingRule::TryApplyRule(HeroSpan heroes) const {
  return FindFirst(heroes, [&](const IBattleHero* hero) {
    return std::cmp_equal(hero->PositionForSkills().X, _slotIndex);
  });
}

IBattleHero* HeroStateBasedTargetingRule::TryApplyRule(HeroSpan heroes) const {
  if (heroes.empty()) return nullptr;
  const auto value = [&](IBattleHero* hero) { return Value(*hero); };
  // If several heroes share the highest or lowest value, the first of them is returned.
  return _state == State::Max ? *std::ranges::max_element(heroes, {}, value)
                              : *std::ranges::min_element(heroes, {}, value);
}

double HeroStateBasedTargetingRule::Value(IBattleHero& hero) const {
  switch (_statistic) {
    case HeroStatistic::Attack:
      return static_cast<double>(hero.AttackPower().GetCurrentRawAttackPower());
    case HeroStatistic::Defence:
      return static_cast<double>(hero.DefensePower().GetCurrentRawDefense());
    case HeroStatistic::Health:
      return static_cast<double>(hero.Health().CurrentValue());
    case HeroStatistic::Mana:
      return hero.Mana().CurrentValue();
  }
  return 0;
}

float TargetingRuleSet::GetRuleProbability(HeroSpan heroes) const {
  for (const ITargetingRule* const rule : _rules) {
    if (rule->CanApplyRule(heroes)) return rule->GetRuleProbability(heroes);
  }
  return 0;
}

IBattleHero* TargetingRuleSet::TryApplyRule(HeroSpan heroes) const {
  for (const ITargetingRule* const rule : _rules) {
    if (IBattleHero* const hero = rule->TryApplyRule(heroes)) return hero;
  }
  return nullptr;
}

}  // namespace Brannick::Core::Battle
