/*
 * Finds arena leagues, their rewards by place and the player's results by day. Each refresh of the
 * league cache rebuilds a list sorted by type, in which a league's neighbours are the entries just
 * before and after it. Lookups in that list first bring the cache up to date, as they would
 * otherwise search old entries.
 */
#include "model/events/arena.h"

#include <algorithm>

#include "base/format.h"
#include "base/sort.h"
#include "model/records/missing_rows.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<PvpLeagueTemplatesCache> registeredLeagues;
const Data::RegisteredObject<PlayerPvpDataCache> registeredDays;

}  // namespace

void PvpLeagueTemplate::UpdateData(Data::DataRoot& dataRoot,
                                   const Tables::StaticPvpLeagueEntity& row) {
  RowWrapper::UpdateData(dataRoot, row);
  _rewardRanges.clear();
  for (const Tables::RankingReward& reward : row.Rewards()) {
    // Ranges with a zero bound are left out, so GetRewardsForPlace never returns them.
    if (reward.PlaceMin() != 0 && reward.PlaceMax() != 0) _rewardRanges.push_back(reward);
  }
  Base::StableSort(_rewardRanges, [](const auto& a, const auto& b) -> bool {
    return a.PlaceMin() < b.PlaceMin();
  });
}

std::optional<Tables::RankingReward> PvpLeagueTemplate::GetRewardsForPlace(uint32_t place) const {
  for (const Tables::RankingReward& reward : _rewardRanges) {
    // Both ends are inclusive: with the ranges 1 to 3 and 4 to 10, place 3 gets the first reward
    // and place 11 none. If ranges overlap, the one that starts first wins.
    if (reward.PlaceMin() <= place && place <= reward.PlaceMax()) return reward;
  }
  return std::nullopt;
}

std::shared_ptr<PvpLeagueTemplate> PvpLeagueTemplate::PreviousLeague() const {
  return Root().PvpLeagueTemplatesCache().GetPreviousLeague(*this);
}

std::shared_ptr<PvpLeagueTemplate> PvpLeagueTemplate::NextLeague() const {
  return Root().PvpLeagueTemplatesCache().GetNextLeague(*this);
}

void PvpLeagueTemplatesCache::RefreshCache() {
  ArrayDataCache::RefreshCache();
  _leagues.clear();
  for (const auto& [id, league] : Objects())
    _leagues.push_back(league);
  Base::StableSort(_leagues,
                   [](const League& a, const League& b) { return a->Type() < b->Type(); });
}

PvpLeagueTemplatesCache::League PvpLeagueTemplatesCache::GetOrDefault(Tables::PvpLeague type,
                                                                      bool logWhenNotFound) {
  UpdateCacheIfNecessary();
  const auto found = std::ranges::find(_leagues, type, &PvpLeagueTemplate::Type);
  if (found != _leagues.end()) return *found;
  if (logWhenNotFound) {
    GLog::Warning("Could not find PvP league template",
                  {Base::Format("PvP league type: {0}", type)});
  }
  return MissingRows::Of(_dataRoot).Get<PvpLeagueTemplate>();
}

PvpLeagueTemplatesCache::League PvpLeagueTemplatesCache::GetNeighbour(
    const PvpLeagueTemplate& league, ptrdiff_t distance) {
  UpdateCacheIfNecessary();
  // Compares addresses, so a template that isn't in the list has no neighbours, even if its type
  // is.
  const auto found = std::ranges::find(_leagues, &league, &League::get);
  if (found == _leagues.end()) return nullptr;
  // The index is signed, so a step down from the first league gives -1 and fails the check below
  // instead of wrapping around.
  const ptrdiff_t index = found - _leagues.begin() + distance;
  return index >= 0 && index < std::ssize(_leagues) ? _leagues[index] : nullptr;
}

bool PlayerPvpData::IsEnemyDefeated(int64_t id) const {
  // Kept in a variable, because each call returns a new vector and both iterators must come from
  // the same one.
  const auto defeated = GetDefeatedEnemies();
  return std::ranges::find(defeated, id) != defeated.end();
}

std::shared_ptr<PlayerPvpData> PlayerPvpDataCache::GetOrDefault(uint32_t pvpDay) {
  // Compares the day stored in each record rather than the key, which takes a linear search.
  for (const auto& [id, day] : Data()) {
    if (day->PvpDay() == pvpDay) return day;
  }
  return nullptr;
}

}  // namespace Brannick::Model
