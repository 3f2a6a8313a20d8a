#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "data/root/data_cache.h"
#include "data/tables/static/levels.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// A part of the campaign that has the same idle rewards.
class LevelTier final : public RowWrapper<LevelTier, Tables::StaticLevelTierEntity> {
 public:
  std::string Description() const;
  // The number of the tier's first level. For the last tier, ">" and the number of the level before
  // it, for example ">40".
  std::string GetFormattedLevel() const;
};

// All functions return null if there is no such tier.
class LevelTiersCache final : public Data::ArrayDataCache<Tables::StaticLevelTiers, LevelTier,
                                                          &Tables::StaticLevelTierEntity::Id> {
 public:
  explicit LevelTiersCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  std::shared_ptr<LevelTier> GetTier(uint8_t tierId) { return Find(tierId); }
  // The tier of the level that the player has reached in the campaign.
  std::shared_ptr<LevelTier> GetCurrentTier();
  std::shared_ptr<LevelTier> GetNextTier();
  std::shared_ptr<LevelTier> GetLastTier();
};

}  // namespace Brannick::Model
