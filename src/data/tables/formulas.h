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
  std::uint16_t Level = 0;  // the hero's actual level, even if his stars don't allow it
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

// The power of a hero that a player owns.
std::uint32_t HeroPower(const HeroStrength& hero, const GameSettings& settings);
// The power of a hero in a preview. It is cut off instead of rounded, so it may be lower by one.
std::uint32_t PreviewedHeroPower(const HeroStrength& hero, const GameSettings& settings);

// The highest level that heroes with this number of stars can reach.
std::uint16_t MaxHeroLevel(const StaticHeroExps& levels, int stars);

// The effect of experience on the level that all heroes of a player share.
struct TeamLevelUp {
  std::uint16_t Level = 0;
  std::int64_t Experience = 0;  // left over after the level has been raised
  std::int64_t ElixirCost = 0;
  bool HasNext = false;  // whether there is a higher level
};
TeamLevelUp RaiseTeamLevel(const StaticHeroExps& levels, std::uint16_t level,
                           std::int64_t experience);

// The price in gems for skipping a waiting time.
std::int32_t GemCostForTime(float seconds, const GameSettings& settings);

// The price in gems for `amount` more tickets, with which the player can skip expeditions. If the
// settings list no prices for single tickets, the price doesn't depend on `amount`.
std::uint32_t SkipTicketsPrice(std::uint32_t boughtToday, std::uint32_t amount,
                               const GameSettings& settings);

// The gold or elixir that `amount` idle tokens are worth. Each token is worth as much as the idle
// chest yields in `minutes`.
std::int64_t IdleTokensValue(float perMinute, std::int64_t minutes, std::int32_t amount);

// The factor by which offers multiply an item, for a player who had reached level `matchedAtLevel`
// when he got the offer. Returns nullopt if the table doesn't list the item.
std::optional<double> OfferItemMultiplier(const StaticOfferRewardsMultipliers& multipliers,
                                          std::uint32_t itemId, std::uint32_t matchedAtLevel);
// The amount of a reward that an offer contains. It is multiplied by `itemMultiplier` if the
// reward's UseMulTable is set, and otherwise by the player's level if the reward has an AmountMul.
std::uint32_t OfferRewardAmount(const OfferReward& reward, std::uint32_t matchedAtLevel,
                                std::optional<double> itemMultiplier);

// The energy of an event grows by `Amount` every `Seconds`, up to the amount at the event's start.
struct EnergyGain {
  std::int64_t Seconds = 0;
  std::uint8_t Amount = 0;
};
EnergyGain EventEnergyGain(const StaticEventEntity& event, const GameSettings& settings);

// Returns the index of the hero's current skill, or -1 at level 0. Each skill in his list has a
// level limit. Above this limit, the next skill in the list replaces it.
int FindSkillIndex(const Vector<std::uint8_t>& levelLimits, int skillLevel);
// The id of the current skill. 0 if there is none or if the lists differ in length.
std::uint32_t CurrentSkill(const Vector<std::uint32_t>& skills,
                           const Vector<std::uint8_t>& levelLimits, int skillLevel);

// The next two functions return texts that prove that a battle report belongs to the battle that
// the server set up. The report contains GetWinSeed after a victory, and a HashParam for each
// important number.
std::string GetWinSeed(std::int32_t battleSeed);
std::string HashParam(std::int32_t battleSeed, std::string_view text);

}  // namespace Brannick::Tables
