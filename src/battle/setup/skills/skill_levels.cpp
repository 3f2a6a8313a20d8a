/*
 * Tells how far a hero's skill can rise. A refresh collects the levels of the current table in an
 * ordered map and notes the highest level and the one that needs the most points. The public
 * methods update the cache before they read these, and the limit comes from walking up the levels
 * until one needs too many stars.
 */
#include "battle/setup/skills/skill_levels.h"

#include <algorithm>

#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"

namespace Brannick::Setup {
namespace {

const Data::RegisteredObject<SkillLevelsCache> registered;

}  // namespace

void SkillLevelsCache::RefreshCache() {
  ArrayDataCache::RefreshCache();
  // A refresh can run again, so levels from the former table must go first.
  _levels = {};
  _lastThreshold = nullptr;
  _maxLevel = 0;
  const auto rows = _dataRoot.StaticSkillLevels().Collection();
  for (const auto& row : rows)
    _levels.Set(row.Level(), Objects().Get(row.Level()));
  for (const auto& [number, level] : _levels) {
    const auto& row = level->Data();
    if (!_lastThreshold || row.RequiredPoints() > _lastThreshold->Data().RequiredPoints()) {
      _lastThreshold = level;
    }
    _maxLevel = std::max(_maxLevel, number);
  }
}

std::shared_ptr<SkillLevel> SkillLevelsCache::GetThreshold(uint16_t level) {
  UpdateCacheIfNecessary();
  const auto* const found = _levels.Find(level);
  return found ? *found : _lastThreshold;
}

uint16_t SkillLevelsCache::GetMaxThresholdLevel() {
  UpdateCacheIfNecessary();
  return _maxLevel;
}

uint16_t SkillLevelsCache::GetMaxSkillLevel(const Model::IHeroInstance& hero) {
  return GetMaxSkillLevel(*hero.Template(), hero.SkillLevel());
}

uint16_t SkillLevelsCache::GetMaxSkillLevel(const Model::HeroTemplate& hero,
                                            uint16_t currentLevel) {
  if (currentLevel > GetMaxThresholdLevel()) return currentLevel;
  return FindMaxLevel(currentLevel, hero.Data().StarsMax());
}

uint16_t SkillLevelsCache::GetMaxSkillLevel(int32_t maxStars) {
  return GetMaxThresholdLevel() == 0 ? 0 : FindMaxLevel(1, maxStars);
}

// Reads _maxLevel directly, so callers must have updated the cache, as they do through
// GetMaxThresholdLevel. If level 41 is the first to need 4 stars, a hero with at most 3 gets 40.
uint16_t SkillLevelsCache::FindMaxLevel(uint16_t from, int32_t stars) {
  // The counter is wider than _maxLevel, because a 16-bit one would wrap at 65535 and never end
  // the loop.
  for (uint32_t level = std::max<uint32_t>(from, 1); level <= _maxLevel; ++level) {
    const auto threshold = GetThreshold(static_cast<uint16_t>(level));
    if (threshold && threshold->Data().MinHeroStars() > stars) {
      return static_cast<uint16_t>(level - 1);
    }
  }
  return _maxLevel;
}

}  // namespace Brannick::Setup
