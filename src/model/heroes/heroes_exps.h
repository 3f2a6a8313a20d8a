#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/static/heroes.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class HeroesExpLevel final : public RowWrapper<HeroesExpLevel, Tables::StaticHeroExpEntity> {};

// The levels of heroes. The stars of a hero limit which level he can reach.
class HeroesExpsCache final : public Data::ArrayDataCache<Tables::StaticHeroExps, HeroesExpLevel,
                                                          &Tables::StaticHeroExpEntity::Level> {
 public:
  using Level = std::shared_ptr<HeroesExpLevel>;

  explicit HeroesExpsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // 0 if there are no levels.
  int32_t HighestLevelDefined();
  // The next level that needs more stars than the one before it, or null.
  Level GetNextPromoteLevel(int32_t startLevel);
  // The next level that costs elixir. Null if there is none or if it needs more stars than
  // `heroStars`. If `heroStars` is 0, the stars don't matter.
  Level GetNextAscendLevel(int32_t startLevel, int32_t heroStars);
  uint16_t GetMaxLevelForStars(int32_t stars);

 private:
  void RefreshCache() override;

  std::vector<Level> _ascendLevels;
  std::vector<Level> _promoteLevels;
  int32_t _highestLevelDefined = 0;
  Base::OrderedMap<int32_t, uint16_t> _maxLevels;  // by stars; filled on demand
};

}  // namespace Brannick::Model
