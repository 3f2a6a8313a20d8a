/*
 * Works out which offers the player can see and buy at the moment. An offer takes its rules from a
 * static template, and its purchase count and expiry from the player's own row. PreloadCache
 * groups the visible offers by type and by chain, and the query methods filter and sort copies of
 * those groups. IsCurrent asks the same cache for the other offers of its chain, so the code that
 * fills the groups must use IsCurrentInSet instead. The groups are kept until the cache is
 * invalidated or a call with a clock comes after the first expiry.
 */
#include "model/offers/offers.h"

#include <algorithm>

#include "base/sort.h"
#include "data/tables/static/game_settings.h"
#include "model/events/events.h"

namespace Brannick::Model {
namespace {

using List = OfferInstance::List;

const Data::RegisteredObject<PlayerOffersCache> registered;

// Takes the list by value, so the cached groups keep their offers. A null clock removes nothing.
List WithoutExpired(List offers, ITimestampProvider* clock) {
  std::erase_if(offers, [&](const auto& offer) { return offer->IsExpired(clock); });
  return offers;
}

// Returns a copy, which callers may sort and shrink, or an empty list if the key is unknown.
template <class Key>
List ListOf(const std::map<Key, List>& lists, Key key) {
  const auto found = lists.find(key);
  return found == lists.end() ? List() : found->second;
}

void SortChain(List& offers) {
  Base::StableSort(offers, [](const auto& a, const auto& b) -> bool {
    return a->Template()->Data().ChainOrder() < b->Template()->Data().ChainOrder();
  });
}

// Each chain is sorted by ascending ChainOrder, because IsCurrentInSet takes the first offer with
// purchases left.
std::map<uint32_t, List> CollectChains(const List& offers) {
  std::map<uint32_t, List> chains;
  for (const auto& offer : offers) {
    if (offer->IsChainOffer()) chains[offer->Template()->Data().ChainId()].push_back(offer);
  }
  for (auto& [id, chain] : chains)
    SortChain(chain);
  return chains;
}

}  // namespace

std::shared_ptr<OfferTemplate> OfferInstance::Template() const {
  return Root().OfferTemplatesCache().GetOrDefault(Data().Offer(), true);
}

bool OfferInstance::IsFree() const {
  return Template()->Data().Price() == Tables::OfferPrice::P0;
}

bool OfferInstance::IsChainOffer() const {
  return Template()->Data().ChainId() != 0;
}

bool OfferInstance::IsMultiOffer() const {
  const uint32_t chainId = Template()->Data().ChainId();
  if (chainId == 0) return false;
  // Logs a warning if the section is missing.
  Root().OfferSectionsCache().GetOrDefault(chainId, true);
  return true;
}

bool OfferInstance::HasBuyLimit() const {
  return Template()->Data().BuyLimit() != 0;
}

// With a limit of 3, a count of 2 leaves one purchase and a count of 3 is sold out.
bool OfferInstance::IsSoldOut() const {
  return Data().Count() >= Template()->Data().BuyLimit();
}

// An offer still counts as live in the second of its ExpireTs: with 1000, it is expired from 1001
// on.
bool OfferInstance::IsExpired(ITimestampProvider* clock) const {
  return clock && HasExpireTs() && Data().ExpireTs() < clock->GetTimeSeconds();
}

bool OfferInstance::IsBoughtInTurn() const {
  const auto offer = Template();
  return offer->Data().ChainId() != 0 && offer->Data().BuySeparately();
}

bool OfferInstance::IsCurrent() const {
  if (!IsBoughtInTurn()) return true;
  // Passing no clock reuses the groups that were built last, so this check doesn't look for newly
  // expired offers.
  if (!_customSet) {
    return IsCurrentInSet(
        Root().PlayerOffersCache().GetOffersChain(Template()->Data().ChainId(), nullptr));
  }
  // Offers of the custom set that no longer exist are skipped, so the turn can pass to a later
  // one.
  List offers;
  for (const auto& offer : *_customSet) {
    if (auto shown = offer.lock()) offers.push_back(std::move(shown));
  }
  return IsCurrentInSet(offers);
}

// Expects `offers` in chain order. If three offers with a limit of 1 have counts 1, 0 and 0, only
// the second is current. The comparison is by address, so the list must hold this very object. An
// empty list gives false.
bool OfferInstance::IsCurrentInSet(const List& offers) const {
  if (!IsBoughtInTurn()) return true;
  const auto current =
      std::ranges::find_if(offers, [](const auto& offer) { return offer->HasPurchasesLeft(); });
  return current != offers.end() && current->get() == this;
}

PlayerOffersCache::PlayerOffersCache(Data::DataRoot& dataRoot)
    : DictionaryDataCache(dataRoot, {Tables::StaticOffers::TypeName}) {}

// Updates the visible offers if one has expired, since the next one of its chain then becomes
// visible. Without a clock, returns the result of the last call.
const OfferIndices& PlayerOffersCache::PreloadCache(ITimestampProvider* clock) {
  // Includes the second of ValidUntil itself, to match IsExpired: an offer that ends at 1000 is
  // live at 1000, and the rebuild happens at 1001.
  if (_indices && (!clock || clock->GetTimeSeconds() <= _indices->ValidUntil)) return *_indices;
  List offers;
  for (const auto& [id, offer] : Data()) {
    if (!offer->IsExpired(clock)) offers.push_back(offer);
  }
  // Uses all unexpired offers, not just the visible ones, since visibility depends on whose turn
  // it is.
  const std::map<uint32_t, List> chains = CollectChains(offers);
  OfferIndices& indices = _indices.emplace();
  // The null clock makes expiry times count even if they have passed. After a build without a
  // clock, such a time forces the next call with a clock to rebuild and drop the offer.
  indices.ValidUntil = TryGetPremierExpireTs(offers, nullptr).value_or(INT64_MAX);
  for (const Offer& offer : offers) {
    // Keeps the template alive while `row` refers to its data.
    const auto offerTemplate = offer->Template();
    const Tables::StaticOfferEntity& row = offerTemplate->Data();
    // IsCurrent would call back into this cache here and see the half-filled groups.
    const bool canBeBought =
        offer->HasPurchasesLeft() && offer->IsCurrentInSet(ListOf(chains, row.ChainId()));
    // VisibleAfterBuy keeps an offer listed both when it is sold out and while it waits for its
    // turn.
    if (!row.VisibleAfterBuy() && !canBeBought) continue;
    indices.VisibleOffers.push_back(offer);
    indices.ByType[row.Type()].push_back(offer);
    if (row.ChainId() != 0) indices.ByChainId[row.ChainId()].push_back(offer);
  }
  return indices;
}

// Higher priorities come first, and equal ones keep their order.
void PlayerOffersCache::SortForDisplay(List& offers) {
  Base::StableSort(offers, [](const auto& a, const auto& b) -> bool {
    return a->Template()->Data().DisplayPrio() > b->Template()->Data().DisplayPrio();
  });
}

List PlayerOffersCache::GetOffers(Tables::OfferType type, ITimestampProvider* clock) {
  List offers = WithoutExpired(ListOf(PreloadCache(clock).ByType, type), clock);
  SortForDisplay(offers);
  return offers;
}

List PlayerOffersCache::GetOffers(const PlayerEvent& event, ITimestampProvider* clock) {
  List offers = WithoutExpired(PreloadCache(clock).VisibleOffers, clock);
  // An event without data has no ids, so the result is empty.
  const auto ids = event.Data() ? event.Data()->Offers() : Tables::Vector<uint32_t>();
  std::erase_if(offers, [&](const Offer& offer) {
    return std::ranges::find(ids, offer->Template()->Data().Id()) == ids.end();
  });
  SortForDisplay(offers);
  return offers;
}

// For most types one visible offer is enough, even a sold out one. Beginner offers also need a
// nonzero game setting and an offer that can be bought now.
bool PlayerOffersCache::IsOfferTypeActive(Tables::OfferType type, ITimestampProvider* clock) {
  if (type != Tables::OfferType::Beginner) return !GetOffers(type, clock).empty();
  return _dataRoot.GameSettings().BeginnerOffer() != 0 &&
         std::ranges::any_of(GetOffers(type, clock),
                             [](const Offer& offer) { return offer->CanBeBought(); });
}

// Covers visible offers only, so an offer that waits for its turn is missing unless it has
// VisibleAfterBuy.
List PlayerOffersCache::GetOffersChain(uint32_t chainId, ITimestampProvider* clock) {
  List offers = WithoutExpired(ListOf(PreloadCache(clock).ByChainId, chainId), clock);
  SortChain(offers);
  return offers;
}

PlayerOffersCache::Offer PlayerOffersCache::TryGetGamePassOffer(Tables::MilestoneType type,
                                                                ITimestampProvider* clock) {
  for (const Offer& offer : ListOf(PreloadCache(clock).ByType, Tables::OfferType::GamePass)) {
    if (!offer->IsExpired(clock) && offer->Template()->Data().PremiumMilestone() == type) {
      return offer;
    }
  }
  return nullptr;
}

std::optional<int64_t> PlayerOffersCache::TryGetPremierExpireTs(const List& offers,
                                                                ITimestampProvider* clock) {
  std::optional<int64_t> first;
  for (const Offer& offer : offers) {
    if (!offer->HasExpireTs() || offer->IsExpired(clock)) continue;
    // Expiry times of 0, 500 and 300 give 300, because 0 stands for no expiry and is skipped
    // above.
    first = std::min(first.value_or(INT64_MAX), offer->Data().ExpireTs());
  }
  return first;
}

}  // namespace Brannick::Model
