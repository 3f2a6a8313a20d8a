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
struct OfferContent {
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

// Turns tokens for the idle chest into what they are worth.
class IdleResourcesConverter {
 public:
  explicit IdleResourcesConverter(const OfferSources& sources) : _sources(sources) {}

  // By what that level of the campaign yields. What is no such token stays as it is.
  OfferContent ConvertUsableItem(OfferContent content, std::uint32_t levelNo) const;
  // Round numbers: thousands from ten thousand on, then millions.
  static std::uint32_t TrimConvertedAmount(std::uint32_t amount);

 private:
  const OfferSources& _sources;
};

// What a purchase brings. The offer's card and the game server take it from here.
std::vector<OfferContent> ContentsOf(const StaticOfferEntity& offer, const OfferPurchase& purchase,
                                     const OfferSources& sources);

}  // namespace Brannick::Tables
