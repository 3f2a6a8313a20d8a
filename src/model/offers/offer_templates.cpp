#include "model/offers/offer_templates.h"

#include <algorithm>

#include "base/format.h"
#include "data/tables/formulas.h"
#include "model/offers/offers.h"
#include "model/records/missing_rows.h"
#include "services/log/glog.h"
#include "services/log/logs_composer.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<OfferTemplatesCache> registeredTemplates;
const Data::RegisteredObject<OfferSectionsCache> registeredSections;
const Data::RegisteredObject<OfferRewardMultipliersCache> registeredMultipliers;

void LogState(const std::vector<std::string>& lines) {
  static constexpr auto batch = LogsComposer::LogsBatchName::NeverLoadingOffers;
  for (const std::string& line : lines)
    LogsComposer::AddToBatch(batch, line);
  LogsComposer::AddToBatch(batch, "Current timestamp");
  LogsComposer::LogBatch(batch);
}

}  // namespace

std::shared_ptr<OfferTemplate> OfferTemplatesCache::GetOrDefault(uint32_t templateId,
                                                                 bool logWhenNotFound) {
  if (auto found = Find(templateId)) return found;
  if (logWhenNotFound && MissingRows::Of(_dataRoot).IsFirstMiss<OfferTemplate>(templateId)) {
    LogState({Base::Format("Is cache valid in OfferTemplatesCache: {0}", IsCacheValid()),
              Base::Format("Amount of keys in OfferTemplatesCache: {0}", Objects().size())});
    GLog::Warning("Could not find offer template",
                  {Base::Format("Offer template ID: {0}", templateId)});
  }
  return MissingRows::Of(_dataRoot).Get<OfferTemplate>();
}

std::shared_ptr<OfferSectionData> OfferSectionsCache::GetOrDefault(uint32_t chainId,
                                                                   bool logWhenNotFound) {
  UpdateCacheIfNecessary();
  if (const auto* const found = _sectionsByChainId.Find(chainId)) return *found;
  if (logWhenNotFound && MissingRows::Of(_dataRoot).IsFirstMiss<OfferSectionData>(chainId)) {
    LogState({Base::Format("Is cache valid in OfferSectionsCache: {0}", IsCacheValid()),
              Base::Format("Amount of keys in OfferSectionsCache: {0}", Objects().size()),
              Base::Format("Amount of keys in sectionsByChainId: {0}", _sectionsByChainId.size())});
    GLog::Warning("Could not find section data template",
                  {Base::Format("Offer section data ID: {0}", chainId)});
  }
  return MissingRows::Of(_dataRoot).Get<OfferSectionData>();
}

// The shop shows each chain of offers in a section. If the table has several sections for a chain,
// the last one counts.
void OfferSectionsCache::RefreshCache() {
  ArrayDataCache::RefreshCache();
  _sectionsByChainId.Clear();
  for (const auto& [id, section] : Objects()) {
    if (section->Data().ChainId() != 0) _sectionsByChainId.Set(section->Data().ChainId(), section);
  }
}

OfferSectionsCache::Offers OfferSectionsCache::FilterAllChainOffers(const Offers& offers) {
  Offers filtered;
  std::ranges::copy_if(offers, std::back_inserter(filtered),
                       [](const auto& offer) { return !offer->IsChainOffer(); });
  return filtered;
}

OfferSectionsCache::Offers OfferSectionsCache::FilterNonInitialChainOffers(const Offers& offers) {
  Base::OrderedMap<uint32_t, std::shared_ptr<OfferInstance>> first;
  for (const auto& offer : offers) {
    if (!offer->IsChainOffer()) continue;
    const Tables::StaticOfferEntity& row = offer->Template()->Data();
    auto& known = first[row.ChainId()];
    if (!known || row.ChainOrder() < known->Template()->Data().ChainOrder()) known = offer;
  }
  Offers filtered = FilterAllChainOffers(offers);
  for (const auto& [chainId, offer] : first)
    filtered.push_back(offer);
  PlayerOffersCache::SortForDisplay(filtered);
  return filtered;
}

std::optional<double> OfferRewardMultipliersCache::TryGetMultiplierForItem(
    uint32_t itemId, uint32_t matchedAtLevel) const {
  return Tables::OfferItemMultiplier(_dataRoot.StaticOfferRewardsMultipliers(), itemId,
                                     matchedAtLevel);
}

}  // namespace Brannick::Model
