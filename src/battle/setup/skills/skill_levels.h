#pragma once

#include <cstdint>
#include <memory>

#include "base/ordered_map.h"
#include "battle/setup/forward.h"
#include "data/root/data_cache.h"
#include "data/tables/static/skills.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {
class HeroTemplate;
class IHeroInstance;
}  // namespace Brannick::Model

namespace Brannick::Setup {

// The requirements of a skill level.
class SkillLevel final : public Model::RowWrapper<SkillLevel, Tables::StaticSkillLevelEntity> {};

class SkillLevelsCache final : public Data::ArrayDataCache<Tables::StaticSkillLevels, SkillLevel,
                                                           &Tables::StaticSkillLevelEntity::Level> {
 public:
  explicit SkillLevelsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Returns the requirements of this level. If it is missing, returns those of the level that needs
  // the most points, or null if there are no levels.
  std::shared_ptr<SkillLevel> GetThreshold(uint16_t level);
  uint16_t GetMaxThresholdLevel();

  // Returns the highest skill level that a hero can reach with his maximum number of stars.
  uint16_t GetMaxSkillLevel(const Model::IHeroInstance& hero);
  uint16_t GetMaxSkillLevel(const Model::HeroTemplate& hero, uint16_t currentLevel);
  uint16_t GetMaxSkillLevel(int32_t maxStars);

 private:
  void RefreshCache() override;
  uint16_t FindMaxLevel(uint16_t from, int32_t stars);

  // The levels in the current table. Objects() may contain other levels, too.
  Base::OrderedMap<uint16_t, std::shared_ptr<SkillLevel>> _levels;
  std::shared_ptr<SkillLevel> _lastThreshold;  // the level that needs the most points
  uint16_t _maxLevel = 0;
};

}  // namespace Brannick::Setup
