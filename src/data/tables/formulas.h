#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"

// Formulas by which the client and the game server must come to the same result.
namespace Brannick::Tables {

class OfferReward;
class StaticEventEntity;
class StaticOfferRewardsMultipliers;

struct HeroGrade {
  std::uint8_t Stars = 0;
  std::uint16_t Level = 0;  // as it is, whatever level the stars allow
};

std::uint32_t HeroAttack(const StaticHeroEntity& hero, const GameSettings& settings,
                         HeroGrade grade);
std::uint32_t HeroDefence(const StaticHeroEntity& hero, const GameSettings& settings,
                          HeroGrade grade);
std::uint32_t HeroHealth(const StaticHeroEntity& hero, const GameSettings& settings,
                         HeroGrade grade);

struct HeroStrength {
  std::uint32_t Attack = 0;
  std::uint32_t Defence = 0;
  std::uint32_t Health = 0;
  std::uint8_t SkillLevel = 0;
};

// The power of a hero that somebody has.
std::uint32_t HeroPower(const HeroStrength& hero, const GameSettings& settings);
// Of one that is only shown. It cuts off where the other rounds, so it may be one less.
std::uint32_t PreviewedHeroPower(const HeroStrength& hero, const GameSettings& settings);

// The highest level that heroes with so many stars reach.
std::uint16_t MaxHeroLevel(const StaticHeroExps& levels, int stars);

// What experience does for the level that all heroes of a player share.
struct TeamLevelUp {
  std::uint16_t Level = 0;
  std::int64_t Experience = 0;  // that is left
  std::int64_t ElixirCost = 0;
  bool HasNext = false;  // whether there is a higher level still
};
TeamLevelUp RaiseTeamLevel(const StaticHeroExps& levels, std::uint16_t level,
                           std::int64_t experience);

// The gems that it takes not to wait so long.
std::int32_t GemCostForTime(float seconds, const GameSettings& settings);

// In gems, for so many more tickets with which expeditions are skipped. Without a price for each of
// them, one price buys any number.
std::uint32_t SkipTicketsPrice(std::uint32_t boughtToday, std::uint32_t amount,
                               const GameSettings& settings);

// The gold or elixir for tokens that are worth so many minutes of the idle chest each.
std::int64_t IdleTokensValue(float perMinute, std::int64_t minutes, std::int32_t amount);

// By how much offers multiply an item for a player who was at that level when he got the offer;
// nothing for an item that the table doesn't list.
std::optional<double> OfferItemMultiplier(const StaticOfferRewardsMultipliers& multipliers,
                                          std::uint32_t itemId, std::uint32_t matchedAtLevel);
// How much of a reward the offer brings him: by that multiplier of its item where the reward goes
// by the table, else by his level as the reward says.
std::uint32_t OfferRewardAmount(const OfferReward& reward, std::uint32_t matchedAtLevel,
                                std::optional<double> itemMultiplier);

// The energy of an event grows by that amount each time until there is as much as at its start.
struct EnergyGain {
  std::int64_t Seconds = 0;
  std::uint8_t Amount = 0;
};
EnergyGain EventEnergyGain(const StaticEventEntity& event, const GameSettings& settings);

// Each skill in a hero's list is used up to its level limit, then the next one. Gives the place of
// the skill in force; -1 at level 0, when there is none.
int FindSkillIndex(const Vector<std::uint8_t>& levelLimits, int skillLevel);
// The id of that skill; 0 for none, also when the lists don't match.
std::uint32_t SkillInForce(const Vector<std::uint32_t>& skills,
                           const Vector<std::uint8_t>& levelLimits, int skillLevel);

// A battle's report proves with these that it belongs to the battle that the server set up: the
// word for a victory, and a digest beside each figure that matters.
std::string GetWinSeed(std::int32_t battleSeed);
std::string HashParam(std::int32_t battleSeed, std::string_view text);

}  // namespace Brannick::Tables
