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

// What the shop can offer.
class OfferTemplate final : public RowWrapper<OfferTemplate, Tables::StaticOfferEntity> {};

class OfferTemplatesCache final : public Data::ArrayDataCache<Tables::StaticOffers, OfferTemplate,
                                                              &Tables::StaticOfferEntity::Id> {
 public:
  explicit OfferTemplatesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null: an unknown offer has an empty template, which all of them share.
  std::shared_ptr<OfferTemplate> GetOrDefault(uint32_t templateId, bool logWhenNotFound);
};

// How the shop shows a chain of offers, of which each opens the next one.
class OfferSectionData final
    : public RowWrapper<OfferSectionData, Tables::StaticOfferSectionEntity> {};

class OfferSectionsCache final
    : public Data::ArrayDataCache<Tables::StaticOfferSections, OfferSectionData,
                                  &Tables::StaticOfferSectionEntity::ID> {
 public:
  using Offers = std::vector<std::shared_ptr<OfferInstance>>;

  explicit OfferSectionsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null: an unknown chain has an empty section, which all of them share.
  std::shared_ptr<OfferSectionData> GetOrDefault(uint32_t chainId, bool logWhenNotFound);

  // Leaves out what belongs to a chain.
  static Offers FilterAllChainOffers(const Offers& offers);
  // Leaves of each chain the first offer, and sorts them all for the screen.
  static Offers FilterNonInitialChainOffers(const Offers& offers);

 private:
  void RefreshCache() override;

  Base::OrderedMap<uint32_t, std::shared_ptr<OfferSectionData>> _sectionsByChainId;
};

// How much more of an item offers bring from a level of the team on.
class OfferRewardMultipliersCache final {
 public:
  explicit OfferRewardMultipliersCache(const Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {}

  // Nothing for an item that is never multiplied.
  std::optional<double> TryGetMultiplierForItem(uint32_t itemId, uint32_t matchedAtLevel) const;

 private:
  const Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Model
