/*
 * Stores each new progress record together with the score and ranking position that it replaces,
 * and indexes the records by event for lookup.
 */
#include "model/events/events_progress.h"

#include "model/events/rankings.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<EventsProgressCache> registered;

}  // namespace

void PlayerEventProgress::UpdateData(Data::DataRoot& dataRoot,
                                     const Tables::PlayerEventRef& record) {
  // A server response can refresh the cache twice with the same record.
  if (Data().IsSameAs(record)) return;
  RankingsCache& rankings = dataRoot.RankingsCache();
  const RankingsCache::Key key{.Type = Tables::RankingType::Event,
                               .EventId = record.EventId(),
                               .League = record.LeagueIndex()};
  const auto ranking = rankings.GetRanking(key);
  const auto player = ranking ? ranking->GetPlayerPosition() : nullptr;
  // The position is stored from 0, so an Index() of 1 becomes 0. It must be read before the
  // ranking is cleared below.
  _lastPlayerRankingPosition = player ? player->Index() - 1 : ranking ? kNotRanked : kNoRanking;
  if (CurrentScore() != record.Score()) rankings.ClearRanking(key);
  // CurrentScore() still reads the old record here, so the base update must come last. A first
  // record counts as no change; going from 50 to 80 keeps 50.
  _previousScore = _hasRecord ? CurrentScore() : record.Score();
  _hasRecord = true;
  RowWrapper::UpdateData(dataRoot, record);
}

std::shared_ptr<PlayerEventProgress> EventsProgressCache::GetEventProgress(uint64_t eventId) {
  UpdateCacheIfNecessary();
  const auto* const found = _byEvent.Find(static_cast<uint32_t>(eventId));
  return found ? *found : nullptr;
}

void EventsProgressCache::RefreshCache() {
  DictionaryDataCache::RefreshCache();
  _byEvent.Clear();
  for (const auto& [id, progress] : Objects())
    _byEvent.Set(progress->Data().EventId(), progress);
}

}  // namespace Brannick::Model
