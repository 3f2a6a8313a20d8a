#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "data/root/data_root.h"
#include "data/tables/player/rankings.h"
#include "data/tables/static/arena_and_spins.h"
#include "data/tables/static/records.h"
#include "model/events/event_data.h"
#include "model/records/reward_entry_slot.h"

namespace Brannick::Model {

class PvpLeagueTemplate;

// A row of a ranking on the screen.
class RankingSlotData {
 public:
  virtual ~RankingSlotData() = default;
};

// A player at his position in a ranking.
class PlayerRankingSlotData final : public RankingSlotData {
 public:
  PlayerRankingSlotData(Tables::LadderPosition position, int32_t index, bool isCurrentPlayer)
      : _data(std::move(position)), _index(index), _isCurrentPlayer(isCurrentPlayer) {}

  const Tables::LadderPosition& Data() const { return _data; }
  // Counted from 1.
  int32_t Index() const { return _index; }
  bool IsCurrentPlayer() const { return _isCurrentPlayer; }
  // The opponent's id in the arena. Some opponents aren't players, and have ids of their own.
  int64_t PvPId() const;
  // Whether both look the same on the screen.
  bool IsSame(const PlayerRankingSlotData* other) const;

 private:
  const Tables::LadderPosition _data;
  const int32_t _index;
  const bool _isCurrentPlayer;
};

// A ranking as the server last sent it. Positions are null if they don't exist.
class Ranking final {
 public:
  using Position = std::shared_ptr<PlayerRankingSlotData>;

  void Update(const Data::DataRoot& dataRoot, const Tables::RankingLadder& ladder);

  const Tables::RankingLadder& Data() const { return _data; }
  const std::vector<Position>& AllPositions() const { return _positions; }
  int32_t PositionsCount() const { return static_cast<int32_t>(_positions.size()); }
  Position GetPlayerPosition() const;
  // -1 if the player isn't ranked.
  int32_t CurrentPlayerPosition() const;
  bool IsPlayerOnLastPosition() const;
  bool IsPlayerOnSecondPosition() const { return CurrentPlayerPosition() == 2; }
  Position GetFirstPosition() const { return GetPosition(1); }
  Position GetSecondPosition() const { return GetPosition(2); }
  // The position `offset` places below the player, or above him if `offset` is negative.
  Position GetPositionAroundPlayer(int32_t offset) const;
  // Only rankings of the arena have a league and a day.
  Tables::PvpLeague PvpLeague() const;
  uint32_t PvpDay() const { return _data.PvpDay(); }

 private:
  Position GetPosition(int64_t index) const;

  Tables::RankingLadder _data;
  std::vector<Position> _positions;
};

// The rankings that were received during this run of the game.
class RankingsCache final : public Base::Living {
 public:
  using RankingPointer = std::shared_ptr<Ranking>;
  using OnFinish = Base::Callback<void(const RankingPointer&)>;

  // Identifies a ranking. The arena's ranking is stored with an event and a league, but screens ask
  // for it without them. So they never find the stored one, and the server is asked each time.
  struct Key {
    Tables::RankingType Type = Tables::RankingType::None;
    std::optional<uint64_t> EventId = std::nullopt;
    std::optional<int32_t> League = std::nullopt;

    auto operator<=>(const Key&) const = default;
  };

  explicit RankingsCache(Data::DataRoot& dataRoot);

  // Raised whenever tables of the data root have changed, even if no ranking is among them.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  // Null if there is none.
  RankingPointer GetRanking(const Key& key) const;
  // Calls `onFinish` at once if the ranking is known. If `sendRequest` is set, also asks the server
  // and calls `onFinish` again. If the answer contains no ranking, `onFinish` gets the known one
  // again, or null.
  void GetRanking(const Key& key, ServiceLocator& services, const OnFinish& onFinish,
                  bool sendRequest);
  void ClearRanking(const Key& key);
  // Changes the ranking in place, so everybody who has a pointer to it sees the new data.
  RankingPointer UpdateCache(const Tables::RankingLadder& ladder);

 private:
  void OnDataUpdated(const Data::DataUpdatedEventArgs& args);
  static Key Normalized(Key key);

  Data::DataRoot& _dataRoot;
  std::map<Key, RankingPointer> _rankings;
};

// The rewards for a range of positions in a ranking.
class RankingRewardData final {
 public:
  explicit RankingRewardData(Tables::RankingReward row) : _data(std::move(row)) {}

  const Tables::RankingReward& Data() const { return _data; }
  Tables::Vector<Tables::ItemPair> Items() const { return _data.RewardItems(); }
  Tables::Vector<uint32_t> Heroes() const { return _data.RewardHeroes(); }

 private:
  Tables::RankingReward _data;
};

// The ranking of an event, which is unlocked at a certain score.
class EventRankingData final : public EventDataComponent {
 public:
  explicit EventRankingData(EventSource event);

  uint32_t RankingThreshold() const { return _event.Row.RankingThreshold(); }
  bool IsRankingUnlocked(uint64_t score) const { return score >= RankingThreshold(); }
  const std::vector<RankingRewardData>& Rewards() const { return _rewards; }
  // Null if there is no reward for this position.
  const RankingRewardData* GetRankingReward(int32_t position) const;

 private:
  std::vector<RankingRewardData> _rewards;
};

// The rewards for a range of positions in an arena league, and whether players at these positions
// move to another league.
class RewardsRankingSlotData final : public RankingSlotData {
 public:
  enum class LeagueModifier : int32_t { None, Degrade, Promote };
  using League = std::shared_ptr<PvpLeagueTemplate>;

  // Ranges are counted from 0. There are no rewards if the range doesn't exist.
  static RewardsRankingSlotData ForRange(League currentLeague, int32_t rewardsRangeIndex);
  static RewardsRankingSlotData ForPlace(League currentLeague, uint16_t positionInRanking);

  LeagueModifier Modifier() const;
  // The picture of the league to which players at these positions move.
  std::optional<uint64_t> ModifiedLeagueImageId() const;
  // Items come first, then heroes. Equal heroes are combined.
  std::vector<RewardEntrySlot> Rewards() const;
  std::pair<uint32_t, uint32_t> PlacesRange() const;
  bool IsTopInLeague() const { return PlacesRange().first == 1; }

 private:
  RewardsRankingSlotData(League currentLeague, std::optional<Tables::RankingReward> reward)
      : _currentLeague(std::move(currentLeague)), _reward(std::move(reward)) {}

  League _currentLeague;
  std::optional<Tables::RankingReward> _reward;
};

}  // namespace Brannick::Model
