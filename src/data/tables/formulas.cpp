/*
 * Computes hero stats and power, level limits, gem prices, offer amounts, event energy and battle
 * report digests from the rows and settings that the caller passes in, with no state between
 * calls. The three stat functions share StatOf, and both power functions share ExactPower. Much of
 * the arithmetic is in float, and results are cut off, rounded or raised in different ways, so a
 * change of type, order or rounding can change them.
 */
#include "data/tables/formulas.h"

#include <cmath>
#include <map>
#include <vector>

#include "base/digest.h"
#include "base/number_text.h"
#include "base/rounding.h"
#include "base/text.h"
#include "data/tables/static/events.h"
#include "data/tables/static/offers.h"

namespace Brannick::Tables {
namespace {

struct Stat {
  std::uint32_t Base = 0;
  float Increment = 0;
  float CoefficientOfStars = 0;
};

// Must use single precision, since players see these numbers.
std::uint32_t StatOf(const StaticHeroEntity& hero, HeroGrade grade, const Stat& stat) {
  // Only stars beyond StarsMin count, and they multiply just the base. With Base 100, Increment
  // 2.5, a coefficient of 1.1, two more stars and level 4, the result is 121 + 7.5, cut off to
  // 128.
  const int moreStars = grade.Stars - hero.StarsMin();
  const float multiplier =
      moreStars > 0 ? std::pow(stat.CoefficientOfStars, static_cast<float>(moreStars)) : 1.0f;
  const float ofStars = multiplier * static_cast<float>(stat.Base);
  return Base::TowardZero<std::uint32_t>(ofStars +
                                         stat.Increment * static_cast<float>(grade.Level - 1));
}

// Each skill level adds a fixed 5, whatever the settings are. The sum stays unrounded because its
// two callers round differently.
float ExactPower(const HeroStrength& hero, const GameSettings& settings) {
  const float ofAttack = settings.PowerFormulaAttackCoeff() * static_cast<float>(hero.Attack);
  const float ofDefence = settings.PowerFormulaDefenceCoeff() * static_cast<float>(hero.Defence);
  const float ofHealth = settings.PowerFormulaHealth() * static_cast<float>(hero.Health);
  return ofAttack + ofDefence + ofHealth + 5.0f * static_cast<float>(hero.SkillLevel);
}

// A section of the price curve for skipping a waiting time. The price is `Add` at `Scope1` and
// changes linearly from there.
struct PriceBand {
  std::int32_t Scope1 = 0;
  std::int32_t Scope2 = 0;
  std::int32_t Value1 = 0;
  std::int32_t Value2 = 0;
  std::int32_t Add = 0;
};

// Must use single precision and keep the order of the operations. Otherwise the price may differ by
// a gem.
std::int32_t GemCostFormula(float seconds, const PriceBand& band) {
  // Equal scopes would lead to a division by zero below.
  if (band.Scope1 == band.Scope2) return band.Add;
  const auto scope1 = static_cast<float>(band.Scope1);
  const float slope = (static_cast<float>(band.Value2) - static_cast<float>(band.Value1)) /
                      (static_cast<float>(band.Scope2) - scope1);
  // If the values go from 10 to 20 between 100 and 300 seconds and Add is 10, 150 seconds cost 2.5
  // + 10, raised to 13.
  const float cost = (seconds - scope1) * slope + static_cast<float>(band.Add);
  return Base::Ceiling<std::int32_t>(cost);
}

std::string Digest(std::int32_t seed, std::string_view use, std::string_view text) {
  return Base::Sha1(std::to_string(seed).append(use).append(text));
}

}  // namespace

std::uint32_t HeroAttack(const StaticHeroEntity& hero, const GameSettings& settings,
                         HeroGrade grade) {
  return StatOf(
      hero, grade,
      {hero.Attack(), hero.AttackIncrement(), settings.HeroStarsDifferenceBonusCoeffAtkDef()});
}

std::uint32_t HeroDefence(const StaticHeroEntity& hero, const GameSettings& settings,
                          HeroGrade grade) {
  return StatOf(
      hero, grade,
      {hero.Defence(), hero.DefenceIncrement(), settings.HeroStarsDifferenceBonusCoeffAtkDef()});
}

std::uint32_t HeroHealth(const StaticHeroEntity& hero, const GameSettings& settings,
                         HeroGrade grade) {
  return StatOf(
      hero, grade,
      {hero.Health(), hero.HealthIncrement(), settings.HeroStarsDifferenceBonusCoeffHp()});
}

// A tie goes to the even number: 102.5 becomes 102 and 103.5 becomes 104, where the preview has
// 103.
std::uint32_t HeroPower(const HeroStrength& hero, const GameSettings& settings) {
  return Base::HalfToEven<std::uint32_t>(ExactPower(hero, settings));
}

std::uint32_t PreviewedHeroPower(const HeroStrength& hero, const GameSettings& settings) {
  return Base::TowardZero<std::uint32_t>(ExactPower(hero, settings));
}

std::uint16_t MaxHeroLevel(const StaticHeroExps& levels, int stars) {
  // Sorted by level. If a level is listed twice, its last row counts.
  std::map<std::uint16_t, std::uint8_t> starsOfLevels;
  for (const auto& row : levels.Collection())
    starsOfLevels[row.Level()] = row.Stars();
  // A level only stops the hero if it needs more stars than he has, and more than the level before
  // it.
  for (const auto& [level, needed] : starsOfLevels) {
    const auto before = starsOfLevels.find(static_cast<std::uint16_t>(level - 1));
    // If level 20 needs 1 star and level 21 needs 2, a hero with 1 star stops at 20. For level 0,
    // `level - 1` wraps to 65535, which `level > 1` rules out.
    if (level > 1 && before != starsOfLevels.end() && before->second < needed && needed > stars) {
      return before->first;
    }
  }
  return starsOfLevels.empty() ? 0 : starsOfLevels.rbegin()->first;
}

TeamLevelUp RaiseTeamLevel(const StaticHeroExps& levels, std::uint16_t level,
                           std::int64_t experience) {
  // Unlike in MaxHeroLevel, the first row of a level counts, since emplace doesn't replace it.
  std::map<std::uint16_t, StaticHeroExpEntity> rows;
  for (const auto& row : levels.Collection())
    rows.emplace(row.Level(), row);
  TeamLevelUp raised{.Level = level, .Experience = experience};
  for (;;) {
    // A row holds the cost of reaching its level from the one below. If levels 4, 5 and 6 cost
    // 100, 120 and 200, a team at level 3 with 250 experience reaches level 5 and keeps 30.
    const auto next = rows.find(static_cast<std::uint16_t>(raised.Level + 1));
    raised.HasNext = next != rows.end();
    if (!raised.HasNext || raised.Experience < next->second.Exp()) return raised;
    ++raised.Level;
    raised.Experience -= next->second.Exp();
    raised.ElixirCost += next->second.PromoteElixirCost();
  }
}

std::int32_t GemCostForTime(float seconds, const GameSettings& settings) {
  const auto isWithin = [=](std::int32_t scope) { return seconds <= static_cast<float>(scope); };
  // A band ends where the next one starts, with that second included. Its own second scope only
  // sets the slope, and the last band goes on without a limit.
  if (isWithin(settings.GemSkipScope11())) return 0;
  if (isWithin(settings.GemSkipScope21())) {
    return GemCostFormula(
        seconds, {settings.GemSkipScope11(), settings.GemSkipScope12(), settings.GemSkipVal11(),
                  settings.GemSkipVal12(), settings.GemSkipScopeAdd1()});
  }
  if (isWithin(settings.GemSkipScope31())) {
    return GemCostFormula(
        seconds, {settings.GemSkipScope21(), settings.GemSkipScope22(), settings.GemSkipVal21(),
                  settings.GemSkipVal22(), settings.GemSkipScopeAdd2()});
  }
  return GemCostFormula(
      seconds, {settings.GemSkipScope31(), settings.GemSkipScope32(), settings.GemSkipVal31(),
                settings.GemSkipVal32(), settings.GemSkipScopeAdd3()});
}

std::uint32_t SkipTicketsPrice(std::uint32_t boughtToday, std::uint32_t amount,
                               const GameSettings& settings) {
  std::vector<std::uint32_t> prices;
  const std::string text = settings.SmashBuyCost().value_or("");
  // Pieces that aren't whole numbers are skipped, so later prices move up.
  for (const std::string_view piece : Base::Split(text, ";")) {
    if (const auto price = Base::ParseWhole<std::uint32_t>(piece)) prices.push_back(*price);
  }
  if (prices.empty()) return settings.ExpeditionSkipTicketPriceGems();
  std::uint32_t sum = 0;
  // Tickets beyond the end of the list cost the last price. With prices 10;20;30, one ticket
  // bought and four wanted, the loop adds 20 + 30 and the return adds 2 * 30, which makes 110.
  std::size_t next = boughtToday;
  for (; next < prices.size() && next < std::size_t{boughtToday} + amount; ++next)
    sum += prices[next];
  return sum + static_cast<std::uint32_t>(std::size_t{boughtToday} + amount - next) * prices.back();
}

std::int64_t IdleTokensValue(float perMinute, std::int64_t minutes, std::int32_t amount) {
  // Only the final product is cut off, so fractions add up: 0.5 per minute, 3 minutes and 3 tokens
  // give 4, not 3.
  return Base::TowardZero<std::int64_t>(perMinute * static_cast<float>(minutes) *
                                        static_cast<float>(amount));
}

// If several rows have the highest level, the last one counts.
std::optional<double> OfferItemMultiplier(const StaticOfferRewardsMultipliers& multipliers,
                                          std::uint32_t itemId, std::uint32_t matchedAtLevel) {
  bool isListed = false;
  int level = -1;
  double multiplier = 1;
  for (const auto& row : multipliers.Collection()) {
    if (row.Item() != itemId) continue;
    isListed = true;
    // Keeps the highest level that the player had reached. With rows for levels 10 and 20, level
    // 15 uses the first row, while level 5 keeps the factor 1.
    if (row.TeamLevel() > matchedAtLevel || row.TeamLevel() < level) continue;
    level = row.TeamLevel();
    multiplier = double{row.Multiplier()};
  }
  return isListed ? std::optional(multiplier) : std::nullopt;
}

std::uint32_t OfferRewardAmount(const OfferReward& reward, std::uint32_t matchedAtLevel,
                                std::optional<double> itemMultiplier) {
  const auto item = reward.Reward();
  double multiplier = 1;
  // Without an `itemMultiplier`, even a reward with UseMulTable falls through to AmountMul.
  if (item && item->ItemId() != 0 && reward.UseMulTable() && itemMultiplier) {
    multiplier = *itemMultiplier;
  } else if (reward.AmountMul() > 0 && matchedAtLevel != 0) {
    multiplier = reward.AmountMul() * matchedAtLevel;
  }
  // A reward without an item counts as 1. With an AmountMul of 0.5 at level 7, that gives 3.5, so
  // 3.
  return Base::Floor<std::uint32_t>((item ? item->Amount() : 1) * multiplier);
}

EnergyGain EventEnergyGain(const StaticEventEntity& event, const GameSettings& settings) {
  constexpr std::int64_t FIVE_MINUTES_IN_SECONDS = 300;
  // Here the interval is fixed and the event sets the amount. Otherwise the amount is 1 and the
  // event sets the interval in minutes, so 10 means 600 seconds.
  if (settings.EventEnergyVer2() == 0) return {FIVE_MINUTES_IN_SECONDS, event.EnergyIncrease()};
  const std::int64_t seconds = std::int64_t{60} * event.EnergyIncreasePeriod();
  return {seconds != 0 ? seconds : FIVE_MINUTES_IN_SECONDS, 1};
}

// A skill is in use above the limit before it, and the last match wins, so the limits must ascend.
// With limits 10, 20 and 30, level 10 gives index 0, level 11 gives 1, and level 35 still gives 2.
int FindSkillIndex(const Vector<std::uint8_t>& levelLimits, int skillLevel) {
  int found = -1;
  for (std::size_t i = 0; i < levelLimits.size(); ++i) {
    const int usedAbove = i == 0 ? 0 : levelLimits[i - 1];
    if (usedAbove < skillLevel) found = static_cast<int>(i);
  }
  return found;
}

std::uint32_t CurrentSkill(const Vector<std::uint32_t>& skills,
                           const Vector<std::uint8_t>& levelLimits, int skillLevel) {
  const int index = FindSkillIndex(levelLimits, skillLevel);
  if (index < 0 || skills.size() != levelLimits.size()) return 0;
  return skills[static_cast<std::size_t>(index)];
}

// Seed 42 hashes the text "42 won". The wording and the length must stay as the server expects
// them.
std::string GetWinSeed(std::int32_t battleSeed) {
  return Digest(battleSeed, " won", "").substr(0, 8);
}

std::string HashParam(std::int32_t battleSeed, std::string_view text) {
  return Digest(battleSeed, " reports ", text).substr(0, 16);
}

}  // namespace Brannick::Tables
