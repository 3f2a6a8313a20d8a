#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/arena_and_spins.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// A league of the arena.
class PvpLeagueTemplate final
    : public RowWrapper<PvpLeagueTemplate, Tables::StaticPvpLeagueEntity> {
 public:
  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticPvpLeagueEntity& row);

  Tables::PvpLeague Type() const { return Data().Type(); }
  std::string Title() const { return Data().Name().value_or(""); }
  uint32_t TranslatedTitle() const { return Data().TranslatedName(); }
  uint64_t ImageId() const { return Data().HeaderId(); }

  // Sorted by position, beginning with the first.
  const std::vector<Tables::RankingReward>& RankingRewardRanges() const { return _rewardRanges; }
  std::optional<Tables::RankingReward> GetRewardsForPlace(uint32_t place) const;

  // Null if there is no lower or higher league.
  std::shared_ptr<PvpLeagueTemplate> PreviousLeague() const;
  std::shared_ptr<PvpLeagueTemplate> NextLeague() const;

 private:
  std::vector<Tables::RankingReward> _rewardRanges;
};

class PvpLeagueTemplatesCache final
    : public Data::ArrayDataCache<Tables::StaticPvpLeagues, PvpLeagueTemplate,
                                  &Tables::StaticPvpLeagueEntity::Id> {
 public:
  using League = std::shared_ptr<PvpLeagueTemplate>;

  explicit PvpLeagueTemplatesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Never null. All unknown leagues share one empty template.
  League GetOrDefault(Tables::PvpLeague type, bool logWhenNotFound);
  // Null if there is no lower or higher league, or if `league` isn't from this cache.
  League GetPreviousLeague(const PvpLeagueTemplate& league) { return GetNeighbour(league, -1); }
  League GetNextLeague(const PvpLeagueTemplate& league) { return GetNeighbour(league, 1); }

 private:
  void RefreshCache() override;
  League GetNeighbour(const PvpLeagueTemplate& league, ptrdiff_t distance);

  std::vector<League> _leagues;  // from the lowest to the highest
};

// The player's results on one day in the arena.
class PlayerPvpData final : public RowWrapper<PlayerPvpData, Tables::PlayerPvpRef> {
 public:
  uint32_t PvpDay() const { return Data().PvpDay(); }
  bool IsPlayerUnranked() const { return Data().Attempts() == 0; }
  // The ids of opponents, as in PlayerRankingSlotData::PvPId.
  Tables::Vector<int64_t> GetDefeatedEnemies() const { return Data().Defeated(); }
  bool IsEnemyDefeated(int64_t id) const;
};

class PlayerPvpDataCache final
    : public Data::DictionaryDataCache<Tables::PlayerPvpRef, PlayerPvpData> {
 public:
  explicit PlayerPvpDataCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  // Null if the player has no record of that day.
  std::shared_ptr<PlayerPvpData> GetOrDefault(uint32_t pvpDay);
};

}  // namespace Brannick::Model
