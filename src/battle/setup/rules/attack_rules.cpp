/*
 * Translates the battle parameters into the attack rules of the player and the enemies. Colour
 * factors become lists of rules, one for matches and one for the skills of each side, and the
 * remaining numbers are copied into parameter structures. Targeting preferences become rules for a
 * selector, where invalid settings are left out instead of failing. Objects with behaviour are
 * made through the battle's BattleObjects, while parameter structures are returned by value.
 */
#include "battle/setup/rules/attack_rules.h"

#include <array>
#include <utility>

#include "battle/engine/controllers/grid_commands_processors.h"
#include "battle/setup/records/conversions.h"

namespace Brannick::Setup {
namespace {

using Tables::BattleParams;
using Rules = Battle::List<Battle::ElementColorDamageModifiers::Rule>;

using enum Battle::ElementColor;

// There are three groups of these parameters, whose names only differ in the prefix `Family`.
#define COLOR_RULES(Family)                                                                   \
  MakeRules({params.Family##BlueRed(), params.Family##RedGreen(), params.Family##GreenBlue(), \
             params.Family##PurpleYellow(), params.Family##YellowPurple(),                    \
             params.Family##BlueGreen(), params.Family##RedBlue(), params.Family##GreenRed(), \
             params.Family##PurplePurple(), params.Family##YellowYellow()})

// Joins factors and colour pairs by index, so kPairs must keep the order of the arguments in
// COLOR_RULES: index 6 is the RedBlue parameter and the pair of Red and Blue. A factor missing
// from the macro would silently become 0, because the rest of the array is filled with zeros.
Rules MakeRules(const std::array<float, 10>& modificators) {
  static constexpr std::pair<Battle::ElementColor, Battle::ElementColor> kPairs[] = {
      {Blue, Red},   {Red, Green}, {Green, Blue}, {Purple, Yellow}, {Yellow, Purple},
      {Blue, Green}, {Red, Blue},  {Green, Red},  {Purple, Purple}, {Yellow, Yellow}};
  Rules rules;
  for (std::size_t i = 0; i < modificators.size(); ++i)
    rules.push_back({kPairs[i].first, kPairs[i].second, modificators[i]});
  return rules;
}

// Zero is excluded, so a probability of 0 switches a targeting rule off, while 1 is still valid.
bool IsProbability(float value) {
  return value > 0 && value <= 1;
}

}  // namespace

// Checks the normal and the skill attacks of both sides. Equal bounds pass, which leaves just one
// possible factor. A bound that is not a number fails, because each comparison with it is false.
bool CanDrawAttackFactors(const BattleParams& params) {
  return params.PlayerAttackRandomMin() <= params.PlayerAttackRandomMax() &&
         params.EnemyAttackRandomMin() <= params.EnemyAttackRandomMax() &&
         params.PlayerSkillAttackRandomMin() <= params.PlayerSkillAttackRandomMax() &&
         params.EnemySkillAttackRandomMin() <= params.EnemySkillAttackRandomMax();
}

Rules GetColorDamageRulesList(const BattleParams& params) {
  // The macro reads a variable named params, so every function that uses it needs a parameter with
  // exactly this name.
  return COLOR_RULES(PlayerAttackColor);
}

// Both configurations are built from the colour members, and members are initialised in the order
// of their declaration. The colours must therefore stay declared before the configurations in the
// class.
SkillAttackConfigs::SkillAttackConfigs(const BattleParams& params)
    : _enemyColors(COLOR_RULES(EnemySkillColor)),
      _playerColors(COLOR_RULES(PlayerSkillColor)),
      _enemyHeroConfig{.AttackRandomMin = params.EnemySkillAttackRandomMin(),
                       .AttackRandomMax = params.EnemySkillAttackRandomMax(),
                       .AttackLinearCoefficient = params.EnemySkillAttackLinearCoeff(),
                       .AttackPowerCoefficient = params.EnemySkillAttackPowerCoeff(),
                       .ElementColorDamageModifiers = _enemyColors},
      _playerHeroConfig{.AttackRandomMin = params.PlayerSkillAttackRandomMin(),
                        .AttackRandomMax = params.PlayerSkillAttackRandomMax(),
                        .AttackLinearCoefficient = params.PlayerSkillAttackLinearCoeff(),
                        .AttackPowerCoefficient = params.PlayerSkillAttackPowerCoeff(),
                        .ElementColorDamageModifiers = _playerColors} {}

// Collects up to four rules, in the order statistic, class, colour and slot. Each one needs a
// valid setting and a valid probability, and a rule that fails its check is skipped without
// affecting the others. The list holds pointers to rules made through the battle, not to locals
// that would end with this call.
Battle::ITargetSelector& BattleTargetSelectorFactory::GetTargetSelector(
    Battle::BattleObjects& battle, Battle::IRandom& random, const BattleParams& params) {
  using StateRule = Battle::HeroStateBasedTargetingRule;
  Battle::List<const Battle::ITargetingRule*> rules;
  const auto statistic = params.StrategyHeroStatusToAttack();
  const auto extreme = params.StrategyMinMax();
  // The range checks guard the casts below, which would otherwise turn an unset or unknown number
  // into a meaningless statistic or state.
  if (statistic >= Tables::BattleStrategyAttackableStatus::Attack &&
      statistic <= Tables::BattleStrategyAttackableStatus::Mana &&
      extreme >= Tables::BattleStrategyMinMax::Min &&
      extreme <= Tables::BattleStrategyMinMax::Max &&
      IsProbability(params.StrategyAttackStatusProbability())) {
    // The enums can be cast, because they have the same numbers in the tables and in the battle.
    rules.push_back(&battle.Make<StateRule>(static_cast<StateRule::HeroStatistic>(statistic),
                                            static_cast<StateRule::State>(extreme),
                                            params.StrategyAttackStatusProbability()));
  }
  // Empty if the battle has no class with this name, which drops the rule even if its probability
  // is valid.
  const auto heroClass = HeroClassExtensions::TranslateClassFrom(params.StrategyClassToAttack());
  if (heroClass && IsProbability(params.StrategyAttackClassProbability())) {
    rules.push_back(&battle.Make<Battle::ClassBasedTargetingRule>(
        *heroClass, params.StrategyAttackClassProbability()));
  }
  const auto color = ColorConverter::ConvertToElementColor(params.StrategyColorToAttack());
  if (color && IsProbability(params.StrategyAttackColorProbability())) {
    rules.push_back(&battle.Make<Battle::ColorBasedTargetingRule>(
        *color, params.StrategyAttackColorProbability()));
  }
  const uint8_t slot = params.StrategySlotToAttack();
  // Slots are counted from 1 to 5. Slot 3 with probability 0.5 adds a rule, but slot 0, slot 6 or
  // a probability of 1.5 adds none.
  if (slot >= 1 && slot <= 5 && IsProbability(params.StrategyAttackSlotProbability())) {
    rules.push_back(
        &battle.Make<Battle::SlotBasedTargetingRule>(slot, params.StrategyAttackSlotProbability()));
  }
  // Without a usable rule, the choice is left to chance alone.
  if (rules.empty()) return battle.Make<Battle::RandomTargetSelector>(random);
  return battle.Make<Battle::RuleBasedTargetSelector>(random,
                                                      battle.Make<Battle::TargetingRuleSet>(rules));
}

// The rate removed per turn comes from the caller; the other values are the enemy's own
// parameters.
Battle::EnemiesAttackParameters GetEnemiesAttackParameters(const BattleParams& params,
                                                           int32_t attackRateRemovePerTurn) {
  return {.AttackRateRemovePerTurn = attackRateRemovePerTurn,
          .AttackRandomMin = params.EnemyAttackRandomMin(),
          .AttackRandomMax = params.EnemyAttackRandomMax(),
          .LinearCoefficient = params.EnemyAttackLinearCoeff(),
          .AttackPowerCoefficient = params.EnemyAttackPowerCoeff(),
          .AttackCriticalValueCoefficient = params.EnemyAttackCritValueCoeff()};
}

Battle::GridAttackParameters GetGridAttackParameters(const BattleParams& params) {
  // Designated initialisers must follow the order in which the structure declares its fields, so
  // these lines can't be rearranged freely.
  return {.ManaEnemyGainPerDamage = params.ManaEnemyGainPerDamage(),
          .AttackRandomMin = params.PlayerAttackRandomMin(),
          .AttackRandomMax = params.PlayerAttackRandomMax(),
          .AttackLinearCoefficient = params.PlayerAttackLinearCoeff(),
          .AttackPowerCoefficient = params.PlayerAttackPowerCoeff(),
          .AttackCriticalValueCoefficient = params.PlayerAttackCritValueCoeff(),
          .AttackBaseAmountBlocks = params.PlayerAttackBaseAmountBlocks(),
          .AttackPowerAmountBlocks = params.PlayerAttackPowerAmountBlocks(),
          .ExtraManaGhosting = params.PlayerExtraManaGhosting(),
          .MissingColorHeroDamage = params.MissingColorHeroDamage(),
          .MissingAttackMultiplier = params.PlayerMissingAttackMultiplier(),
          .BlockMatchManaBase = params.BlockMatchManaBase(),
          .BlockMatchManaCoefficient = params.BlockMatchManaCoeff()};
}

// An unknown number gives null without a log entry, so the caller has to check and report it.
Battle::GridCommandsProcessorBase* GridCommandsProcessorFactory::GetGridCommandsProcessor(
    Battle::BattleObjects& battle, const BattleParams& params, const Battle::GridAttackParts& parts,
    const Battle::List<double>& damageWeights) {
  switch (params.PlayerAttackDamageCalculatorController()) {
    case 0:
      return &battle.Make<Battle::GridCommandsProcessorSumDamage>(parts);
    case 1:
      return &battle.Make<Battle::GridCommandsProcessorHighestDamage>(parts);
    case 2:
      return &battle.Make<Battle::GridCommandsProcessorAverageDamage>(parts);
    case 3:
      // The only processor that uses damageWeights; the others ignore the list.
      return &battle.Make<Battle::GridCommandsProcessorDamageWithWeights>(parts, damageWeights);
    default:
      return nullptr;
  }
}

}  // namespace Brannick::Setup
