#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/player/social_and_shop.h"
#include "framework/core/threading/timestamp_provider.h"
#include "model/offers/offer_templates.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class PlayerEvent;
using Ostrel::Core::Utils::ITimestampProvider;

// An offer that the server has made to the player.
class OfferInstance final : public RowWrapper<OfferInstance, Tables::PlayerOfferRef> {
 public:
  using List = std::vector<std::shared_ptr<OfferInstance>>;

  // Never null. Unknown offers have an empty template.
  std::shared_ptr<OfferTemplate> Template() const;

  bool IsFree() const;
  bool IsChainOffer() const;
  // Whether the offer belongs to a chain, which the shop shows in a section of its own.
  bool IsMultiOffer() const;
  bool HasBuyLimit() const;
  // Also returns true if the offer can be bought without limit. Use HasPurchasesLeft instead.
  bool IsSoldOut() const;
  bool HasPurchasesLeft() const { return !HasBuyLimit() || !IsSoldOut(); }
  bool HasExpireTs() const { return Data().ExpireTs() != 0; }
  // Returns false if `clock` is null.
  bool IsExpired(ITimestampProvider* clock) const;

  // Whether it is this offer's turn to be bought. If the offers of its chain must be bought one
  // after the other, this is only true for the first one with purchases left. Otherwise it is
  // always true.
  bool IsCurrent() const;
  bool IsCurrentInSet(const List& offers) const;
  bool CanBeBought() const { return IsCurrent() && HasPurchasesLeft(); }
  // Makes IsCurrent use `offers` as this offer's chain, instead of the player's current offers.
  // Only stores weak pointers, so the caller must keep the offers alive.
  void SetCustomSet(const List& offers) { _customSet.emplace(offers.begin(), offers.end()); }

 private:
  // Whether the offer belongs to a chain whose offers must be bought one after the other.
  bool IsBoughtInTurn() const;

  std::optional<std::vector<std::weak_ptr<OfferInstance>>> _customSet;
};

struct OfferIndices {
  OfferInstance::List VisibleOffers;
  std::map<Tables::OfferType, OfferInstance::List> ByType;
  std::map<uint32_t, OfferInstance::List> ByChainId;
  int64_t ValidUntil = 0;  // when the first offer expires
};

// The offers that the player can see: those that he can buy now, and those that stay visible after
// he has bought them. If a clock is given, expired offers are left out.
class PlayerOffersCache final
    : public Data::DictionaryDataCache<Tables::PlayerOfferRef, OfferInstance> {
 public:
  using Offer = std::shared_ptr<OfferInstance>;
  using List = OfferInstance::List;

  explicit PlayerOffersCache(Data::DataRoot& dataRoot);

  List GetOffers(Tables::OfferType type, ITimestampProvider* clock);
  List GetOffers(const PlayerEvent& event, ITimestampProvider* clock);
  bool IsOfferTypeActive(Tables::OfferType type, ITimestampProvider* clock);
  List GetOffersChain(uint32_t chainId, ITimestampProvider* clock);
  // The game pass for milestones of this type, or null.
  Offer TryGetGamePassOffer(Tables::MilestoneType type, ITimestampProvider* clock);
  // When the first of the offers expires. Returns nullopt if none does.
  static std::optional<int64_t> TryGetPremierExpireTs(const List& offers,
                                                      ITimestampProvider* clock);
  static void SortForDisplay(List& offers);

 private:
  void OnCacheInvalidated() override { _indices.reset(); }
  const OfferIndices& PreloadCache(ITimestampProvider* clock);

  std::optional<OfferIndices> _indices;
};

}  // namespace Brannick::Model
