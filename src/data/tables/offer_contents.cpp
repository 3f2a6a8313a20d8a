/*
 * Works out what a purchase of an offer brings. ContentsOf scales each reward with the formulas
 * for offers and, if the offer asks for it, passes items through IdleResourcesConverter, which
 * swaps idle tokens for gold or elixir. The converter only keeps a reference to the sources, so
 * they must outlive it.
 */
#include "data/tables/offer_contents.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "data/tables/formulas.h"
#include "data/tables/static/items.h"
#include "data/tables/static/levels.h"

namespace Brannick::Tables {

OfferContent IdleResourcesConverter::ConvertUsableItem(OfferContent content,
                                                       std::uint32_t levelNo) const {
  for (const StaticItemEntity& item : _sources.Items.Collection()) {
    if (item.Id() != content.ItemId) continue;
    const bool isGold = item.Type() == ItemType::IdleGold;
    if (!isGold && item.Type() != ItemType::IdleElixir) return content;
    for (const StaticLevelEntity& level : _sources.Levels.Collection()) {
      if (level.Type() != LevelType::Campaign || level.No() != levelNo) continue;
      constexpr std::int64_t most = std::numeric_limits<std::uint32_t>::max();
      // The token count goes into the minutes as a 64-bit number. 3 tokens with a Param1 of 60 at
      // 100.5 per minute are worth 18,090, which is trimmed to 18,000. If the campaign level isn't
      // found, the tokens stay as they are.
      const std::int64_t worth =
          IdleTokensValue(isGold ? level.IdleGoldPerMin() : level.IdleElixirPerMin(),
                          std::int64_t{content.Amount} * item.Param1(), 1);
      content.ItemId = isGold ? _sources.Settings.ItemGoldId() : _sources.Settings.ItemElixirId();
      content.Amount =
          TrimConvertedAmount(static_cast<std::uint32_t>(std::clamp<std::int64_t>(worth, 0, most)));
      return content;
    }
    return content;
  }
  return content;
}

// 12,345 becomes 12,000, and 1,999,999 becomes 1,000,000.
std::uint32_t IdleResourcesConverter::TrimConvertedAmount(std::uint32_t amount) {
  const std::uint32_t unit = amount >= 1'000'000'000 ? 1'000'000'000
                             : amount >= 1'000'000   ? 1'000'000
                             : amount >= 10'000      ? 1'000
                                                     : 1;
  return amount / unit * unit;
}

std::vector<OfferContent> ContentsOf(const StaticOfferEntity& offer, const OfferPurchase& purchase,
                                     const OfferSources& sources) {
  std::vector<OfferContent> contents;
  std::uint32_t times = purchase.IsFirst && offer.FirstBuyBonus() != 0 ? offer.FirstBuyBonus() : 1;
  for (const OfferReward& reward : offer.Rewards()) {
    const std::uint32_t itemId = reward.Reward().value_or(ItemPair()).ItemId();
    OfferContent content{.Reward = reward, .HeroId = reward.HeroReward()};
    // The exchange gives the bonus to the first entry alone. It is used up even if that entry is
    // skipped below.
    content.Amount = std::exchange(times, 1) *
                     OfferRewardAmount(
                         reward, purchase.MatchedAtLevel,
                         OfferItemMultiplier(sources.Multipliers, itemId, purchase.MatchedAtLevel));
    // A hero takes precedence: an item in the same reward affects the amount, but its id isn't
    // passed on.
    if (content.HeroId == 0) {
      if (itemId == 0) continue;
      content.ItemId = itemId;
      if (offer.UseUsableRewards()) {
        content =
            IdleResourcesConverter(sources).ConvertUsableItem(content, purchase.MatchedAtLevel);
      }
    }
    contents.push_back(content);
  }
  return contents;
}

}  // namespace Brannick::Tables
