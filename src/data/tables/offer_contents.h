#pragma once

#include <cstdint>
#include <vector>

#include "data/tables/static/offers.h"

namespace Brannick::Tables {

class GameSettings;
class StaticItems;
class StaticLevels;
class StaticOfferRewardsMultipliers;

// An amount of one item or hero.
struct OfferContent {
  OfferReward Reward;  // the entry in the offer's list of rewards
  std::uint16_t HeroId = 0;
  std::uint32_t ItemId = 0;
  std::uint32_t Amount = 0;
};

struct OfferPurchase {
  std::uint32_t MatchedAtLevel = 0;  // from the player's record of the offer
  bool IsFirst = false;              // a first purchase may bring more of the first reward
};

struct OfferSources {
  const GameSettings& Settings;
  const StaticItems& Items;
  const StaticLevels& Levels;
  const StaticOfferRewardsMultipliers& Multipliers;
};

// Converts idle tokens into the gold or elixir that they are worth.
class IdleResourcesConverter {
 public:
  explicit IdleResourcesConverter(const OfferSources& sources) : _sources(sources) {}

  // Converts idle tokens, whose value depends on what the campaign level `levelNo` yields. Other
  // items stay unchanged.
  OfferContent ConvertUsableItem(OfferContent content, std::uint32_t levelNo) const;
  // Rounds down to whole billions, millions or thousands. Amounts below 10,000 stay unchanged.
  static std::uint32_t TrimConvertedAmount(std::uint32_t amount);

 private:
  const OfferSources& _sources;
};

// Returns the contents of a purchase, for the offer's card and for the game server.
std::vector<OfferContent> ContentsOf(const StaticOfferEntity& offer, const OfferPurchase& purchase,
                                     const OfferSources& sources);

}  // namespace Brannick::Tables
