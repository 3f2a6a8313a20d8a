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

// A row of a ranking as the screens list it.
class RankingSlotData {
 public:
  virtual ~RankingSlotData() = default;
};

// A player in his place.
class PlayerRankingSlotData final : public RankingSlotData {
 public:
  PlayerRankingSlotData(Tables::LadderPosition position, int32_t index, bool isCurrentPlayer)
      : _data(std::move(position)), _index(index), _isCurrentPlayer(isCurrentPlayer) {}

  const Tables::LadderPosition& Data() const { return _data; }
  // From 1 on.
  int32_t Index() const { return _index; }
  bool IsCurrentPlayer() const { return _isCurrentPlayer; }
  // The arena has opponents who are no players; they have ids of their own.
  int64_t PvPId() const;
  // Whether both look the same on the screen.
  bool IsSame(const PlayerRankingSlotData* other) const;

 private:
  const Tables::LadderPosition _data;
  const int32_t _index;
  const bool _isCurrentPlayer;
};

// One ladder as the server sent it last. Each of the positions is null where there is none.
class Ranking final {
 public:
  using Position = std::shared_ptr<PlayerRankingSlotData>;

  void Update(const Data::DataRoot& dataRoot, const Tables::RankingLadder& ladder);

  const Tables::RankingLadder& Data() const { return _data; }
  const std::vector<Position>& AllPositions() const { return _positions; }
  int32_t PositionsCount() const { return static_cast<int32_t>(_positions.size()); }
  Position GetPlayerPosition() const;
  // -1 when the player isn't ranked.
  int32_t CurrentPlayerPosition() const;
  bool IsPlayerOnLastPosition() const;
  bool IsPlayerOnSecondPosition() const { return CurrentPlayerPosition() == 2; }
  Position GetFirstPosition() const { return GetPosition(1); }
  Position GetSecondPosition() const { return GetPosition(2); }
  // So many places below the player, or above him for negative numbers.
  Position GetPositionAroundPlayer(int32_t offset) const;
  // Of the arena.
  Tables::PvpLeague PvpLeague() const;
  uint32_t PvpDay() const { return _data.PvpDay(); }

 private:
  Position GetPosition(int64_t index) const;

  Tables::RankingLadder _data;
  std::vector<Position> _positions;
};

// The ladders that were received in this run.
class RankingsCache final : public Base::Living {
 public:
  using RankingPointer = std::shared_ptr<Ranking>;
  using OnFinish = Base::Callback<void(const RankingPointer&)>;

  // Which ladder is asked for. That of the arena has neither event nor league here, but comes with
  // both: the server is always asked for it.
  struct Key {
    Tables::RankingType Type = Tables::RankingType::None;
    std::optional<uint64_t> EventId = std::nullopt;
    std::optional<int32_t> League = std::nullopt;

    auto operator<=>(const Key&) const = default;
  };

  explicit RankingsCache(Data::DataRoot& dataRoot);

  // Raised after each batch of data.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  // Null when there is none.
  RankingPointer GetRanking(const Key& key) const;
  // Hands out at once what there is, and then, on request, what the server answers. If that has no
  // ladder, it is once more the one that is known, or null.
  void GetRanking(const Key& key, ServiceLocator& services, const OnFinish& onFinish,
                  bool sendRequest);
  void ClearRanking(const Key& key);
  // A ranking that somebody holds changes with its ladder.
  RankingPointer UpdateCache(const Tables::RankingLadder& ladder);

 private:
  void OnDataUpdated(const Data::DataUpdatedEventArgs& args);
  static Key Normalized(Key key);

  Data::DataRoot& _dataRoot;
  std::map<Key, RankingPointer> _rankings;
};

// What the players on some places of a ranking get.
class RankingRewardData final {
 public:
  explicit RankingRewardData(Tables::RankingReward row) : _data(std::move(row)) {}

  const Tables::RankingReward& Data() const { return _data; }
  Tables::Vector<Tables::ItemPair> Items() const { return _data.RewardItems(); }
  Tables::Vector<uint32_t> Heroes() const { return _data.RewardHeroes(); }

 private:
  Tables::RankingReward _data;
};

// The ranking of an event, which opens at a score.
class EventRankingData final : public EventDataComponent {
 public:
  explicit EventRankingData(EventSource event);

  uint32_t RankingThreshold() const { return _event.Row.RankingThreshold(); }
  bool IsRankingUnlocked(uint64_t score) const { return score >= RankingThreshold(); }
  const std::vector<RankingRewardData>& Rewards() const { return _rewards; }
  // Null when that place gets nothing.
  const RankingRewardData* GetRankingReward(int32_t position) const;

 private:
  std::vector<RankingRewardData> _rewards;
};

// What some places of an arena league get, and whether their players change to another league.
class RewardsRankingSlotData final : public RankingSlotData {
 public:
  enum class LeagueModifier : int32_t { None, Degrade, Promote };
  using League = std::shared_ptr<PvpLeagueTemplate>;

  // By the number of the range, from 0 on; nothing is won beyond the last one.
  static RewardsRankingSlotData ForRange(League currentLeague, int32_t rewardsRangeIndex);
  static RewardsRankingSlotData ForPlace(League currentLeague, uint16_t positionInRanking);

  LeagueModifier Modifier() const;
  // Of the league to which the players change.
  std::optional<uint64_t> ModifiedLeagueImageId() const;
  // Items, and then heroes, each kind once.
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
