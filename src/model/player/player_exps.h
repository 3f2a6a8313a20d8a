#pragma once

#include <cstdint>
#include <memory>

#include "data/root/data_cache.h"
#include "data/tables/static/heroes.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class PlayerExpsLevel final : public RowWrapper<PlayerExpsLevel, Tables::StaticPlayerExpEntity> {
 public:
  // The experience needed for the next level, or 0 if this is the last one.
  uint32_t NextLevelExp() const { return _nextLevelExp; }

 private:
  friend class PlayerExpsCache;

  uint32_t _nextLevelExp = 0;
};

// The levels of the player by his experience.
class PlayerExpsCache final : public Data::ArrayDataCache<Tables::StaticPlayerExps, PlayerExpsLevel,
                                                          &Tables::StaticPlayerExpEntity::Level> {
 public:
  explicit PlayerExpsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null if there is no such level.
  std::shared_ptr<Model::PlayerExpsLevel> PlayerExpsLevel(uint32_t experience);
  // 2.5 is half way from level 2 to level 3.
  float GetPlayerLevelWithProgressRemainder(uint32_t experience);
  int64_t GetEnergyLimit(uint32_t experience);
  // The price in gems for a larger hero capacity.
  uint32_t GetIncreaseHeroSlotsCapacityCost(uint32_t experience);

 private:
  void RefreshCache() override;
};

}  // namespace Brannick::Model
