#pragma once

#include <cstdint>
#include <vector>

#include "data/tables/static/offers.h"

namespace Brannick::Tables {

class GameSettings;
class StaticItems;
class StaticLevels;
class StaticOfferRewardsMultipliers;

// So many of a hero or of an item.
struct OfferGood {
  OfferReward Reward;  // the row that it comes from
  std::uint16_t HeroId = 0;
  std::uint32_t ItemId = 0;
  std::uint32_t Amount = 0;
};

struct OfferPurchase {
  std::uint32_t MatchedAtLevel = 0;  // as the player's record of the offer has it
  bool IsFirst = false;              // that one brings more of the first reward
};

struct OfferSources {
  const GameSettings& Settings;
  const StaticItems& Items;
  const StaticLevels& Levels;
  const StaticOfferRewardsMultipliers& Multipliers;
};

// What tokens for the idle chest are worth, in round numbers: thousands from ten thousand on, then
// millions.
std::uint32_t TrimConvertedAmount(std::uint32_t amount);

// What a purchase brings. The offer's card, the question before it is bought and the game server
// all take it from here.
std::vector<OfferGood> GoodsOf(const StaticOfferEntity& offer, const OfferPurchase& purchase,
                               const OfferSources& sources);

}  // namespace Brannick::Tables
