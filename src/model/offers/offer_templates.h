#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/static/offers.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class OfferInstance;

// An offer that the shop can make.
class OfferTemplate final : public RowWrapper<OfferTemplate, Tables::StaticOfferEntity> {};

class OfferTemplatesCache final : public Data::ArrayDataCache<Tables::StaticOffers, OfferTemplate,
                                                              &Tables::StaticOfferEntity::Id> {
 public:
  explicit OfferTemplatesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null. All unknown offers share one empty template.
  std::shared_ptr<OfferTemplate> GetOrDefault(uint32_t templateId, bool logWhenNotFound);
};

// How the shop shows a chain of offers, in which each offer unlocks the next one.
class OfferSectionData final
    : public RowWrapper<OfferSectionData, Tables::StaticOfferSectionEntity> {};

class OfferSectionsCache final
    : public Data::ArrayDataCache<Tables::StaticOfferSections, OfferSectionData,
                                  &Tables::StaticOfferSectionEntity::ID> {
 public:
  using Offers = std::vector<std::shared_ptr<OfferInstance>>;

  explicit OfferSectionsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Returns how the shop shows this chain of offers. Never null. All unknown chains share one empty
  // object.
  std::shared_ptr<OfferSectionData> GetOrDefault(uint32_t chainId, bool logWhenNotFound);

  // Returns the offers that don't belong to a chain of offers.
  static Offers FilterAllChainOffers(const Offers& offers);
  // Keeps only the first offer of each chain, and sorts all offers for display.
  static Offers FilterNonInitialChainOffers(const Offers& offers);

 private:
  void RefreshCache() override;

  Base::OrderedMap<uint32_t, std::shared_ptr<OfferSectionData>> _sectionsByChainId;
};

// The factors by which offers multiply items. They depend on the level of the player's heroes when
// he got the offer.
class OfferRewardMultipliersCache final {
 public:
  explicit OfferRewardMultipliersCache(const Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {}

  // Returns nullopt if the item is never multiplied.
  std::optional<double> TryGetMultiplierForItem(uint32_t itemId, uint32_t matchedAtLevel) const;

 private:
  const Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Model
