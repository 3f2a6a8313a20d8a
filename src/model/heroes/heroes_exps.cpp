/*
 * Answers questions about hero levels from lists that RefreshCache derives from the level table:
 * levels that cost elixir, levels that need more stars than the one before, and the highest level.
 * The public methods call UpdateCacheIfNecessary before they read this state. The maximum level
 * for a number of stars is worked out on first request and kept until the next refresh.
 */
#include "model/heroes/heroes_exps.h"

#include <algorithm>
#include <map>

#include "data/tables/formulas.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<HeroesExpsCache> registered;

HeroesExpsCache::Level FirstAbove(const std::vector<HeroesExpsCache::Level>& levels,
                                  int32_t startLevel) {
  const auto next = std::ranges::find_if(
      levels, [=](const auto& level) { return level->Data().Level() > startLevel; });
  return next == levels.end() ? nullptr : *next;
}

}  // namespace

int32_t HeroesExpsCache::HighestLevelDefined() {
  UpdateCacheIfNecessary();
  return _highestLevelDefined;
}

HeroesExpsCache::Level HeroesExpsCache::GetNextPromoteLevel(int32_t startLevel) {
  UpdateCacheIfNecessary();
  return FirstAbove(_promoteLevels, startLevel);
}

HeroesExpsCache::Level HeroesExpsCache::GetNextAscendLevel(int32_t startLevel, int32_t heroStars) {
  UpdateCacheIfNecessary();
  Level next = FirstAbove(_ascendLevels, startLevel);
  // With `heroStars` 3, a next level that needs 4 stars gives null, and no later level is tried.
  return next && heroStars >= 1 && next->Data().Stars() > heroStars ? nullptr : next;
}

uint16_t HeroesExpsCache::GetMaxLevelForStars(int32_t stars) {
  UpdateCacheIfNecessary();
  const uint16_t* const known = _maxLevels.Find(stars);
  return known ? *known
               : _maxLevels.Set(stars, Tables::MaxHeroLevel(_dataRoot.StaticHeroExps(), stars));
}

void HeroesExpsCache::RefreshCache() {
  ArrayDataCache::RefreshCache();
  _ascendLevels.clear();
  _promoteLevels.clear();
  _maxLevels.Clear();
  // Only uses levels in the current table, since Objects() also contains removed ones.
  std::map<int32_t, Level> levels;
  for (const auto& row : _dataRoot.StaticHeroExps().Collection())
    levels[row.Level()] = Objects().Get(row.Level());
  // The map is sorted by level, so both lists are ascending. FirstAbove relies on this to find the
  // nearest level.
  for (const auto& [number, level] : levels) {
    if (level->Data().PromoteElixirCost() != 0) _ascendLevels.push_back(level);
    const auto before = levels.find(number - 1);
    // Level 21 is added if level 20 exists and needs fewer stars. The lowest level and a level
    // after a gap are left out.
    if (before != levels.end() && before->second->Data().Stars() < level->Data().Stars()) {
      _promoteLevels.push_back(level);
    }
  }
  _highestLevelDefined = levels.empty() ? 0 : levels.rbegin()->first;
}

}  // namespace Brannick::Model
