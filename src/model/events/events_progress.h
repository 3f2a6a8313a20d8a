#pragma once

#include <cstdint>
#include <memory>

#include "data/root/data_cache.h"
#include "data/tables/player/progress.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// The player's progress in one event. Also keeps the previous score and ranking position, so that
// screens can animate the change. After the animation, screens set them to the values shown.
class PlayerEventProgress final : public RowWrapper<PlayerEventProgress, Tables::PlayerEventRef> {
 public:
  static constexpr int32_t kNoRanking = -1;
  static constexpr int32_t kNotRanked = -2;

  void UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerEventRef& record);

  uint64_t CurrentScore() const { return Data().Score(); }
  uint64_t PreviousScore() const { return _previousScore; }
  void SetPreviousScore(uint64_t score) { _previousScore = score; }
  // Counted from 0. May also be kNoRanking or kNotRanked.
  int32_t LastPlayerRankingPosition() const { return _lastPlayerRankingPosition; }
  void SetLastPlayerRankingPosition(int32_t position) { _lastPlayerRankingPosition = position; }
  // Set by each battle of the event.
  bool ShowRankingAnimation = false;

  // The score for each milestone. The first element belongs to milestone 1.
  Tables::Vector<uint8_t> CollectHeroesScores() const { return Data().CollectHeroScores(); }
  uint8_t GetCollectHeroesScore(uint8_t milestoneNo) const {
    return milestoneNo == 0 ? 0 : CollectHeroesScores()[milestoneNo - 1];
  }

 private:
  bool _hasRecord = false;
  uint64_t _previousScore = 0;
  int32_t _lastPlayerRankingPosition = kNoRanking;
};

class EventsProgressCache final
    : public Data::DictionaryDataCache<Tables::PlayerEventRef, PlayerEventProgress> {
 public:
  explicit EventsProgressCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // Null if the player doesn't take part in the event.
  std::shared_ptr<PlayerEventProgress> GetEventProgress(uint64_t eventId);

 private:
  void RefreshCache() override;

  // The records only contain the lower 32 bits of the event's id.
  Base::OrderedMap<uint32_t, std::shared_ptr<PlayerEventProgress>> _byEvent;
};

}  // namespace Brannick::Model
